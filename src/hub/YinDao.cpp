#include "hub/YinDao.h"
#include "config/C.h"
#include "config/Daily.h"
#include "config/Heroes.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/pure/Packed.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "growth/alchemy/Alchemy.h"
#include "growth/alchemy/Pills.h"
#include "growth/cultivation/Cultivation.h"
#include "growth/stars/Stars.h"
#include "sect/Guide.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/StageRules.h"
#include "state/service/Wallet.h"
#include "weapons/WeaponRules.h"

bool isNewcomer(const GameRuning& game) { return !isCleared(game, kPageStages); }

namespace {

// The herbs that one pill still lacks.
List<int> herbsLacking(const make& recipe) {
    List<int> lacking;
    const Cost cost = recipe.item;
    for (const auto [herb, needed] : cost.parts)
        if (Wallet::owned(herb) < needed) lacking.add(herb);
    return lacking;
}

List<int> droppedAt(int stage, const List<int>& herbs) {
    List<int> found;
    for (const auto& [drop, chance] : Helper::AnalyzeRewardAndChance(SD::stage_Dic.at(stage).randDropItems))
        if (herbs.contains(drop.itemId)) found.add(drop.itemId);
    return found;
}

std::string namesOf(const List<int>& items) {
    std::string names;
    for (const int item : items) names += (names.empty() ? "" : "、") + SD::Item_Dic.at(item).name;
    return names;
}

// The furnaces as a recipe finds them. Idle: one is free; Brewing: one is at this recipe; Finished: some pill can be taken out.
enum class Furnaces : uint8_t { Idle, Full, Brewing, Finished };

Furnaces furnacesFor(const make& recipe) {
    bool idle = false, brews = false;
    for (int slot = 1; slot <= kFurnaces; ++slot) {
        const Brew brew = brewIn(slot);
        if (brew.finished()) return Furnaces::Finished;
        brews |= brew.recipe == &recipe;
        idle |= !brew.recipe && furnaceLock(slot).empty();
    }
    return brews ? Furnaces::Brewing : idle ? Furnaces::Idle : Furnaces::Full;
}

// Whether home is the place to go for a pill: to take out what is done, to buy the recipe, which tells him what to gather, or to brew.
// Without herbs, copper or a free furnace he has to fight, or to wait.
bool canBrew(const make& recipe) {
    const Furnaces furnaces = furnacesFor(recipe);
    if (furnaces == Furnaces::Finished) return true;
    if (!isRecipeOpen(recipe.id)) return recipe.sellmoney <= game.money;
    return furnaces == Furnaces::Idle && largestBatch(recipe) > 0;
}

bool canBeDone(const yindao& task) {
    switch (task.type) {
        case Asks::Star: return starPrice(SD::gongfa_Dic.at(task.value)) <= game.money;
        case Asks::Item: return canBrew(SD::make_Dic.at(task.value));
        case Asks::Realm: return canBreak();
        default: return true;
    }
}

}  // namespace

int stageWith(const List<int>& herbs) {
    int stage = herbs.empty() ? 0 : std::min(game.curStageID, kLastStage);
    while (stage > 0 && droppedAt(stage, herbs).empty()) --stage;
    return stage;
}

std::string herbsAt(int stage, const List<int>& herbs) {
    if (const List<int> here = droppedAt(std::min(stage, kLastStage), herbs); !here.empty()) return "此关有所缺的" + namesOf(here);
    const int better = stageWith(herbs);
    return "所缺的" + namesOf(droppedAt(better, herbs)) + "在“" + SD::stage_Dic.at(better).stageName + "”";
}

// What comes before any task: it takes a few taps. None: nothing waits.
static Lead helpAtHome() {
    if (canBreakAtHome()) return {"HeroPanel btnBreak,breakPanel btnBreak", "修为已满，先突破"};
    if (isCleared(game, 1) && ZhuangBeiCtrl::anyToWear())
        return {"HeroPanel btnZhuangBei,zhuangBeiPanel helps,imgTips helps", "先穿上更好的装备"};
    if (isCleared(game, 2) && weapons::nextToWear().itemid > 0)
        return {"HeroPanel btnShenBin,shenbinPanel btnNaJian,shenbinPanel infoPanel/panel/btnClose,beiBaoPanel tab1,beiBaoPanel helps", "先佩上神兵"};
    return {};
}

static bool canFight() { return game.tili >= kBattleCost; }

static Lead toRealm() {
    if (pillsWait()) return {"HeroPanel btnBreak,breakPanel btnDanYaoBeiBao,danyaoPanel helps", "修为未满，先服丹药"};
    return {kRoad, "修为时时在涨，先去历练"};
}

