/*
 * Keeps the progress that lies in game.danyaoSys: lookups read it with a default for what is not
 * recorded, and changes are written by SaveDanYaoSystem before they return. The endless score at
 * the end is the exception, as its two setters only change memory. What holds for a day is stored
 * with a time and lapses by comparison when it is read, so nothing has to run at midnight.
 * Talismans also draw their numbers from game.NPCData, and several functions lean on others here,
 * such as the talisman changes on the lookup by paper.
 */
#include "state/Progress.h"
#include "config/Heroes.h"
#include "config/Modes.h"
#include "core/pure/Packed.h"
#include "state/Counters.h"
#include "state/Saves.h"

// ---- Pill recipes

// For the red dots, which only daily pills get, and of those the player's own realm: others are worth next to nothing to him.
static bool canUnlock(const GameRuning& game, const make& recipe, int lv) {
    // The price need only be covered, not exceeded, and a recipe already open no longer counts.
    constexpr int kDailyPill = 5;
    return recipe.type == kDailyPill && recipe.lv == realmOf(lv) && game.money >= recipe.sellmoney &&
           !game.danyaoSys.danfangOpen.has(recipe.id);
}
bool CanUnlockNewDanfang(const GameRuning& game, int lv) {
    for (const auto& [id, recipe] : SD::make_Dic)
        if (canUnlock(game, recipe, lv)) return true;
    return false;
}
bool CanUnlockNewDanfang(const GameRuning& game, int danfangId, int lv) {
    return canUnlock(game, SD::make_Dic.at(danfangId), lv);
}

// ---- Runes, rune stones, talismans

static void raise(Dict<int, int>& levels, int id) {
    // A missing entry stands for level 1, so the first raise records level 2.
    levels[id] = levels.get(id, 1) + 1;
    SaveDanYaoSystem();
}
void addFuWenLv(GameRuning& game, int fuwenId) { raise(game.danyaoSys.fuwenLv, fuwenId); }
int getFuWenLv(const GameRuning& game, int fuwenId) { return game.danyaoSys.fuwenLv.get(fuwenId, 1); }
void addFuShiLv(GameRuning& game, int fushiId) { raise(game.danyaoSys.fushiLv, fushiId); }
int getFuShiLv(const GameRuning& game, int fushiId) { return game.danyaoSys.fushiLv.get(fushiId, 1); }
void addFuShi(GameRuning& game, int fushiId) {
    // A stone already recorded keeps its level; setting 1 regardless would undo its raises.
    if (!game.danyaoSys.fushiLv.has(fushiId)) game.danyaoSys.fushiLv[fushiId] = 1;
    SaveDanYaoSystem();
}

template <class Test>
static Shared<oneFu> findFu(const GameRuning& game, Test test) {
    // Gives the first match, or an empty pointer that the caller has to check.
    for (const Shared<oneFu>& fu : game.danyaoSys.lstFuFa)
        if (test(*fu)) return fu;
    return {};
}
Shared<oneFu> getFuWenUsedIn(const GameRuning& game, int fuwenId) {
    return findFu(game, [=](const oneFu& fu) { return fu.dicFuWen.has(fuwenId); });
}
Shared<oneFu> getFuFaByfzId(const GameRuning& game, int fuzhiId) {
    return findFu(game, [=](const oneFu& fu) { return fu.fuzhiId == fuzhiId; });
}
Shared<oneFu> getFuFaByOnlyId(const GameRuning& game, int onlyId) {
    return findFu(game, [=](const oneFu& fu) { return fu.onlyId == onlyId; });
}

