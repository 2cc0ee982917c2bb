#include "cave/ModelDongFu.h"
#include "engine/base/Random.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/WorldLight.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include <numbers>

// What is only seen on the cave's map: lamps, shadows, drifting specks, animals, the grid.

namespace {

constexpr float kPi = std::numbers::pi_v<float>;

// 0 by day to 1 at night, by the green of the light: 0.7 or more by day, 0.49 at night (cave::GetInterpolatedColor).
float darkness() { return WorldLight::current ? clamp((0.7f - WorldLight::current->colour.g) / 0.2f, 0.f, 1.f) : 0; }

// Windows, lamps and their light on the ground: they come on as the daylight goes.
struct NightGlow : Sprite {
    void draw(Batch& batch) override {
        const float own = paint.tint.a;
        setAlpha(own * darkness());
        if (paint.tint.a > 0) Sprite::draw(batch);
        setAlpha(own);
    }
};

// Beside a Sprite: its shadow, which turns with the hour.
struct TurningShadow : Drawable {
    Ref<Sprite> pic;
    float shake = 0;                                   // degrees by which the wind sways it
    FIELDS(shake)

    void made() override { band = Band::Ground, order = 8, pic = object().need<Sprite>(); }
    Rect extent() const override { return {object().position().x - 12, object().position().y - 7, 24, 8}; }  // room for the longest
    void draw(Batch& batch) override {
        constexpr float kLength = 0.55f;               // down the screen, for a height of 1
        constexpr float kAside = 2;                    // the same sideways, times the tangent of its angle
        constexpr float kPixels = 100;                 // a unit
        if (!Pictures::ready(pic->picture)) return;
        const Vec2 foot = object().position();
        const float degrees = cave::shadowAngle(model().hour(), model().data.Time[cave::kMinute]) + shake * float(std::sin(Time::real() * 1.3 + foot.x));
        const float alpha = pic->paint.tint.a * mix(0.18f, 0.1f, darkness());
        const Affine lying{pic->flipX ? -1.f : 1.f, 0, kAside * std::tan(degrees * kPi / 180), -kLength, foot.x, foot.y};
        batch.part(pic->picture, lying, pic->picture.size() / kPixels, pic->pivot, {0, pic->pivot.y, 1, 1 - pic->pivot.y},
                   Paint{.tint = Colour{0, 0.05f, 0.1f, alpha}});
    }
};

// Petals, fireflies, spray, clouds: `count` pictures, each of which appears somewhere in `size`, drifts, fades and begins anew.
struct Drift : Sprite {
    int count = 10;
    Vec2 speck{0.3f, 0.3f};                            // size of one
    Vec2 flow;                                         // its drift, in units a second
    float life = 4;                                    // seconds
    float wander = 0;                                  // units by which it strays from its drift
    float spin = 0;                                    // degrees a second
    float byDay = 1, byNight = 1;                      // alpha
    FIELDS_AFTER(Sprite, count, speck, flow, life, wander, spin, byDay, byNight)

    Rect extent() const override {
        const Vec2 half = size / 2 + speck + Vec2{1, 1} * (flow.length() * life + wander);
        return {object().position().x - half.x, object().position().y - half.y, 2 * half.x, 2 * half.y};
    }
    void draw(Batch& batch) override {
        const float strength = mix(byDay, byNight, darkness());
        if (strength <= 0 || !Pictures::ready(picture)) return;
        for (int i = 0; i < count; ++i) {
            const double lives = Time::real() / life + double(i) / count;  // that it has had; they begin one after the other
            const float share = float(lives - std::floor(lives)), age = share * life;
            Random chance(uint64_t(lives) * 1009 + uint64_t(i));  // the same in all frames of one life
            const Vec2 start = Vec2{chance.real(-0.5f, 0.5f), chance.real(-0.5f, 0.5f)} * size;
            const float phase = chance.real(0, 2 * kPi), scale = chance.real(0.7f, 1.2f);
            const Vec2 at = object().position() + start + flow * age + Vec2{std::sin(age * 0.9f + phase), std::cos(age * 1.3f + phase) / 2} * wander;
            Paint own = paint;
            own.tint.a *= strength * std::min(1.f, 1.6f * std::sin(share * kPi));
            batch.picture(picture, Affine::of(at, spin * (age + phase), {scale, scale}), speck, pivot, own);
        }
    }
};

// A hen or the like, which hops about near its place.
struct Pottering : Sprite {
    void started() override { potter(); }
    Task potter() {
        const Vec2 home = object().position();
        Random chance(uint64_t(toInt(std::fabs(home.x) * 100)));
        for (;;) {
            co_await seconds(chance.real(1.5f, 5));
            const Vec2 to = home + Vec2{chance.real(-1.5f, 1.5f), chance.real(-0.6f, 0.6f)};
            flipX = to.x < object().position().x;
            jumpTo(object(), to, 0.12f, 4, 1.2f).ease(Ease::Linear);
        }
    }
};

// The lines on the ground while one builds.
struct MapGrid : Drawable {
    Rect extent() const override { return ModelDongFu::kGround; }
    void draw(Batch& batch) override {
        if (!model().EditMode) return;
        const Vec2 low = extent().low(), high = extent().high();
        const auto line = [&](Vec2 from, Vec2 to) { batch.line(std::array{from, to}.data(), 2, 0.05f, 0.05f, paint); };
        for (float x = low.x; x <= high.x; x += 2) line({x, low.y}, {x, high.y});
        for (float y = low.y; y <= high.y; y += 2) line({low.x, y}, {high.x, y});
    }
    static void fields(auto& self, auto&& field) { drawableFields(self, field); }
};

const Registered<NightGlow> glowEntry("NightGlow");
const Registered<TurningShadow> shadowEntry("TurningShadow");
const Registered<Drift> driftEntry("Drift");
const Registered<Pottering> henEntry("Pottering");
const Registered<MapGrid> gridEntry("MapGrid");

}  // namespace
