#include "battle/hud/winUI.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "battle/hud/ResultCells.h"
#include "battle/hud/WinBonuses.h"
#include "battle/hud/selectEntreisUI.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/C.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Perks.h"
#include "core/Analytics.h"
#include "core/AudioManager.h"
#include "core/FactroyManager.h"
#include "core/SceneController.h"
#include "core/SceneHelper.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "core/widgets/PopIn.h"
#include "engine/object/Time.h"
#include "state/Counters.h"
#include "state/Saves.h"
#include "state/Snapshot.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Owed.h"
#include "state/service/Rewards.h"
#include "state/service/StageRules.h"
#include "state/service/Wallet.h"

static const Registered<winUI> entry("winUI");

constexpr int kMostRevivals = 2;           // by advert, in one fight; watchAdvert() also tells it in words
constexpr int kTriple = 3;

static float& opacityOfBattleScreen() { return game.fightCtrl->topUI->object().getOrAdd<Group>().alpha; }

// ---- In and out ------------------------------------------------------------------------------------------------------

void winUI::made() {
    btnA->onTap([this] { take(); });
    btnB->onTap([this] { watchAdvert(); });
    btnExit->onTap([this] { exit(); });
}

void winUI::shown() {
    if (const Ref<selectEntreisUI>& picker = game.fightCtrl->selectUI) picker->object().activate(false);
    game.isFightStop = true;                               // after that: a picker that closes lets the battle go on
    Time::setScale(0);                                     // what still flies about would change the figures
    AudioManager::PlayUISound("OpenUI");
    rootimage->object().activate(true);
    resultPanel->activate(false);
    growIn(rootimage->object());
}

void winUI::hidden() { state = State::Closed; }

// ---- The first face --------------------------------------------------------------------------------------------------

void winUI::open(const FightResult& result) {
    if (state == State::Closed) Init(result.isWin);  // a fight has one end
}

// Without tips the figures above them stand in the middle.
static void placeTips(Object& tips, Object& figures, const std::string& words) {
    constexpr float kAlone = 10, kOverTips = 44;
    tips.activate(!words.empty());
    tips.need<Text>().set(words);
    figures.setLocalPosition({0, words.empty() ? kAlone : kOverTips});
}

void winUI::Init(bool won) {
    FightCtrl& fight = *game.fightCtrl;
    state = State::Told;
    isWin = won;
    isSanBei = false;
    fought = &fight.curStage();
    opacityOfBattleScreen() = 0;
    listOtherItem.clear();
    if (isWin) listOtherItem = grantWinBonuses(fight, fought->id);
    pickMoney = game.getMoneyCount;

    kills = game.curKillNumber;
    const std::string time = fight.topUI->GetFlyTimes();
    for (const Ref<Text>& one : {money, money2}) one->set(std::to_string(pickMoney));
    for (const Ref<Text>& one : {killnum, killnum2}) one->set(std::to_string(kills));
    for (const Ref<Text>& one : {totalTime, totalTime2}) one->set(time);
    std::string tips = isWin ? "" : features.adviceAfterLoss();
    if (fought->id == kEndlessRoad) tips = "长路没有尽头，走到力竭便是一程。路上拾得的铜钱都归你";
    rootimage->object().find("panel/counts/imgMoney")->activate(!isWin || pickMoney > 0);
    imgKill->activate(isWin);
    imgTime->activate(isWin);
    btnA->label = isWin ? "领取" : "离开";
    const int more = game.getMoneyCount * (kTriple - 1);
    btnB->label = isWin ? "看广告 多得铜钱" + std::to_string(more) : "看广告 逆天改命";
    btnB->object().activate(!isWin || more > 0);
    btnB->pressable = isWin || game.ADReliveTime < kMostRevivals;
    imgWin->setPicture(isWin ? "img_result_win" : "img_result_fail");
    dress();
    if (isWin) tellWin();
    else tellLoss();
    if (isWin && fought->id <= kLastStage && hasChest(game, fought->id)) tips = "关卡宝箱已备好，到地图上领取";
    placeTips(*lostTips, *rootimage->object().find("panel/counts"), tips);
}

