#include "core/effects/Effect.h"
#include "core/effects/Elements.h"
#include "engine/draw/Pictures.h"

namespace {

constexpr float kTurn = 6.2831853f;    // a full turn in radians
constexpr float kSky = 12;             // units over the ground, out of sight
constexpr Vec2 kMiddle{0.5f, 0.5f}, kFoot{0.5f, 0.1f};         // pivots, as shares of a picture from its lower left corner

float easedOut(float k) { return 1 - std::pow(1 - clamp(k, 0.f, 1.f), 3.f); }
float fading(float k) { return clamp(2.5f * (1 - k), 0.f, 1.f); }      // whole at first, gone at 1
Affine lying(Vec2 at, float degrees) { return Affine{1, 0, 0, kLying, at.x, at.y} * Affine::of({}, degrees, {1, 1}); }
Affine upright(Vec2 at, float degrees = 0) { return Affine::of(at, degrees, {1, 1}); }
Affine heading(Vec2 at, Vec2 way) { return Affine::of(at, way.degrees(), {1, way.x < 0 ? -1.f : 1.f}); }  // never upside down

}  // namespace

// Draws one effect once: a function for each form.
struct Effect::Brush {
    const Effect& e;
    Batch& batch;
    Vec2 size;                         // of the body, units
    const EffectShapes& shapes = effectShapes();
    const Vec2 at = e.middle();
    const float age = e.age(), since = e.sinceStrike(), strength = e.strength();

    // From -1 to 1 and back, so many times a second.
    float swing(float perSecond) const { return std::sin(kTurn * (age * perSecond + e.phase)); }
    Vec2 way() const { return e.object().world().direction({1, 0}).unit(); }

    Paint tinted(Colour tint) const {
        Paint paint = e.paint;
        paint.tint = paint.tint * tint;
        paint.tint.a *= strength;
        return paint;
    }
    void put(const Picture& picture, const Affine& place, Vec2 extent, Colour tint, Vec2 pivot = kMiddle) const {
        batch.picture(picture, place, extent, pivot, tinted(tint));
    }
    // A white shape is drawn in the element's colour, and all but soft glows and puddles get a light core.
    void body(const Affine& place, Vec2 extent, float alpha = 1, Vec2 pivot = kMiddle) const {
        put(e.body, place, extent, (e.plain ? e.of->colour : kWhite).withAlpha(alpha), pivot);
        if (!e.plain) return;
        const Vec2 core = e.body == shapes.beam ? Vec2{1, 0.45f} : e.body == shapes.orb ? Vec2{0.6f, 0.6f} : Vec2{0.95f, 0.95f};
        if (e.body != shapes.glow && e.body != shapes.pool) put(e.body, place, extent * core, e.of->light.withAlpha(alpha * 0.85f), pivot);
    }
    void glow(const Affine& place, Vec2 extent, float alpha = 1) const {
        if (e.grandeur > 1) put(shapes.glow, place, extent, e.of->colour.withAlpha(alpha * 0.6f));
    }
    // A circle on the ground where the body will come down; share: of the time until then.
    void omen(float share) const {
        const float wide = 2 * e.reach() * mix(0.5f, 1, easedOut(share));
        put(shapes.rune, lying(at, age * 120), {wide, wide}, e.of->colour.withAlpha(0.9f * easedOut(3 * share)));
    }

    // ---- Things that fly
    void ribbon() const {
        if (!e.trail || e.passed < 3) return;
        std::array<Vec2, kPath> points;
        std::reverse_copy(e.path.begin(), e.path.begin() + e.passed, points.begin());
        const float wide = std::min({size.y, size.x, 3.f}) * (0.42f + 0.14f * float(e.grandeur));
        batch.line(points.data(), e.passed, wide * 0.2f, wide, tinted(e.of->colour.withAlpha(0.85f)), shapes.streak);
        batch.line(points.data(), e.passed, 0, wide * 0.35f, tinted(e.of->light), shapes.streak);
    }
    void flying(Affine place) const {
        ribbon();
        if (e.trail) glow(place, size * 1.15f + Vec2{0.5f, 0.5f});
        // With grandeur 3 two pale copies follow behind.
        for (int echo = e.grandeur == 3 && e.trail ? 2 : 0; echo > 0; --echo) {
            if (echo + 1 >= e.passed) continue;
            Affine before = place;
            before.tx = e.path[size_t(echo + 1)].x, before.ty = e.path[size_t(echo + 1)].y;
            body(before, size, 0.3f / float(echo));
        }
        body(place, size * mix(0.6f, 1, easedOut(age / 0.1f)));
    }
    void dragon() const {
        const float unit = e.reach() / 100;            // of one pixel of its pictures
        const int last = e.passed == kPath ? 5 + 2 * e.grandeur : 0;  // the tail; with grandeur 3 it takes the last point of the path
        for (int i = last; i >= 0; --i) {
            const Picture& part = e.dragon[i == 0 ? 0 : i == last ? 3 : i % 4 == 2 ? 2 : 1];  // every fourth link has claws
            if (!Pictures::ready(part)) continue;
            const Vec2 ahead = i == 0 ? way() : (e.path[size_t(i - 1)] - e.path[size_t(i)]).unit();
            const float wave = std::sin(kTurn * (age * 1.6f - float(i) / 7)) * 22 * unit * std::min(1.f, float(i) / 2);
            const Vec2 place = (i == 0 ? at : e.path[size_t(i)]) + ahead.turned(90) * wave;
            put(part, heading(place, ahead), part.size() * unit, kWhite);
        }
    }
    void beam() const { body(upright(at, way().degrees()), {size.x, size.y * easedOut(age / 0.1f) * (1 + 0.1f * swing(9))}, 1, {0, 0.5f}); }

