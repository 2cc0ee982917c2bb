/*
 * Runs the home screen: it binds texts, buttons and marks to the global `game`, lets the player
 * look through heroes and treasures, and opens other screens. made() sets up the bindings,
 * started() follows a door left by another scene and restores the last choice, and shown() starts
 * the timers that refresh marks, guide and events. Choices go through selectHero() and
 * selectSkill(), which set game.curHero and game.curSkill; the bound texts read these anew, so
 * they need no call of their own. News of events is kept in the player prefs, and noteEvents()
 * works out from there how long each one lasts.
 */
#include "hub/heroUI.h"
#include "cave/rules/CaveRules.h"
#include "config/Heroes.h"
#include "config/Skills.h"
#include "core/AudioManager.h"
#include "core/SceneController.h"
#include "core/SceneHelper.h"
#include "core/pure/Texts.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "core/widgets/Prices.h"
#include "core/widgets/Reveal.h"
#include "core/widgets/Screens.h"
#include "core/widgets/Window.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "hub/HubFeatures.h"
#include "hub/TrialCards.h"
#include "online/coop/net_sync.h"
#include "online/web/Deal.h"
#include "online/web/Events.h"
#include "online/web/Guild.h"
#include "online/web/MyWebRequest.h"
#include "online/web/Reply.h"
#include "online/web/Tower.h"
#include "sect/SectRules.h"
#include "sect/disciples/RunningCave.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/Accrual.h"
#include "state/service/Daily.h"

const Registered<heroUI> hubEntry("heroUI");
// A treasure that comes with certain natal swords. Of all such treasures only this one goes again with its sword.
constexpr int kThunderDragon = 40501;
// The variable exists only so that the handler is assigned during static initialisation. An unlock
// can come while the home screen isn't there, hence the check; the reveal is handed on in either
// case.
[[maybe_unused]] static const bool heardOfHeroes = (features.heroUnlocked = [](int id) {
    if (heroUI* hub = heroUI::current()) hub->freshUI();
    inTurn([id] {
        const heroInfo& hero = SD::hero_Dic.at(id);
        showReveal({.title = "新的同行者", .quality = 5, .picture = hero.pic, .caption = hero.name + "应约而来，可在山门的“全部”中选来出战"});
    });
}, true);

// Looked up afresh at each call and null outside the home scene, so a caller has to check the
// result.
heroUI* heroUI::current() {
    const Object* canvas = Object::findInScene("Canvas");
    const Object* panel = canvas ? canvas->find("HeroPanel") : nullptr;
    return panel ? panel->get<heroUI>() : nullptr;
}

template <class T>
T& heroUI::part(std::string_view name) const {
    // Throws when the control is missing, so a template that has lost one fails with its name.
    // showPart() below passes over a missing one in silence.
    Object* node = object().findBelow(name);
    if (!node) throw Failure("the home screen lacks " + std::string(name));
    return node->need<T>();
}

void heroUI::showPart(std::string_view name, bool on) {
    if (Object* node = object().find(name)) node->activate(on);
}

// ---- What it shows, and when ------------------------------------------------------------------------------------------

// The button's last dot: a template may give a button a dot of its own, beside that of all medals.
static RedDot& dotOf(Object& button) {
    // Each match overwrites the one before, which leaves the last. A button listed in homeMarks()
    // must hold at least one dot, for the result is dereferenced.
    RedDot* found = nullptr;
    button.eachBelow<RedDot>([&found](RedDot& dot) { found = &dot; });
    return *found;
}

void heroUI::made() {
    bindFeatures();
    showPlayer();
    showChoice();
    part<RedDot>("coopSeat").visibleIf(net_sync::keepsSeat);
    // The conditions keep references to the entries, so the list behind homeMarks() has to outlive
    // the screen. They only look into `marked`, which freshTask() fills.
    for (const HomeMark& one : homeMarks()) dotOf(*object().findBelow(one.button)).visibleIf([this, &one] { return marked.contains(one.button); });
    object().find("taskGuide/btn")->need<Button>().onTap([this] { openTask(); });
    object().find("taskGuide/Armature")->need<RedDot>().visibleIf([this] { return taskDone; });
    // Both buttons hang on taskDone: the reward can be claimed once it is true, and the way to the
    // task is offered while it is false.
    taskWindow->findBelow("btn")->need<Button>().onTap([this] { claimTask(); }).pressableIf([this] { return taskDone; });
    taskWindow->findBelow("btnGo")->need<Button>().onTap([this] { goToTask(); }).visibleIf([this] { return !taskDone; });
    taskWindow->findBelow("close")->need<Button>().onTap([this] { taskWindow->activate(false); });
}

