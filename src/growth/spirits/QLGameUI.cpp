/*
 * Runs a tap game against the clock: play resets the board, and step then counts the time, lights
 * points and ends the game when the score or the time is reached. A QLPoint counts its own steps
 * and reports the score of a tap through addScore, which adds to the board's score. Time is
 * measured in steps, so rates and lengths depend on kStepsASecond matching the real pace of step.
 */
#include "growth/spirits/QLGameUI.h"
#include "core/pure/Global.h"
#include "growth/spirits/SpiritRules.h"

namespace {

// In numbers: 2500 steps for a game of 50 seconds, and a new point each 25 steps, which makes 100
// points if the score doesn't end it sooner.
constexpr int kStepsASecond = 50, kGameSteps = 50 * kStepsASecond, kStepsAPoint = kStepsASecond / 2;

// One point. Its core is gold while a tap scores 2, jade while it scores 1.
struct QLPoint : Component {
    Ref<Button> btnClick;
    Ref<Image> ring, core;
    Ref<Text> txtAdd;
    FIELDS(btnClick, ring, core, txtAdd)

    std::function<void(int)> addScore;
    // Steps since the point was lit, and the step of the tap; -1 stands for no tap, since 0 is a
    // step too.
    int steps = 0, tappedAt = -1;

    float flytimes() const { return float(steps) / kStepsASecond; }
    void made() override { btnClick->onDown([this] { tapped(); }); }

    void tapped() {
        const int score = spirits::scoreOfTap(flytimes());
        tappedAt = steps;
        // With the button gone a point can't score twice. The point itself stays, so that its core
        // can fade and the words be read.
        btnClick->object().activate(false);
        ring->object().activate(false);
        txtAdd->set(score ? "+" + std::to_string(score) : "失手");
        addScore(score);
    }

    void step() override {
        constexpr float kRingCloses = 1.4f, kLife = 2.1f, kFade = 0.5f;
        ++steps;
        if (tappedAt >= 0) {
            // Runs from 0 to 1 in half a second: 10 steps after the tap it is 0.4, so the core has
            // grown to 1.4 and its opacity fallen to 0.6.
            const float gone = float(steps - tappedAt) / kStepsASecond / kFade;
            core->object().setLocalScale(1 + gone);
            core->tint.a = std::max(0.f, 1 - gone);
            if (gone >= 1) object().destroy();
            // Keeps a fading core from getting its colour and full opacity back from the lines
            // below.
            return;
        }
        // Indexed by the score a tap would bring now, so scoreOfTap must stay within 0 to 2.
        const Colour byScore[] = {{0.45f, 0.55f, 0.7f, 0.8f}, {0.4f, 0.9f, 0.7f, 1}, {1, 0.82f, 0.3f, 1}};
        core->tint = byScore[spirits::scoreOfTap(flytimes())];
        // Shrinks from 2.4 to the core's size in 1.4 seconds, passing 1.7 at half that time; then
        // std::max holds it at 1 until the point goes out.
        ring->object().setLocalScale(std::max(1.f, 2.4f - 1.4f * flytimes() / kRingCloses));
        if (flytimes() >= kLife) object().destroy();
    }
};

const Registered<QLPoint> point("QLPoint");
const Registered<QLGameUI> board("QLGameUI");

}  // namespace

void QLGameUI::play(std::function<void(bool)> over) {
    tellOver = std::move(over);
    steps = score = 0;
    // Points may be left from a game that ended while they were lit.
    pointParent->eachChild([](Object& old) { old.destroy(); });
    txtScore->shows([this] { return std::to_string(score) + "/" + std::to_string(needScore); });
    sliderTimer->shows([this] { return 1 - float(steps) / kGameSteps; });
    object().activate(true);
}

void QLGameUI::step() {
    // Tested before the step is counted. Reaching the score wins even when the time runs out at
    // the same step.
    if (score >= needScore || steps >= kGameSteps) {
        object().activate(false);
        return tellOver(score >= needScore);
    }
    if (steps % kStepsAPoint == 0) spawnPoint();
    ++steps;
}

void QLGameUI::spawnPoint() {
    Object& made = addCell("qlPoint", *pointParent);
    made.rename("point" + std::to_string(steps / kStepsAPoint + 1));
    // A point keeps clear of those that are lit, so that none hides another.
    constexpr int kTries = 20;
    constexpr float kRoom = 150;
    // Starts as crowded so that a first place is drawn. After 20 tries the last place is kept,
    // crowded or not, so a full board can't hold up the game.
    for (int tries = 0, crowded = 1; crowded && tries < kTries; ++tries) {
        made.setLocalPosition({float(Global::RDInt(-356, 356)), float(Global::RDInt(-330, 293))});
        crowded = 0;
        // The new point is a child already and must not count itself. A tapped point that is still
        // fading does count.
        pointParent->eachChild([&](Object& other) { crowded += &other != &made && (other.localPosition() - made.localPosition()).length() < kRoom; });
    }
    made.need<QLPoint>().addScore = [this](int won) { score += won; };
}
