#include "core/effects/Dissolve.h"
#include "engine/object/Time.h"

static const Registered<ShaderTest> testEntry("ShaderTest");
static const Registered<LoodingDissolve> loadingEntry("LoodingDissolve");

void ShaderTest::started() { dissolve(); }

Task ShaderTest::dissolve() {
    while (amount < 1) {
        co_await seconds(0.1f);
        amount += 0.05f;
        if (Sprite* sprite = object().get<Sprite>(); sprite && amount < 1) sprite->paint.set("_Slider", amount);
    }
}

void LoodingDissolve::made() {
    dismiss();
    current = this;
    object().surviveScenes();
}

void LoodingDissolve::dismiss() {
    if (current) current->object().destroy();
}

void LoodingDissolve::SetLodingSlider(float sliderValue) {
    if (isStartDissplve) return;
    slider_loding->set(sliderValue < 0.98f ? sliderValue : 1);
    if (sliderValue < 0.98f) return;
    isStartDissplve = true;
    dissolve();
}

Task LoodingDissolve::dissolve() {
    slider_loding->object().activate(false);
    co_await realSeconds(0.8f);
    FowrdImg->activate(false);
    for (const Ref<Snowfall>& snow : {visualEffect_xue, visualEffect_xueXiePiao}) snow->object().activate(true);
    isStart = true;
}

void LoodingDissolve::frame() {
    constexpr float cloodPowerinit = 0.5f;
    if (!isStart) return;
    value += Time::realDelta() * speed;
    cloud->tint.a = std::min(1.f, cloodPowerinit + value * 0.5f);
    if (value >= 1.2f) object().destroy();
}

void LoodingDissolve::bend(Affine&, Paint& paint) const {
    if (isStart) paint.dissolve = std::max(paint.dissolve, std::min(1.f, value));
}
