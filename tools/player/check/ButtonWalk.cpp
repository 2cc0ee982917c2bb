#include "battle/flow/FightCtrl.h"
#include "cave/ModelDongFu.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/SceneController.h"
#include "core/widgets/Features.h"
#include "core/widgets/Pickers.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/object/Scene.h"
#include "engine/object/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Pointer.h"
#include "growth/alchemy/Alchemy.h"
#include "growth/alchemy/Pills.h"
#include "hub/HubFeatures.h"
#include "player/check/AllBundles.h"
#include "player/check/Flaws.h"
#include "player/check/Sight.h"
#include "player/check/Walk.h"
#include "state/Cloud.h"
#include "state/Saves.h"
#include "state/service/Adverts.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/StageRules.h"

// The walk into screens: their tabs, dialogs and inner pages, by every button that a few taps lead to.

namespace {

using Taps = List<std::string>;

// A start of the walk that isn't simply an opened screen.
struct Place {
    const char* name;
    void (*enter)();                   // leads there from home
    const char* within;                // only buttons whose path begins so are tapped, beside the yes of a question
};

// Opens the furnace while a batch of pills is being made.
void openBusyFurnace() {
    if (game.danyaoSys.Making.empty()) {
        const make& recipe = *recipesOf(kInstantPill).front();
        game.danyaoSys.Making[1] = {.danfangid = recipe.id, .startMakeTime = Clock::utcNow(), .danyaoNum = kLargestBatch};
        saveData();
    }
    Player::run("open lianDanPanel");
}

// Taps a lumber yard in the cave, whose store has no room for more wood: the buttons for it show.
void enterFullCave() {
    constexpr int kYard = 12, kWood = 1002;            // row of the building; item
    SceneController::GoToSceneByName("0");
    Player::waitReal(4);
    if (model().getBuildNum(cave::kHall) < 1) Player::run("build " + std::to_string(cave::kHall) + " 0 6");
    if (model().getBuildNum(kYard) < 1) Player::run("build " + std::to_string(kYard) + " 7 -4");
    model().ResourceChange({{kWood, std::max(0, model().storelimitLeft(kWood))}}, true);
    Player::run("visit " + std::to_string(kYard));
    Player::waitReal(0.5);
    wayOut()->tap();                   // closes the yard's own panel, which `visit` opens, too
    Player::waitReal(0.5);
}

const Place kPlaces[] = {
    {"home", [] {}, "Stage/Canvas/HeroPanel/"},
    {"battle", [] { Player::run("dummies"), Player::waitReal(1); }, ""},
    {"perks", [] { Player::run("fight 1"), Player::run("levelup 1"), Player::waitReal(2); }, ""},
    {"chest", [] { Player::run("fight 1"), Player::run("chest"), Player::waitReal(3); }, ""},
    {"won", [] { Player::run("fight 1"), Player::run("end won"), Player::waitReal(3); }, ""},
    {"lost", [] { Player::run("fight 1"), Player::run("end lost"), Player::waitReal(3); }, ""},
    {"furnace", openBusyFurnace, "Stage/Canvas/uiPre/lianDanPanel/panel/"},
    {"cave", [] { SceneController::GoToSceneByName("0"), Player::waitReal(4); }, ""},
    {"fullStore", enterFullCave, "0/Canvas/HeroPanel/insideMapUiPrefab/interactivePanel/"},
};

// Buttons that are rightly without an effect that can be seen.
const std::set<std::string> kIdle{
    "Stage/Canvas/uiPre/UI_RoomPrefab/panel/FindRoom/Update",  // finds the same rooms again
    "Stage/Canvas/uiPre/newYear2026Panel/overlays/extras/pages/contnentFight/cell1/card",  // chosen, while the others are locked
    "0/Canvas/uiPre/UI_SelectFishPlace/setup/sheet/places/cell1",  // chosen, while the others are locked
};

// The buttons that can be pressed now, by path. Cells of a list share theirs, and the first stands for all; further tabs get a "+" each.
Dict<std::string, Button*> pressable() {
    Dict<std::string, Button*> found;
    Object::findInScene("Canvas")->eachBelow<Button>([&](Button& button) {
        if (!Pointer::refusal(button).empty()) return;
        std::string path = button.object().path();
        while (found.has(path) && button.object().parent()->get<TabBar>()) path += "+";
        if (!found.has(path)) found.set(path, &button);
    }, false);
    return found;
}

// Goes home, and closes what opens there by itself, such as the screen that led to a battle. A battle can only be left once it is loaded.
void goHome() {
    constexpr int kMostTaps = 20;
    constexpr double kLongestLoad = 10;                // s
    for (const double end = Time::real() + kLongestLoad; game.fightCtrl && !game.fightCtrl->inited && Time::real() < end;) Player::frame();
    Player::run("home");
    for (int taps = 0; taps < kMostTaps; ++taps) {
        Object* fight = Object::findInScene("Canvas/HeroPanel/fight/btnAttack");
        if (fight && Pointer::refusal(fight->need<Button>()).empty()) return;
        if (const Button* button = wayOut()) Player::press(Pointer::spotOf(button->object()));
        Player::waitReal(0.3);
    }
    throw Failure("something lies over the home screen");
}

bool tipShows() {
    const Object* tip = Object::findInScene("Canvas/TipsPanel");
    return (tip && tip->shown()) || Object::findInScene("Canvas")->findBelow("tipsBarPrefab");
}

// Whether a tap on the button changes what is seen.
bool tapShows(const Button& button) {
    constexpr double kMoment = 0.1;                    // s: shows what moves by itself
    const std::string scene = Scene::name();
    if (Object* tip = Object::findInScene("Canvas/TipsPanel")) tip->activate(false);  // the last one may say just what this tap will
    const Sight earlier;
    Player::waitReal(kMoment);
    const Sight before;
    Player::press(Pointer::spotOf(button.object()));
    Player::waitReal(0.5);
    return Scene::name() != scene || Sight().changedSince(before, earlier);
}

// The same with a second try: what the tap changes may have moved by itself just before, such as a count, and then wasn't looked at.
bool answers(const Button& button) {
    const std::string path = button.object().path();
    if (tapShows(button)) return true;
    const Button* still = pressable().get(path, nullptr);
    return !still || tapShows(*still);
}

std::string screenInFront() {          // empty: the home screen
    std::string name;
    Object::findInScene("Canvas/uiPre")->eachChild([&](Object& screen) { if (screen.shown()) name = screen.name(); });
    return name;
}

// Home has a button for that screen, and doesn't show it yet.
bool isClosed(const std::string& screen) {
    return std::ranges::any_of(hubFeatures(), [&](const Feature& one) { return one.screen == screen && !screen.empty() && one.there && !one.there(game); });
}

// After a tap that led into another scene. A battle must lead back to the screen `from` where it began; one of the road may lead
// home. Empty: it does, or it was no battle.
std::string lostWayBack(const std::string& from) {
    constexpr double kLongestLoad = 10;                // s
    for (const double end = Time::real() + kLongestLoad; Time::real() < end && !(game.fightCtrl && game.fightCtrl->inited);) Player::frame();
    if (!game.fightCtrl || game.selectStageID <= kLastStage) return {};
    SceneController::leaveBattle();
    Player::waitReal(3);
    const std::string now = screenInFront();
    return now == from ? "" : "leads into a battle that began in \"" + from + "\" and comes back to \"" + now + "\"";
}

// What looks wrong after a tap on `path`; empty: nothing. A second look counts, as a screen that grows in is small at first.
std::string flawBehind(const std::string& path) {
    if (flawsOnScreen().empty()) return {};
    Player::waitReal(1);
    const List<std::string> flaws = flawsOnScreen();
    return flaws.empty() ? "" : path + " leads to " + flaws[0];
}

// The path without its digits: cells and tabs of one list are of one kind.
std::string kindOf(std::string path) {
    std::erase_if(path, [](char c) { return c >= '0' && c <= '9'; });
    return path;
}

// Whether a button did nothing because it is the open tab or the chosen cell. A chosen cell answers again once another of its
// kind was tapped.
bool wasChosen(const std::string& path) {
    const Button* button = pressable().get(path, nullptr);
    if (!button) return false;
    if (const TabBar* tabs = button->object().parent()->get<TabBar>()) return button->object().name() == "tab" + std::to_string(tabs->chosen() + 1);
    for (const auto& [other, one] : pressable()) {
        if (other == path || kindOf(other) != kindOf(path)) continue;
        Player::press(Pointer::spotOf(one->object()));
        Player::waitReal(0.5);
        const Button* left = pressable().get(path, nullptr);
        return left && answers(*left);
    }
    return false;
}

// Adverts that are over as soon as they begin.
struct ShortAdverts : RewardedAdverts {
    void load() override { loaded = true; }
    void show() override { loaded = false, earned = true; }
};

// A button tells that it begins an advert: by its words, or by the picture of a film or voucher.
bool saysAdvert(const Button& button) {
    bool says = button.label.find("广告") != std::string::npos;
    button.object().eachBelow<Image>([&](Image& image) { says |= image.type().name == "AdvertTicket"; }, false);
    return says;
}

int tipsLike(const std::string& beginning) {
    int count = 0;
    Log::each([&](const Log::Line& line) { count += line.text.starts_with("tip: " + beginning); });
    return count;
}

// How often a full bag has refused herbs.
int refusals() { return tipsLike(CaiLiaoCtrl::kFull + std::string(" ")); }

// All that the player has, to compare.
std::string allThatIsHis() {
    cloudSaver player;
    player.preparData();
    return toJson(player) + (features.inCave() ? toJson(model().data) : "");
}

// The yes of a question: at home and in the cave.
bool isYes(const std::string& path) { return path.ends_with("/ConfimPanel/panel/btnOK") || path.ends_with("/caveQuestion/panel/buttons/btnOK"); }

// Says yes. True when that only brings a refusal, which he should have heard in place of the question.
bool isAskedInVain(Button& yes) {
    const std::string before = allThatIsHis();
    const int tips = tipsLike("");
    yes.tap();
    const bool vain = tipsLike("") > tips && allThatIsHis() == before;
    Player::waitReal(0.5);
    return vain;
}

// Taps every button of one start, and of the pages that a few taps lead to. When a tap has changed the page, the tour goes home
// and comes back by the same taps before it tries the next button.
class Tour {
public:
    explicit Tour(const std::string& start) : start(start) {
        if (const Place* place = std::ranges::find(kPlaces, start, &Place::name); place != std::end(kPlaces)) {
            enter = place->enter, within = place->within;
            return;
        }
        goHome();
        for (const std::string& path : pressable().keys()) met.insert(path);  // home's own buttons have a start of their own
    }

