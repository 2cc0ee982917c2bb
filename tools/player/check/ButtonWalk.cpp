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

// Where taps begin, if not on a screen of that name.
struct Place {
    const char* name;
    void (*enter)();                   // from home
    const char* within;                // only these buttons; what they open is walked by itself
};
// Opens the furnace with a pill that takes its time.
void openBusyFurnace() {
    if (game.danyaoSys.Making.empty()) {
        const make& recipe = *recipesOf(kInstantPill).front();
        game.danyaoSys.Making[1] = {.danfangid = recipe.id, .startMakeTime = Clock::utcNow(), .danyaoNum = kLargestBatch};
        saveData();
    }
    Player::run("open lianDanPanel");
}

// Stands before a lumber yard, whose materials the store has no room for.
void enterFullCave() {
    constexpr int kYard = 12, kWood = 1002;
    SceneController::GoToSceneByName("0");
    Player::waitReal(4);
    if (model().getBuildNum(cave::kHall) < 1) Player::run("build " + std::to_string(cave::kHall) + " 0 6");
    if (model().getBuildNum(kYard) < 1) Player::run("build " + std::to_string(kYard) + " 7 -4");
    model().ResourceChange({{kWood, std::max(0, model().storelimitLeft(kWood))}}, true);
    Player::run("visit " + std::to_string(kYard));
    Player::waitReal(0.5);
    wayOut()->tap();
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

// By path. The cells of a list share theirs, and the first stands for all; tabs are told apart.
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

// Closes what opens there by itself, such as the screen that led to a battle. Nobody can leave one that is still loading.
void goHome() {
    constexpr int kMostTaps = 20;
    constexpr double kLongestLoad = 10;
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

bool tapShows(const Button& button) {
    constexpr double kMoment = 0.1;
    const std::string scene = Scene::name();
    if (Object* tip = Object::findInScene("Canvas/TipsPanel")) tip->activate(false);  // the last one may say just what this tap will
    const Sight earlier;
    Player::waitReal(kMoment);
    const Sight before;
    Player::press(Pointer::spotOf(button.object()));
    Player::waitReal(0.5);
    return Scene::name() != scene || Sight().changedSince(before, earlier);
}

// Something is seen of a tap on it. What also moves by itself, such as a count, may have done so just before: then the next tells.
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

// Home doesn't offer that screen yet.
bool isClosed(const std::string& screen) {
    return std::ranges::any_of(hubFeatures(), [&](const Feature& one) { return one.screen == screen && !screen.empty() && one.there && !one.there(game); });
}

// A battle leads back to the screen where it began, but those of the road to the home screen.
std::string lostWayBack(const std::string& from) {
    constexpr double kLongestLoad = 10;
    for (const double end = Time::real() + kLongestLoad; Time::real() < end && !(game.fightCtrl && game.fightCtrl->inited);) Player::frame();
    if (!game.fightCtrl || game.selectStageID <= kLastStage) return {};
    SceneController::leaveBattle();
    Player::waitReal(3);
    const std::string now = screenInFront();
    return now == from ? "" : "leads into a battle that began in \"" + from + "\" and comes back to \"" + now + "\"";
}

// What comes in by degrees may still be small.
std::string flawBehind(const std::string& path) {
    if (flawsOnScreen().empty()) return {};
    Player::waitReal(1);
    const List<std::string> flaws = flawsOnScreen();
    return flaws.empty() ? "" : path + " leads to " + flaws[0];
}

std::string kindOf(std::string path) {
    std::erase_if(path, [](char c) { return c >= '0' && c <= '9'; });
    return path;
}

// The open tab and the chosen cell do nothing until another of their kind was tapped.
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

// A button tells that it asks for an advert: by its words, or its film or voucher.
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

std::string allThatIsHis() {
    cloudSaver player;
    player.preparData();
    return toJson(player) + (features.inCave() ? toJson(model().data) : "");
}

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

// Goes on from what a tap leaves as it was; anything else is left and led to anew.
class Tour {
public:
    explicit Tour(const std::string& start) : start(start) {
        const Place* place = std::ranges::find(kPlaces, start, &Place::name);
        if (place != std::end(kPlaces)) enter = place->enter, within = place->within;
        if (place != std::end(kPlaces)) return;
        goHome();
        for (const std::string& path : pressable().keys()) met.insert(path);
    }

    void run() {
        List<Page> pages{{}};
        for (int next = 0; next < pages.count() && Log::errors() == 0; ++next)
            for (Page& opened : visit(pages[next])) pages.add(std::move(opened));
    }
    std::string idle;                  // the buttons that did nothing
    std::string secret;                // those that began an advert without saying so
    std::string unasked;               // those that lost herbs to a full bag; before a battle the map has warned, and draws can't know
    std::string vain;                  // those whose question a refusal follows
    std::string flaw;                  // in what the others led to

private:
    struct Page {
        Taps way;                      // leads to it
        Taps shows;                    // its buttons, so far as it was looked at
    };

    // All questions share one button.
    bool isNew(const std::string& path) const { return isYes(path) || (path.starts_with(within) && !met.contains(path)); }

    // False when what was tapped before has used up the way.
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
        constexpr double kTips = 12;                   // the cave's come one after the other
        const Button* close = pressable().keys() == shown ? nullptr : wayOut();
        if (close && !shown.contains(close->object().path())) Player::press(Pointer::spotOf(close->object())), Player::waitReal(0.3);
        for (double waited = 0; tipShows() && waited < kTips; waited += 0.2) Player::waitReal(0.2);
        return pressable().keys() == shown;
    }

    // Taps all that is new there; what they open comes later.
    List<Page> visit(const Page& page) {
        constexpr int kDeepest = 3;
        List<Page> opened;
        if (!page.way.empty() && std::ranges::none_of(page.shows, [&](const std::string& path) { return isNew(path); })) return {};
        if (!follow(page.way)) return {};
        const std::string scene = Scene::name();
        const Taps shown = pressable().keys();
        bool there = true;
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
    std::set<std::string> met;
};

void tryButtons(const std::string& start) {
    const AllBundles bundles;
    RewardedAdverts::set(std::make_unique<ShortAdverts>());
    CaiLiaoCtrl::reduceCaiLiao(kVoucher, CaiLiaoCtrl::getCaiLiaoNum(kVoucher));  // whoever has none sees the adverts
    int most = 0;
    for (const auto& [id, item] : SD::Item_Dic)
        if (item.type == ItemKind::Ingredient) most = std::max(most, CaiLiaoCtrl::getCaiLiaoNum(id));
    if (most > 0) game.danyaoSys.cailiaoPackNum = most;  // full
    if (start != "home") myPlayerPrefs::SetInt("new9999", 1);  // other screens come after the first battle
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
