/*
 * Runs the main battle screen. started() wires the buttons to the panels, the room dungeon and the
 * skills; step() then advances flytimes, the clock against which the gauges and countdowns here
 * are measured, and does nothing while game.isFightStop is set. A little over every 0.6 s it calls
 * refresh(), which rebuilds the open lists and fills the gauges of the weapon and the hero's art.
 * A full gauge lights its button, which waits for the player or is tapped at once when its toggle
 * is on.
 */
#include "battle/hud/FightTopUI.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/Danger.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/TileScene.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CoopRoom.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hud/BattleCells.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Items.h"
#include "config/Modes.h"
#include "config/Skills.h"
#include "config/StageType.h"
#include "core/FactroyManager.h"
#include "core/SceneController.h"
#include "core/SceneHelper.h"
#include "core/Settings.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Texts.h"
#include "core/widgets/Cells.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "core/widgets/Talk.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "state/Saves.h"
#include "state/service/StageRules.h"
#include <SDL2/SDL_clipboard.h>

// The battle screen itself: its buttons and what it does by the clock.

static const Registered<FightTopUI> entry("FightTopUI");
using Info = ZhuangBeiBuffInfo;

// Dereferences game.fightCtrl unchecked. Code that may run without a battle has to test the
// pointer first, as inRooms() does.
static FightCtrl& fight() { return *game.fightCtrl; }
static bool inRooms() { return game.fightCtrl && fight().isZLDG(); }
static void flip(const Ref<Object>& panel) { panel->activate(!panel->active()); }
// An alpha of 0 hides the object but leaves it active, unlike activate(false).
static void setAlpha(Object& object, float alpha) { object.getOrAdd<Group>().alpha = alpha; }

// Searches by registered class name, so the caller doesn't need the type's definition. The walk
// may meet several matches; the test of found keeps the first. The result is null when there is
// none.
Component* componentBelow(Object& top, std::string_view className) {
    Component* found = nullptr;
    top.eachBelow<Component>([&](Component& part) {
        if (!found && part.type().name == className) found = &part;
    });
    return found;
}

// The comma expression installs the hook while static objects are initialised; the bool merely
// gives that expression a place to run. The hook does nothing when no battle screen exists.
[[maybe_unused]] static const bool tipsKnown = (features.ShowBuffTips = [](int buff) {
    if (game.fightCtrl && fight().topUI) fight().topUI->ShowBuffTips(buff);
}, true);

// ---- On and off --------------------------------------------------------------------------------------------------

void FightTopUI::shown() {
    flytimes = 0;
    UIAutoReSize();
}

void FightTopUI::hidden() { shenBinCtrl::unDeploySkills(shenbinSkill, false); }

void FightTopUI::started() {
    wirePanels();
    wireRooms();
    wireSkills();
    btnDouYinRecodeing->object().activate(false);
    txtKilled->set("0");
    txtLevel->set("1");
    expSlider->set(0);
}

void FightTopUI::UIAutoReSize() {
    constexpr float kInwards = -204.58f;               // x of the button on less wide screens
    logScreenSize();
    if (!btnHateRecode || !isPadUI()) return;
    Object& button = btnHateRecode->object();
    button.setLocalPosition({kInwards, button.localPosition().y});
}

// ---- Buttons -----------------------------------------------------------------------------------------------------

// The records and the bags share the left side: one is open at a time.
void FightTopUI::flipAtSide(const Ref<Object>& panel) {
    // Read before the loop, which closes this panel along with the others. Read afterwards it
    // would be true each time, and a second press could no longer close the panel.
    const bool opens = !panel->active();
    for (const Ref<Object>& one : {panelHateRecode, panelBulletTongJi, zldgBeiBaoPanel, panelBagCollect}) one->activate(false);
    panel->activate(opens);
}

// The condition is kept and asked later, so it holds its own copy of the reference to the list.
// The text then follows the list as it fills and empties.
static void sayWhenEmpty(const Ref<Object>& panel, const Ref<Object>& list) {
    panel->find("nothing")->need<Text>().visibleIf([list] { return list->childCount() == 0; });
}

