#pragma once
#include "core/pure/Goods.h"
#include "engine/data/FieldList.h"
#include <string>

// The snapshot of a battle, `game.recoveing`.

// Why a battle can't be built up again from its snapshot, as a line for the log; null: it can. Only battles of the main road and of the
// endless tower can (StageType::Road); and the newcomer's first battle once it is won, as only its result is left.
const char* whyNotGoneOnWith(int stageid, int copymapid, bool isWon = false);
bool hasLostItsBoss();                 // the battle is won, and only its result was not told yet
void noteEntry();                      // a battle was paid for: if the game ends before its first snapshot, it begins anew
void forgetSnapshot();                 // that battle is over: nothing brings it back

constexpr int kMostSavedStacks = 1'000'000;  // of one buff

// ---- Battles that are settled at the next start, when the game ends before their result is told: those that can't be gone on
// with, once they are won; and fights that are settled by the damage done, whenever the player leaves or once he has fallen.

bool isSettledWhenLeft(int copymapid);
bool countsWhenHeFalls(int stageid, int copymapid);  // but not when he leaves: trials, ranked bosses, bosses that pay for damage

struct BattleSoFar {
    static constexpr const char* saveString = "damageSoFar";

    int stage = 0, copymapid = 0, fightSceneId = 0;
    int seconds = 0;                   // battle clock
    bool isBossDie = false;
    double damage = 0, bossMaxHP = 0;
    double began = 0, at = 0;          // when the battle began, and when this was noted; UTC ms
    int money = 0, lingshi = 0;        // copper coins and spirit stones found
    List<getZhuangBeiInfo> pieces;     // of equipment, in the tower
    int trialPos = 0, trialLevel = 0;  // ranked boss trial: boss and level
    int guildId = 0, missionId = 0;    // the quest that it was fought for
    FIELDS(stage, copymapid, fightSceneId, seconds, isBossDie, damage, bossMaxHP, began, at, money, lingshi, pieces, trialPos, trialLevel,
           guildId, missionId)
};
void keepBattle(const BattleSoFar& now);  // until it is over

// A mode whose result is not that of the copy maps settles its wins by a rule of its own, which answers what to tell the player:
//
//     const LateWin trials(StageType::Trial, [](const BattleSoFar& won) { ... return ""; });
struct LateWin {
    using Settle = std::string (*)(const BattleSoFar& won);
    static inline Dict<int, Settle> rules;                 // by the type of stage
    LateWin(int stageType, Settle settle) { rules.set(stageType, settle); }
};
