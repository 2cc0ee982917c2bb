/*
 * Runs two fades: a sprite's dissolve in timed steps, and the loading screen's. The screen waits
 * in a task until its bar is full and the pictures are there, then sets isStart, from which
 * frame() counts `value` up. That one number drives cloud, snow and fade, and finally destroys the
 * screen.
 */
#include "core/effects/Dissolve.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Time.h"

static const Registered<ShaderTest> testEntry("ShaderTest");
static const Registered<LoodingDissolve> loadingEntry("LoodingDissolve");

void ShaderTest::started() { dissolve(); }

Task ShaderTest::dissolve() {
    while (amount < 1) {
        co_await seconds(0.1f);
        amount += 0.05f;
        if (Sprite* sprite = object().get<Sprite>(); sprite && amount < 1) sprite->paint.dissolve = amount;
    }
}

void LoodingDissolve::started() {
    // Must come before `current` is set, or the screen would destroy itself.
    dismiss();
    current = this;
    object().moveTo(nullptr);
    object().surviveScenes();
}

void LoodingDissolve::dismiss() {
    if (current) current->object().destroy();
}

void LoodingDissolve::SetLodingSlider(float sliderValue) {
    // Later calls do nothing, so the task starts only once.
    if (isStartDissplve) return;
    slider_loding->set(sliderValue);
    if (sliderValue < 0.98f) return;
    isStartDissplve = true;
    dissolve();
}

Task LoodingDissolve::dissolve() {
    slider_loding->object().activate(false);
    co_await realSeconds(0.8f);        // behind it the next scene begins
    co_await until([] { return !Pictures::inBackground(); });  // of a battle or the cave: they are drawn behind this screen
    FowrdImg->activate(false);
    for (const Ref<Snowfall>& snow : {visualEffect_xue, visualEffect_xueXiePiao}) snow->object().activate(true);
    isStart = true;
}

void LoodingDissolve::frame() {
    constexpr float kThinCloud = 0.5f;  // opacity at first
    if (!isStart) return;
    value += Time::realDelta() * speed;
    // At speed 1 the weather is full after 0.5 s and the cloud after 1 s.
    cloud->tint.a = std::min(1.f, kThinCloud + value * 0.5f);
    weather->alpha = std::min(1.f, value / 0.5f);
    if (value >= 1.2f) object().destroy();
}

void LoodingDissolve::bend(Affine&, Paint& paint) const {
    // The screen stays whole until `value` passes 0.2.
    paint.tint.a *= clamp(1.2f - value, 0.f, 1.f);       // a plain fade: blots that grow look coarse on a whole screen
}
