/*
 * Binds each battle table's name to the dictionary for its rows, with a hook that splits the enemy
 * text of waves, and works out from a single row the reward for damage or an enemy's full hit
 * points.
 */
#include "config/Stages.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "config/Table.h"

Dict<int, monsterInfo> SD::monster_Dic;
Dict<int, stage> SD::stage_Dic;
Dict<int, stage_wave> SD::stage_wave_Dic;
Dict<int, stage_infi> SD::stage_infi_Dic;
Dict<int, copymap> SD::copymap_Dic;
Dict<int, bossfuben_reward> SD::bossfuben_reward_Dic;
Dict<int, StageReward> SD::StageReward_Dic;
Dict<int, npc_monsterinfo> SD::npc_monsterinfo_Dic;

List<Table> stagesTables() {
    return {
        table("monsterInfo", SD::monster_Dic),
        table("stage", SD::stage_Dic),
        table("stage_wave", SD::stage_wave_Dic, &stage_wave::init),
        table("stage_infi", SD::stage_infi_Dic),
        table("copymap", SD::copymap_Dic),
        table("bossfuben_reward", SD::bossfuben_reward_Dic),
        table("StageReward", SD::StageReward_Dic),
        table("npc_monsterinfo", SD::npc_monsterinfo_Dic),
    };
}

void stage_wave::init() { enemyArr = text::split(enemy, ':'); }

const std::string& bossfuben_reward::rewardFor(double damage) const {
    // Static, because the caller gets a reference that must outlive the call.
    static const std::string none;
    const std::pair<const std::string&, const std::string&> bands[] = {
        {stage_1, reward_1}, {stage_2, reward_2}, {stage_3, reward_3},
        {stage_4, reward_4}, {stage_5, reward_5}, {stage_6, reward_6}};
    if (stage_1.empty()) return none;                  // pays for the kill alone
    // Both ends belong to a band and the first match wins: with 0 to 100 and 100 to 200, damage
    // 100 pays reward_1. A band without exactly two numbers is skipped.
    for (const auto& [band, reward] : bands) {
        const List<double> ends = Helper::getSplitDoubleArray(band);
        if (ends.count() == 2 && damage >= ends[0] && damage <= ends[1]) return reward;
    }
    return none;
}

// Widened before multiplying: 3000000 times 1000 is 3000000000, more than a 32-bit int holds.
int64_t npc_monsterinfo::maxHP() const { return int64_t(HP) * std::max(HPadd, 1) * std::max(HPadd2, 1); }
