/*
 * Decides what the buttons of the home screen do, when they are there, what refuses them, and
 * which ones wear a red dot. kFeatures gives each button a screen to open or a function to run,
 * and the HomeMark records tell when something waits behind it. Only the button's name ties the
 * two together: isMarked() goes from a mark to its feature, asks isThere(), and then evaluates the
 * mark's condition. The marks lie in one shared list, to which HomeMarks objects add themselves as
 * they are constructed. Conditions read the live state at each call, so no answer is stored here.
 */
#include "hub/HubFeatures.h"
#include "config/C.h"
#include "config/Heroes.h"
#include "config/Skills.h"
#include "core/Host.h"
#include "core/SceneController.h"
#include "core/Settings.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/InReach.h"
#include "core/widgets/Screens.h"
#include "crafts/talismans/TalismanRules.h"
#include "engine/base/Clock.h"
#include "engine/ui/Controls.h"
#include "equipment/Draws.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "events/taskCtrl.h"
#include "growth/alchemy/Pills.h"
#include "growth/cultivation/Cultivation.h"
#include "growth/stars/Pets.h"
#include "growth/stars/Stars.h"
#include "hub/InnerDoors.h"
#include "hub/YinDao.h"
#include "hub/heroUI.h"
#include "online/web/Asking.h"
#include "online/web/Events.h"
#include "online/web/Guild.h"
#include "online/web/Mail.h"
#include "online/web/MyWebRequest.h"
#include "online/web/Tower.h"
#include "sect/Guide.h"
#include "sect/SectRules.h"
#include "sect/disciples/Life.h"
#include "sect/techniques/Techniques.h"
#include "state/Counters.h"
#include "state/Player.h"
#include "state/Progress.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"
#include "state/service/BenMingCtrl.h"
#include "state/service/Daily.h"
#include "state/service/HeroChoice.h"
#include "state/service/StageRules.h"
#include "weapons/WeaponView.h"
#include <SDL2/SDL.h>

