#pragma once
#include "state/records/LocalTime.h"
#include "state/records/Shared.h"

struct txzTask {  // tasks of the season pass
    double lastTick = 0;  // UTC ms of the last daily reset
    Dict<int, int> taskDic, taskGotRewardDic;  // today's counts; rewards taken

    static void fields(auto& self, auto&& field) {
        field("lastTick", self.lastTick); field("taskDic", self.taskDic);
        field("taskGotRewardDic", self.taskGotRewardDic);
    }
};

// Events: stamina, purchases and wins; also the title worn, the story board's place, stage and dragon rewards.
// Ticks are UTC milliseconds. _zq is the mid-autumn event, _guoqin the national day, _51Boss the May-Day boss.
struct huanjingData {
    static constexpr const char* saveString = "huanjingData";

    double enterTime = DatetimeHelper::GetUtcMilliseconds();
    int jiFen2 = 0;                                   // coins of the illusion realm
    Dict<int, int> dicBuyTimes2;                      // its purchases
    int tili = 130;                                   // its stamina
    double lastTiliTick = DatetimeHelper::GetUtcMilliseconds();
    Dict<int, double> dicKillBoss2;                   // last win of each copy map
    OrNull<Dict<int, int>> dicBuyTimes_zq;
    int tili_zq = 0;
    double lastTiliTick_zq = 0;
    int lastStroyid = 0;                              // last choice in its story
    int jiFen_zq = 0;                                 // unused
    int lastStroyid_guoQin = 0;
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

    static void fields(auto& self, auto&& field) {
        field("enterTime", self.enterTime); field("jiFen2", self.jiFen2); field("dicBuyTimes2", self.dicBuyTimes2);
        field("tili", self.tili); field("lastTiliTick", self.lastTiliTick); field("dicKillBoss2", self.dicKillBoss2);
        field("dicBuyTimes_zq", self.dicBuyTimes_zq); field("tili_zq", self.tili_zq);
        field("lastTiliTick_zq", self.lastTiliTick_zq); field("lastStroyid", self.lastStroyid);
        field("jiFen_zq", self.jiFen_zq); field("lastStroyid_guoQin", self.lastStroyid_guoQin);
        field("guoQinMapX", self.guoQinMapX); field("guoQinMapY", self.guoQinMapY);
        field("storyHeroX", self.storyHeroX); field("storyHeroY", self.storyHeroY);
        field("dicBuyTimes_guoqin", self.dicBuyTimes_guoqin); field("tili_guoqin", self.tili_guoqin);
        field("lastTiliTick_guoqin", self.lastTiliTick_guoqin); field("jiFen_guoqin", self.jiFen_guoqin);
        field("dicBuyTimes_51Boss", self.dicBuyTimes_51Boss); field("chenghaoId", self.chenghaoId);
        field("startTimeFuLong", self.startTimeFuLong); field("fulongHateDic", self.fulongHateDic);
        field("dicProgressPerWork", self.dicProgressPerWork); field("dicStageReward", self.dicStageReward);
        field("passTask", self.passTask);
    }
};

struct huanjingBuff {  // what the event's bosses meet, by the player's realm: the weak are made strong
    int id = 0;                // buff
    int addHp = 0;             // hit points of the hero
    float hate_multiply = 1;   // factor of the hero's damage
};
inline const huanjingBuff& getHuanJingBuff(int lv) {
    static constexpr huanjingBuff kRows[] = {{28, 400, 11.61f}, {29, 300, 8.32f}, {30, 200, 4.84f}, {31, 100, 2.32f},
                                             {32, 0, 1}, {33, -100, 0.41f}, {34, -200, 0.14f}, {35, -260, 0.05f}};
    return kRows[std::clamp((lv + 9) / 10, 1, int(std::size(kRows))) - 1];
}
