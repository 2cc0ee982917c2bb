#pragma once
#include "engine/data/FieldList.h"
#include "state/records/Shared.h"

struct playSaveEquipGongFa {  // a saved loadout: places to what is worn there
    OrNull<Dict<int, int>> dicEquipShentong, dicEquipXinFa, dicEquipFuFa, dicEquipNewFuFa;
    FIELDS(dicEquipShentong, dicEquipXinFa, dicEquipFuFa, dicEquipNewFuFa)
};

// Sect life and what is learnt and worn there. Ticks are UTC milliseconds.
struct zongMenData {
    static constexpr const char* saveString = "zongMenData";

    int zmid = 0;                                     // sect joined; 0 none
    Dict<int, int> bangPoint, shenwang, zhiwei;       // by sect: points, prestige, post
    List<int> acceptTasks;
    int neiwuId = 0;                                  // chore under way
    double lastStartTime = 0;                         // when it began
    Dict<int, int> dicShentong, dicXinFa;             // divine abilities and mind arts learnt: level
    Dict<int, int> dicEquipShentong, dicEquipXinFa;   // worn, by their ids
    Dict<int, int> dicXinFaExp, dicShenTongExp;       // experience
    bool isShengTongInLianGongFang = false;           // the practice room trains a divine ability, not a mind art
    int lianGongFangXinFaId = 0;                      // what it trains
    double lastLianGongFangTick = 0;                  // since when
    Dict<int, int> dicFuFa, dicEquipFuFa;             // talismans of the old kind; turned into runes at the next load
    OrNull<Dict<int, int>> dicEquipNewFuFa;           // talismans worn: place to onlyId
    OrNull<Dict<int, playSaveEquipGongFa>> dicEquipGongFa;  // saved loadouts
    OrNull<Dict<int, std::string>> dicEquiShenBingPlan;     // saved weapon plans, each like strShenBinEquip
    int guidNpcOnlyId = 0, guidTaskId = 0, guidTaskCount = 0;  // guide task: disciple, task, progress
    FIELDS(zmid, bangPoint, shenwang, zhiwei, acceptTasks, neiwuId, lastStartTime, dicShentong, dicXinFa, dicEquipShentong, dicEquipXinFa,
           dicXinFaExp, dicShenTongExp, isShengTongInLianGongFang, lianGongFangXinFaId, lastLianGongFangTick, dicFuFa, dicEquipFuFa,
           dicEquipNewFuFa, dicEquipGongFa, dicEquiShenBingPlan, guidNpcOnlyId, guidTaskId, guidTaskCount)
};
