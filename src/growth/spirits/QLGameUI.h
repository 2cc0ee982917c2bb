#pragma once
#include "core/widgets/ScreenKit.h"

// The tap game of the spirit hall: points light up on a board and want a tap as their ring closes.
class QLGameUI : public Component {
public:
    Ref<Object> pointParent;
    Ref<Text> txtScore;
    Ref<Slider> sliderTimer;
    int needScore = 50;
    FIELDS(pointParent, txtScore, sliderTimer, needScore)

    void play(std::function<void(bool won)> over);     // shows it; it hides itself before it tells
    void step() override;

private:
    void spawnPoint();

    std::function<void(bool)> tellOver;
    int steps = 0, score = 0;
};
