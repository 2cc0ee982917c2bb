#pragma once
#include "battle/hero/HeroAttributes.h"
#include "config/Heroes.h"
#include "state/service/Accrual.h"

// Realms: breaking through, buying cultivation, the soaring trials. A rule that answers with a text has refused and
// changed nothing; what it changes it saves.

constexpr int kTopRealm = 81;                          // the last level; each level is a realm, a row of SD::break_Dic
constexpr int kInnerViewRealm = 51, kSoaringRealm = 71;  // levels that open the inner view and the soaring trials
constexpr int kTrials = 3;
constexpr int kCultivationPrice = 300;                 // copper for one purchase
constexpr int kCultivationAdvertsADay = 200;

inline const breakInfo& curRealm() { return SD::break_Dic.at(game.lv); }
inline bool canBreak() { return game.lv < kTopRealm && game.gas >= curRealm().exp; }
// The same, counting also what the battle under way has brought.
inline bool canBreakAtHome() { return game.lv < kTopRealm && cultivationAtHome(game) >= curRealm().exp; }
// Ten levels share a name, such as 筑基 for 11 to 20.
inline bool beginsGreatRealm(int lv) { return lv % 10 == 1; }
std::string breakThrough();                            // to the next level
std::string buyCultivation();
std::string cultivationAdvertRefusal();                // empty: adverts for cultivation are left today

inline bool canSoar() { return game.danyaoSys.curSoarStep != kTrials && game.lv >= kSoaringRealm; }
std::string beginSoaringTrial();                       // the caller then opens the battle

// Fills `chinfo` with the values that the cultivation screen shows: those with which a battle begins.
void initCharInfo(HeroAttributes& chinfo);

struct RealmGain {
    int hp = 0;
    float recovery = 0;                                // hit points a second
};
RealmGain gainOfNextRealm();                           // what the hero's final values would rise by; zeros at the top