void heroUI::bindFeatures() {
    for (const Feature& feature : hubFeatures()) {
        Button& button = part<Button>(feature.button);
        button.sound = "";                             // `press` plays that of the feature
        button.onTap([this, &feature] { press(feature); });
        // A feature with neither condition gets no rule here, and its button stays as the template
        // has it.
        if (feature.there || feature.event) button.visibleIf([&feature] { return isThere(feature); });
    }
}

// A feature with soundFirst is heard even when it is then refused; the others stay silent on a
// refusal. An action of its own takes the place of opening a screen.
void heroUI::press(const Feature& feature) {
    const auto play = [&] { if (!feature.sound.empty()) AudioManager::PlayUISound(feature.sound); };
    if (feature.soundFirst) play();
    std::string_view missing;
    if (const std::string refusal = refusalOf(feature, game, &missing); !refusal.empty()) {
        // For this gate refusalOf() may name the button that would help, and shaking it shows the
        // player where to go.
        if (feature.gate == Gate::Treasure && !missing.empty()) shakeScale(part<Button>(missing).object(), 0.2f, 0.2f);
        return showTips(refusal);
    }
    if (!feature.soundFirst) play();
    if (feature.act) feature.act(*this);
    else openScreen(feature.screen, this);
}

void heroUI::showPlayer() {
    // Looked up at each reading, as the level changes while the screen is open. A level without a
    // row gives an empty name and an empty bar.
    const auto realm = [] { return SD::break_Dic.find(game.lv); };
    part<Text>("txtLV").shows([=] { return realm() ? realm()->name : std::string(); });
    // Divided as doubles, since whole numbers would give 0 until the bar is full. A realm that
    // asks for no exp shows 0 rather than dividing by it.
    part<Slider>("gas").shows([=] { return realm() && realm()->exp > 0 ? float(double(game.gas) / double(realm()->exp)) : 0.f; });
    part<Image>("curHeroPic").shows([] { return game.curHero ? "portrait:" + game.curHero->pic + skinSuffix(game, game.curHero->id) : std::string(); });
    part<Text>("txtLinShi").shows([] { return shortNumber(game.lingshi); });
    part<Text>("txtMoney").shows([] { return shortNumber(game.money); });
    part<Text>("txtTili").shows([] { return "体力 " + std::to_string(game.tili) + "/20"; });
    part<Text>("txtNextTimeAddTili").shows([] {
        // With a clock that has gone back the countdown would mean nothing, so this comes before
        // it. From 20 stamina on there is no countdown at all.
        if (isClockBehind(game)) return std::string("时间数据异常");
        return game.tili >= 20 ? std::string() : Helper::getFromFenAndMiao(std::max(0, GetNextTiliNeedmilliseconds(game))) + "后体力+1";
    });
    object().findBelow("btnQianDao")->find("name")->need<Text>().shows([] { return std::string(signInName()); });
}

void heroUI::started() {
    Time::setScale(1);
    if (std::exchange(game.isInfiModel, false)) SceneController::door = "selectStagePanel/infiPanel";  // also after a fight that was taken up again
    // Taken and cleared in one step, so a door is followed once. A path such as
    // "selectStagePanel/infiPanel" opens both screens in that order, and the last one is told that
    // the player came back.
    if (const std::string door = std::exchange(SceneController::door, ""); !door.empty()) {
        AudioManager::PlayUISound("closePanelA");
        Object* screen = nullptr;
        for (const std::string& name : text::split(door, '/')) screen = openScreen(name, this);
        if (screen) screen->send("cameBack");
    }
    const int hero = chosenHero(), skill = myPlayerPrefs::GetInt("selectSkillid");  // read first: freshUI chooses, too
    freshUI();
    AudioManager::PlayUISound("home_start");
    freshTask();
    selectHero(hero);
    // The dragon can't simply be taken again from the note, as it comes only with certain swords.
    // The first starting treasure is the dragon if the player's sword still brings it, and
    // otherwise whatever he starts with now.
    if (skill == kThunderDragon) selectSkill(startingTreasures(game)[0]);
    else selectSkill(skill > 0 && SD::skillInfo_Dic.has(skill) ? skill : kFirstTreasure);
    myPlayerPrefs::SetInt("selectSkillid", skill);     // freshUI may have noted another: a battle that was broken off goes on with this one
    constexpr float kVeil = 0.8f;                      // s until the clouds are gone
    // Cleared as it is read, so the news is told on one visit only.
    if (const auto tell = std::exchange(SceneController::tellAtHome, nullptr)) after(kVeil, tell);
}

