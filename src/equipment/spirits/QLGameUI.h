#pragma once
#include "core/widgets/ScreenKit.h"

// The tap game of the spirit hall: points fly out from the spirit and want a tap as their ring closes.
class QLGameUI : public Component {
public:
    Ref<Object> pointParent, scoreParent;              // hold the points; the "+2" of each tap
    Ref<Image> imgSpirit, array;                       // both grow brighter with the score
    Ref<Text> txtScore, txtSeconds;
    Ref<Slider> sliderTimer;
    int needScore = 50;                                // wins the game
    FIELDS(pointParent, scoreParent, imgSpirit, array, txtScore, txtSeconds, sliderTimer, needScore)

    // Shows the game with the spirit's picture, and begins it. `over` is called at its end, once the game has hidden itself.
    void play(const std::string& picture, std::function<void(bool won)> over);
    void step() override;

private:
    void spawnPoint();
    void addScore(int won);

    std::function<void(bool)> tellOver;
    List<Vec2> spots;                                  // where the last points went, also those of the game before
    int steps = 0, score = 0;                          // steps: since the game began, 50 a second
};

// One point. Its core is gold while a tap scores 2, jade while it scores 1.
class QLPoint : public Component {
public:
    Ref<Button> btnClick;
    Ref<Image> ring, core;
    Ref<Text> txtResult;
    FIELDS(btnClick, ring, core, txtResult)

    std::function<void(int)> addScore;                 // called with the score of a good tap
    float flytimes() const;                            // its age in seconds

    void made() override;
    void step() override;

private:
    void tapped();
    int steps = 0;                                     // its age, 50 a second
};