void AddFu(GameRuning& game, const Shared<oneFu>& fu) {
    List<Shared<oneFu>>& all = game.danyaoSys.lstFuFa;
    // The old talisman goes before the new one is added: afterwards, the lookup by paper could
    // find either. If the paper was free, the lookup gives an empty pointer and there is nothing
    // to remove.
    all.remove(getFuFaByfzId(game, fu->fuzhiId));
    // A talisman added again gets a new number too, so getFuFaByOnlyId no longer finds it under
    // its old one.
    fu->onlyId = ++game.NPCData.onlyid;                // talismans are numbered along with disciples
    all.add(fu);
    SaveDanYaoSystem();
}
void deleteFu(GameRuning& game, const Shared<oneFu>& fu) {
    game.danyaoSys.lstFuFa.remove(getFuFaByfzId(game, fu->fuzhiId));
    fu->dicFuWen.clear();
    SaveDanYaoSystem();
}
void deleteFuWenFromOneFu(GameRuning& game, const Shared<oneFu>& fu, int fuwenId) {
    fu->dicFuWen.remove(fuwenId);
    // The rune is removed first, so only those that stay are visited. The loop variable is a
    // pointer, so the change reaches the stored rune.
    for (auto [id, rune] : fu->dicFuWen) rune->deleteJiBan(fuwenId);  // its bond with that one
    if (fu->dicFuWen.empty()) deleteFu(game, fu);
    SaveDanYaoSystem();
}

// ---- Floors of the treasure's defence

void addToPasseBenMingCopy(GameRuning& game, int id) {
    // The order of this list is the order of passing. The two lookups below read it from the end,
    // so they give the latest floors, not the highest ids.
    game.danyaoSys.lstBMCopyPass.add(id);
    SaveDanYaoSystem();
}
bool hasCompleteBmCopy(const GameRuning& game, int id) { return game.danyaoSys.lstBMCopyPass.contains(id); }
int getLstCompleteBmCopy(const GameRuning& game) {
    const List<int>& passed = game.danyaoSys.lstBMCopyPass;
    return passed.empty() ? 0 : passed.back();
}
int getLstPreCompleteBmCopy(const GameRuning& game) {
    const List<int>& passed = game.danyaoSys.lstBMCopyPass;
    // After 101, 102 and 103 were passed, this is 102. Make sure of two entries before calling.
    return passed[passed.count() - 2];
}

// ---- Equipment tower

bool hasEquipGift(const GameRuning& game, int id) { return id == 0 || game.danyaoSys.equipCopyGiftDic.has(id); }
void unlockEquipGift(GameRuning& game, int id) {
    // The key alone tells that the talent is unlocked; the 1 is never read here.
    game.danyaoSys.equipCopyGiftDic[id] = 1;
    SaveDanYaoSystem();
}
Dict<int, std::pair<int, int>> initequipGiftFunctionParam(const GameRuning& game, int maxFunctionId) {
    Dict<int, std::pair<int, int>> sums;
    // Functions are counted from 1 up to, but without, maxFunctionId. Two talents of function 3
    // with the parameters "10,5" and "20" give it the pair 30 and 5.
    for (int function = 1; function < maxFunctionId; ++function) {
        std::pair<int, int> sum;
        for (const auto& [id, unlocked] : game.danyaoSys.equipCopyGiftDic) {
            const equipCopyGift& gift = SD::equipCopyGift_Dic.at(id);
            if (gift.function != function) continue;
            const List<int> values = Helper::getSplitArray(gift.funcparam);
            sum.first += values[0];
            if (values.count() > 1) sum.second += values[1];
        }
        // A function whose sums are both 0 gets no entry, so the caller must allow for a missing
        // key.
        if (sum != std::pair(0, 0)) sums[function] = sum;
    }
    return sums;
}

// ---- Herb valley