// The server's last word is kept: without the server each event goes on for the days that it had left.
constexpr char kEvents[] = "openEvents", kEventsToldAt[] = "openEventsToldAt";

// The days left that the server names count from this day, not from today.
static int eventsToldOn() { return OpenEvent::dayOf(myPlayerPrefs::GetDouble(kEventsToldAt)); }

// What waits in a pass is lost with its season. The player is told so, even if he was away: the day from which it is lost is kept.
struct Pass {
    int event;
    // `lostFrom` is the key in the player prefs under which the day of the loss is kept.
    const char *name, *lostFrom;
    // A reference to the live flag, so this constant table still sees each change of it.
    const bool& waits;
    const GoodsCall<>& claim;
};
static const Pass kPasses[] = {{OpenEvent::SeasonPass, "仙途令", PassCardState::kLostFrom, PassCardState::rewardWaits, MyWebRequest::passCardClaim},
                               {OpenEvent::EndlessMap, "登天路", ZlsPass::kLostFrom, ZlsPass::rewardWaits, MyWebRequest::zls_claim_reward}};

// Keeps the first day on which an unclaimed reward is gone: told on day 100 with 3 days left, that
// is day 103. Once nothing waits the note becomes 0. A pass whose event is no longer told is not
// visited, so its note stays for tellWhatIsLost().
static void noteWhatWaits() {
    for (const OpenEvent& open : readOpenEvents(myPlayerPrefs::GetString(kEvents, "[]")))
        for (const Pass& pass : kPasses) {
            const int day = pass.waits ? eventsToldOn() + open.leftDays : 0;
            // freshTask() comes by every two seconds, so the prefs are written only when the day
            // has changed.
            if (pass.event == open.id && myPlayerPrefs::GetInt(pass.lostFrom) != day) myPlayerPrefs::SetInt(pass.lostFrom, day);
        }
}

static void tellWhatIsLost() {
    for (const Pass& pass : kPasses) {
        const int day = myPlayerPrefs::GetInt(pass.lostFrom);
        // 0 means that nothing was noted. With 103 noted, day 102 is still in time and day 103 is
        // too late.
        if (day == 0 || OpenEvent::today() < day) continue;
        // Cleared before the claim is looked at, so the message comes at most once for a note, and
        // not at all when a claim is still unanswered on that first day.
        myPlayerPrefs::SetInt(pass.lostFrom, 0);
        if (OpenEvent::today() == day && AnyDeal::unanswered(pass.claim()) > 0) continue;  // a claim on its way over midnight is still paid
        // The name is copied into the closure, which can run after this loop has ended.
        inTurn([name = std::string(pass.name)] { showMessage("上一期" + name + "已经期满，未领的奖励没有留下。\n新的一期已经开始，记得及时领取。"); });
    }
}

void heroUI::shown() {
    if (!game.curHero) game.curHero = SD::hero_Dic.at(chosenHero());  // some marks depend on the hero
    UIAutoReSize();
    lookIntoCave();
    freshTask();
    checkYinDao();
    repeat("marks", 2, 2, [this] { freshTask(); });
    repeat("guide", 0.5f, 0.5f, [this] {
        checkYinDao();
        UIAutoReSize();
    });
    showRed();
    // Until the server answers again, freshTask() must not touch the notes of what waits.
    // Meanwhile noteEvents() works from the stored news, so the days left are known without an
    // answer.
    eventsTold = false;
    noteEvents();
    askEvents();
    AnyDeal::settledLate.listen(*this, "marks", [this] { if (running()) showRed(), askEvents(); });
    // Asks again every ten seconds until an answer has come, and once more when the stored one is
    // from another day.
    repeat("events", 10, 10, [this] { if (!eventsTold || eventsToldOn() != OpenEvent::today()) askEvents(); });
    repeat("later events", 600, 600, [this] { askEvents(); });  // a clock that is ahead has asked before the server's midnight
    TrialCards::end(*this);
    MyWebRequest::GuildUpdatePlayerOnline(*this);
}