namespace {

// The comparison is strict, as curStageID is the stage he has reached, not the last one he has
// won: cleared<5> holds from curStageID 6 on. Being a template, it yields a plain function for
// each stage, which fits into the constexpr table.
template <int stage>
bool cleared(const GameRuning& game) { return game.curStageID > stage; }

void openWith(heroUI& hub, std::string_view screen, std::string_view message, const std::any& argument = {}) {
    // The message can only follow the opening, as its receiver is the panel that openScreen()
    // returns. Where that is null, the message is dropped.
    if (Object* panel = openScreen(screen, &hub)) panel->send(message, argument);
}

// ---- Battles -----------------------------------------------------------------------------------------------------------

void start(heroUI& hub) {
    if (foughtFirstBattle(game)) {
        openScreen("selectStagePanel", &hub);
        return;
    }
    constexpr int kPassTask = 6;                       // the first battle counts for the same task as a stage of the road
    // Counted on the way in, so it doesn't depend on how the battle ends.
    countPassTask(game, kPassTask);
    SceneController::enterBattle(kFirstBattle, hub);
}

void endlessRoad(heroUI& hub) {
    showConfimPanel("无尽长路，不耗体力。妖兽越来越强，直到你倒下，那时才结算所得的铜钱；中途离开则一无所得。现在上路吗？",
                    [&hub] { SceneController::enterBattle(kEndlessRoad, hub); });
}

// ---- Cave: before it can be entered a stranger tells of it, and the player chooses a place -------------------------------

constexpr std::string_view kCave = "0";              // the scene

void choosePlace() {
    constexpr int kFarewells[] = {502002002, 502002003};  // the player goes another time, and then chooses anew
    // Answers count from 0, places from 1: the second answer, with index 1, is stored as place 2.
    // This is saved before the scene changes, and on a farewell as well; the next choice
    // overwrites it.
    game.NPCData.SelectedMapId = game.curSelectTalkIndex + 1;
    saveNpcData(true);
    if (std::find(std::begin(kFarewells), std::end(kFarewells), game.curSelectTalkId) == std::end(kFarewells))
        SceneController::GoToSceneByName(kCave);
}

void cave(heroUI& hub) {
    // Steps of the story, and the player's level from which the stranger invites him. The button comes only with that level, so
    // nobody is too young at present.
    constexpr int kMeeting = 502001001, kListens = 502001004, kTooYoung = 502002001, kInvited = 502003001, kRealm = 21;
    // With a save of the cave there is nothing left to choose, so the stranger is skipped. The
    // index goes back to -1, so that no answer from an earlier talk remains in it.
    if (FileDataStorageHelper::isExist(PlayerData::saveString)) {
        game.curSelectTalkIndex = -1;
        return SceneController::GoToSceneByName(kCave);
    }
    // The talk ends long after this function has returned, so the callback holds a Ref and tests
    // it before it opens the second talk on that object. The second talk follows only if the first
    // ended at kListens; any other ending leaves the player at home. choosePlace() runs after the
    // second one, whichever of the two it was.
    showJuQing(kMeeting, &hub.object(), [root = Ref<Object>(hub.object())] {
        if (game.curSelectTalkId == kListens && root) showJuQing(game.lv < kRealm ? kTooYoung : kInvited, root.get(), choosePlace);
    });
}

// ---- Sect, copies, guild -------------------------------------------------------------------------------------------------

void sect(heroUI& hub) { openScreen(game.zongMenData.zmid < 1 ? "joinZMPanel" : "ZMPanel", &hub); }

// The secret realms open without a server too: `showRed` only asks it how much essence he has.
void copies(heroUI& hub) {
    hub.showRed();
    openScreen("copyMap", &hub);
}

void guild(heroUI& hub) {
    // `ask` only wraps the request: askToShow() supplies the handler `heard`, and the reply comes
    // back to the second function below.
    const auto ask = [&hub](WebAction heard) { MyWebRequest::GetGuildInfo(hub, {.openid = MyWebRequest::GetOpenId()}, std::move(heard)); };
    askToShow(hub, ask, [&hub](const std::string& reply) {
        const auto info = reply::record<GuildInfoResponse>(reply);
        // A reply that yields no record opens neither guild screen. An id of 0 means that the
        // player belongs to no guild, so he gets the screen for starting out instead of the
        // guild's own.
        if (!info) return;
        if (info->xianmengID != 0) hub.GuildEnter(*info);
        else hub.GuildInitial();
    });
}

// The invitation goes to the clipboard; the thanks for it follow once the player has read so. The first one after the third stage
// earns more.
void share(heroUI&) {
    constexpr int kThirdStage = 3;
    const std::string words = "我在《千嶂剑歌》修行，已至" + SD::break_Dic.at(game.lv).name + "。墨山千重，一剑问长生，来与我同行。";
    SDL_SetClipboardText(words.c_str());
    showMessage("邀请已复制，可粘贴给好友：\n" + words, [] {
        // Evaluated when the message is closed, not when the button is tapped. At curStageID 4
        // with no share counted yet, shareWXStage3() runs; with one counted, or at curStageID 3,
        // it is shareWX().
        const bool first = game.curStageID > kThirdStage && getTotalDoNum(game, DayCounter::Shares) < 1;
        first ? shareWXStage3() : shareWX();
    });
}

// Needs no test for an empty page, because the table has this button there only while
// settings.guidePage holds something.
void guidePage(heroUI&) { Host::get().call("openPage", settings.guidePage); }

// ---- The table ------------------------------------------------------------------------------------------------------------

constexpr std::string_view kClick = "common_clickA";

// An entry sets either `screen` or `act`. `there` decides whether the button exists at all for
// this player, while `gate` and `cleared` belong to a button that is there but refuses, see
// refusalOf(). The table is constexpr, so its functions can't capture anything and get the home
// screen as an argument. Designators have to keep the order in which Feature declares its fields.
// A button's name is its key for the marks below, so a renamed button must be renamed there, too.
constexpr Feature kFeatures[] = {
    // The hero
    {.button = "btnBreak", .screen = "breakPanel"},
    {.button = "btnAddTili", .act = [](heroUI& hub) { openWith(hub, "getTiLiPanel", "ShowType", 1); }, .sound = kClick},  // 1: stamina
    {.button = "btnAllHero", .screen = "allHeroPanel"},
    {.button = "btnHeroInfo", .screen = "heroInfoPanel"},
    {.button = "btnMingZuo", .screen = "mingZuoPanel"},
    {.button = "btnChangeSkin", .act = [](heroUI& hub) { hub.changeLook(); }},
    {.button = "btnbuyHero", .act = [](heroUI& hub) { hub.buyCurrentHero(); }, .sound = kClick},
    {.button = "btnbuySkill", .act = [](heroUI& hub) { hub.buyCurrentSkill(); }, .sound = kClick},
    {.button = "btnbuySkill2", .act = [](heroUI& hub) { hub.buyCurrentSkill(); }, .sound = kClick},
    {.button = "btnSelectSkill", .act = [](heroUI& hub) { hub.showPart("selectSkillUI"); }},
    {.button = "btnCloseSelectSkillUI", .act = [](heroUI& hub) { hub.showPart("selectSkillUI", false); }},

    // Battles
    {.button = "btnAttack", .act = start, .gate = Gate::Treasure, .sound = "enterFightA"},
    {.button = "btnInfi", .act = endlessRoad, .sound = kClick},
    {.button = "btnOpenCopy", .screen = "copyMapPanel", .there = cleared<5>, .gate = Gate::Treasure, .cleared = 5, .refusal = "通关第5关解锁妖兽挑战", .sound = kClick, .use = "降服妖兽，赢取奖励"},
    {.button = "btnNewCopy", .act = copies, .there = cleared<2>, .gate = Gate::Hero, .sound = "breakA", .use = "守剑台先开，造化塔、百草谷随后"},
    {.button = "btnLianJi", .screen = "UI_RoomPrefab", .there = [](const GameRuning& game) { return game.openLianJi == 1; }},

    // What makes him stronger
    {.button = "btnLianDan", .screen = "lianDanPanel", .there = foughtFirstBattle, .use = "以灵草炼丹，服下增长修为"},
    {.button = "btnZhuangBei", .screen = "zhuangBeiPanel", .there = cleared<1>, .use = "穿上历练所得，气血伤害都会涨"},
    {.button = "btnShenBin", .screen = "shenbinPanel", .there = cleared<2>, .use = "战斗中助你杀敌，过第3关后探索可得"},
    {.button = "btnGuanXin", .screen = "guanxinPanel", .there = cleared<1>, .use = "花铜钱观星，实力便涨"},
    {.button = "btnGongFa", .screen = "gongFaPanel"},
    {.button = "btnPackage", .screen = "packagePanel"},
    {.button = "btnChouKa", .screen = "choukaPanel", .there = cleared<3>, .cleared = 3, .refusal = "通关第3关解锁探索", .use = "免费探索山野，可得灵草、矿石与神兵"},
    {.button = "btnShop", .screen = "shopPanel", .there = cleared<3>, .sound = kClick, .use = "采买灵草、矿石与锻造符"},
    {.button = "btnZongMeng", .act = sect, .there = cleared<5>, .gate = Gate::Hero, .sound = "zongmenA", .use = "拜入宗门，修习神通与心法"},
    {.button = "btnPet", .screen = "PetPanel_UI", .sound = kClick},
    {.button = "btnDongFu", .act = cave, .there = [](const GameRuning& game) { return game.lv > 20; }, .use = "营建洞府，邀弟子同住"},
    {.button = "btnDongFuNpc", .screen = "dongFuUI", .there = [](const GameRuning& game) { return game.lv > 20; }},
    {.button = "btn_guild", .act = guild, .there = cleared<9>, .gate = Gate::Hero, .use = "结交同道，共讨强敌"},

    // Rewards and events
    {.button = "btnTask", .screen = "taskPanel"},
    {.button = "btnQianDao", .act = [](heroUI& hub) { openScreen(offersFirstDays() ? "PanelQianDao" : "PanelQianDaoMonth", &hub); }, .sound = kClick},
    {.button = "btnRewards", .screen = "rewardPanel", .sound = kClick},
    {.button = "btnCbllb", .screen = "cbllbPanel", .there = [](const GameRuning&) { return false; }},  // not given out at present
    {.button = "btn51Boss", .screen = "wuyiBoss", .event = OpenEvent::MayDayBoss, .gate = Gate::Treasure},
    {.button = "longshen_Enter", .act = [](heroUI& hub) { openWith(hub, "LongShen_UI", "Init"); }, .event = OpenEvent::DragonBoss, .gate = Gate::Treasure},
    {.button = "btnPassCard", .screen = "TongXingZheng_UI", .event = OpenEvent::SeasonPass},
    {.button = "btnShiJian", .screen = "ShiJian_UI", .event = OpenEvent::BossTrial},
    {.button = "btn2026NewYear", .screen = "newYear2026Panel", .event = OpenEvent::NewYear, .gate = Gate::Hero},
    {.button = "btnHuanJing", .screen = "HuanJingPanel", .event = OpenEvent::IllusionRealm, .gate = Gate::Treasure},
    {.button = "btnZLS", .screen = "zlsPanel", .event = OpenEvent::EndlessMap, .gate = Gate::Treasure, .sound = kClick, .soundFirst = true},

    // Around the game
    {.button = "btnMail", .screen = "MailPanel"},
    {.button = "btnSetting", .screen = "settingPanel"},
    {.button = "btnHelper", .act = [](heroUI& hub) { hub.showPart("hleperPanel"); }, .there = foughtFirstBattle, .sound = kClick},
    {.button = "btnCloseHelper", .act = [](heroUI& hub) { hub.showPart("hleperPanel", false); }, .sound = "closePanelA"},
    {.button = "btnTuJian", .screen = "panelTuJian", .sound = kClick},
    {.button = "btnDuiHuanMa", .screen = "PanelDuiHuanMa", .sound = kClick},
    {.button = "btnDownCloudData", .act = [](heroUI& hub) { openWith(hub, "panelCloud", "Init", false); }},  // to upload: downloads are offered at the login
    {.button = "btnHaoPing", .screen = "sharePanel", .there = [](const GameRuning& game) { return game.isInTapTap; }},
    {.button = "btnShareGame", .act = share, .sound = kClick},
    {.button = "btnGongLv", .act = guidePage, .there = [](const GameRuning&) { return !settings.guidePage.empty(); }},
};

// ---- Red dots -------------------------------------------------------------------------------------------------------------

List<HomeMark>& allMarks() {
    // A static inside the function exists from the first call on. HomeMarks objects of different
    // source files are constructed in no fixed order, and whichever comes first still finds a list
    // to add to.
    static List<HomeMark> marks;
    return marks;
}

bool canKaiLu() {                                      // a batch of pills is ready; a second before Brew::finished()
    for (const auto& [furnace, batch] : game.danyaoSys.Making) {
        const make* recipe = SD::make_Dic.find(batch.danfangid);
        const int64_t passed = toLong((DatetimeHelper::GetUtcMilliseconds() - batch.startMakeTime) / 1000);
        // The time grows with the batch: a recipe of 60 s with a danyaoNum of 5 is ready once 300
        // s have passed. The cast makes the product 64 bits wide, so a long batch can't overflow
        // an int. A batch whose recipe isn't in the table is passed over.
        if (recipe && int64_t(recipe->time) * batch.danyaoNum <= passed) return true;
    }
    return false;
}

// Each record holds a button, the condition for its dot and, for the mail, a request that fetches
// what the condition reads. A button may come several times, and one true condition is enough, so
// independent reasons can stay separate. Each name must also occur in kFeatures, as
// HomeMark::feature() relies on finding it.
const HomeMarks marks{
    {"btnBreak", [] { return canBreakAtHome() || pillsWait(); }},
    {"btnMail", [] { return serverMail.anyWaits(); }, [](Component& home) { serverMail.GetMailData(home, [] {}); }},
    {"btnQianDao", signInWaits},
    {"btnTask", [] { return taskCtrl::canGetRewardTask() || taskCtrl::canGetRewardChengJiu(); }},
    {"btnZLS", [] { return ZlsPass::rewardWaits; }},
    {"btnChouKa", [] { return getLastFlyTimeForFreeChouKa() >= double(C::chouka_CD) * 1000; }},
    {"btnChouKa", Draws::talismansWait},
    {"btnLianDan", [] { return CanUnlockNewDanfang(game, game.lv) || canKaiLu(); }},
    {"btnZhuangBei", [] { return ZhuangBeiCtrl::anyMarked() || !ZhuangBeiCtrl::oneKeyMerges().empty() || BenMingCtrl::nextToWear(); }},
    {"btnZhuangBei", [] { return talismans::canWearStone() || talismans::canRaiseStone(); }},
    {"btnGongFa", techniques::canWearMore},
    {"btnDongFu", [] { return Clock::utcNow() >= heroUI::caveReadyAt; }},
    {"btnAttack", [] { return presentsWait(game) || storyWaits(0, kPages); }},
    {"btnZongMeng", [] { return sect::guide::somethingWaits() || techniques::talismanWaits() || sect::libraryHelps() || sect::wenDaoHelps(); }},
    {"btnPet", [] { return hasIdlePet() || canRaisePet(); }},
    {"btnShenBin", [] { return nextHelp().itemid > 0; }},
    {"btnHelper", disciple::someoneRises},             // this button opens the menu in which the next one lies
    {"btnDongFuNpc", disciple::someoneRises},
    {"btnMingZuo", [] { return game.curHero && isHerounLock(game, game.curHero->id) && canOpenPoint(); }},
    {"btnAllHero", [] { return heroToChoose(game) != nullptr; }},
};

}  // namespace