    void run() {
        List<Page> pages{{}};
        for (int next = 0; next < pages.count() && Log::errors() == 0; ++next)
            for (Page& opened : visit(pages[next])) pages.add(std::move(opened));
    }

    // Paths of the buttons that
    std::string idle;                  // did nothing
    std::string secret;                // began an advert without saying so
    std::string unasked;               // lost herbs to a full bag without a question
    std::string vain;                  // asked a question, and answered the yes with a refusal
    std::string flaw;                  // what is wrong with a page that a tap led to; empty: nothing

private:
    struct Page {
        Taps way;                      // the taps that lead to it from the start
        Taps shows;                    // its buttons; empty for the start itself, which wasn't looked at yet
    };

    // All questions share one button.
    bool isNew(const std::string& path) const { return isYes(path) || (path.starts_with(within) && !met.contains(path)); }

    // Goes to a page. False when a button of the way is gone, as after a thing that can be bought once.
    bool follow(const Taps& way) {
        goHome();
        enter ? enter() : void(Player::run("open " + start));
        for (const std::string& path : way) {
            const Button* button = pressable().get(path, nullptr);
            if (!button) return false;
            Player::press(Pointer::spotOf(button->object()));
            Player::waitReal(0.5);
        }
        return true;
    }

    // After a tap: closes what it opened, and waits until its tip is gone. False when the page is not as it was.
    static bool isBack(const Taps& shown) {
        constexpr double kTips = 12;                   // s: the cave shows its tips one after the other
        const Button* close = pressable().keys() == shown ? nullptr : wayOut();
        if (close && !shown.contains(close->object().path())) Player::press(Pointer::spotOf(close->object())), Player::waitReal(0.3);
        for (double waited = 0; tipShows() && waited < kTips; waited += 0.2) Player::waitReal(0.2);
        return pressable().keys() == shown;
    }

