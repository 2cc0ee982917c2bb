#include "engine/base/Random.h"
#include "engine/draw/Drawable.h"
#include "modes/dungeon/Dungeon.h"

namespace {

// The floor of an area of the herb valley, its way, and what grows along its edges and between its things.
// Way, props and decals are names of templates without their beginning: "path" stands for way_path.
class ValleyGround : public Component {
public:
    Picture picture;
    std::string way;
    List<std::string> props, decals;
    FIELDS(picture, way, props, decals)

    void started() override {
        chance.reseed(uint32_t(Random::hash(picture.name())));
        object().parent()->eachChild([this](Object& thing) { taken.add(thing.position()); });
        for (float x = kTile / 2 - kBeyond; x < kSize.x + kBeyond + kTile / 2; x += kTile) {
            for (const float y : {-14.0f, 6.0f, 26.0f}) put("floor", {x, y}).need<Sprite>().picture = picture;
            if (!way.empty()) put("way_" + way, {x, kSize.y / 2});
        }
        if (props.empty()) return;     // the bare template, on which the areas build
        plantEdges();
        for (int i = 0; i < kDecals && !decals.empty(); ++i)
            if (const std::optional<Vec2> at = freePlace(5, 5.5f)) put("decal_" + decals[i % decals.count()], *at).setLocalScale(chance.real(0.6f, 0.9f));
        for (int i = 0; i < kPairs; ++i)
            if (const std::optional<Vec2> at = freePlace(3.8f, 4.5f)) plant(*at, 1), plant(*at + Vec2{chance.real(1.1f, 1.6f), -0.5f}, 0.65f);
    }

private:
    static constexpr int kDecals = 14, kPairs = 44;    // kPairs: of a plant and a smaller one beside it
    static constexpr Vec2 kSize{96, 32};
    static constexpr float kTile = 20, kBeyond = 6;    // the camera sees that much more at both ends

    void plantEdges() {
        constexpr float kApart = 2.4f;
        for (float x = 1; x < kSize.x; x += kApart) plant({x, kSize.y - chance.real(1.4f, 2.6f)}, 1.1f), plant({x, chance.real(-1.4f, -0.4f)}, 1);
        for (float y = 2; y < kSize.y - 3; y += kApart) plant({chance.real(0.2f, 1), y}, 1), plant({kSize.x - chance.real(0.2f, 1), y}, 1);
    }

    // A place at least `clear` from all others, and `offWay` from the middle of the way.
    std::optional<Vec2> freePlace(float clear, float offWay) {
        for (int tries = 0; tries < 20; ++tries) {
            const Vec2 at{chance.real(4, kSize.x - 4), chance.real(2.5f, kSize.y - 4)};
            if (std::abs(at.y - kSize.y / 2) < offWay || std::ranges::any_of(taken, [&](Vec2 other) { return (other - at).length() < clear; })) continue;
            taken.add(at);
            return at;
        }
        return {};
    }

    Object& put(const std::string& name, Vec2 at) {
        Object& made = *FactroyManager::CreactFightMapPrefab(name, {}, false);
        made.moveTo(&object());
        made.setPosition(at);
        return made;
    }
    void plant(Vec2 at, float scale) {
        Object& made = put("prop_" + props[chance.whole(0, props.count() - 1)], at);
        made.setLocalScale(scale * chance.real(0.9f, 1.1f));
        made.need<Sprite>().flipX = chance.whole(0, 1);
    }

    Random chance;                     // its own: looks leave the game's draws alone
    List<Vec2> taken;                  // places of the map's things, and of what has been put between them
};
const Registered<ValleyGround> entry("ValleyGround");

}  // namespace