// Words where nothing was found. Those of a loss tell what it has brought all the same.
static std::string nothingFound(bool won, int stage) {
    if (won) return "妖氛已靖，且回山门歇息";
    if (stage == kEndlessRoad) return game.getMoneyCount > 0 ? "铜钱已收入囊中，且回山门歇息" : "走近落地的铜钱，方能拾起";
    return std::string(game.getMoneyCount > 0 ? "铜钱已入囊中，" : "") + "斩妖之数记入任务与成就\n且回山门，变强再来";
}

// Light and gold for a win, rain for a loss; over the gains the horizon of the stage's region.
void winUI::dress() {
    for (const char* name : {"ofWin", "laurels"}) object().findBelow(name)->activate(isWin);
    for (const char* name : {"ofLoss", "relics"}) object().findBelow(name)->activate(!isWin);
    resultPanel->find("horizon")->need<Image>().setPicture("img_stage_map_" + std::to_string(fought->id <= kLastStage ? pageOf(fought->id) : 1));
    resultPanel->find("gains/nothing/words")->need<Text>().set(nothingFound(isWin, fought->id));
}

// One row of gains stands in the middle, and none leaves no empty box.
void winUI::fitGains() {
    const int count = dropItemContent->childCount();
    const bool oneRow = count <= dropItemContent->need<Layout>().columns;
    Object& scroll = *dropItemContent->parent();
    setSize(scroll, {sizeOf(scroll).x, oneRow ? 96.f : 198.f});
    scroll.parent()->activate(count > 0);
    resultPanel->findBelow("nothing")->activate(count == 0);
}

// The progress counts at once, and the fight's snapshot goes: noteOwed() keeps what is still to be paid.
void winUI::tellWin() {
    AudioManager::playUISound("win", false, 2);
    reliveTime->set("");
    addTongGuanNum(game);
    opensStage = fought->id == game.curStageID;
    if (opensStage) {
        game.selectStageID = ++game.curStageID;
        myPlayerPrefs::SetInt("selectStageID", game.selectStageID);
    }
    myPlayerPrefs::SetInt(kUntold, game.selectStageID);    // home tells what that stage opens
    forgetSnapshot();
    drawDrops();
    noteOwed();
    saveData();
}

// What the win has not paid yet; also what it has, for until the player leaves he may not have read it. A loss needs none of this:
// until it is paid its snapshot leads back to this screen.
void winUI::noteOwed() const {
    if (!isWin) return;
    if (state == State::Left) return owe({});
    Owed left;
    if (state == State::Told || isSanBei)
        left = {.money = toInt(double(game.getMoneyCount) * (isSanBei ? kTriple : 1)), .lingshi = game.getLinShiCount,
                .kills = game.curKillNumber, .elites = game.curJingNumber, .bosses = game.curKillBossNumber};
    else left.found = {{Currency::Copper, game.getMoneyCount}, {Currency::Stones, game.getLinShiCount}};
    if (!fought->dropItems.empty()) left.items = Helper::AnalyzeReward(fought->dropItems);
    left.items.insert(left.items.end(), drawn.begin(), drawn.end());
    for (const sortIteminfo& one : listOtherItem) left.found.add({one.itemid, one.count});
    left.found.insert(left.found.end(), granted.begin(), granted.end());
    left.pieces = game.fightCtrl->dropZhuangBeilist;
    owe(left);
}

static std::string revivalsLeft() { return "可复活次数：" + std::to_string(kMostRevivals - game.ADReliveTime); }

static void refill(charStatus& hero) {
    hero.HP = float(hero.getMaxHp());
    hero.freshHPSlider();
}

