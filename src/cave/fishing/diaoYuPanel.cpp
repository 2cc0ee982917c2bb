/*
 * Plays one cast from the throw to its end. WaitTimeToFish starts the clock, and frame() shows the
 * float until the wait is over, then HookedFish draws a fish and creates the struggle. From then
 * on each frame passes its time and the state of the pull button to the struggle and draws the
 * result, until finish books it. Whether a struggle exists tells the two phases apart, and
 * hidden() drops it. The callback given at the start is called at the end of a cast, whether or
 * not a fish took the bait.
 */
#include "cave/fishing/diaoYuPanel.h"
#include "config/Items.h"
#include "core/AudioManager.h"
#include "state/GameRuning.h"

using Outcome = cave::Struggle::Outcome;

static const Registered<diaoYuPanel> entry("diaoYuPanel");

namespace {

constexpr int kStrokes = 16;                           // short ones, which make up the line
constexpr int kEvents = 1, kMood = 2;                  // channels of sound: what happens, and the fish's mood below it
constexpr bool kOnce = false, kOnAndOn = true;
constexpr float kTaut = 0.8f;                          // the strain from which the line shows that it will break
constexpr Vec2 kAtTheJetty{-290, -150}, kInTheReeds{430, -70};  // where the fish is caught, and where it escapes

Vec2 getBetweenPoint(Vec2 start, Vec2 end, float percent) { return start + (end - start) * percent; }
float wave(double speed) { return float(std::sin(Time::real() * speed)); }

}  // namespace

void diaoYuPanel::made() {
    // The strokes are made once; showTackle moves these same ones in each frame and needs just
    // this number to reach the hook.
    for (int i = 0; i < kStrokes; ++i) addCell("lineStroke", *armature);
    btnLaXian->onDown([] { AudioManager::playUISound("laxian", kOnAndOn, kEvents); });
    btnLaXian->onUp([this] { if (struggle) AudioManager::playUISound("fangxian", kOnAndOn, kEvents); });  // not as the panel closes
}

void diaoYuPanel::hidden() {
    struggle.reset();
    AudioManager::StopNormalAudioSource(kEvents);
    AudioManager::StopNormalAudioSource(kMood);
}

void diaoYuPanel::WaitTimeToFish(std::function<void()> endAc) {
    endAction = std::move(endAc);
    // Both clocks start anew, or the first frame would count the time since the last cast.
    castAt = lastFrame = Time::real();
    diaoYuWaitTime = cave::secondsToBite(model().data.yuerItemId);
    object().activate(true);
    waitPanel->activate(true), hookedPanel->activate(false);
    imgWater->setPicture("img_dongfu_diaoyu_piao");
    // A struggle scales this picture, so it must be set back for the float.
    imgWater->object().setLocalScale(1);
    showWaiting(0);
    AudioManager::playUISound("gouLuoShui", kOnce, kEvents);
}

void diaoYuPanel::frame() {
    constexpr double kLongestFrame = 0.1;              // a hitch breaks no line
    // exchange stores the new time and gives back the old one, so each frame measures from the one
    // before.
    const double now = Time::real(), passed = now - std::exchange(lastFrame, now);
    // A hitch of 2 s counts as 0.1 s in the fight. The wait goes by the clock and is not
    // shortened.
    if (struggle) fight(float(std::min(passed, kLongestFrame)));
    else if (now - castAt >= diaoYuWaitTime) HookedFish();
    else showWaiting(float(now - castAt));
}

// The float flies out, rocks, and twitches in the last second.
void diaoYuPanel::showWaiting(float seconds) {
    constexpr float kFlight = 0.5f;
    const float flown = std::min(1.f, seconds / kFlight), rocking = seconds > diaoYuWaitTime - 1 ? 6 * wave(22) : 2 * wave(3);
    const Vec2 spot = getBetweenPoint(kAtTheJetty, kInTheReeds, 0.57f);
    // One dot more every half second, from none to six, then from none again: at 3.5 s the count
    // is 7 % 7 = 0.
    text_waitTip->set("等待鱼儿上钩" + std::string(size_t(seconds * 2) % 7, '.'));
    // The added height is 0 at both ends of the flight and 125 in its middle. flown also serves as
    // the slack, so the line sags as the float lands.
    showTackle(false, getBetweenPoint(point1->localPosition(), spot, flown) + Vec2{0, 500 * flown * (1 - flown) + rocking}, flown, kWhite);
}

void diaoYuPanel::HookedFish() {
    const PlayerData& data = model().data;
    // A testFishId above 0 sets the fish. Otherwise it is drawn only now, so day or night counts
    // at the bite, not at the throw.
    const fishs* fish = game.testFishId > 0 ? SD::fisheDic.find(game.testFishId)
                                            : cave::drawFish(SD::fishPoolDic.at(data.diaoyuPlaceId), model().isNight(), data.yuerItemId);
    // No struggle has begun, so no bait is used up; the cast just ends.
    if (!fish) return showTips("此时此地没有鱼肯吃这种饵"), object().activate(false), endAction();
    // Struggle has reference members and cannot be assigned, so it is built in place.
    struggle.emplace(*fish, SD::robDic.at(data.yuganRodId));
    img_target->setPicture(itemRow(fish->item).icon);
    partOf<Image>(*hookedPanel, "prey").setPicture("tile_" + std::to_string(itemRow(fish->item).colorlevel));
    imgWater->setPicture("img_dongfu_diaoyu_lang");
    waitPanel->activate(false), hookedPanel->activate(true);
    AudioManager::playUISound("gouLuoShui", kOnce, kEvents);
    showStruggle();
}