void FightTopUI::wirePanels() {
    sayWhenEmpty(panelHateRecode, listHateRecodeContent);
    sayWhenEmpty(zldgBeiBaoPanel, zldglistContent);
    sayWhenEmpty(panelBagCollect, panelBagRoot);
    btnPause->onTap([this] { pause(); });
    // Passes the tap on, so both buttons share one handler.
    btnPause2->onTap([this] { btnPause->tap(); });
    btnSpeed->onTap([this] { changeSpeed(); });
    // The panel is flipped first because freshHateRecode() returns at once for a closed one. An
    // opened panel is thus filled now, not at the next refresh.
    btnHateRecode->onTap([this] { flipAtSide(panelHateRecode), freshHateRecode(); });
    panelHateRecode->find("btnMore")->need<Button>().onTap([this] {
        flip(panelHateRecode->find("more"));
        panelBulletTongJi->activate(false);            // its button stands in that part
    });
    panelHateRecode->find("more/tools")->need<Image>().visibleIf([] { return settings.battleTools; });
    const auto tellWhichDamage = [this] { btnSwitchHate->label = Info::isAllHate ? "当前Dps统计：总伤" : "当前Dps统计：秒伤"; };
    tellWhichDamage();                                 // the choice may be an earlier battle's
    btnSwitchHate->onTap([tellWhichDamage] {
        // Rows already in the list keep their old figures until freshHateRecode() rebuilds them.
        Info::isAllHate = !Info::isAllHate;
        tellWhichDamage();
    });
    btnBulletTongJi->onTap([this] { flip(panelBulletTongJi), freshBulletTongJi(); });
    btnClearLog->onTap([this] {                        // leaves what was logged since its last press
        clearLog();
        showLog();
        game.listLog.clear();
    });
    btnLogCopy->onTap([this] {
        SDL_SetClipboardText(txtLog->text.c_str());
        showTips("日志拷贝成功");
    });
    btnMuZhuang->onTap([this] {
        muzhuSelectEntriesPanel->activate(true);
        muzhuSelectEntriesPanel->send("show", false);
    });
    btnLingLiPengFa->onTap([this] {
        zijiSelectEntriesPanel->activate(true);
        zijiSelectEntriesPanel->send("show");
    });
}

void FightTopUI::wireRooms() {
    btnLeaveZLDG->onTap([this] { leaveRooms(); });
    btnOtherArea->onTap([this] {
        showselectZldgArea();
        selectZldgArea->send("showCloseButton");
    });
    btnBeiBao->onTap([this] { flipAtSide(zldgBeiBaoPanel); });
    btnExitCollect->onTap([] {  // heard by the map's CollectCopyManager
        // The map may have no curtilescent, in which case the tap does nothing.
        if (fight().curtilescent) fight().curtilescent->object().send("OnClickExitCopy");
    });
    btnBagCollect->onTap([this] {
        flipAtSide(panelBagCollect);
        if (fight().curtilescent) fight().curtilescent->object().send("OnClickBag");
    });
}

void FightTopUI::wireSkills() {
    // Bound to the toggle itself, so the buff row appears and vanishes with it; refresh() fills
    // the row while the toggle is on.
    listContent->need<Layout>().visibleIf([this] { return togCharBuff->on; });
    listBossBuff->need<Layout>().visibleIf([this] { return bossSlider->object().active() || fhzBossSlider->object().active(); });
    btnBeenCharSkill->onTap([] {
        simpleSkillSystem& skills = *fight().chSkillSys;
        skills.setBeenSkill(!skills.getBeenSkill());
    });
    btnHeroSkill1->onTap([this] { pressHeroSkill(); });
    btnShenBing->onTap([this] { pressShenBin(); });
    btnShenBing123->onTap([this] { endShenBin(true); });
    btnHero20FullKill->onTap([this] { fullKill(); });
}

// The listener is replaced before the toggle is set. In the other order, a change reported by
// set() would be stored under the former key. The toggle comes on for a stored 1 and stays off for
// other values.
void FightTopUI::keepsChoice(Toggle& toggle, const std::string& key) {
    toggle.changed.listen(*this, "choice", [key](bool on) { myPlayerPrefs::SetInt(key, on); });  // in place of the listener for another key
    toggle.set(myPlayerPrefs::GetInt(key) == 1);
}

