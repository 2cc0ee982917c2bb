#include "hub/GuideHand.h"
#include "core/widgets/InReach.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "growth/cultivation/Cultivation.h"
#include "hub/HubCells.h"
#include "hub/YinDao.h"
#include "hub/heroUI.h"
#include "hub/selcetStageUI.h"
#include "sect/Guide.h"

static const Registered<GuideHand> entry("GuideHand");

static constexpr double kEvery = 0.2;                  // s from one look to the next

GuideHand* GuideHand::current() {
    Object* node = Object::findInScene("Canvas/guideHand");
    return node ? node->get<GuideHand>() : nullptr;
}

void GuideHand::lead(std::string_view wanted) {
    asked = true;
    way = wanted;
    if (Button* first = dynamic_cast<Button*>(inReach(text::split(way, ',')[0]))) first->tap();
}

int GuideHand::wantedStage() const { return stageWith(nextLead(!asked).herbs); }

void GuideHand::shown() { looksAt = Time::real() + kEvery; }  // by then home is laid out

void GuideHand::look() {
    constexpr float kMargin = 20;                      // beside the words
    constexpr float kBeside = 32, kLower = 20;         // from the hand to their plate
    const heroUI* home = heroUI::current();
    target = home && home->object().shown() ? nextStep() : nullptr;
    hand->object().activate(bool(target));
    Text& words = says->object().find("words")->need<Text>();
    words.set(first);
    setSize(says->object(), {words.measured().x + 2 * kMargin, sizeOf(says->object()).y});
    for (const Vec2 other : {Vec2{1, 1}, {1, -1}, {-1, 1}, {-1, -1}, {1, 1}}) {  // where every side hides words, the first one again
        turn = other;
        stand();
        if (!hidesWords()) break;
    }
    bool free = false;
    for (const Vec2 other : {Vec2{kBeside, kBeside}, {-kBeside, kBeside}, {kBeside, kLower}, {-kBeside, kLower}}) {
        if (free || !target) break;
        wordsAt = other;
        stand();
        free = wordsLieFree();
    }
    says->object().activate(free && !first.empty());
}

// In real time: the game stands still while somebody talks, and then the hand has to vanish, too.
void GuideHand::frame() {
    if (Time::real() >= looksAt || (target && !canBePressed(*target))) looksAt = Time::real() + kEvery, look();
    stand();
}

// The last control of the way that is in reach. After the last one of all, the way out of the screens that it led into.
Control* GuideHand::nextStep() {
    first = {};
    const Lead lead = nextLead(!asked);
    const std::string_view next = lead.way;
    for (const char* offer : {"task_ui btnGo", "task_ui btn"})  // the guide's window: the way to the task, or its reward
        if (Control* control = inReach(offer)) return control;
    const Control* window = frontWindow();
    // He goes on before he fetches a reward. While the light of a breakthrough plays, its button is gone, and the hand with it.
    if (canBreak() && window && isNamed(window->object(), "breakPanel")) return inReach("breakPanel btnBreak");
    if (next.empty() && !window) way = {};             // he is home again
    if (next.empty() && way.empty()) return nullptr;
    if (Control* unlocked = inReach("ZMPanel opens")) return unlocked;  // a building of the sect
    if (Control* service = sect::guide::nextTap()) return service;
    bool begins = false;
    if (Control* control = next.empty() ? nullptr : lastInReach(next, &begins)) {
        if (begins) way = next;
        else if (way.find(next) == way.npos) way += "," + std::string(next);  // he came by himself, or the task has changed
        first = lead.first;
        // Past home he is on the map of stages, if he needs herbs: there the words tell of the stage that he looks at.
        if (!begins) first = lead.herbs.empty() ? "" : herbsAt(control->object().needAbove<selcetStageUI>().curLookStageID, lead.herbs);
        return control;
    }
    const List<std::string> taken = text::split(way, ',');
    for (int i = taken.count() - 1; i > 0; --i) {      // the first is at home
        const std::string screen = taken[i].substr(0, taken[i].find(' ') + 1);  // of "SCREEN CONTROL", with the blank
        if (next.find(screen) != next.npos) continue;  // he is on the right screen, which is busy just now
        if (Control* close = inReach(screen + "btnClose")) return close;
    }
    if (way.find("HeroPanel list") != way.npos)        // of heroes or treasures, which stay open once one is chosen
        for (const char* out : {"allHeroPanel btnSelectHero", "HeroPanel btnCloseSelectSkillUI"})
            if (Control* control = inReach(out)) return control;
    return nullptr;
}

static Rect inner(const Rect& all, float margin) { return {all.x + margin, all.y + margin, all.width - 2 * margin, all.height - 2 * margin}; }

bool GuideHand::hidesWords() const {
    constexpr float kSwings = 6;       // at most, up and down, by Beckon; across it swings further, and may touch words in passing
    if (!target) return false;
    const Rect picture = inner(rectOf(*hand->object().find("hand")), -kSwings);
    const Control* window = frontWindow();
    bool hides = false;
    (window ? window->object() : *object().parent()).eachBelow<Text>([&](Text& text) {
        const bool isOther = !text.object().isBelow(target->object()) && !text.object().isBelow(object());
        hides |= isOther && !text.text.empty() && text.ink().overlaps(picture);
    }, false);                         // only what is shown
    return hides;
}

bool GuideHand::wordsLieFree() const {
    constexpr float kMayTouch = 20;
    Object& canvas = *object().parent();
    const Rect plate = rectOf(says->object());
    if (std::abs(plate.centre().x) + plate.width / 2 > sizeOf(canvas).x / 2) return false;
    const Rect words = inner(plate, kMayTouch);
    bool free = true;
    canvas.eachBelow<Button>([&](Button& button) { free &= &button == &*target || !rectOf(button.object()).overlaps(words); }, false);
    return free;
}

// The hand comes from the side of the screen's middle, with its finger well on the control; to a control near the middle it
// comes from the left. `turn` takes it to another side, where it would hide words.
void GuideHand::stand() {
    if (!target) return;
    constexpr float kInside = 40;      // from the control's edge in to the finger,
    constexpr float kLeast = 0.35f;    // but at least this share of the way from the control's middle to its edge
    constexpr float kPicture = 120, kAboutMiddle = 100;
    constexpr Vec2 kFinger{28, 24};    // from the finger's tip to the middle of the hand's picture
    const Rect place = rectOf(target->object());
    const bool isBuilding = std::min(place.width, place.height) > kPicture;  // its picture leaves wide edges empty
    const auto reach = [=](float length) { return isBuilding ? length / 2 * kLeast : std::max(length / 2 * kLeast, length / 2 - kInside); };
    const Vec2 middle = place.centre(), side = Vec2{middle.x > -kAboutMiddle ? -1.f : 1.f, middle.y > 0 ? -1.f : 1.f} * turn;
    object().setLocalPosition(middle + side * (Vec2{reach(place.width), reach(place.height)} + kFinger));
    hand->way = side * Vec2{-1, -0.5f};
    hand->object().find("hand")->setLocalScale({-side.x, side.y});
    says->object().setLocalPosition(side * (wordsAt + Vec2{std::copysign(sizeOf(says->object()).x / 2, wordsAt.x), 0}));
}
