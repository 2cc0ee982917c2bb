#pragma once
#include "core/widgets/ScreenKit.h"

// The tap game of the spirit hall: points fly out from the spirit and want a tap as their ring closes.
class QLGameUI : public Component {
public:
    Ref<Object> pointParent, scoreParent;
    Ref<Image> imgSpirit, array;                       // both grow brighter with the score
    Ref<Text> txtScore, txtSeconds;
    Ref<Slider> sliderTimer;
    int needScore = 50;
    FIELDS(pointParent, scoreParent, imgSpirit, array, txtScore, txtSeconds, sliderTimer, needScore)

    void play(const std::string& picture, std::function<void(bool won)> over);  // shows it; it hides itself before it tells
    void step() override;

private:
    void spawnPoint();
    void addScore(int won);

    std::function<void(bool)> tellOver;
    List<Vec2> spots;                                  // of the last points
    int steps = 0, score = 0;
};

// One point. Its core is gold while a tap scores 2, jade while it scores 1.
class QLPoint : public Component {
public:
    Ref<Button> btnClick;
    Ref<Image> ring, core;
    Ref<Text> txtResult;
    FIELDS(btnClick, ring, core, txtResult)

    std::function<void(int)> addScore;
    float flytimes() const;                            // its age in seconds

    void made() override;
    void step() override;

private:
    void tapped();
    int steps = 0;
};