// A screen less wide than 2:1 has a closer arrangement. Looked at again and again, for windows change their size.
void heroUI::UIAutoReSize() {
    const bool less = isPadUI();
    // This has to return when nothing has changed. A second pass while narrow would store the
    // narrow values in `wide`, and the template's own would be lost.
    if (less == narrow) return;
    narrow = less;
    logScreenSize();
    const auto group = [this](const char* name) -> Object& { return *object().findBelow(name); };
    const auto scale = [&](const char* name, float share) { group(name).setLocalScale(narrow ? share : 1); };
    // The template's own values come back when the screen is wide again.
    const auto set = [&](const char* name, Vec2 Area::*what, Vec2 value) {
        // The member pointer lets one helper set either position or size. "features" has both
        // changed, so the key for a size gets a suffix to keep the two apart.
        Object& node = group(name);
        Vec2& now = areaOf(node).*what;
        const std::string key = name + std::string(what == &Area::size ? " size" : "");
        if (narrow) wide[key] = std::exchange(now, value);
        else now = wide[key];
        node.areaChanged();
    };
    scale("uiHeroList", 0.88f);
    scale("uiTOPRight", 0.88f);
    scale("uiHeroImage", 0.9f);
    scale("fight", 0.785f);
    set("uiHeroImage", &Area::position, {0, 6});
    set("UIHeroParent", &Area::position, {-404, 0});
    set("UIShiNvParent", &Area::position, {-525, 0});
    set("side", &Area::position, {-496, -119});
    set("features", &Area::size, {-327, areaOf(group("features")).size.y});
    set("features", &Area::position, {-144.5f, 0});
}

// ---- Marks ----------------------------------------------------------------------------------------------------------------

void heroUI::lookIntoCave() {
    // Stays empty without a saved cave. The time it is ready is then infinite and never comes.
    std::optional<PlayerData> saved;
    if (FileDataStorageHelper::isExist(PlayerData::saveString)) saved = FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString);
    if (saved) cave::prepareVisit(*saved);             // only this copy, to read it as the cave itself would
    letResidentsPractise();
    // Map ids start at 1, so a selection of 0 is read as the first map.
    caveReadyAt = saved ? cave::readyAt(*saved, std::max(game.NPCData.SelectedMapId, 1)) : INFINITY;
}

void heroUI::freshTask() {
    // Only after the server has told its events: tellWhatIsLost() must have read the old notes
    // before they are written over.
    if (eventsTold) noteWhatWaits();
    marked = {};
    for (const HomeMark& one : homeMarks())
        if (one.waits()) marked.add(one.button);
}

// Fetches and saves the points only; the marks follow with the next freshTask(). A reply that
// can't be read leaves the old number.
void heroUI::showRed() {
    MyWebRequest::getCopy(*this, [](const std::string& reply) {
        const auto points = readPoints(reply);
        if (!points) return;
        game.danyaoSys.curJiTuiDian = points->first, SaveDanYaoSystem();
    });
}

void heroUI::askEvents() {
    MyWebRequest::getHuoDongStart(*this, [this](const std::string& reply) {
        const List<OpenEvent> told = readOpenEvents(reply);
        // An empty or unreadable list changes nothing, so the last good news stays in force and
        // eventsTold stays false for another try.
        if (told.empty()) return;
        // The order matters: lost rewards are told from the old notes first, then eventsTold
        // allows new ones. noteEvents() reads both prefs back, so the list and its time have to be
        // stored before it, and the questions after it rely on the days it works out.
        tellWhatIsLost();
        eventsTold = true;
        myPlayerPrefs::SetString(kEvents, toJson(told));
        myPlayerPrefs::SetDouble(kEventsToldAt, DatetimeHelper::GetUtcMilliseconds());
        noteEvents();
        askPasses();
        for (const HomeMark& one : homeMarks())
            if (one.ask && isThere(one.feature())) one.ask(*this);
    });
}

