#include "equipment/spirits/QLGameUI.h"
#include "core/AudioManager.h"
#include "core/pure/Global.h"
#include "engine/object/Tween.h"
#include "equipment/spirits/SpiritRules.h"

static constexpr int kStepsASecond = 50, kGameSeconds = 50;  // QiLingDongFuUI tells the player this and needScore
static constexpr int kGameSteps = kGameSeconds * kStepsASecond;
static constexpr int kStepsAPoint = kStepsASecond / 2;  // from one point to the next

static const Registered<QLPoint> point("QLPoint");
static const Registered<QLGameUI> board("QLGameUI");

static void fadeAway(Object& object, float seconds) {
    object.getOrAdd<Group>();
    fadeTo(object, 0, seconds).ease(Ease::InQuad).then([&object] { object.destroy(); });
}

float QLPoint::flytimes() const { return float(steps) / kStepsASecond; }
void QLPoint::made() { btnClick->onDown([this] { tapped(); }); }

void QLPoint::step() {
    constexpr float kRingCloses = 1.4f, kLife = 2.1f;  // s
    constexpr Colour kByScore[] = {{0.45f, 0.55f, 0.7f, 0.8f}, {0.4f, 0.9f, 0.7f, 1}, {1, 0.82f, 0.3f, 1}};
    if (!btnClick->object().active()) return;          // tapped already: it fades away
    ++steps;
    core->tint = kByScore[spirits::scoreOfTap(flytimes())];
    ring->object().setLocalScale(std::max(1.f, 2.4f - 1.4f * flytimes() / kRingCloses));
    if (flytimes() >= kLife) object().destroy();
}

void QLPoint::tapped() {
    constexpr const char* kResults[] = {"失手", "不错", "绝妙"};
    const int score = spirits::scoreOfTap(flytimes());
    btnClick->object().activate(false);
    txtResult->set(kResults[score]);
    AudioManager::PlayUISound(score ? "pickItem" : "hit_earth");
    ring->object().activate(score > 0);
    scaleTo(ring->object(), {2.4f, 2.4f}, 0.4f);
    if (score) addScore(score);
    else core->tint = {0.75f, 0.25f, 0.2f, 1}, shakePosition(object(), 0.3f, 10);
    fadeAway(object(), 0.5f);
}

void QLGameUI::play(const std::string& picture, std::function<void(bool)> over) {
    tellOver = std::move(over);
    steps = score = 0;
    for (const auto& parent : {pointParent, scoreParent}) parent->eachChild([](Object& old) { old.destroy(); });
    imgSpirit->setPicture(picture);
    txtScore->shows([this] { return std::to_string(score) + "/" + std::to_string(needScore); });
    txtSeconds->shows([this] { return "剩余" + std::to_string((kGameSteps - steps) / kStepsASecond) + "秒"; });
    sliderTimer->shows([this] { return 1 - float(steps) / kGameSteps; });
    object().activate(true);
}

void QLGameUI::step() {
    if (score >= needScore || steps >= kGameSteps) {
        object().activate(false);
        return tellOver(score >= needScore);
    }
    imgSpirit->tint.a = array->tint.a = 0.25f + 0.4f * float(score) / float(needScore);
    array->object().setLocalAngle(0.1f * float(steps));
    if (steps % kStepsAPoint == 0) spawnPoint();
    ++steps;
}

// A point keeps clear of those that are still lit, so that none hides another.
void QLGameUI::spawnPoint() {
    constexpr int kTries = 20, kLit = 4;               // about as many as live at the same time
    constexpr float kRoom = 170;                       // canvas units between two points
    Vec2 spot;
    for (int tries = 0; tries < kTries; ++tries) {
        spot = {float(Global::RDInt(-356, 356)), float(Global::RDInt(-330, 293))};
        if (std::ranges::none_of(spots, [&](Vec2 other) { return (other - spot).length() < kRoom; })) break;
    }
    spots.add(spot);
    if (spots.count() > kLit) spots.removeAt(0);
    Object& made = addCell("qlPoint", *pointParent);
    made.rename("point" + std::to_string(steps / kStepsAPoint + 1));  // a path of its own, for scripts that tap it
    made.moveToIndex(0);                               // below the others: as it flies out it must take no tap from a riper one
    made.need<QLPoint>().addScore = [this](int won) { addScore(won); };
    moveLocalTo(made, spot, 0.1f);
}

void QLGameUI::addScore(int won) {
    score += won;
    Object& added = addCell("qlPointAdd", *scoreParent);
    added.need<Text>().set("+" + std::to_string(won));
    moveLocalTo(added, {57, 1}, 0.1f);
    fadeAway(added, 0.5f);
    punchScale(imgSpirit->object(), {0.08f, 0.08f}, 0.3f);
}
