#pragma once
#include "battle/hero/HeroAttributes.h"
#include "config/Heroes.h"
#include "state/service/Accrual.h"

// Realms: breaking through, buying cultivation, the soaring trials. A rule that answers with a text has refused and
// changed nothing; what it changes it saves.

constexpr int kTopRealm = 81, kInnerViewRealm = 51, kSoaringRealm = 71;  // levels
constexpr int kTrials = 3, kCultivationPrice = 300;    // copper for one purchase
constexpr int kCultivationAdvertsADay = 200;

inline const breakInfo& curRealm() { return SD::break_Dic.at(game.lv); }
inline bool canBreak() { return game.lv < kTopRealm && game.gas >= curRealm().exp; }
inline bool canBreakAtHome() { return game.lv < kTopRealm && cultivationAtHome(game) >= curRealm().exp; }
inline bool beginsGreatRealm(int lv) { return lv % 10 == 1; }
std::string breakThrough();
std::string buyCultivation();
std::string cultivationAdvertRefusal();

inline bool canSoar() { return game.danyaoSys.curSoarStep != kTrials && game.lv >= kSoaringRealm; }
std::string beginSoaringTrial();                       // the caller then opens the battle

// The hero as the cultivation screen reckons him; its `coreAttGraph` is the one that a battle would build.
void initCharInfo(HeroAttributes& chinfo);

struct RealmGain { int hp = 0; float recovery = 0; };
RealmGain gainOfNextRealm();                           // the hero's own, with all that raises or halves them; none at the top