void heroUI::noteEvents() {
    // Told on day 100 with 3 days left, an event has 99 + 3 = 102 as its last day. One that is no
    // longer told is cut to 99 at the latest.
    const int dayBefore = eventsToldOn() - 1;
    const List<OpenEvent> told = readOpenEvents(myPlayerPrefs::GetString(kEvents, "[]"));
    if (told.empty()) OpenEvent::lastDay = {};         // the server has never told any
    // What it tells no more was over the day before.
    for (const auto& [event, last] : Dict(OpenEvent::lastDay)) OpenEvent::lastDay[event] = std::min(last, dayBefore);
    // Runs after the loop above, which has cut the events still being told as well; this gives
    // them their proper last day again. That loop goes over a copy, as it writes to the original.
    for (const OpenEvent& event : told) OpenEvent::lastDay[event.id] = dayBefore + event.leftDays;  // that day counts among the days left
    game.passCardLeftDays = OpenEvent::daysLeft(OpenEvent::SeasonPass);
}

// Asks only about passes whose event is running, so noteEvents() has to come first.
void heroUI::askPasses() {
    if (OpenEvent::daysLeft(OpenEvent::SeasonPass) > 0) MyWebRequest::passCardOperator(*this, int(PassCardOrder::Read), 0, [](const std::string& reply) {
        if (const auto pass = readPassCard(reply)) pass->note();
    });
    if (OpenEvent::daysLeft(OpenEvent::EndlessMap) > 0) MyWebRequest::get_zls_pass_level(*this, [](const std::string& reply) {
        if (const auto pass = reply::byKey<ZlsPass>(reply); pass && pass->success()) pass->note();
    });
}

// ---- Hero and treasure ------------------------------------------------------------------------------------------------------

static std::string upright(const std::string& name) {  // one character below the other
    std::string out;
    for (size_t at = 0; at < name.size();) {
        // text::next moves `at` on by a whole character. These names take several bytes for each
        // one, so a cut at single bytes would break them.
        const size_t from = at;
        text::next(name, at);
        out += (out.empty() ? "" : "\n") + name.substr(from, at - from);
    }
    return out;
}

// "剑池：唤出飞剑": what it is called stands out.
static std::string headed(const std::string& words) {
    constexpr std::string_view kColon = "：";
    const size_t colon = words.find(kColon);
    // The wide colon is three bytes long in UTF-8, hence its size rather than 1. Words without a
    // colon come back unchanged.
    return colon == words.npos ? words : Helper::getColorName(words.substr(0, colon), "#FBE6AE") + " " + words.substr(colon + kColon.size());
}