    // ---- Things that strike
    void slash() const {
        const float k = since / 0.35f;
        if (k >= 0 && k < 1) body(upright(at, way().degrees() + mix(35, -10, easedOut(k))), size * mix(0.7f, 1.05f, easedOut(k)), fading(k));
    }
    void blast() const {
        if (since < 0) return omen(age / e.delay);
        const float k = since / 0.45f;
        if (k >= 1) return;
        const Vec2 grown = size * mix(0.35f, 1.05f, easedOut(k * 1.4f));
        glow(upright(at), grown * 1.3f, fading(k));
        body(upright(at, e.phase * 360 + k * 25), grown, fading(k));
    }
    void wave() const {
        for (int ring = 0; ring <= e.grandeur; ++ring)
            if (const float k = (since - 0.09f * float(ring)) / 0.45f; k >= 0 && k < 1)
                body(lying(at, k * 60), size * (easedOut(k) * (1 - 0.12f * float(ring))), fading(k));
    }
    // Out of the sky the body comes to hover, and slams down; it stays there, or rises to strike again.
    void fall() const {
        constexpr float kDrop = 0.12f, kRest = 0.15f, kHover = 2.4f;
        const float until = since < 0 ? -since : e.again > 0 ? e.again - since : kDrop;  // s to the next blow; without one it stays down
        const float risen = since < 0 ? 1 : e.again > 0 ? easedOut((since - kRest) / 0.25f) : 0;
        const float dropped = 1 - std::min(1.f, until / kDrop);
        const float high = (kHover + 0.15f * swing(1)) * risen * (1 - dropped * dropped) + kSky * (1 - easedOut(age / std::min(e.delay, 0.3f)));
        const float squash = since >= 0 && since < kRest ? 0.18f * (1 - since / kRest) : 0;
        put(shapes.glow, lying(at, 0), Vec2{size.x, size.x} * 1.2f, Colour::hex(0x0D181D, 0.55f));  // its shadow
        glow(upright(at + Vec2{0, high + size.y * 0.4f}), size * 1.3f);
        body(upright(at + Vec2{0, high}), size * Vec2{1 + squash, 1 - squash}, 1, kFoot);
    }
    void meteor() const {
        // Seconds to the next blow; below 0: there is none.
        const float until = since < 0 ? -since : e.again > 0 ? e.again - since : -1, flight = std::min(e.delay, 0.45f);
        if (since < 0) omen(age / e.delay);
        if (until < 0 || until > flight) return;
        const Vec2 down = Vec2::towards(-62), head = at - down * (kSky * until / flight);
        put(shapes.streak, upright(head, -62), {size.x * 2.5f, size.y * 0.7f}, e.of->colour, {1, 0.5f});
        body(upright(head, -62), size);
    }
    // Before it strikes, a thin bolt shows where.
    void bolt() const {
        const auto one = [&](Vec2 foot, float lean, float wide, float alpha) {
            // The bolt flickers: 16 times a second it is mirrored.
            const float side = int(age * 16 + e.phase * 2 + lean) % 2 ? -1 : 1;
            put(e.body, Affine::of(foot, lean, {side, 1}), {size.x * wide, size.y}, kWhite.withAlpha(alpha), {0.5f, 0.07f});
        };
        if (since < 0) return omen(age / e.delay), one(at, 0, 0.5f, 0.75f * age / e.delay);
        const float k = since / 0.55f;
        if (k >= 1) return;
        put(shapes.streak, upright(at, -90), {size.y, size.x * 0.6f}, e.of->colour.withAlpha(0.8f * fading(k)), {1, 0.5f});
        for (int fork = 1; fork < e.grandeur; ++fork) one(at, fork == 1 ? 11 : -12, 0.7f, fading(k));
        one(at, 0, 1.15f, fading(k));
    }
    void rise() const {
        if (since < 0) return omen(age / e.delay);
        const float k = std::min(1.f, since / 0.25f), grown = easedOut(k) + 0.2f * std::sin(k * kTurn / 2);
        glow(lying(at, 0), Vec2{size.x, size.x} * 1.4f);
        body(upright(at, 2.5f * swing(1.5f)), size * Vec2{mix(0.6f, 1, k) + 0.03f * swing(4), grown}, 1, kFoot);
    }