std::span<const Feature> hubFeatures() { return kFeatures; }

bool isThere(const Feature& feature) {
    // Both parts must hold. An entry without `there` passes the first, and one without an event
    // passes the second; an event's button goes once no days are left.
    return (!feature.there || feature.there(game)) && (!feature.event || OpenEvent::daysLeft(feature.event) > 0);
}

HomeMarks::HomeMarks(std::initializer_list<HomeMark> marks) {
    // The object itself keeps nothing. It is constructed for this effect alone, which is why
    // `marks` above is never used by name.
    for (const HomeMark& one : marks) allMarks().add(one);
}
// Complete only after the globals have been constructed; a span taken earlier would miss the marks
// of files that come later.
std::span<const HomeMark> homeMarks() { return allMarks(); }

bool isMarked(std::string_view button) {
    // The order of the tests matters: the name is compared first, so feature() is looked up only
    // for marks of this button, and the condition, which may search through much of the game's
    // state, comes last. A button that isn't there has no dot, even if its condition would hold:
    // at level 20 btnDongFu stays unmarked. An unknown name simply gives false.
    return std::ranges::any_of(allMarks(), [button](const HomeMark& mark) { return mark.button == button && isThere(mark.feature()) && mark.waits(); });
}

// Dereferences the result of the search without a test, so `button` has to be a name from
// kFeatures.
const Feature& HomeMark::feature() const { return *std::ranges::find(kFeatures, button, &Feature::button); }

