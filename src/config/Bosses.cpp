/*
 * Holds the tables of phased boss fights, trial bosses and the dragon's presents, and lists them
 * by name with the methods that unpack a row's comma-separated texts. The dragon's difficulties
 * look up their presents in progressReward_Dic, so that table has to be read and unpacked before
 * progressType::InitData runs.
 */
#include "config/Bosses.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "config/Table.h"

Dict<int, bossBuff> SD::bossBuffDic;
Dict<int, eventStage> SD::eventStageDic;
Dict<int, fightSceneData> SD::fightSceneData_Dic;
Dict<int, progressRewardData> SD::progressReward_Dic;
Dict<int, progressType> SD::progressType_Dic;

List<Table> bossesTables() {
    return {
        table("bossBuff", SD::bossBuffDic),
        table("eventStage", SD::eventStageDic),
        table("fightSceneData", SD::fightSceneData_Dic, &fightSceneData::Init),
        table("progressReward", SD::progressReward_Dic, &progressRewardData::Init),
        table("progressType", SD::progressType_Dic, &progressType::InitData),
    };
}

void fightSceneData::Init() {
    partTimes = text::split(partTime, ',');
    bossSkills = text::split(bossSkill, ',');
    stage_wavas = text::split(stage_wava, ',');
}

void progressRewardData::Init() { rewards = text::split(reward, ','); }

void progressType::InitData() {
    rewards = text::split(rewardIndex, ',');
    datas_Dic.clear();
    for (int i = 0; i < rewards.count(); ++i)
        datas_Dic.set(i, parsed("rewardIndex", rewards[i], [](std::string_view id) {
            // Returns a copy of the present's row: its `rewards` are filled here only if
            // progressRewardData::Init ran first.
            return SD::progressReward_Dic.at(Helper::wholeOf(id));
        }));
}

const eventStage* findEventStage(int pos, int level) {
    for (const auto& [id, row] : SD::eventStageDic)
        if (row.pos == pos && row.level == level) return &row;
    return nullptr;
}
