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
    object().surviveScenes();
    if (visualEffect_xueXiePiao) visualEffect_xueXiePiao->playOnShown = false;
}

void LoodingDissolve::SetLodingSlider(float sliderValue) {
    if (isStartDissplve) return;
    if (slider_loding) slider_loding->set(sliderValue < 0.98f ? sliderValue : 1);
    if (sliderValue < 0.98f) return;
    isStartDissplve = true;
    dissolve();
}

Task LoodingDissolve::dissolve() {
    if (slider_loding) slider_loding->object().activate(false);
    co_await seconds(0.8f);
    if (FowrdImg) FowrdImg->enable(false);
    for (const Ref<Particles>& snow : {visualEffect_xue, visualEffect_xueXiePiao})
        if (snow) snow->play();
    isStart = true;
}

void LoodingDissolve::frame() {
    if (!isStart) return;
    value += Time::delta() * speed;
    if (value >= 1.2f) object().destroy();
}

void LoodingDissolve::bend(Affine&, Paint& paint) const {
    if (isStart) paint.dissolve = std::max(paint.dissolve, std::min(1.f, value));
}
