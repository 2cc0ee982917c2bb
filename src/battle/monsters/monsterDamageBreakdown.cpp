/*
 * Tells how a hit's worth came about, one line of text for each rule that changed it, with the
 * ratio and a name built from what the rule asks for.
 */
#include "battle/monsters/Hit.h"
#include "engine/base/Text.h"

static std::string elementNamed(unsigned xi) {
    static constexpr std::pair<unsigned, const char*> kNames[] = {
        {Of::Sword, "sword"}, {Of::Water, "water"}, {Of::Fire, "fire"}, {Of::Wood, "wood"}, {Of::Thunder, "thunder"},
        {Of::Breath, "breath"}, {Of::None, "no element"}, {Of::Element, "elements"},
    };
    for (const auto& [bits, name] : kNames)
        if (bits == xi) return name;
    return {};
}

std::string Breakdown::nameOf(const Rule& rule) {
    if (rule.name) return rule.name;
    std::string name;
    const auto add = [&](const char* what, int value) {
        if (value) name += (name.empty() ? "" : ", ") + std::string(what) + " " + std::to_string(value);
    };
    if (rule.gift != Gift::None) name = std::string("gift ") + ::nameOf(rule.gift).name;
    // A rule for several skills goes by the first of them.
    add("skill", rule.ids[0]);
    add("weapon", rule.weapon);
    add("weapon's effect", rule.jue);
    add("art", rule.art);
    add("equipment", rule.effect);
    add("attribute", rule.attribute);
    add("hero's buff", rule.own);
    add("monster's buff", rule.on);
    return name.empty() ? elementNamed(rule.xi) : name;
}

void Breakdown::note(const Rule& rule, double before, double after) {
    // From 200 to 240 is told as x1.2. A rule that leaves the worth as it was gets no line, and
    // where it was 0 the ratio is given as 0, which avoids dividing by it.
    if (after != before) lines.add("x" + text::format(before != 0 ? after / before : 0, "0.####") + "  " + nameOf(rule));
}
void Breakdown::say(std::string_view what, double value) { lines.add(text::format(value, "0.##") + "  " + std::string(what)); }