    // Taps all that is new there; what they open comes later.
    List<Page> visit(const Page& page) {
        constexpr int kDeepest = 3;                    // taps from the start to a button
        List<Page> opened;
        if (!page.way.empty() && std::ranges::none_of(page.shows, [&](const std::string& path) { return isNew(path); })) return {};
        if (!follow(page.way)) return {};
        const std::string scene = Scene::name();
        const Taps shown = pressable().keys();
        bool there = true;                             // the page is as it was before the last tap
        for (const std::string& path : shown) {
            if (!isNew(path)) continue;
            met.insert(path);
            if (!there && !follow(page.way)) break;
            Button* button = pressable().get(path, nullptr);
            const std::string screen = scene == "Stage" ? screenInFront() : "";
            there = false;
            if (!button) continue;
            const bool saysSo = saysAdvert(*button);
            const int adverts = game.totalAD, losses = refusals();
            if (isYes(path) && isAskedInVain(*button)) vain += " " + (page.way.empty() ? start : page.way.back());
            const bool answered = isYes(path) || answers(*button);
            // No question is due after a "yes", for draws, which can't know what they bring, or in a battle: the map has warned.
            const bool couldAsk = scene == "Stage" && !path.ends_with("ConfimPanel/panel/btnOK") && path.find("/choukaPanel/") == path.npos;
            if (refusals() > losses && couldAsk) unasked += " " + path;
            if (game.totalAD > adverts && !saysSo) secret += " " + path;
            if (Log::errors() > 0) return Log::error("after a tap on " + path), opened;
            if (Scene::name() != scene) {
                if (const std::string lost = scene == "Stage" ? lostWayBack(screen) : ""; !lost.empty()) flaw = path + " " + lost;
                continue;
            }
            if (!answered && !kIdle.contains(path) && !wasChosen(path)) idle += " " + path;
            const Taps now = pressable().keys();
            if (now != shown && flaw.empty()) flaw = flawBehind(path);
            const std::string front = scene == "Stage" ? screenInFront() : "";
            if (flaw.empty() && front != screen && front != start && isClosed(front)) flaw = path + " leads to " + front + ", which is still closed";
            if (now != shown && page.way.count() + 1 < kDeepest) {
                opened.add({page.way, now});
                opened.back().way.add(path);
            }
            there = isBack(shown);
        }
        return opened;
    }