static Lead wayTo(const yindao& task) {
    if (canBeDone(task)) return {task.way};
    if (task.type == Asks::Realm) return toRealm();
    if (task.type == Asks::Item) {
        const make& recipe = SD::make_Dic.at(task.value);
        const Furnaces furnaces = furnacesFor(recipe);
        const List<int> herbs = furnaces == Furnaces::Brewing ? List<int>{} : herbsLacking(recipe);
        if (stageWith(herbs)) return {kRoad, "草药不足，先去采些", herbs};
        if (furnaces != Furnaces::Idle) return {kRoad, "丹在炉中，先去历练"};
    }
    const bool lacksCopper = task.type == Asks::Star || (task.type == Asks::Item && herbsLacking(SD::make_Dic.at(task.value)).empty());
    return {kRoad, lacksCopper ? "铜钱不足，先去历练攒些" : "先去历练，攒些所需"};
}

// Who has only looked at a hero or a treasure is refused each battle until one of his own is chosen again.
static Lead toHisOwn() {
    if (game.curHero && !isHerounLock(game, game.curHero->id)) return {"HeroPanel btnAllHero,allHeroPanel listHeroContent/1,HeroPanel listHeroContent/1", "先换回已有的角色"};
    if (game.curSkill && !isSkillunLock(game, game.curSkill->id)) return {"HeroPanel btnSelectSkill,HeroPanel listSkillContent/3", "先换回已有的法宝"};
    return {};
}

// While there is something to do at home, nobody is sent to a battle that he has no stamina for, or with a breakthrough waiting.
Lead leadOf(const yindao& task) {
    if (const Lead own = toHisOwn(); !own.way.empty()) return own;
    const Lead lead = wayTo(task);
    const bool mayFight = canFight() && !canBreakAtHome();
    const Lead help = lead.way.starts_with(kRoad) && !mayFight ? helpAtHome() : Lead();
    return help.way.empty() ? lead : help;
}

Lead nextLead(bool helps) {
    const yindao* task = SD::yindao_Dic.find(game.danyaoSys.curYinDaoId);
    if (!task || (helps && !isNewcomer(game))) return {};
    const bool giftWaits = sect::guide::step() == 1 && toHisOwn().way.empty();  // a fellow disciple's welcome
    if (helps && giftWaits) return {"HeroPanel btnZongMeng,ZMPanel listContentNpc/cells/cell1,guidePanel btnGetReward", "同门在等你，先去宗门"};
    if (checkYinDaoTask(game, *task)) return {"HeroPanel taskGuide/btn"};
    if (helps && (task->type == Asks::Stage || !canBeDone(*task)))
        if (const Lead help = helpAtHome(); !help.way.empty()) return help;
    const Lead lead = leadOf(*task);
    return helps && lead.way.starts_with(kRoad) && !canFight() ? Lead{kLongRoad, "体力不足，长路不耗体力"} : lead;
}

static bool isMet(const GameRuning& game, const yindao& task) {
    switch (task.type) {
        case Asks::Stage: return task.value == kFirstBattle ? foughtFirstBattle(game) : game.curStageID > task.value;
        case Asks::Star: return game.dicGongFa.has(task.value);
        case Asks::Item: return CaiLiaoCtrl::getCaiLiaoNum(task.value) > 0;
        case Asks::Realm: return game.lv >= task.value;
        case Asks::Sect: return game.zongMenData.zmid > 0;
        case Asks::Cave: return FileDataStorageHelper::isExist(PlayerData::saveString);
        default: return false;
    }
}

bool checkYinDaoTask(const GameRuning& game, const yindao& task) {
    const bool met = isMet(game, task);
    return task.id == game.danyaoSys.curYinDaoId ? staysDone(GuidedBy::Road, task.id, met) : met;
}

JustOpened openedBy(const GameRuning& game, int selectStageId) {
    struct Step {
        int chosen, reached;           // selectStageID and curStageID: a win moves both on to the next stage, the opening scene neither
        JustOpened opened;
    };
    // Each goes with the stage that opens it in HubFeatures.cpp (`there`) or InnerDoors.cpp (`cleared`), and is the one after that.
    static constexpr Step kSteps[] = {
        {3, 3, {"btnShenBin", "btnNewCopy"}},
        {4, 4, {"btnChouKa", "btnShop"}},
        {6, 6, {"btnZongMeng", "btnOpenCopy"}},
        {7, 7, {"btnChapter1", "btnZhenLinDiGong"}},
        {10, 10, {"btn_guild", {}}},
        {15, 15, {"herbs", {}}},
        {17, 17, {"btnChapter2", {}}},
        {21, 21, {"btnStory", {}}},
        {C::START_OPENING_1, 2, {"btnGuanXin", "btnZhuangBei"}},
    };
    for (const Step& step : kSteps)
        if (step.chosen == selectStageId && step.reached == game.curStageID) return step.opened;
    return selectStageId == kFirstBattle ? JustOpened{"btnLianDan", {}} : JustOpened{};
}