void winUI::tellLoss() {
    reliveTime->set(revivalsLeft());
    refill(*game.fightCtrl->chinfo);       // though only the advert lets him fight on
    AudioManager::PlayUISound("lose");
}

void winUI::pay(int times) {
    game.money = toInt(double(game.money) + double(game.getMoneyCount) * times);
    game.lingshi = toInt(double(game.lingshi) + game.getLinShiCount);
    addkill(game, game.curKillNumber, game.curJingNumber, game.curKillBossNumber);
    saveData();
}

void winUI::take() {
    if (state != State::Told) return;
    state = State::Settled;
    onADSkip();                            // an advert that is still running pays nothing any more
    pay(1);
    showOpen(isWin);
}

// ---- The advert ------------------------------------------------------------------------------------------------------

void winUI::watchAdvert() {
    if (state != State::Told) return;
    if (isWin) return ShowAD({.type = ADType::saveMony, .val = game.getMoneyCount * kTriple, .asker = object()});
    if (game.ADReliveTime >= kMostRevivals) return showTips("单局只能逆天改命2次");
    // No snapshot now, though a phone may end the game while it shows the advert: the one taken as the hero fell leads back here.
    // Behind this screen he stands again, so a new one would be another life for nothing.
    ShowAD({.type = ADType::nitianGaiMing, .asker = object()});
}

void winUI::ADEnd(const AdvertPaid& paid) {
    if (state != State::Told) return;
    if (paid.type == ADType::nitianGaiMing && !isWin) return revive();
    if (paid.type != ADType::saveMony || !isWin) return;
    state = State::Settled;
    isSanBei = true;
    showOpen(true);
}

void winUI::revive() {
    FightCtrl& fight = *game.fightCtrl;
    object().activate(false);
    opacityOfBattleScreen() = 1;
    fight.result.clear();
    game.isFightStop = false;
    Time::setScale(1);
    refill(*fight.chinfo);
    fight.chinfo->closeDamgeBox();         // those who felled him still stand about
    fight.chinfo->ReLive(true);
    ++game.ADReliveTime;
    fight.chSkillSys->ReliveSkill();
    fight.saveRecoveing();
}

// ---- The second face -------------------------------------------------------------------------------------------------

// "stageID" is the stage selected now: after a first win that is the next one.
static void report(const winUI& window) {
    Analytics::Facts facts = {{"stageID", std::to_string(game.selectStageID)}, {"等级", std::to_string(game.lv)}, {"复活次数", std::to_string(game.ADReliveTime)}};
    if (!window.isWin) facts.add({"第几分钟失败", window.totalTime2->text});
    for (const auto& [name, value] : Analytics::Facts{{"击杀数", std::to_string(game.curKillNumber)}, {"产生怪物数", std::to_string(game.curBronMonsterNumber)},
                                                      {"用时", window.totalTime2->text}, {"获得铜钱", std::to_string(game.getMoneyCount)},
                                                      {"战斗中灵力等级", std::to_string(game.fightCtrl->chinfo->lv)}})
        facts.add({name, value});
    Analytics::get().event(window.isWin ? "闯关成功" : "闯关失败", window.isWin ? 1 : 2, facts);
    if (window.isWin) Analytics::get().levelPassed(std::to_string(game.selectStageID));
}

void winUI::showOpen(bool won) {
    forgetSnapshot();
    rootimage->object().activate(false);
    resultPanel->activate(true);
    // The copper of the fight stands beside what was found, for both go into the purse; the first face has told the rest.
    resultPanel->findBelow("moneyPart")->activate(won && game.getMoneyCount > 0);
    for (const char* part : {"killPart", "timePart"}) resultPanel->findBelow(part)->activate(!won);
    Helper::IncreaseAnim(*money2, 2, 0, game.getMoneyCount * (isSanBei ? kTriple : 1));
    Helper::IncreaseAnim(*killnum2, 2, 0, kills);
    Helper::RemoveAllChildrenPool(*listContent);
    btnExit->pressable = true;
    dropItem();
    fitGains();
    if (won && opensStage) showNewPerks();
    newPart->activate(listContent->childCount() > 0);
    report(*this);
}