void diaoYuPanel::fight(float seconds) {
    // Kept from before the step, since only a change of mood or a higher warning starts a sound.
    const bool wasFrenzied = struggle->kuangbao;
    const int warned = struggle->warnings;
    // Nothing may follow finish here: it closes the panel, and the struggle that showStruggle
    // reads is gone.
    if (const Outcome outcome = struggle->advance(seconds, btnLaXian->held()); outcome != Outcome::Open) return finish(outcome);
    if (struggle->warnings > warned) startYuJingTick = Time::real(), AudioManager::playUISound("yujing", kOnce, kEvents);
    if (struggle->kuangbao != wasFrenzied) AudioManager::playUISound(wasFrenzied ? "yufangsong" : "yukuangbao", kOnAndOn, kMood);
    showStruggle();
}

void diaoYuPanel::showStruggle() {
    constexpr float realDistance = 897.82f;            // length of the bar in pixels
    const bool frenzied = struggle->kuangbao, flashes = Time::real() - startYuJingTick < 0.1, pulled = btnLaXian->held();
    const bool taut = struggle->strain >= kTaut;
    // The middle of the bar is 0, so a distance of 0.5 stands there and 1 stands 448.91 to the
    // right.
    yu->object().setLocalPosition({(struggle->distance - 0.5f) * realDistance, frenzied ? 5 * wave(60) : 0});
    yu->setPicture(flashes ? "img_dongfu_diaoyu_yu_3" : frenzied ? "img_dongfu_diaoyu_yu_2" : "img_dongfu_diaoyu_yu_1");
    sliderNaijiu->set(struggle->strain);
    sliderNaijiu->look = taut ? "red" : "gold";
    // A line about to break comes first, as it calls for letting go in either mood.
    text_advice->set(taut ? "<color=#FF9C80>线要断了，快松手！</color>" : frenzied ? "<color=#FF9C80>鱼在挣扎，松手放线！</color>"
                     : struggle->warnings > 0 ? "鱼要发力了……" : "鱼儿安静，按住拉线");

    const Vec2 swims = frenzied ? Vec2{14 * wave(19), 7 * wave(27)} : Vec2{5 * wave(2), 3 * wave(4)};
    const Vec2 hook = getBetweenPoint(kAtTheJetty, kInTheReeds, struggle->distance) + swims;
    // Shrinks with the distance, as if seen from the jetty: a calm fish has 1.125 at 0 and 0.675
    // at 1.
    imgWater->object().setLocalScale((1.25f - 0.5f * struggle->distance) * (frenzied ? 1.35f + 0.12f * wave(24) : 0.9f));
    imgAlarm->object().activate(struggle->warnings > 0);
    imgAlarm->object().setLocalPosition(hook + Vec2{0, 120});
    imgAlarm->object().setLocalScale(0.6f + 0.2f * float(struggle->warnings) + (flashes ? 0.3f : 0));
    // A taut line trembles about the straight, a pulled one sags a little and a loose one a lot.
    // Its colour goes from white to red with the strain.
    showTackle(pulled, hook, taut ? 0.06f * wave(70) : pulled ? 0.1f : 0.7f, {1, 1 - 0.7f * struggle->strain, 1 - 0.8f * struggle->strain, 1});
}

// The line hangs from the rod's tip to the hook; with a slack of 0 it is straight.
void diaoYuPanel::showTackle(bool pulled, Vec2 hook, float slack, Colour colour) {
    imgRod->setPicture(pulled ? "img_dongfu_diaoyu_gan_la" : "img_dongfu_diaoyu_gan_song");
    imgWater->object().setLocalPosition(hook);
    const Vec2 tip = (pulled ? point2 : point1)->localPosition();
    const auto along = [&](int stroke) {
        const float k = float(stroke) / kStrokes;
        // k * (1 - k) is 0 at the tip and at the hook, so both ends stay fixed; a slack of 0.7
        // hangs 45.5 low in the middle.
        return getBetweenPoint(tip, hook, k) - Vec2{0, 260 * slack * k * (1 - k)};
    };
    int index = 0;
    armature->eachChild([&](Object& stroke) {
        // The end of one stroke is the start of the next; index is raised between the two calls.
        const Vec2 from = along(index), way = along(++index) - from;
        stroke.setLocalPosition(from), stroke.setLocalAngle(way.degrees());
        // Half a pixel more than the gap lets neighbouring strokes overlap at the bends.
        setSize(stroke, {way.length() + 0.5f, 2.5f});
        stroke.need<Image>().tint = colour;
    });
}

void diaoYuPanel::finish(Outcome outcome) {
    // Refers to the row in the fish table, not to a part of the struggle, so it can still be used
    // once the panel is hidden.
    const fishs& fish = struggle->fs;
    outcome == Outcome::Caught ? cave::landFish(model().data, fish) : cave::loseFish(model().data);
    model().SavePlayerData();
    model().storeChanged.raise();
    object().activate(false);
    endAction();
    if (outcome == Outcome::Escaped) return showTips("鱼已经跑走");
    // The sound starts after the panel is hidden, because hidden() stops this channel.
    if (outcome == Outcome::LineBroke) return showTips("鱼线断了"), AudioManager::playUISound("duanxian", kOnce, kEvents);
    const Item& item = itemRow(fish.item);
    showReveal({.title = "捕鱼成功", .quality = item.colorlevel, .picture = item.icon, .caption = "获得物品" + item.name + " X 1"});
}
