/*
 * Remembers where running danger sprites lay over the last few frames and tests points against
 * their shapes. The tests read only what look() has gathered.
 */
#include "player/check/RedGround.h"
#include "engine/draw/Drawable.h"
#include "engine/object/World.h"

void RedGround::look() {
    constexpr int kMoment = 5;         // frames
    // A patch outlasts five more calls and goes at the sixth. A mark still there is added afresh
    // each time, so a moving one leaves a short trail.
    std::erase_if(patches, [](Patch& patch) { return ++patch.age > kMoment; });
    const auto note = [&](Sprite& sprite) {
        if (!sprite.running() || sprite.band != Drawable::Band::Danger) return;
        const std::string& name = sprite.picture.name();
        const Kind kind = name.ends_with("lane") ? Kind::Lane : name.ends_with("sector") ? Kind::Sector : Kind::Round;
        // With pivot (0, 0.5) and size (4, 2) this is (2, 0), so x from 0 to 4 becomes -1 to 1.
        const Vec2 middle = (Vec2{0.5f, 0.5f} - sprite.pivot) * sprite.size;
        const Affine picture = kind == Kind::Sector ? Affine{} : Affine::of(middle, 0, sprite.size / 2);
        patches.push_back({(sprite.object().world() * picture).inverse(), kind, 0});
    };
    for (int i = 0; i < World::roots().count(); ++i) World::roots().at(i)->eachBelow<Sprite>(note, false);
}

bool RedGround::isBelow(Vec2 feet) const {
    constexpr float kRim = 1.05f;      // a round picture is so much larger than its ground
    return std::ranges::any_of(patches, [&](const Patch& patch) {
        const Vec2 at = patch.toPicture(feet);
        switch (patch.kind) {
            case Kind::Lane: return std::abs(at.x) < 1 && std::abs(at.y) < 1;
            // The very tip doesn't count, as 0 > 0 fails.
            case Kind::Sector: return at.length() < 1 && at.x > at.length() / 2;  // 60 degrees to each side
            default: return at.length() * kRim < 1;
        }
    });
}

bool RedGround::isNear(Vec2 feet) const {
    constexpr float kNear = 0.1f;
    // Tries eight points around the feet, not the feet themselves.
    for (float angle = 0; angle < 360; angle += 45)
        if (isBelow(feet + Vec2::towards(angle) * kNear)) return true;
    return false;
}