    // ---- Things that stay
    // Share of its size: it grows to 1 in its first quarter of a second.
    float opened() const { return mix(0.3f, 1, easedOut(age / 0.25f)); }
    // The white puddle is drawn from above and laid down here; drawings of its own are flat already.
    void pool() const {
        const Vec2 extent = size * (opened() + 0.015f * swing(1.2f));
        body(e.plain ? lying(at, e.phase * 360) : upright(at), extent, e.plain ? 0.6f : 1);
    }
    // A body with "vortex" in its name whirls: faster than runes, the other way round, and without rings.
    void circle() const {
        const bool whirls = e.body.name().find("vortex") != std::string::npos;
        body(lying(at, age * (whirls ? -260 : 30)), size * opened());
        if (e.grandeur > 1 && !whirls) put(shapes.shock, lying(at, 0), size * easedOut(std::fmod(age, 1.f)), e.of->colour.withAlpha(fading(std::fmod(age, 1.f))));
    }
    void shield() const { body(upright(at), size * (opened() + 0.02f * swing(1)), 0.8f); }
    void orbit() const {
        const bool blade = size.x > 2 * size.y;        // it hangs point down
        const float far = e.reach(), wide = (0.4f + 0.15f * float(e.grandeur)) * e.scale() * (blade ? 3 : 1);
        for (int i = 0; i < e.count; ++i) {
            const Vec2 round = Vec2::towards(360 * (age * 0.7f + e.phase + float(i) / float(e.count)));
            const float near = 1 - 0.2f * round.y;     // those behind are smaller and paler
            body(upright(at + round * Vec2{far, far * 0.35f}, blade ? -90 : 0), Vec2{wide, wide * size.y / size.x} * near, std::min(1.f, near));
        }
    }
    void aura() const { body(upright(at), size * (1 + 0.08f * swing(2)), e.plain ? 0.6f : 0.9f); }
};

void Effect::draw(Batch& batch) {
    const Picture& measured = form == Form::Dragon ? dragon[0] : body;
    if (!Pictures::ready(measured)) return;
    const Vec2 own = measured.size() / 100;            // 100 pixels are a unit
    const float wide = width > 0 ? width : own.x * (0.8f + 0.2f * float(grandeur));
    const float high = height > 0 ? height : form == Form::Bolt ? own.y * 1.3f : form == Form::Beam ? 0.5f * float(grandeur + 1) : wide * own.y / own.x;
    const Brush brush{*this, batch, Vec2{wide, high} * scale()};
    switch (form) {
        case Form::Shot: return brush.flying(heading(brush.at, brush.way()));
        case Form::Spin: return brush.flying(upright(brush.at, -900 * (brush.age + phase)));
        case Form::Upright: return brush.flying(upright(brush.at + Vec2{0, 0.1f * brush.swing(0.8f)}));
        case Form::Dragon: return brush.dragon();
        case Form::Beam: return brush.beam();
        case Form::Slash: return brush.slash();
        case Form::Blast: return brush.blast();
        case Form::Wave: return brush.wave();
        case Form::Fall: return brush.fall();
        case Form::Meteor: return brush.meteor();
        case Form::Bolt: return brush.bolt();
        case Form::Rise: return brush.rise();
        case Form::Pool: return brush.pool();
        case Form::Circle: return brush.circle();
        case Form::Shield: return brush.shield();
        case Form::Orbit: return brush.orbit();
        case Form::Aura: return brush.aura();
    }
}

// Generous: the batch leaves out each picture that is off the screen.
Rect Effect::extent() const {
    const float far = kSky + 2 * reach();
    const Vec2 at = object().position();
    return {at.x - far, at.y - far, 2 * far, 2 * far};
}