void heroUI::showChoice() {
    // Wraps a reader so that it looks at the current hero each time it is called, and gives an
    // empty text when there is none.
    const auto hero = [](auto read) { return [read] { return game.curHero ? read(*game.curHero) : std::string(); }; };
    const auto bonus = [&](const char* name, int heroInfo::*value) {
        object().findBelow(name)->find("value")->need<Text>().shows(hero([value](const heroInfo& h) { return "+" + std::to_string(h.*value); }));
    };
    part<Text>("HeroName").shows(hero([](const heroInfo& h) { return upright(h.name); }));
    part<Text>("HeroDesc").shows(hero([](const heroInfo& h) {
        const std::string kind = fullName(h).substr(h.name.size());  // " (专属)" with its space, or nothing
        // The first character of the kind is the space that parts it from the name; it is dropped
        // here and put back behind the coloured words.
        return (kind.empty() ? "" : Helper::getColorName(kind.substr(1), "#FF9A7A") + " ") + headed(h.desc);
    }));
    bonus("HeroHPAdd", &heroInfo::addHp);
    bonus("HeroAttackAdd", &heroInfo::addAttack);
    bonus("HeroSpeedAdd", &heroInfo::addSpeed);

    Button& buy = part<Button>("btnbuyHero");
    // A hero whose price has no amount still shows the button, but it can't be pressed.
    buy.pressableIf([] { return !game.curHero || priceOf(*game.curHero).amount > 0; });
    buy.visibleIf([] { return game.curHero && !isHerounLock(game, game.curHero->id) && priceOf(*game.curHero).kind != HeroPrice::Never; });
    buy.object().find("price")->need<Text>().shows(hero([](const heroInfo& h) { return priceOf(h).words(); }));
    buy.object().find("icon")->need<Image>().shows(hero([](const heroInfo& h) { return std::string(priceOf(h).icon()); }));
    part<Text>("HeroSource").shows(hero([](const heroInfo& h) {
        // A hero the player has needs no source, so the text stays empty. For others each place
        // goes on a line of its own.
        const std::string places = isHerounLock(game, h.id) ? "" : whereToFind(h);
        return places.empty() ? places : text::replaced(places, "、", "、\n") + "可得";
    }));
    part<Button>("btnMingZuo").visibleIf([] { return game.curHero && isHerounLock(game, game.curHero->id) && isOpenMingZuo(game.curHero->id); });
    part<Button>("btnChangeSkin").visibleIf([] { return game.curHero && canChangeSkin(game, game.curHero->id); });
    // The buttons are counted up until a name is missing, so form0, form1 and so on must be
    // numbered without a gap.
    for (int form = 0; Object* node = object().findBelow("form" + std::to_string(form)); ++form) {
        Button& button = node->need<Button>();
        button.visibleIf([form] { return game.curHero && form < formsOf(game, *game.curHero); });
        // Works out the form at the tap, from the hero who is chosen then.
        button.onTap([this, form] { selectHero(formAt(*game.curHero, form)); });
    }

    const auto skill = [](auto read) { return [read] { return game.curSkill ? read(*game.curSkill) : std::string(); }; };
    // The suffix picks the controls: txtSkillName on home, txtSkillName2 in the window.
    for (const std::string place : {"", "2"}) {        // on home, and in the window of treasures
        part<Text>("txtSkillName" + place).shows(skill([](const skillConfig& s) { return s.name; }));
        part<Text>("txtSkillDesc" + place).shows(skill([](const skillConfig& s) { return describe(game, s); }));
        Button& buySkill = part<Button>("btnbuySkill" + place);
        buySkill.visibleIf([] { return game.curSkill && !isSkillunLock(game, game.curSkill->id); });
        buySkill.object().find("price")->need<Text>().shows(skill([](const skillConfig& s) { return std::to_string(s.money); }));
    }
}

void heroUI::freshUI(bool) {
    const auto large = [](Ref<skillIconRander>& cell, Object& parent) {
        // Made on the first call and kept, while the lists below are filled again at each one.
        if (cell) return;
        fillWith<skillIconRander>(parent, {kFirstTreasure});
        cell = &parent.child(0)->need<skillIconRander>();
        cell->pressable = false;                       // it shows what the list chose
    };
    // Both large cells have to exist before showSkillList(), which ends in selectSkill() and uses
    // them. In the same way the hero list is filled before showHero() marks a cell in it.
    large(curSkillRander, *curSkillRanderParent);
    large(curSkillRander2, *curSkillRanderParent2);
    fillWith<heroIconRander>(*listHeroContent, heroesToChoose(false));  // first forms; buttons beside the hero lead to his others
    showHero(game.curHero ? game.curHero->id : 1);
    showSkillList();
    part<Image>("imgBK").setPicture(sect::hasAscended() ? "img_home_bg_2_feisheng" : "img_home_bg_2");
}

void heroUI::showSkillList() {
    const List<int> treasures = startingTreasures(game);
    fillWith<skillIconRander>(*listSkillContent, treasures);
    // If the dragon is current but the list no longer starts with a natal treasure, its sword is
    // gone, and the first treasure takes over. Another choice stays.
    const int current = game.curSkill ? game.curSkill->id : kFirstTreasure;
    // A natal treasure is taken each time, whatever the player has chosen before.
    selectSkill(treasures[0] != kFirstTreasure || current == kThunderDragon ? treasures[0] : current);
}

void heroUI::selectSkill(int id) {
    game.curSkill = SD::skillInfo_Dic.at(id);
    // Noted only if the player has it. One that he merely looks at becomes current but is not
    // remembered, so the next start goes back to the last of his own.
    if (isSkillunLock(game, id)) myPlayerPrefs::SetInt("selectSkillid", id);
    curSkillRander->init(id);
    curSkillRander2->init(id);
    markChosen<skillIconRander>(*listSkillContent, id);
}