    const std::string start;
    void (*enter)() = nullptr;
    std::string within;
    std::set<std::string> met;         // paths of the buttons that are not to be tapped again
};

void tryButtons(const std::string& start) {
    const AllBundles bundles;
    RewardedAdverts::set(std::make_unique<ShortAdverts>());
    CaiLiaoCtrl::reduceCaiLiao(kVoucher, CaiLiaoCtrl::getCaiLiaoNum(kVoucher));  // whoever has none sees the adverts
    int most = 0;                      // herbs of one kind
    for (const auto& [id, item] : SD::Item_Dic)
        if (item.type == ItemKind::Ingredient) most = std::max(most, CaiLiaoCtrl::getCaiLiaoNum(id));
    if (most > 0) game.danyaoSys.cailiaoPackNum = most;  // the bag has no room for more of that kind
    myPlayerPrefs::SetInt("new9999", 1);               // the first battle was fought: home hides the furnace and its menu until then
    Tour tour(start);
    tour.run();
    goHome();                          // a battle that was entered needs its bundles
    if (!tour.idle.empty()) throw Failure("nothing comes of a tap on" + tour.idle);
    if (!tour.secret.empty()) throw Failure("nothing says that an advert begins on" + tour.secret);
    if (!tour.unasked.empty()) throw Failure("herbs are lost to a full bag, without a question, by a tap on" + tour.unasked);
    if (!tour.vain.empty()) throw Failure("he is asked, says yes, and only then hears a refusal, after a tap on" + tour.vain);
    if (!tour.flaw.empty()) throw Failure(tour.flaw);
}

// Screens that need an argument from their opener are left out; the walk reaches them through it.
Ids screensByThemselves() {
    Ids names = allScreens();
    for (const char* name : {"RecovePanel", "feijianInfoPanel", "fushiTips", "shenBinUpgradePanel", "NiTianGaiMingTips", "benMingQiangHuaPanel", "fuwenTips",
                             "npcBreakPanel", "npcMoreInfo", "swordRefundDialog", "guidePanel"}) std::erase(names, name);
    for (const Place& place : kPlaces) names.add(place.name);
    return names;
}

const Walks walks{{"button", screensByThemselves, tryButtons, {"rich", "new"}}};

}  // namespace
