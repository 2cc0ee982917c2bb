#include "core/widgets/InReach.h"
#include "core/widgets/Lists.h"
#include "engine/object/Scene.h"
#include "engine/ui/Pointer.h"
#include "hub/HubFeatures.h"
#include "online/web/Events.h"
#include "player/check/Walk.h"
#include "sect/Guide.h"
#include "sect/SectRules.h"
#include <chrono>

// The walk over the red dots of the home screen: one is there if and only if something waits behind its button.

namespace {

constexpr std::string_view kOpensMenu = "btnHelper", kMenu = "hleperPanel";  // where the lesser buttons lie

Object& home() {
    Object* panel = Object::findInScene("Canvas/HeroPanel");
    if (!panel) throw Failure("he is not at home");
    return *panel;
}

template <class Part>
Part* shownBelow(Object& node, const std::function<bool(Part&)>& wanted) {
    Part* found = nullptr;
    node.eachBelow<Part>([&](Part& part) { if (part.object().shown() && wanted(part)) found = &part; }, false);
    return found;
}

// Whether a red dot shows on a button.
bool isMarked(Object& button) { return shownBelow<RedDot>(button, [](RedDot&) { return true; }); }

// Home's button whose mark says that the player can break through: nothing has to wait behind it.
constexpr std::string_view kBreakthrough = "btnBreak";

// End of the path of marks that ask for a payment: home's buttons don't repeat them.
constexpr std::string_view kPaid = "btnJuanXian/Armature";

// The path of something on a screen that has a red dot or can be claimed just now; empty: nothing.
std::string waitingOn(Object& screen) {
    const auto claims = [](Button& button) {
        const bool claim = button.label.starts_with("领取") || button.label == "签到";
        return claim && button.surface == "gold" && Pointer::refusal(button).empty();
    };
    if (const RedDot* dot = shownBelow<RedDot>(screen, [](RedDot& dot) { return !dot.object().path().ends_with(kPaid); })) return dot->object().path();
    const Button* button = shownBelow<Button>(screen, claims);
    return button ? button->object().path() : "";
}

// The same, on each of its tabs too.
std::string waitingBehind(Object& screens) {
    std::string found;
    lookOnTabs(screens, 1, [&] { return found = waitingOn(screens), !found.empty(); });
    return found;
}

// A golden button that can be pressed: what the screen is for can be done.
bool isMainAction(Button& button) { return button.surface == "gold" && Pointer::refusal(button).empty(); }

// A button that leads on to another screen is a medal with a name, or stands on the card of a dungeon. This gives the medal or card,
// which bears the mark; null: another button.
Object* doorOf(Button& button) {
    Object* node = &button.object();
    if (node->name() == "btnEnter") node = node->parent();
    return node->find("plate") ? node : nullptr;
}

// The first thing that waits on the screens behind such buttons. Throws when one is marked and leads to a screen where nothing waits
// and nothing can be done.
std::string waitingBehindDoors(Object& screens) {
    std::string first;
    List<Ref<Button>> doors;
    screens.eachBelow<Button>([&](Button& button) {
        if (doorOf(button) && Pointer::refusal(button).empty()) doors.add(&button);
    }, false);
    for (const Ref<Button>& door : doors) {
        if (!door || !Pointer::refusal(*door).empty()) continue;
        const bool marked = isMarked(*doorOf(*door));
        if (!marked && !first.empty()) continue;
        const std::string path = door->object().path();
        Player::press(Pointer::spotOf(door->object()));
        Player::waitReal(1.5);
        const bool isOpen = !Pointer::refusal(*door).empty();  // a screen lies over the door now
        const std::string found = isOpen ? waitingBehind(frontWindow()->object()) : "";
        const bool isDead = isOpen && found.empty() && !shownBelow<Button>(frontWindow()->object(), isMainAction);
        if (marked && isDead) throw Failure(path + " is marked, and nothing waits behind it");
        if (first.empty()) first = found;
        Button* out = isOpen ? wayOut() : nullptr;
        if (out) out->tap();
        Player::waitReal(1);
    }
    return first;
}

// Taps a button of the home screen, and throws when its mark says other than what waits behind it.
void follow(const std::string& name) {
    constexpr float kMarksLook = 2.5f;                 // s: by then home's marks have asked what waits
    Player::run("home");
    Player::waitReal(kMarksLook);
    Object& button = nodeBelow(home(), name);
    if (button.isBelow(nodeBelow(home(), kMenu))) {
        Player::press(Pointer::spotOf(nodeBelow(home(), kOpensMenu)));
        Player::waitReal(0.5);
    }
    if (!button.shown() || !Pointer::refusal(button.need<Button>()).empty()) return;  // not open yet, or on a page that isn't shown
    const bool marked = isMarked(button);
    const std::string scene = Scene::name();
    Player::press(Pointer::spotOf(button));
    Player::waitReal(1.5);
    if (Scene::name() != scene) return;                // such as the cave or a battle, where this walk doesn't look
    Object& screens = *Object::findInScene("Canvas/uiPre");
    std::string waiting = waitingBehind(screens);
    if (name == kOpensMenu) waiting = waitingOn(nodeBelow(home(), kMenu));
    if (const std::string further = waitingBehindDoors(screens); waiting.empty()) waiting = further;
    if (marked && waiting.empty() && name != kBreakthrough) throw Failure("is marked, and nothing waits behind it");
    if (!marked && !waiting.empty()) throw Failure("has no mark, but there waits " + waiting);
}

const Feature& featureOf(std::string_view button) { return *std::ranges::find(hubFeatures(), button, &Feature::button); }

// A player who has fought for a ranking finds his score there, to be uploaded. False: there is no ranking behind that button, or he may
// not fight. The ranking of the New Year's beast, on a tab of its own, isn't tried.
bool fightForRanking(std::string_view button) {
    struct Ranking { std::string_view button, screen, end; };  // end: the command that ends the fight with a score
    constexpr Ranking kRankings[] = {{"btn51Boss", "wuyiBoss", "fall"}, {"btnOpenCopy", "copyMapPanel", "slay"},
                                     {"btnAttack", "infiPanel", "fall"}, {"btnZongMeng", "jiuJiePane", "fall"}};
    const Ranking* found = std::ranges::find(kRankings, button, &Ranking::button);
    if (found == std::end(kRankings) || !isThere(featureOf(button))) return false;
    const std::string screen(found->screen), attack = "Canvas/uiPre/" + screen + "/buttons/btnAttack";
    for (const std::string& step : {std::string("home"), "open " + screen, std::string("real 1")}) Player::run(step);
    if (!Object::findInScene(attack)->shown()) return false;
    for (const std::string& step : {"tap " + attack, std::string("real 3"), std::string("auto 2"), std::string(found->end), std::string("real 8")}) Player::run(step);
    return true;
}

void passTo(int day) {                                 // days since 1970, as in OpenEvent::lastDay
    const std::chrono::year_month_day date{std::chrono::sys_days{std::chrono::days{day}}};
    const auto text = [](auto part) { return std::to_string(unsigned(part)); };
    Player::run("date " + std::to_string(int(date.year())) + "-" + text(date.month()) + "-" + text(date.day()) + "T10:00:00");
    Player::run("home");
    Player::waitReal(1);
}

// Who had a place in an event's ranking on its last day can claim the reward on the first day of its next round, and no more on the second.
void tryNextRound(const std::string& name) {
    const Feature& event = featureOf(name);
    int day = OpenEvent::lastDay.get(event.event, 0);
    passTo(day);
    if (!fightForRanking(name)) return;
    Player::run("home");
    Player::run("open " + std::string(event.screen));
    for (const char* button : {"buttons/btnPost", "overlays/createNickNamePanel/panel/buttons/btnConfigNickName"}) {
        Player::waitReal(1);
        Player::run("tap Canvas/uiPre/" + std::string(event.screen) + "/" + button);
    }
    Player::waitReal(2);
    do passTo(++day);
    while (!isThere(event));
    follow(name);
    passTo(day + 1);
    follow(name);
}

// Joins a sect and takes the welcome of its guide: what waits after that must be marked as well.
void joinSect() {
    sect::join(1);
    sect::guide::begin();
    sect::guide::claim();
}

void tryMark(const std::string& name) {
    constexpr std::string_view kGuild = "btn_guild", kSect = "btnZongMeng";
    follow(name);
    const bool isRanked = fightForRanking(name);
    if (isRanked) follow(name);
    if (isRanked && featureOf(name).event) tryNextRound(name);
    Object* guild = name == kGuild ? Object::findInScene("Canvas/uiPre/UI_GuildInitial") : nullptr;
    if (guild && guild->shown()) foundGuild(), follow(name);
    if (name == kSect && sect::own() < 1) joinSect(), follow(name);
}

Ids allButtons() {
    Ids names;
    for (const Feature& feature : hubFeatures()) names.add(std::string(feature.button));
    return names;
}

const Walks walks{{"mark", allButtons, tryMark, {"expected 20", "rich"}}};

}  // namespace