// A networked battle opens no pause panel; the button asks whether to leave instead, and the
// battle runs on behind the question.
void FightTopUI::pause() {
    if (!fight().isNetWorkCopyMap()) {
        pausePanel->activate(true);
        return pausePanel->send("show");
    }
    showConfimPanel("确定退出当前战斗吗？", [] {
        // Tested when the player confirms, since the room may have gone while the question stood
        // open.
        if (CoopRoom::current) CoopRoom::current->LeaveRoom();
        game.team.clear();
        SceneController::leaveBattle();
    });
}

// Changes the wanted speed alone. step() compares it with the time scale and applies it, so a
// press during a halt takes effect when the battle goes on. Presses alternate between 2 and 1.
void FightTopUI::changeSpeed() {
    constexpr int kOpensAt = 3;
    if (game.curStageID < kOpensAt) return showTips("第三关开启加速功能");
    const bool fast = gameSpeed < 2;
    gameSpeed = fast ? 2 : 1;
    btnSpeed->object().need<Image>().setPicture(fast ? "btn_fight_speedup3_2" : "btn_fight_speedup3_1");
    showTips(fast ? "加速可能会造成卡顿" : "加速已取消");
}

void FightTopUI::clearLog() { txtLog->set({}); }
// Appends to the text that is already there; a caller that wants just the current list must call
// clearLog() first.
void FightTopUI::showLog() {
    for (const std::string& line : game.listLog) txtLog->text += line + "\n";
}

// ---- Way out of the room dungeon: a disciple may stand there -----------------------------------------------------

void FightTopUI::leaveRooms() {
    constexpr int kAtTheGate = 3;
    // Without a disciple at the gate the dungeon ends at once. Otherwise the talk decides, and its
    // answer arrives in onGateTalkEnd().
    if (!fight().curNpc || fight().curNpcStartType != kAtTheGate) return fight().onEndZldg(true);
    loadJuQingAB([this, self = Ref<FightTopUI>(this)] {
        // The callback may come when this screen no longer exists, so self is tested before a
        // member is used. The talk's own callback makes the same test.
        Object* panel = self ? Helper::addPrefabitem("TalkPanel", *object().parent()) : nullptr;
        if (!panel) return;
        const Ref<talkPanel> talk = panel->need<talkPanel>();
        talk->Init(fight().curNpcEventId, [this, self, talk] { if (self) onGateTalkEnd(talk->curSelectIndex); }, fight().curNpc);
    });
}

// Answer 0 leaves the dungeon and 1 starts the fight; another index changes nothing, and the hero
// stays in the room.
void FightTopUI::onGateTalkEnd(int answer) {
    enum { Leave, Fight };
    if (answer == Leave) return fight().onEndZldg(true);
    if (answer != Fight) return;
    btnOtherArea->object().activate(false);
    btnLeaveZLDG->object().activate(false);
    const Component* gate = componentBelow(fight().object(), "zldgGate");
    if (!gate) throw Failure("this room has no gate to fight at");
    gateObj = gate->object();
    // A reference of its own to the disciple, so that the count below reaches the same record even
    // if curNpc changes during freshNpc().
    const Shared<npcInfo> npc = fight().curNpc;
    const Vec2 at = gateObj->position();
    // The opponent appears 3 units to the right of the gate, whose position was read before the
    // gate is taken away.
    fight().fightNpcStatus = fight().freshNpc(npc, at.x + 3, at.y, 0, true, false);  // as an enemy
    // The player may have held the skills in the rooms. Releasing them also lets the gauges fill
    // again, since gaugesStand() asks the same switch.
    fight().chSkillSys->setBeenSkill(false);
    gateObj->activate(false);
    // Raised before the save below, so that the saved record includes this fight.
    ++npc->fightTimesInZLDG;
    saveNpcData(true);
}

// ---- Set-up for the kind of stage. Pictures stand in the template. -------------------------------------------------

