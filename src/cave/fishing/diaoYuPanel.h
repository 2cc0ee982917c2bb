#pragma once
#include "cave/fishing/FishingRules.h"
#include "cave/screens/CavePanel.h"

// One cast: the wait for a bite, then the struggle. Nothing is paid before it ends.
class diaoYuPanel : public Component {
public:
    Ref<Object> hookedPanel;
    Ref<Text> text_waitTip;
    Ref<Button> btnLaXian;                             // held to pull
    Ref<Slider> sliderNaijiu;                          // the strain
    Ref<Image> yu, img_target, imgRod;                 // yu: the fish on the bar
    FIELDS(hookedPanel, text_waitTip, btnLaXian, sliderNaijiu, yu, img_target, imgRod)

    void WaitTimeToFish(std::function<void()> endAc);  // shows it; it hides itself before the end action

    void made() override;
    void frame() override;
    void hidden() override;

private:
    void HookedFish();
    void fight(float seconds);
    void showStruggle();
    void finish(cave::Struggle::Outcome outcome);
    void end();

    std::optional<cave::Struggle> struggle;
    std::function<void()> endAction;
    double castAt = 0, biteAt = 0, lastFrame = 0, warnedAt = 0;  // real time
};
