#include "engine/base/Random.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Time.h"

namespace {

// Snow, rain, leaves: pictures that drift over an area, whose lower left corner is the object's place. What leaves the area at
// one side comes in at the other, so areas side by side have one weather. Pictures also drift on a canvas, and in a pause.
class Weather : public Drawable {
public:
    Picture picture;
    Vec2 area{60, 40};
    int count = 200;
    float size = 0.3f;                 // width of the largest, units
    Vec2 wind{0, -1};                  // units a second
    float sway = 0;                    // units to each side
    float spin = 0;                    // degrees a second
    float twinkle = 0;                 // share of its alpha that comes and goes

    static void fields(auto& self, auto&& field) {
        drawableFields(self, field);
        field("picture", self.picture); field("area", self.area); field("count", self.count); field("size", self.size);
        field("wind", self.wind); field("sway", self.sway); field("spin", self.spin); field("twinkle", self.twinkle);
    }

    void made() override {
        Random chance(uint32_t(Random::hash(picture.name())));
        for (int i = 0; i < count; ++i) flakes.add({{chance.real(0, area.x), chance.real(0, area.y)}, chance.real(0.55f, 1), chance.real(0, 360)});
    }

    void draw(Batch& batch) override {
        if (!Pictures::ready(picture)) return;
        const double time = Time::real();
        const Vec2 shape = picture.size() / picture.size().x;
        const Affine& world = object().world();
        Paint own = paint;
        for (const Flake& flake : flakes) {
            const double gone = time * flake.near;
            const float swing = float(std::sin(gone * 1.7 + flake.phase));
            const Vec2 at{wrapped(flake.start.x + wind.x * gone, area.x) + sway * swing, wrapped(flake.start.y + wind.y * gone, area.y)};
            const float angle = spin == 0 ? 0 : wrapped(flake.phase + spin * gone, 360);
            own.tint.a = paint.tint.a * (1 - twinkle * (0.5f + 0.5f * swing));
            batch.picture(picture, world * Affine::of(at, angle, {1, 1}), shape * (size * flake.near), {0.5f, 0.5f}, own);
        }
    }

    Rect extent() const override {
        const Vec2 corner = object().position();
        const float margin = size + sway;
        return {corner.x - margin, corner.y - margin, area.x + 2 * margin, area.y + 2 * margin};
    }

private:
    static float wrapped(double value, float whole) { return float(value - std::floor(value / whole) * whole); }

    struct Flake {
        Vec2 start;
        float near;                    // nearer ones are larger and faster
        float phase;                   // where its sway begins, and its angle in degrees
    };
    List<Flake> flakes;
};

const Registered<Weather> entry("Weather");

}  // namespace