static bool isBetter(const CollectionPointData& point) {
    using enum CollectPointType;
    return point.pointType == Plus || point.pointType == EnemyPlus || point.pointType == Boss;
}
int GetCollectCount(const GameRuning& game, int shareStageId, int ownerStageId) {
    int count = 0;
    // An area may be recorded under another's map, so the points found there are still sorted by
    // their owner. A map not yet recorded counts 0.
    if (const auto* points = game.danyaoSys.collectPoint_Dic.find(shareStageId))
        for (const auto& [id, point] : *points) count += point.ownerStageId == ownerStageId && isBetter(point);
    return count;
}
int GetAllCollectCount(const GameRuning& game) {
    int count = 0;
    for (const auto& [stage, points] : game.danyaoSys.collectPoint_Dic)
        for (const auto& [id, point] : points) count += isBetter(point);
    return count;
}
int GetTodaySweepCount(const GameRuning& game) {
    const DanYaoSystem& record = game.danyaoSys;
    // A count set on the 3rd carries the start of the 4th: it holds until then and reads as 0 from
    // that moment on, though the old number is still stored.
    return LocalTime::now().date < record.nextFreshTime.date ? record.sweepCount : 0;
}
void SetTodaySweepCount(GameRuning& game, int count) {
    // Work out the new count from GetTodaySweepCount, not from the stored field: this call renews
    // the time limit and would bring an old day's number back to life.
    game.danyaoSys.sweepCount = count;
    game.danyaoSys.nextFreshTime = LocalTime::today();
    game.danyaoSys.nextFreshTime.date.ms += 24 * 3'600'000;
    SaveDanYaoSystem();
}

// ---- Relics

Shared<jiuxiuData> GetCurrentJiuxiuData(const GameRuning& game, int type) {
    return game.danyaoSys.equipJiuxiu_dic.get(type, nullptr);
}
List<Shared<jiuxiuData>> GetSelectTypeAllData(const GameRuning& game, int type) {
    // Worn relics are included, since putting one on does not take it out of the inventory.
    List<Shared<jiuxiuData>> fitting;
    for (const Shared<jiuxiuData>& relic : game.danyaoSys.equipJiuxiu_Inventory)
        if (relic->config.type == type) fitting.add(relic);
    return fitting;
}
void AddJiuxiuData(GameRuning& game, const Shared<jiuxiuData>& data) {
    game.danyaoSys.equipJiuxiu_Inventory.add(data);
    SaveDanYaoSystem();
}
void EquipJiuxiuData(GameRuning& game, int type, const Shared<jiuxiuData>& data) {
    auto& worn = game.danyaoSys.equipJiuxiu_dic;
    // The old relic's mark is cleared before the new one's is set. The other way round, putting on
    // the relic already worn would leave it marked as not worn. The pointer into the dictionary is
    // also used before the entry changes.
    if (const auto* old = worn.find(type)) (*old)->isEquip = false;
    if (data) {
        // The type should be the relic's own config.type, as HasTargetEquipJiuxiuData looks for it
        // there.
        worn[type] = data;
        data->isEquip = true;
    } else {
        worn.remove(type);
    }
    SaveDanYaoSystem();
}
bool HasEquipJiuxiu(const GameRuning& game) { return !game.danyaoSys.equipJiuxiu_dic.empty(); }
bool HasTargetEquipJiuxiuData(const GameRuning& game, const Shared<jiuxiuData>& data) {
    // Compares pointers, so another relic with equal values does not count as worn.
    return GetCurrentJiuxiuData(game, data->config.type) == data;
}
int GetJiuxiuAllLv(const GameRuning& game) {
    int all = 0;
    for (const auto& [type, relic] : game.danyaoSys.equipJiuxiu_dic) all += relic->curLv;
    return all;
}
int GetCurrentTriggerEffect(const jiuxiuData& relic, int xi, double value) {
    const bool all = relic.curEffectType == kEveryElement;
    if (!all && relic.curEffectType != xi) return 0;
    // One row of effects for each level, the first for level 1. The rule for relics in
    // SaveRules.cpp drops a worn one whose row is longer than its thresholds, so the loop below
    // stays within both lists.
    const List<int>& effects = (all ? relic.effectAllXiRange_Dic : relic.effectXiRange_Dic).at(relic.curLv - 1);
    // Counts thresholds from the first until one is not reached; the effect of the last one
    // reached applies alone, not added to those before. With thresholds 100, 200, 300 and effects
    // 10, 20, 30, a value of 250 gives 20, and 99 gives 0.
    int reached = 0;
    while (reached < effects.count() && value >= relic.effectThreshold[reached]) ++reached;
    return reached ? effects[reached - 1] : 0;
}
int GetJiuxiuAllEffectValue(const GameRuning& game, int xi, double value) {
    int all = 0;
    for (const auto& [type, relic] : game.danyaoSys.equipJiuxiu_dic) all += GetCurrentTriggerEffect(*relic, xi, value);
    return all;
}