// An empty result means that the feature may open. `missing` is written only when a hero or a
// treasure is lacking, and then names the button that buys it; a refusal because of the stage
// leaves it untouched, so the caller must set it beforehand.
std::string refusalOf(const Feature& feature, const GameRuning& game, std::string_view* missing) {
    // isHerounLock() and isSkillunLock() are true for what is already unlocked. No current hero or
    // treasure counts as owned, since there is nothing to buy.
    const bool ownsHero = !game.curHero || isHerounLock(game, game.curHero->id);
    const bool ownsTreasure = !game.curSkill || isSkillunLock(game, game.curSkill->id);
    const auto lacks = [&](std::string_view button, const char* word) {
        if (missing) *missing = button;
        return std::string(word);
    };
    // Either gate demands both the hero and the treasure; its kind only decides which is named
    // first.
    if (feature.gate != Gate::None && !(ownsHero && ownsTreasure)) {
        // Where both are missing, the gate's own comes first.
        const bool lacksTreasure = feature.gate == Gate::Treasure ? !ownsTreasure : ownsHero;
        // At least one is missing here. Behind a Hero gate an owned hero therefore means that the
        // treasure is lacking; behind a Treasure gate an owned treasure means that it is the hero.
        return lacksTreasure ? lacks("btnbuySkill", "请先解锁当前法宝") : lacks("btnbuyHero", "请先解锁当前角色");
    }
    // Reached only when the gate is satisfied, so what he must buy is named before the stage. With
    // cleared = 5, the refusal lasts up to curStageID 5 and ends at 6, in step with cleared<5>.
    return game.curStageID > feature.cleared ? std::string() : std::string(feature.refusal);
}
