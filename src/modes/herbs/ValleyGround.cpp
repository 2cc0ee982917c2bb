#include "engine/draw/Drawable.h"
#include "modes/dungeon/Dungeon.h"

namespace {

// The floor of an area of the herb valley, and the plants along its edges. The props are named as in fightmap/props.txt.
class ValleyGround : public Component {
public:
    Picture picture;
    List<std::string> props;
    FIELDS(picture, props)

    void started() override {
        constexpr Vec2 kSize{96, 32};
        constexpr float kTile = 20, kApart = 2.9f;
        for (float x = kTile / 2; x < kSize.x + kTile / 2; x += kTile)
            for (const float y : {6.0f, 26.0f}) put("floor", {x, y}).need<Sprite>().picture = picture;
        if (props.empty()) return;
        for (float x = 1; x < kSize.x; x += kApart) plant({x, kSize.y - 2.2f}), plant({x, -1});
        for (float y = 2; y < kSize.y - 3; y += kApart) plant({0.6f, y}), plant({kSize.x - 0.6f, y});
        for (float x = 7; x < kSize.x; x += 13) {
            ++planted;
            put(planted % 2 ? "decal_leaves" : "decal_rubble", {x, 6 + float(planted * 7 % 20)});
        }
    }

private:
    Object& put(const std::string& name, Vec2 at) {
        Object& made = *FactroyManager::CreactFightMapPrefab(name, {}, false);
        made.moveTo(&object());
        made.setPosition(at);
        return made;
    }
    void plant(Vec2 at) {
        ++planted;
        const int mixed = planted * planted / 3;
        put("prop_" + props[mixed % props.count()], at + Vec2{0, float(mixed % 5) * 0.2f}).need<Sprite>().flipX = mixed % 2;
    }
    int planted = 0;
};
const Registered<ValleyGround> entry("ValleyGround");

}  // namespace
