#pragma once
#include "cave/fishing/FishingRules.h"
#include "cave/screens/CavePanel.h"

// One cast: the wait for a bite, then the struggle. Nothing is paid before it ends.
class diaoYuPanel : public Component {
public:
    Ref<Object> waitPanel, hookedPanel;
    Ref<Text> text_waitTip, text_advice;
    Ref<Button> btnLaXian;                             // held to pull
    Ref<Slider> sliderNaijiu;                          // the strain
    Ref<Image> yu, img_target;                         // the fish on the bar; the item that it will give
    Ref<Image> imgRod, imgWater, imgAlarm;             // imgWater: the float, or the fish's splash
    Ref<Object> point1, point2;                        // the rod's tip, released and pulled
    Ref<Object> armature;                              // the line: a chain of strokes
    FIELDS(waitPanel, hookedPanel, text_waitTip, text_advice, btnLaXian, sliderNaijiu, yu, img_target, imgRod, imgWater, imgAlarm, point1, point2, armature)

    void WaitTimeToFish(std::function<void()> endAc);  // casts: shows the panel, which at the end hides itself and calls endAc
    const cave::Struggle* hooked() const { return struggle ? &*struggle : nullptr; }  // null: no fish on the hook

    void made() override;
    void frame() override;
    void hidden() override;

private:
    void showWaiting(float seconds);                   // since the cast
    void HookedFish();
    void fight(float seconds);
    void showStruggle();
    void showTackle(bool pulled, Vec2 hook, float slack, Colour colour);  // rod and line
    void finish(cave::Struggle::Outcome outcome);

    std::optional<cave::Struggle> struggle;
    std::function<void()> endAction;
    double castAt = 0, lastFrame = 0;                  // real time
    double diaoYuWaitTime = 0;                         // seconds from the cast to the bite
    double startYuJingTick = 0;                        // real time of the last warning
};
