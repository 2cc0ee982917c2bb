/*
 * Answers what the main road allows and keeps its records: entering a stage for stamina, clearing
 * the counters before a battle, marking chests and presents as taken. The open stages, chests and
 * presents hang on `game.curStageID`, the first stage that is not yet cleared; presents are looked
 * up in the config tables page by page. Taking a chest or a present marks it in `game`, while
 * granting its goods and saving are left to the caller. The last functions read the tables alone,
 * for a stage's monsters and the road's treasures.
 */
#include "state/service/StageRules.h"
#include "config/StageType.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "state/service/Accrual.h"

// ---- Battles -----------------------------------------------------------------------------------------------------------

bool payStamina(GameRuning& game) {
    if (game.tili < kBattleCost) return false;
    const bool wasFull = game.tili >= kNaturalStamina;
    game.tili -= kBattleCost;
    // The clock of natural recovery restarts only when this payment takes the stamina from full to
    // below full. Who was already recovering keeps the time that he has waited.
    if (wasFull && game.tili < kNaturalStamina) game.lastCalTiliTick = DatetimeHelper::GetUtcMilliseconds();
    return true;
}

Entry enterStage(GameRuning& game, int stage) {
    // The stage equal to `curStageID` is open though not yet cleared; a locked one costs nothing.
    if (stage > game.curStageID) return Entry::Locked;
    return payStamina(game) ? Entry::Ok : Entry::NoStamina;
}

void beginBattle(GameRuning& game, int stage) {
    game.curJingNumber = game.curKillBossNumber = game.curKillNumber = game.ADReliveTime = 0;
    game.curFightExp = game.getLinShiCount = game.getMoneyCount = game.curFightLv = game.curBronMonsterNumber = 0;
    game.curcopymapid = game.recoveing.stageid = 0;    // a battle that was broken off is not gone on with
    game.isFightStop = game.isInfiModel = false;
    game.selectStageID = stage;
}

// Reads `selectStageID` and `curcopymapid`, so both must be set for this battle first: beginBattle
// sets the one and zeroes the other.
bool keepsCoins(const GameRuning& game) {
    constexpr int kNineRealms = 2000;                  // copy map: it pays by the damage alone
    if (game.isInfiModel) return true;
    const stage* row = SD::stage_Dic.find(game.selectStageID);
    if (!row || row->type == StageType::Road || row->type == StageType::Guided) return row;  // false where there is no such stage
    return row->type == StageType::BossMap && game.curcopymapid != kNineRealms && SD::bossfuben_reward_Dic.has(game.curcopymapid);
}

// ---- Presents ------------------------------------------------------------------------------------------------------------

bool takeChest(GameRuning& game, int stage) {
    if (!hasChest(game, stage)) return false;
    game.dicGetStageAward[stage] = true;
    if (stage == kPetStage)                            // who came far without the chest has the pets already, and may have raised them
        for (int* level : {&game.petData.yutuLv, &game.petData.longLv}) *level = std::max(*level, 1);
    return true;
}

// pageOf rounds up and clamps: stage 10 is on page 1, stage 11 on page 2, and a row past stage 80
// counts to page 8. The pointers lead into the config table.
List<const StageReward*> presentsOf(int mapid) {
    List<const StageReward*> rows;
    for (const auto& [id, row] : SD::StageReward_Dic)
        if (pageOf(row.stage) == mapid) rows.add(&row);
    return rows;
}

bool hasGotStageReward(const GameRuning& game, int stage) { return game.huanjingdata.dicStageReward.has(stage); }

bool allGotStageReward(const GameRuning& game, int mapid) {
    for (const StageReward* row : presentsOf(mapid))
        if (!isDue(game, *row) || !hasGotStageReward(game, row->stage)) return false;
    return true;
}
bool canGetStageReward(const GameRuning& game, int mapid) {
    for (const StageReward* row : presentsOf(mapid))
        if (isDue(game, *row) && !hasGotStageReward(game, row->stage)) return true;
    return false;
}
int nextStageAward(const GameRuning& game, int mapid) {
    // With `curStageID` 13 and a present at stage 15 the answer is 15 - 13 + 1 = 3, for stages 13,
    // 14 and 15. The first row not due decides, in the table's order.
    for (const StageReward* row : presentsOf(mapid))
        if (!isDue(game, *row)) return row->stage - game.curStageID + 1;
    return 0;
}

bool presentsWait(const GameRuning& game, int mapid) {
    for (int stage = (mapid - 1) * kPageStages + 1; stage <= mapid * kPageStages; ++stage)
        if (hasChest(game, stage)) return true;
    return canGetStageReward(game, mapid);
}

bool presentsWait(const GameRuning& game) {
    int page = 1;
    while (page <= kPages && !presentsWait(game, page)) ++page;
    return page <= kPages;
}

bool onGet(GameRuning& game, int id) {
    const StageReward& row = SD::StageReward_Dic.at(id);
    if (!isDue(game, row) || hasGotStageReward(game, row.stage)) return false;
    // Remembered by stage and not by row id, so rows of one stage would share this mark.
    game.huanjingdata.dicStageReward[row.stage] = 1;
    return true;
}

// ---- Monsters --------------------------------------------------------------------------------------------------------------

List<int> monstersOf(const stage& row) {
    List<int> kinds;
    for (const std::string& moment : text::split(row.wave, ',')) {  // "ms:wave&wave"
        const List<std::string> parts = text::split(moment, ':');
        if (parts.count() < 2) continue;
        for (const std::string& wave : text::split(parts[1], '&')) {
            // A wave that can't be read becomes 0, as does a group without enemies; only the first
            // enemy of a group is looked at.
            const stage_wave* group = SD::stage_wave_Dic.find(int(text::whole(wave).value_or(0)));
            const int monster = group && group->enemyArr.count() ? int(text::whole(group->enemyArr[0]).value_or(0)) : 0;
            if (monster != row.bossid && SD::monster_Dic.has(monster) && !kinds.contains(monster)) kinds.add(monster);
        }
    }
    return kinds;
}

// ---- Treasures ---------------------------------------------------------------------------------------------------------------

// On the road only perks that bring a treasure, or its fused form, begin at a stage of their own.
std::string treasureAfter(int stage) {
    for (const auto& [id, perk] : SD::entries_Dic)
        if (perk.stage == stage + 1) return perk.name;
    return {};
}

// The latest start among the perk and its needs, through all levels: one of stage 0 that needs
// perks of stages 7 and 12 gives 12. The needs must not form a circle, as nothing else ends the
// recursion.
int firstStageOf(const entries& perk) {
    int first = perk.stage;
    for (const int id : Helper::getSplitArray(perk.need))
        if (const entries* needed = SD::entries_Dic.find(id)) first = std::max(first, firstStageOf(*needed));
    return first;
}
