/*
 * Looks up elements by name in one constant table and hands out the shared shapes that effects are
 * drawn with. Both are built at first use and then stay in place, so references to a row or to the
 * shapes can be kept. prepareEffects walks the two sets once, so that pictures and sounds are
 * asked for ahead of the first effect.
 */
#include "core/effects/Elements.h"
#include "engine/draw/Pictures.h"
#include "engine/sound/Sound.h"

namespace {

// Puts the folder before the name: "glow" becomes "skill/glow".
Picture art(const char* name) { return Picture(std::string("skill/") + name); }
constexpr Colour hex(uint32_t rgb, float alpha = 1) { return Colour::hex(rgb, alpha); }

// Each row fills EffectElement by position, so a new field there needs its value at the same place
// in all rows. Water, wood and poison take the picture of the pool shape as their mark; only the
// tint tells them apart.
const List<EffectElement>& elements() {
    constexpr Colour kSoot = hex(0x241A18, 0.5f);
    // name, colour, its light, mote and how it drifts, impact, mark and its tint, sounds of a cast and of a hit
    static const List<EffectElement> all = {
        {"sword", hex(0x2FD8B4), hex(0xE8FFF8), art("glint_jade"), 0, art("burst_sword"), art("mark_cut"), hex(0x113E3A, 0.5f), "skill_metal", "hit_metal"},
        {"gold", hex(0xFFC22E), hex(0xFFF6C8), art("glint_gold"), 0, art("burst_gold"), art("mark_cut"), hex(0x5A3C10, 0.5f), "skill_metal", "hit_metal"},
        {"talisman", hex(0xF2C23A), hex(0xFFF6C8), art("scrap"), -0.5f, art("burst_gold"), art("rune"), hex(0xFFD45A, 0.7f), "skill_wind", "hit_fire"},
        {"fire", hex(0xFF6A2C), hex(0xFFE08A), art("flame"), 0.9f, art("burst_fire"), art("mark_scorch"), kSoot, "skill_fire", "hit_fire"},
        {"water", hex(0x2F8EF0), hex(0xDDF3FF), art("drop"), -0.7f, art("burst_water"), art("pool"), hex(0x3C8FE0, 0.45f), "skill_water", "hit_water"},
        {"ice", hex(0x6FC0FF), hex(0xFFFFFF), art("shard"), -0.4f, art("burst_ice"), art("mark_frost"), hex(0xE4F6FF, 0.7f), "skill_ice", "hit_ice"},
        {"wood", hex(0x58C030), hex(0xE6FFC0), art("leaf"), -0.4f, art("burst_wood"), art("pool"), hex(0x2F7A2A, 0.4f), "skill_wood", "hit_wood"},
        {"poison", hex(0x9BC41E), hex(0xEEFF9A), art("fume"), 0.8f, art("burst_poison"), art("pool"), hex(0x55700F, 0.5f), "skill_water", "hit_wood"},
        {"thunder", hex(0x7C6CFF), hex(0xE6F2FF), art("zap"), 0, art("burst_thunder"), art("mark_scorch"), hex(0x1C1840, 0.5f), "skill_thunder", "hit_thunder"},
        {"wind", hex(0x8FF0D0), hex(0xFFFFFF), art("leaf"), 0.5f, art("burst_wind"), art("vortex_wind"), hex(0xFFFFFF, 0.5f), "skill_wind", "hit_wind"},
        {"breath", hex(0xB394FF), hex(0xF6F0FF), art("glint_lilac"), 0.3f, art("burst_breath"), art("mark_crack"), hex(0x2C2448, 0.5f), "skill_wind", "hit_wind"},
        {"void", hex(0x5326B8), hex(0xD9C6FF), art("glint_lilac"), 0.3f, art("burst_breath"), art("mark_scorch"), hex(0x1A0C38, 0.5f), "skill_wind", "hit_metal"},
        {"earth", hex(0xE0A850), hex(0xFFF0C8), art("pebble"), -0.8f, art("burst_earth"), art("mark_crack"), hex(0x2A2016, 0.65f), "skill_earth", "hit_earth"},
        {"foe", hex(0xE0301E), hex(0xFFC8A8), art("ember"), 0.4f, art("foe_burst"), art("mark_scorch"), hex(0x3A0C0C, 0.5f), "skill_fire", "hit_earth"},
    };
    return all;
}

}  // namespace

// Compares whole names, row by row. An empty or unknown name falls through to the first row, so a
// caller always gets an element, and "sword" has to stay on top.
const EffectElement& effectElement(std::string_view name) {
    for (const EffectElement& element : elements())
        if (element.name == name) return element;
    return elements()[0];
}

const EffectShapes& effectShapes() {
    // Filled by position as well: the order must match the fields of EffectShapes.
    static const EffectShapes shapes{art("glow"), art("streak"), art("shock"), art("rune"), art("bubble"),
                                     art("orb"), art("crescent"), art("beam"), art("pool"), art("sky_bolt")};
    return shapes;
}

void prepareEffects() {
    const EffectShapes& s = effectShapes();
    List<std::string> names;
    // A shape added to EffectShapes has to be named here too, or it is not fetched ahead.
    for (const Picture& shape : {s.glow, s.streak, s.shock, s.rune, s.bubble, s.orb, s.crescent, s.beam, s.pool, s.skyBolt}) names.add(shape.name());
    for (const EffectElement& element : elements()) {
        // A picture that elements share, like "leaf" for wood and wind, is added once for each of
        // them.
        for (const Picture& picture : {element.mote, element.impact, element.mark}) names.add(picture.name());
        // Called only for its side effect; the length itself is dropped.
        for (const std::string_view clip : {element.cast, element.hit}) Sound::length(clip);  // reads the file
    }
    Pictures::prefetch(names);
}