void FightTopUI::loadUIAssert() {
    // Resets what an earlier battle may have left, such as the doubled speed, and picks the parts
    // that suit the stage. The last lines are for the room dungeon alone.
    btnMuZhuang->object().activate(game.curcopymapid == kDummies && !game.isInfiModel);
    infiJiFenUI->activate(game.isInfiModel);
    txtInfiJifen->set("0");
    txtGotMoney->object().parent()->activate(keepsCoins(game));
    txtTimes->set(GetFlyTimes());                      // a panel may hold the battle from the start
    countDownToBoss();
    // Both clocks stay active and share the place by opacity: a Road stage with a boss wave shows
    // the countdown, while other stages and the endless mode show the time that has passed.
    const bool waitsForBoss = fight().curStage().type == StageType::Road && fight().curStage().bosswave > 0 && !game.isInfiModel;
    setAlpha(txtTimes->object(), waitsForBoss ? 0 : 1);
    setAlpha(txtDaoJiShiTimes->object(), waitsForBoss ? 1 : 0);
    gameSpeed = 1;
    btnSpeed->object().need<Image>().setPicture("btn_fight_speedup3_1");
    if (!inRooms()) return;
    imgInfo->activate(false);
    imgZhenLing->activate(true);
}

void FightTopUI::ShowGameTime() { text_gameTime->object().activate(true); }
void FightTopUI::UpdateGameTime(float time) {
    text_gameTime->set("剩余时间:" + DatetimeHelper::sec_to_hms(toInt(time)));
}

// ---- Each step ---------------------------------------------------------------------------------------------------

void FightTopUI::step() {
    constexpr float kRefresh = 0.6f, kFullKillAt = 3540;  // s; after 59 minutes hero 20's strike comes by itself
    // While the battle is held neither flytimes nor the weapon's cooldown advances. The return
    // also keeps the speed set further down from overriding the scale of 0 that a panel such as
    // the chest relies on.
    if (game.isFightStop) return;
    flytimes += Time::delta();
    curShenBinCD += Time::delta();
    // Tapped once: the flag set below stops later steps from coming here.
    if (flytimes >= kFullKillAt && !fightState.hasUserHero20sKill && gift(Gift::Annihilates)) {
        btnHero20FullKill->tap();
        fightState.hasUserHero20sKill = true;          // even if an error ended it: else each step would try again
    }
    if (inRooms()) {
        tickDanger();
        showNextItem();
    }
    btnBeenCharSkill->label = fight().chSkillSys->getBeenSkill() ? "释放技能" : "屏蔽释放技能";  // rooms hold his skills, too
    // Other code changes the scale, too. The chest's take() sets it to 1, for example, and a
    // chosen speed of 2 comes back here at the next step.
    if (Time::scale() != gameSpeed) Time::setScale(gameSpeed);
    if (flytimes - lastUpdateTick > kRefresh) refresh();
    countDownToBoss();
}

// The longer the hero stays, the more dangerous the rooms.
void FightTopUI::tickDanger() {
    FightCtrl& rooms = fight();
    const zldg_stage* room = rooms.curZldgStage;
    if (room && rooms.curAreaWarnVal < float(room->maxwarn)) {
        // Pace is a percentage: a pace of 150 with a warnper of 2 adds 3 a second. The same amount
        // goes to two sums: curAreaWarnVal stops the growth once the room's maxwarn is reached,
        // and curWarnVal leads to the next danger level.
        const float more = Time::delta() * (float(Danger::pace(rooms)) / 100) * float(room->warnper);
        rooms.curAreaWarnVal += more;
        rooms.curWarnVal += more;
    }
    // The threshold is subtracted rather than the sum set to 0, so what exceeds it counts towards
    // the next level. At the highest level the sum still falls back, but the level stays.
    if (rooms.curWarnVal >= MAXWarnValue) {
        rooms.curDamageVal = std::min(rooms.curDamageVal + 1, getMAXZLDGDamageVal());
        rooms.curWarnVal -= MAXWarnValue;
        txtWeiXianDu->set(std::to_string(rooms.curDamageVal));
    }
    sliderWarnVal->set(rooms.curWarnVal / MAXWarnValue);
}

// The highest danger level: as good as no limit on the endless map; else as many levels as the tables of Danger.h have.
int FightTopUI::getMAXZLDGDamageVal() const { return fight().isZLDG_ZLS() ? 100000 : 10; }