void winUI::showNewPerks() {
    for (const auto& [id, perk] : SD::entries_Dic) {
        if (perk.stage != game.curStageID) continue;
        Object* cell = Helper::addPrefabitem("newOpenRaner", *listContent);
        if (!cell) return;
        cell->need<newOpenRander>().Init(1, id);
        popUp(*cell, listContent->childCount());
    }
}

// ---- What was found

// How much more of an item some weapons find.
static int factorOf(int item) {
    const Item* row = SD::Item_Dic.find(item);
    const bool isHerb = row && row->type == ItemKind::Ingredient, isStones = row && row->type == ItemKind::Stones;
    int factor = 1;
    if (isHerb && shenBinCtrl::hasEquipShenBin(347)) factor = 4;
    if ((isHerb || isStones) && shenBinCtrl::hasEquipShenBin(349)) factor += 3;
    return factor;
}

void winUI::drawDrops() {
    drawn.clear();
    granted.clear();
    if (!fought->randDropItems.empty())
        for (const auto& [item, percent] : Helper::AnalyzeRewardAndChance(fought->randDropItems))
            if (Global::byChance(percent)) drawn.add({item.itemId, item.itemCount * factorOf(item.itemId)});
    if (fought->id % 10 == 0) {            // each tenth stage also drops pills
        const ItemRandomCountInfo pills = Helper::AnalyzeRandomCountReward(C::getDanYaoDrop())[0];
        drawn.add({pills.itemId, Global::RDInt(pills.itemCountMin, pills.itemCountMax) * (shenBinCtrl::hasEquipShenBin(349) ? 4 : 1)});
    }
}

void winUI::dropItem() {
    Helper::RemoveAllChildren(*dropItemContent);
    if (!isWin) return;
    granted = addFound(std::exchange(drawn, {}));
    noteOwed();
    saveData();

    const auto cell = [this](const char* name) -> Object& {
        Object* made = FactroyManager::CreactUIPrefab(name, {}, false);
        if (!made) throw Failure(std::string("no cell ") + name);
        made->moveTo(dropItemContent.get(), Object::Keep::Local);
        popUp(*made, dropItemContent->childCount());
        return *made;
    };
    const auto show = [&](int item, int count) {
        if (count > 0) cell("itemRander").need<itemRander>().init(item, count);
    };

    for (const sortIteminfo& one : listOtherItem) show(one.itemid, one.count);
    for (const getZhuangBeiInfo& piece : game.fightCtrl->dropZhuangBeilist) cell("zbRander").need<zbRander>().init(piece.id, piece.quality);
    if (!fought->dropItems.empty())        // granted at the exit
        for (const ItemInfo& item : Helper::AnalyzeReward(fought->dropItems)) show(item.itemId, std::min(item.itemCount, CaiLiaoCtrl::roomFor(item.itemId)));
    for (const ItemInfo& item : granted) show(item.itemId, item.itemCount);
}

// ---- Home --------------------------------------------------------------------------------------------------------------

void winUI::exit() {
    if (state != State::Settled) return;
    state = State::Left;
    btnExit->pressable = false;
    noteOwed();
    if (std::exchange(isSanBei, false)) pay(kTriple);
    if (isWin && !fought->dropItems.empty()) provideRewards(fought->dropItems);
    FightCtrl& fight = *game.fightCtrl;
    if (isWin && game.selectStageID == kBeforeOpening) {       // such as after the first win of stage 1
        object().activate(false);
        Time::setScale(1);
        return fight.gotoStage(C::START_OPENING_1);    // which counts the minutes at its end
    }
    addPerDayDoData(game, DayCounter::BattleMinutes, toInt(fight.topUI->flytimes / 60));
    SceneController::leaveBattle();
    object().activate(false);
}