// ---- Identification, falling net, weapon spirits

List<identifyShopData>& GetTodayIdentifyShopItem(GameRuning& game) {
    DanYaoSystem& record = game.danyaoSys;
    // An empty list is filled again even on the same day.
    if (!record.identifyShops.empty() && record.freshIdentifyShopTime.date >= LocalTime::today().date)  // by dates: a day may have 23 or 25 hours
        return record.identifyShops;
    record.freshIdentifyShopTime = LocalTime::now();
    // The caller gets a reference to this very list, so entries held from an earlier day are gone
    // after this. What the caller changes through it is not saved here.
    record.identifyShops.clear();
    for (const auto& [id, row] : SD::identifyShop_dic)
        record.identifyShops.add({._config = row, .coins = Helper::AnalyzeReward(row.needitem)});
    SaveDanYaoSystem();
    return record.identifyShops;
}
void AddIdentifyNum(GameRuning& game) {
    ++game.danyaoSys.identifyNum;
    SaveDanYaoSystem();
}
void AddFallingNum(GameRuning& game, int netId, int num) {
    game.danyaoSys.fallingDic[netId] += num;
    SaveDanYaoSystem();
}
int GetFallingNum(const GameRuning& game, int netId) { return game.danyaoSys.fallingDic.get(netId, 0); }

Shared<QILingData> hasQiLingGongMing(const GameRuning& game, int equipOnlyId) {
    // There may be no spirit record at all. The dictionary goes by the spirits' own numbers, so
    // finding one by its ring takes a search.
    if (game.danyaoSys.qiLingDBSV)
        for (const auto& [id, spirit] : game.danyaoSys.qiLingDBSV->dicQiLing)
            if (spirit->equipOnlyId == equipOnlyId) return spirit;
    return {};
}

// ---- Best endless score of the day

void SaveTodayInfiMaxJiFen(GameRuning& game, int jifen) {
    if (hasGetInfiJiFenFromServer(game)) return;
    DanYaoSystem& record = game.danyaoSys;
    // This must come before the new time is noted, because the getter gives 0 only while the old
    // time is of another day. With 900 from yesterday and 300 now, the result is 300; noting the
    // time first would carry the 900 over. A later 250 leaves the 300.
    record.infiMaxJifen = std::max(getTodayInfiMaxJiFen(game), jifen);
    if (!isToday(record.lastSaveTodayInfiMaxJiFenTick))
        record.lastSaveTodayInfiMaxJiFenTick = DatetimeHelper::GetUtcMilliseconds();
}
int getTodayInfiMaxJiFen(const GameRuning& game) {
    return isToday(game.danyaoSys.lastSaveTodayInfiMaxJiFenTick) ? game.danyaoSys.infiMaxJifen : 0;
}
// The claim has a time of its own, apart from the score's, and lapses with the day, which lets
// SaveTodayInfiMaxJiFen record again.
bool hasGetInfiJiFenFromServer(const GameRuning& game) { return isToday(game.danyaoSys.lastGetInfiJiFenFromServerTick); }
void DoGetInfiJiFenFromServer(GameRuning& game) {
    game.danyaoSys.lastGetInfiJiFenFromServerTick = DatetimeHelper::GetUtcMilliseconds();
}
