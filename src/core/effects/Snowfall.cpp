#include "core/effects/Snowfall.h"
#include "engine/object/Time.h"

static const Registered<Snowfall> entry("Snowfall");

// A flake's place follows from its number and the time: nothing is kept, and the game's chance is left alone. The irrational
// factors spread the flakes evenly.
void Snowfall::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    const auto share = [](double value) { return float(value - std::floor(value)); };
    const double time = Time::real();
    for (int i = 0; i < count; ++i) {
        const float near = 0.4f + 0.6f * share(i * 0.414214);
        const Vec2 place{share(i * 0.754878 + time * near * wind.x / size.x), share(i * 0.569840 + time * near * wind.y / size.y)};
        const Vec2 flake = Vec2{22, 22} * near, fromMiddle = (place - Vec2{0.5f, 0.5f}) * size;
        // All are drawn at the middle: the pivot, in shares of the flake, puts each in its place.
        batch.picture(picture, at, flake, Vec2{0.5f, 0.5f} - fromMiddle / flake.x, inherited);
    }
}