void FightTopUI::showNextItem() {
    if (flytimes - lastCheckShowGetItemTick <= 1) return;
    // Set even when the queue is empty, so the last item stays visible for more than a second
    // before its icon is hidden.
    lastCheckShowGetItemTick = flytimes;
    getInZLDGItemIcon->object().activate(!listAllGetItemInZLDG.empty());
    if (listAllGetItemInZLDG.empty()) return;
    // A copy, because the entry is removed from the list before its fields are used.
    const ItemInfo item = listAllGetItemInZLDG[0];
    listAllGetItemInZLDG.removeAt(0);
    const Item& row = SD::Item_Dic.at(item.itemId);
    getInZLDGItemIcon->setPicture(row.dropIcon);
    txtGetInZLDGItemName->set(row.name + " x" + std::to_string(item.itemCount));
}

// Asked each step; the words are made anew only when another whole second has begun.
void FightTopUI::countDownToBoss() {
    if (game.isInfiModel || fight().curStage().type != StageType::Road) return;
    // bosstime is in milliseconds: 180000 at a flytimes of 60 leaves 120 s. At the first call
    // daojishiTick is still 0 and this gives -1; the test for an empty text makes sure that the
    // words are written then, even if both numbers agree.
    const int before = daojishiTick > 0 ? toInt(float(fight().curStage().bosstime / 1000) - daojishiTick) : -1;
    daojishiTick = flytimes;
    const int seconds = toInt(float(fight().curStage().bosstime / 1000) - flytimes);
    if (seconds == before && !txtDaoJiShiTimes->text.empty()) return;
    txtDaoJiShiTimes->set(seconds >= 1 ? Helper::getFromFenAndMiao(seconds) : "妖兽来袭");
}

// ---- The refresh -------------------------------------------------------------------------------------------------

std::string FightTopUI::GetFlyTimes() const {
    // The seconds before are added to the displayed clock alone. flytimes stays as it is, so
    // timers measured against it are not shifted in a shared battle.
    const float before = CoopRoom::current ? CoopRoom::current->secondsBefore() : 0;
    return Helper::getFromFenAndMiao(toInt(before + flytimes));
}

// Both list functions return early when their panel is closed, so calling them here costs little.
void FightTopUI::refresh() {
    shenBinCtrl::checkJueEnd();
    freshHateRecode();
    freshBulletTongJi();
    lastUpdateTick = flytimes;
    txtTimes->set(GetFlyTimes());
    txtKilled->set(std::to_string(game.curKillNumber));
    // Either call returns false while the gauges stand still, and the rest of the refresh is then
    // left out. A hidden button returns true and doesn't hold up what follows.
    if (!refreshShenBin() || !refreshHeroSkill()) return;
    if (fight().chinfo) refreshHero18();
    if (togCharBuff->on) refreshBuffs();
}

// The gauges halt only in the room dungeon. Elsewhere holding the skills leaves them filling.
bool FightTopUI::gaugesStand() const { return inRooms() && fight().chSkillSys->getBeenSkill(); }
// Written as a negation because 0 / 0 is NaN, which compares false with everything: share >= 1
// would call such a gauge empty for good.
static bool isFull(float share) { return !(share < 1); }  // a weapon that needs nothing divides by 0, and is full

// Makes a filled gauge's button usable; whether it is tapped at once is the caller's decision.
static void light(Button& button, Image& ring, Image& icon) {
    ring.object().activate(true);
    setAlpha(icon.object(), 1);
    button.pressable = true;
}

// The first hero's art is loosed by itself from the start, so a player may wait for the weapon to do the same.
static void tellWeaponWaits() {
    constexpr char kTold[] = "toldShenBin";
    // Kept in the preferences, so the tip is given once and not again in later battles. The caller
    // comes here each time it finds the gauges full and the toggle off.
    if (myPlayerPrefs::GetInt(kTold)) return;
    myPlayerPrefs::SetInt(kTold, 1);
    showTips("神兵已蓄满，点它放出；点亮“自动”，便自行放出");
}

