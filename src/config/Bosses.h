#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// Boss fights with rules of their own. Packed texts, attributes and units: docs/tables.md.

struct bossBuff {  // affixes of trial bosses
    int id = 0;                              // affix id
    std::string name;
    std::string disc;                        // description; X, Y and Z = the values
    int type = 0;                            // kind of effect, 1 to 12; a fight holds one of a kind
    int valueX = 0, valueY = 0, valueZ = 0;  // percent, s or a factor, as `disc` tells
    std::string icon;
    FIELDS(id, name, disc, type, valueX, valueY, valueZ, icon)
};

struct eventStage {  // bosses of the trial
    int id = 0;
    int pos = 0;             // place on the screen, from 1
    int level = 0;           // difficulty, from 1
    int stage = 0;           // the stage fought
    std::string buffs;       // affixes, each of another kind
    std::string name;        // boss name
    std::string desc;
    std::string firstAward;  // for the first win
    std::string icon;
    FIELDS(id, pos, level, stage, buffs, name, desc, firstAward, icon)
};

struct fightSceneData {  // boss fights in phases
    int id = 0;              // fight id
    std::string partTime;    // least s of each of the four phases
    std::string bossSkill;   // skills that the boss gets in the second phase
    std::string stage_wava;  // waves of phase 1 and, behind an entry that isn't read, of phase 3; | between waves that come together
    FIELDS(id, partTime, bossSkill, stage_wava)

    List<std::string> partTimes, bossSkills, stage_wavas;

    void Init();
};

struct progressRewardData {  // presents for damage done to the dragon of the hub's event
    int id = 0;          // 20 for each difficulty: 1 to 20, 21 to 40...
    int type = 0;        // unused
    int hpRatio = 0;     // percent of the boss's hit points to take
    std::string reward;  // the present
    std::string notes;   // unused
    FIELDS(id, type, hpRatio, reward, notes)

    List<std::string> rewards;

    void Init();
};

struct progressType {  // difficulties of the dragon
    int id = 0;               // difficulty 1 or 2
    int type = 0;             // the same; unused
    std::string rewardIndex;  // its 20 presents
    FIELDS(id, type, rewardIndex)

    List<std::string> rewards;
    Dict<int, progressRewardData> datas_Dic;  // by place in the list, from 0

    void InitData();
};

namespace SD {
extern Dict<int, bossBuff> bossBuffDic;
extern Dict<int, eventStage> eventStageDic;
extern Dict<int, fightSceneData> fightSceneData_Dic;
extern Dict<int, progressRewardData> progressReward_Dic;
extern Dict<int, progressType> progressType_Dic;
}

// The first row with the place and difficulty; none when there is none.
const eventStage* findEventStage(int pos, int level);