// showHero() alone does not note the choice, so a mere refresh or a new look leaves the prefs as
// they are.
void heroUI::selectHero(int id) {
    if (isHerounLock(game, id)) myPlayerPrefs::SetInt("selectHeroid", id);  // stays chosen, also when no battle follows
    showHero(id);
}

void heroUI::showHero(int id) {
    const heroInfo& hero = SD::hero_Dic.at(id);
    game.curHero = hero;
    listHeroContent->eachChild([](Object& cell) { cell.need<heroIconRander>().init(cell.need<heroIconRander>().id); });  // some may be bought since
    // The list holds first forms only, so an advanced form marks the cell of the one it belongs
    // to: with `under` 3, cell 3 is marked.
    markChosen<heroIconRander>(*listHeroContent, hero.under >= 1 ? hero.under : id);
    for (int form = 0; form < formsOf(game, hero); ++form)
        part<Button>("form" + std::to_string(form)).surface = formAt(hero, form) == id ? "jade" : "paper";
    // Stops a figure that is still waiting, so of several quick choices only the last one is
    // built.
    standing.stop();
    standing = showFigure();
}

Task heroUI::showFigure() {
    constexpr int kWithMaid = 2;                       // hero: a maid stands beside him
    constexpr float kScale = 95;                       // canvas units for one world unit
    // The first figure is built without delay, as there is none yet to look at.
    if (!figure.empty()) co_await seconds(0.1f);       // a quick finger passes many heroes
    const Vec2 feet{0, 80};
    // Read after the wait. The skin is part of the name, so a changed look builds a new figure
    // while the same hero in the same look is left standing.
    const std::string wanted = getHeroUIArmature(game.curHero->id) + skinSuffix(game, game.curHero->id);
    if (wanted == figure) co_return;
    figure = wanted;
    makeHeroFigure(game, game.curHero->id, *UIHeroParent, feet, kScale);
    if (game.curHero->id == kWithMaid) makeFigure("UI_Armature_ShiNV", *UIShiNvParent, feet, kScale);
    else Helper::RemoveAllChildren(*UIShiNvParent);
}

void heroUI::onQianDaoSongHero(int heroId) {
    // Selected when the animation calls back. By then the hero is the player's own, so
    // selectHero() also notes him.
    if (heroIconRander* cell = cellOf<heroIconRander>(*listHeroContent, heroId)) cell->showUnlockAnimi([this, heroId] { selectHero(heroId); });
}

void heroUI::buyCurrentHero() {
    askForHero(*game.curHero, [hub = Ref<heroUI>(this)](int id) { hub->onQianDaoSongHero(id); });
}

void heroUI::buyCurrentSkill() {
    const skillConfig& skill = *game.curSkill;
    // The id is taken along by value, since another treasure may be current by the time the player
    // agrees.
    askToBuy(skill.name, Currency::Copper, skill.money, [hub = Ref<heroUI>(this), id = skill.id] {
        // Nothing is saved or selected after a refusal. After a purchase selectSkill() finds the
        // treasure owned and so notes it.
        if (const std::string refusal = buySkill(game, id); !refusal.empty()) return showTips(refusal);
        saveData();
        hub->selectSkill(id);
        if (skillIconRander* cell = cellOf<skillIconRander>(*hub->listSkillContent, id)) cell->showUnlockAnimi();
        hub->curSkillRander->showUnlockAnimi();
        hub->curSkillRander2->showUnlockAnimi();
    });
}

void heroUI::changeLook() {
    if (const std::string refusal = changeSkin(game, game.curHero->id); !refusal.empty()) return showTips(refusal);
    // The hero is the same but his skin suffix has changed, which is what makes showFigure() build
    // him anew.
    showHero(game.curHero->id);
    saveData();
}

// ---- Guild --------------------------------------------------------------------------------------------------------------------

void heroUI::GuildInitial() {
    // The message goes out only if the screen did open; GuildEnter() below does the same and hands
    // over the guild's data with it.
    if (Object* screen = openScreen("UI_GuildInitial", this)) screen->send("Init");
}
void heroUI::GuildEnter(const GuildInfoResponse& info) {
    if (Object* screen = openScreen("UI_Guild", this)) screen->send("Init", GuildData(info));
}
