#pragma once
#include "engine/data/FieldList.h"
#include "state/records/Shared.h"

struct playSaveEquipGongFa {  // a saved loadout; each list as the one of its name in zongMenData
    OrNull<Dict<int, int>> dicEquipShentong, dicEquipXinFa, dicEquipFuFa, dicEquipNewFuFa;
    FIELDS(dicEquipShentong, dicEquipXinFa, dicEquipFuFa, dicEquipNewFuFa)
};

// Sect life and what is learnt and worn there. Ticks are UTC milliseconds.
struct zongMenData {
    static constexpr const char* saveString = "zongMenData";

    int zmid = 0;                                     // sect joined; 0 none
    Dict<int, int> bangPoint, shenwang, zhiwei;       // by sect: points, prestige, post
    List<int> acceptTasks;                            // bounties held
    int neiwuId = 0;                                  // chore under way; 0 none
    double lastStartTime = 0;                         // when that chore began
    Dict<int, int> dicShentong, dicXinFa;             // divine abilities and mind arts learnt: level
    Dict<int, int> dicEquipShentong, dicEquipXinFa;   // worn: id to 1, whatever its level
    Dict<int, int> dicXinFaExp, dicShenTongExp;       // by id: experience towards the next level
    bool isShengTongInLianGongFang = false;           // the practice room trains a divine ability, not a mind art
    int lianGongFangXinFaId = 0;                      // the art in the practice room; 0 none
    double lastLianGongFangTick = 0;                  // when its experience was last credited
    Dict<int, int> dicFuFa, dicEquipFuFa;             // talismans of the old kind; turned into runes at the next load
    OrNull<Dict<int, int>> dicEquipNewFuFa;           // talismans worn: place 0 or 1 to onlyId
    OrNull<Dict<int, playSaveEquipGongFa>> dicEquipGongFa;  // saved loadouts, by number from 1
    OrNull<Dict<int, std::string>> dicEquiShenBingPlan;     // saved weapon plans by number, each like strShenBinEquip
    int guidNpcOnlyId = 0, guidTaskId = 0, guidTaskCount = 0;  // guide task: disciple, task, progress
    FIELDS(zmid, bangPoint, shenwang, zhiwei, acceptTasks, neiwuId, lastStartTime, dicShentong, dicXinFa, dicEquipShentong, dicEquipXinFa,
           dicXinFaExp, dicShenTongExp, isShengTongInLianGongFang, lianGongFangXinFaId, lastLianGongFangTick, dicFuFa, dicEquipFuFa,
           dicEquipNewFuFa, dicEquipGongFa, dicEquiShenBingPlan, guidNpcOnlyId, guidTaskId, guidTaskCount)
};
