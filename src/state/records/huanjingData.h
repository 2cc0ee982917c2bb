#pragma once
#include "engine/data/FieldList.h"
#include "state/records/LocalTime.h"
#include "state/records/Shared.h"

struct txzTask {  // tasks of the season pass
    double lastTick = 0;  // UTC ms of the last daily reset
    Dict<int, int> taskDic, taskGotRewardDic;  // by task: today's count; 1 when its reward was taken
    FIELDS(lastTick, taskDic, taskGotRewardDic)
};

// Events: stamina, purchases and wins; also the title worn, the story board's place, stage and dragon rewards.
// Ticks are UTC milliseconds. _zq is the mid-autumn event, _guoqin the national day, _51Boss the May-Day boss.
struct huanjingData {
    static constexpr const char* saveString = "huanjingData";

    double enterTime = DatetimeHelper::GetUtcMilliseconds();  // unused
    int jiFen2 = 0;                                   // coins of the illusion realm
    Dict<int, int> dicBuyTimes2;                      // purchases in its shop by row, as in the other dicBuyTimes
    int tili = 130;                                   // its stamina
    double lastTiliTick = DatetimeHelper::GetUtcMilliseconds();
    Dict<int, double> dicKillBoss2;                   // last win of each copy map
    OrNull<Dict<int, int>> dicBuyTimes_zq;
    int tili_zq = 0;
    double lastTiliTick_zq = 0;
    int lastStroyid = 0;                              // last choice in its story
    int jiFen_zq = 0;                                 // unused
    int lastStroyid_guoQin = 0;                       // the same of the national day
    int guoQinMapX = 0, guoQinMapY = 0;               // unused
    int storyHeroX = 0, storyHeroY = 0;               // cell on the story board
    OrNull<Dict<int, int>> dicBuyTimes_guoqin;
    int tili_guoqin = 0;
    double lastTiliTick_guoqin = 0;
    int jiFen_guoqin = 0;                             // unused
    OrNull<Dict<int, int>> dicBuyTimes_51Boss;
    int chenghaoId = 0;                               // title worn; 0 none
    LocalTime startTimeFuLong = DateTime::of(2025, 1, 24);  // unused
    OrNull<Dict<int, float>> fulongHateDic;           // dragon: best damage by difficulty
    OrNull<Dict<int, Dict<int, int>>> dicProgressPerWork;  // dragon: rewards taken by difficulty
    OrNull<Dict<int, int>> dicStageReward;            // stage rewards taken
    Shared<txzTask> passTask;                         // made by its first user
    FIELDS(enterTime, jiFen2, dicBuyTimes2, tili, lastTiliTick, dicKillBoss2, dicBuyTimes_zq, tili_zq, lastTiliTick_zq, lastStroyid,
           jiFen_zq, lastStroyid_guoQin, guoQinMapX, guoQinMapY, storyHeroX, storyHeroY, dicBuyTimes_guoqin, tili_guoqin,
           lastTiliTick_guoqin, jiFen_guoqin, dicBuyTimes_51Boss, chenghaoId, startTimeFuLong, fulongHateDic, dicProgressPerWork,
           dicStageReward, passTask)
};

struct huanjingBuff {  // illusion realm: the body that a hero may borrow there. The weak are made strong, the strong weak
    int id = 0;                // buff that stands for it
    int addHp = 0;             // hit points added
    float hate_multiply = 1;   // factor of the hero's damage
};
inline const huanjingBuff& getHuanJingBuff(int lv) {  // a row for each great realm of ten levels
    static constexpr huanjingBuff kRows[] = {{28, 400, 11.61f}, {29, 300, 8.32f}, {30, 200, 4.84f}, {31, 100, 2.32f},
                                             {32, 0, 1}, {33, -100, 0.41f}, {34, -200, 0.14f}, {35, -260, 0.05f}};
    return kRows[std::clamp((lv + 9) / 10, 1, int(std::size(kRows))) - 1];
}
