/*
 * Freezes the battle while the menu is open, lists the chosen perks and the fusions, edits
 * settings and leads out of the fight. show() loads the settings into the toggles and stops time;
 * close() writes them back and lets time run. Leaving first asks with the text of costOfLeaving(),
 * then leaveFight() takes the screen's own exit, a result screen, or the direct way out. wayOut()
 * and endsWithResult() serve both the text and the route, so that the two agree.
 */
#include "battle/hud/PauseUI.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/hud/PerkPicker.h"
#include "config/Skills.h"
#include "config/StageType.h"
#include "core/AudioManager.h"
#include "core/Music.h"
#include "core/SceneController.h"
#include "core/SceneHelper.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "core/widgets/PopIn.h"
#include "engine/object/Time.h"
#include "state/Counters.h"
#include "state/Saves.h"
#include "state/Snapshot.h"
#include "state/service/StageRules.h"

static const Registered<PauseUI> pauseEntry("PauseUI");
static const Registered<hengchengRander> fusionEntry("hengchengRander");

// The fused skills that are listed, in this order; the table has more.
constexpr int kFusions[] = {401, 2001, 1701, 601, 1101, 1301, 1601, 501, 901, 201, 1401, 101, 301, 701, 801, 1001, 1201, 1501};
constexpr int kFusionStar = 21;            // shows which were found

static bool isOfStoryBoard() { return game.selectStageID >= 88002 && game.selectStageID <= 88004; }  // who leaves it leaves the chapter
static bool endsWithResult() { return game.isInfiModel || isSettledWhenLeft(game.curcopymapid); }

// The screen's own way out, with all that was won: of the tower, the valley and the rooms.
static Button* wayOut() {
    // Asked anew at each call, because the answer depends on what the HUD shows at that moment;
    // null means that no such exit is active.
    const FightTopUI& hud = *game.fightCtrl->topUI;
    if (hud.equipCopyLeaveTime->active()) return hud.equipCopyLeaveTime->findBelow("skip")->get<Button>();
    for (const Ref<Button>& exit : {hud.btnExitCollect, hud.btnLeaveZLDG})
        if (exit->object().active()) return exit.get();
    return nullptr;
}

// With 0, costOfLeaving() ends its sentence without mentioning stamina; a Rooms stage gives 1, so
// there the loss of 1 point is named.
static int staminaPaid(const stage& row) {
    if (row.type == StageType::Rooms) return 1;
    return row.type == StageType::Road && row.id <= kLastStage ? kBattleCost : 0;
}

// The first case that fits wins, so the special modes stand before the general sentence. wayOut()
// is asked before endsWithResult(), as in leaveFight(); swapping them in one place only would
// announce a different ending from the one that follows.
static std::string costOfLeaving() {
    const std::string nothing = "现在离开，这一战所得便都散去了";
    const stage& row = game.fightCtrl->curStage();
    if (game.curcopymapid == kDummies) return "木桩随时可再练，离开并无所失。";
    if (wayOut()) return "现在离开，已得之物都会随身带走。";
    if (endsWithResult()) return "现在离开，便按眼下的战果结算。";
    if (countsWhenHeFalls(row.id, game.curcopymapid)) return "伤害在你倒下时才作数。现在离开，这一战便不计；留下战到力竭，方有战绩。";
    if (game.fightCtrl->isZLDG_ZLS())  // what is left to the fallen: EndlessMap.cpp, `died`
        return game.fightCtrl->isZLSWuJingModel ? "无尽妖潮只在倒下时记下波数。现在离开，这一次便不上榜；先前的积分已经记下。"
                                                : "现在离开，此行不计积分；留下战到力竭，仍可得七成。";
    if (isOfStoryBoard()) return "现在离开，这一篇故事便要从头读起，也要再付体力。";
    if (row.id == kEndlessRoad) return "长路只在倒下时结算。" + nothing + "。";
    const int paid = staminaPaid(row);
    return nothing + (paid ? "，所耗的" + std::to_string(paid) + "点体力也不返还。" : "。");
}

// ---- In and out ------------------------------------------------------------------------------------------------------

