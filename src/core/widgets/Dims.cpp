#include "engine/draw/Batch.h"
#include "engine/object/Time.h"
#include "engine/ui/Controls.h"

namespace {

constexpr float kFades = 0.15f;        // s

// The dark that the last window left over the screen.
struct {
    Colour dark{0, 0, 0, 0};
    double since = 0;
    Colour now() const { return dark.withAlpha(dark.a * clamp(1 - float(Time::real() - since) / kFades, 0.f, 1.f)); }
} leaving;

// The dark behind a window comes and goes by degrees. A window that follows another takes over what is left of its dark.
class Dims : public Control {
public:
    void shown() override {
        const float dark = object().need<Image>().tint.a;
        begins = dark > 0 ? std::min(1.f, leaving.now().a / dark) : 1;
        since = Time::real();
        leaving.dark.a = 0;
    }
    void hidden() override {
        const Colour tint = object().need<Image>().tint;
        leaving = {tint.withAlpha(tint.a * share()), Time::real()};
    }
    void bend(Affine&, Paint& paint) const override { paint.tint.a *= share(); }

private:
    float share() const { return std::min(1.f, begins + float(Time::real() - since) / kFades); }
    float begins = 0;                      // share of its full dark that it took over
    double since = 0;                      // when it was shown
};

const Registered<Dims> entry("Dims");

// A hidden window draws nothing, so its last dark is drawn here, over all canvases.
[[maybe_unused]] const bool joined = [] {
    Screen::add(Screen::kCanvas + 1, [](Batch& batch) {
        if (const Colour dark = leaving.now(); dark.a > 0) batch.picture(Picture("white"), {}, Canvas::room(), {0.5f, 0.5f}, {.tint = dark});
    });
    return true;
}();

}  // namespace