// Fills two gauges, power and cooldown, and both must be full before the button lights. The result
// tells refresh() whether to go on: false means that the gauges stand still, not that the weapon
// isn't ready.
bool FightTopUI::refreshShenBin() {
    constexpr int kQuickWeapon = 123;
    if (!btnShenBing->object().active() || !fight().chinfo) return true;
    if (gaugesStand()) return false;
    // Drawn before the one-second test, so the cooldown ring moves at each refresh while the power
    // rises in larger, rarer steps.
    shengbinPowerProgressImageCD->fill = curShenBinCD / MaxShenBinCD;
    if (flytimes - lastAddShenBinPower < 1) return true;       // asked at each refresh, that makes it 1.2 s
    // An effect1(303) of 20 makes the share 1.2, and the quick weapon adds 0.5 to that, for 1.7.
    // An effect1(306) of 0.1 then divides the gain by 0.9, about 1.11 times as much; it must stay
    // below 1.
    float share = 1 + shenBinCtrl::effect1(303) / 100;
    if (shenBinCtrl::getEquipedMianSkillInfo().id == kQuickWeapon) share += 0.5f;
    // Weapon 306 shortens the second. A refresh is too rare to tell 0.9 s from it, so more comes at once.
    curShenBinPower += shenBinCtrl::POWERGETPERMIAO * share / (1 - shenBinCtrl::effect1(306));
    shengbinPowerProgressImage->fill = curShenBinPower / MaxShenBinPOWER;
    lastAddShenBinPower = flytimes;
    if (!isFull(shengbinPowerProgressImage->fill) || !isFull(shengbinPowerProgressImageCD->fill)) return true;
    light(*btnShenBing, *shenbinOK, *shenbinIcon);
    togAutoShenBin->on ? btnShenBing->tap() : tellWeaponWaits();
    return true;
}

// Works like the weapon's gauge, but on time alone. With QuickerByKills, a cooldown of 30 and a
// kill number of 2 becomes 28, then 26 at the next refresh, and so on down to 1, which also keeps
// the divisor below from reaching 0.
bool FightTopUI::refreshHeroSkill() {
    if (!btnHeroSkill1->object().active() || !fight().chinfo) return true;
    if (gaugesStand()) return false;
    // On purpose each refresh takes the kills off the cooldown anew: hero 1 waits less and less.
    if (gift(Gift::QuickerByKills)) heroSkillCD = std::max(heroSkillCD - float(fightState.skill40910KillNumberCD), 1.0f);
    // With a start at 100 and a cooldown of 30, the gauge is half full at a flytimes of 115.
    heroSkillPowerProgressImage->fill = (flytimes - lastStartHeroSkillTick) / heroSkillCD;
    if (!isFull(heroSkillPowerProgressImage->fill)) return true;
    light(*btnHeroSkill1, *heroSkillOK, *heroSkillIcon);
    // The tap comes after light(), which has made the button pressable.
    if (togAutoHeroSkill->on) btnHeroSkill1->tap();
    return true;
}

// Measures by gameClock.flyTimes, not by this screen's flytimes; the ticks in fightState must come
// from that same clock.
void FightTopUI::refreshHero18() {
    const double now = gameClock.flyTimes;
    if (gift(Gift::KarmicFire) && fight().chinfo->isHero18BianSheng && fightState.lastHero18StartbianShen > 0 &&
        now - double(fightState.lastAddShiLinZhiShangTick) >= 1) {
        // Remembers this grant, so the next one is at least a second away. As the question is
        // asked only at refreshes, the gap is usually longer.
        fightState.lastAddShiLinZhiShangTick = float(now);
        fight().chinfo->buffManager->addBuff(BUFF::SHILINGZHISHANG, 0, 0, {}, {});
    }
    if (!gift(Gift::Rebirth)) return;
    // With a last tick of 100 and a cooldown of 60, 30 s are left at 130. At 0 or below the text
    // says that rebirth is ready.
    const double left = double(fightState.lastHero18FuHuoTick + Info::getFuHuoCD(fightState.hero18FuHuoNumber)) - now;
    hero18MingZuo6->object().getBelow<Text>()->set(left <= 0 ? "可复活" : std::to_string(toInt(left)));
}