void PauseUI::made() {
    // Makes a tap handler that stores the value and saves at once, unlike the toggles, which wait
    // for keepOptions(). Both arguments are captured by value, since the handler outlives this
    // call.
    const auto set = [](int GameRuning::*option, int value) {
        return [option, value] {
            game.*option = value;
            saveData();
            if (option == &GameRuning::shenyinSet) game.fightCtrl->oggBGM->closeOrPlayerMusic();
        };
    };
    // Of each pair one button shows: a tap stores the value that hides it and reveals its partner.
    // Whatever is not 1 counts as off.
    btnYinXiao->visibleIf([] { return game.yinxiaoSet == 1; }).onTap(set(&GameRuning::yinxiaoSet, 0));
    btnYingXiao2->visibleIf([] { return game.yinxiaoSet != 1; }).onTap(set(&GameRuning::yinxiaoSet, 1));
    btnYingYue->visibleIf([] { return game.shenyinSet == 1; }).onTap(set(&GameRuning::shenyinSet, 0));
    btnYingYue2->visibleIf([] { return game.shenyinSet != 1; }).onTap(set(&GameRuning::shenyinSet, 1));
    alphaSlider->changed.listen(*this, "alpha", [](float value) { game.skillAlpha = value; });

    for (const Ref<Button>& button : {btnClose, btnGoOn}) button->onTap([this] { close(); });
    btnDropFight->onTap([this] {
        // A decided battle can no longer be dropped: the menu closes, which lets time run on
        // towards the result. A screen with its own exit still gets the question.
        const bool isOver = game.fightCtrl->isDecided() || game.fightCtrl->chinfo->isDefeated;
        if (!wayOut() && isOver) return close(), showTips("胜负已分，战果即刻揭晓");
        comfigPanel->findBelow("words")->need<Text>().set(costOfLeaving() + "当真要走？");
        comfigPanel->activate(true);
    });
    btnComfigCancel->onTap([this] { comfigPanel->activate(false); });
    btnComfigOK->onTap([this] { leaveFight(); });
}

void PauseUI::show() {
    const stage& row = game.fightCtrl->curStage();
    const std::string number = row.name == "0" ? "" : " " + row.name;  // "0": the stage is on no page of the map
    txtStage->set(row.type == StageType::Road && !game.isInfiModel ? row.stageName + number : "");
    iniftips->activate(game.isInfiModel);
    comfigPanel->activate(false);
    for (const auto& [toggle, option] : options()) toggle->on = game.*option == 1;
    alphaSlider->value = game.skillAlpha;
    Init();
    Time::setScale(0);
    // Scale and flag are undone in different places: close() and leaveFight() reset the scale,
    // hidden() clears the flag.
    game.isFightStop = true;
    AudioManager::PlayUISound("OpenUI");
    growIn(rootimage->object());
}

void PauseUI::hidden() { game.isFightStop = false; }

void PauseUI::close() {
    keepOptions();
    Time::setScale(1);
    // Must precede freshUI(): a perk choice that opens there sets isFightStop, and this menu's
    // hidden(), run afterwards, would clear it again.
    object().activate(false);
    game.fightCtrl->freshUI();                         // a battle level may have waited: its choice opens now
}

// ---- Options ---------------------------------------------------------------------------------------------------------

List<std::pair<Ref<Toggle>, int GameRuning::*>> PauseUI::options() const {
    // show() reads and keepOptions() writes through this one list, so a toggle added here is both
    // loaded and stored.
    return {{togZhengDong, &GameRuning::zhengdong}, {togJieNeng, &GameRuning::jieneng}, {togSpeedSelectEntries, &GameRuning::speedSelectEntries},
            {togSkillalpha, &GameRuning::skillBulletAlpha}, {togClosePiaoXue, &GameRuning::closeHp}};
}

void PauseUI::keepOptions() {
    for (const auto& [toggle, option] : options()) game.*option = toggle->on;
    Time::setFrameRate(game.jieneng == 1 ? 30 : 60);
    saveData();
}

// ---- What was chosen, and the fusions --------------------------------------------------------------------------------

void PauseUI::Init() {
    InitGet();
    InitTuJian();
}

void PauseUI::InitGet() { showChosenPerks(*listFaBao, *listEquip); }

void PauseUI::InitTuJian() {
    imgTuJianTips->activate(!game.dicGongFa.has(kFusionStar));
    Helper::RemoveAllChildrenPool(*listTuJianContent);
    for (const int id : kFusions)
        if (Object* cell = Helper::addPrefabitem("hengchengRander", *listTuJianContent)) cell->need<hengchengRander>().init(id);
}

void hengchengRander::init(int id) {
    const skillConfig& skill = SD::skillInfo_Dic.at(id);
    // Both are needed: without the star even a recorded fusion stays a nameless shadow.
    const bool found = game.dicGongFa.has(kFusionStar) && game.dicHcTujian.has(id);
    imgBack->setPicture(skill.icon);
    imgBack->tint = found ? Colour{1, 1, 1, 1} : Colour{0, 0, 0, 0.15f};
    ground->tint.a = found ? 1 : 0.3f;
    txtName->set(found ? skill.name : "");
}

// ---- The way out -----------------------------------------------------------------------------------------------------

void PauseUI::leaveFight() {
    FightCtrl& fight = *game.fightCtrl;
    // close() first stores the options and sets time running; then the exit's own handler takes
    // over, and the steps below are skipped.
    if (Button* exit = wayOut()) return close(), exit->tap();
    keepOptions();
    Time::setScale(1);
    fight.topUI->object().getOrAdd<Group>().alpha = 0;
    object().activate(false);
    if (game.isInfiModel) return fight.showInfiWin(false);
    if (endsWithResult()) return fight.showCopyMapWin(false, fight.GetBossGoMaxHP());

    if (isOfStoryBoard()) features.storyFightLeft();
    addPerDayDoData(game, DayCounter::BattleMinutes, toInt(fight.topUI->flytimes / 60));  // the results above count theirs
    SceneController::leaveBattle();
}