// The cells go back to their pool and the row is built anew, so nothing kept in a cell outlasts a
// refresh. showEquipBuff() appends to the same row and relies on its having just been emptied.
void FightTopUI::refreshBuffs() {
    const Ref<charStatus>& hero = fight().chinfo;
    Helper::RemoveAllChildrenPool(*listContent);
    if (hero)
        hero->buffManager->getAllBuff().each([&](const Stacks& stacks) {
            if (stacks.count() < 1) return;
            if (Object* cell = Helper::addPrefabitem("buffRander", *listContent))
                cell->need<buffRander>().Init(stacks.id, hero->buffManager->getBuffNum(stacks.id));
        });
    showEquipBuff();
}

void FightTopUI::showEquipBuff() {
    const charStatus* hero = fight().chinfo.get();
    // Gives 1 while the hero has the effect and hasn't used it, else 0; without a hero it is 0 as
    // well.
    const auto unused = [hero](int effect, int times) { return hero && hero->zhuangbeiBuff.has(effect) && times < 1 ? 1 : 0; };
    // Shown are the effects of equipment that have gathered something, that last, or that wait to be used.
    struct Cell { int id, count; };                    // id: the piece of equipment whose icon stands for the effect
    // Numbers of stacks and plain flags share the count: a flag counts as 1, which the cell shows
    // without a number. Icons 2001 and 3002 each stand for two effects and can appear twice.
    const Cell cells[] = {{1000, fightState.buff50overLay}, {3000, fightState.buff65OverLay}, {1002, fightState.buff54IsGot},
                          {2000, fightState.buff57Start}, {2001, fightState.buff59overLay}, {2001, fightState.buff60Start},
                          {3001, fightState.isBuff67Got}, {3002, fightState.isBuff69Got}, {3002, fightState.isBuff70Got},
                          {1001, fightState.buff53OverLay}, {2002, unused(61, fightState.buff61Times)}, {2003, unused(63, fightState.buff63Times)}};
    for (const Cell& one : cells)
        if (one.count > 0)
            if (Object* cell = Helper::addPrefabitem("equipBuffRander", *listContent)) cell->need<equipBuffRander>().Init(one.id, one.count);
}

// ---- Damage records, pools ---------------------------------------------------------------------------------------

void FightTopUI::freshHateRecode() {
    // With the toggle off, an open panel keeps its last rows, so the figures can be read at rest.
    if (!togHateRecode->on || !panelHateRecode->active()) return;
    Helper::RemoveAllChildrenPool(*listHateRecodeContent);
    const auto add = [this](int kind, int id, const hateRecode& record, int64_t count) {
        if (Object* cell = Helper::addPrefabitem("hateRecodeRander", *listHateRecodeContent))
            cell->need<HateRecodeRander>().init(kind, id, record, count);
    };
    // Casts are counted in a dictionary of their own; a skill missing there passes 0, which the
    // cell leaves out. Weapons and buffs below pass 0 for the same effect.
    for (const auto& [id, record] : fightState.dicSkillHateRecode)
        if (record.hate > 0 && SD::skillInfo_Dic.has(id)) add(HateRecodeRander::Skill, id, record, fightState.dicSkillCountRecode.get(id, 0));
    for (const auto& [id, record] : fightState.dicWeaponHateRecode)
        if (record.hate > 0) add(HateRecodeRander::Weapon, id, record, 0);
    for (const auto& [id, record] : fightState.dicBuffHateRecode)
        if (record.hate > 0) add(HateRecodeRander::Buff, id, record, 0);
}

void FightTopUI::freshBulletTongJi() {
    constexpr int kMany = 100;
    if (!panelBulletTongJi->active()) return;
    Helper::RemoveAllChildrenPool(*listBulletTongJi);
    // Names are gathered first and cells made afterwards, because taking a cell from a pool during
    // the walk would alter the pools being walked.
    List<std::pair<std::string, int>> many;            // the cells come from pools too
    GameObjectPool::instance->eachPool([&](const std::string& name, int count) {
        // A pool of 99 is left out; one of 100 is listed.
        if (count >= kMany) many.emplace_back(name, count);
    });
    for (const auto& [name, count] : many)
        if (Object* cell = Helper::addPrefabitem("bulletRander", *listBulletTongJi)) cell->need<BulletRander>().init(name, count);
}
