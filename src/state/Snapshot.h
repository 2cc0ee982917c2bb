#pragma once

// The snapshot of a battle, `game.recoveing`.

// Null for a battle that can be built up again from one. Boss stages, rooms, towers and maps with a manager can't.
const char* whyNotGoneOnWith(int stageid, int copymapid);
bool hasLostItsBoss();                 // it is won; only the result was not told yet
void noteEntry();                      // the next battle is paid for: broken off before its first snapshot, it begins anew
void forgetSnapshot();                 // that battle is over: nothing brings it back

constexpr int kMostSavedStacks = 1'000'000;  // of one buff

// ---- Fights that are settled by the damage done so far when the player leaves. Broken off, they are so at the next start.

bool isSettledWhenLeft(int copymapid);

struct DamageSoFar {
    static constexpr const char* saveString = "damageSoFar";

    int copymapid = 0, fightSceneId = 0;
    int seconds = 0;                   // on the battle clock
    bool isBossDie = false;
    double damage = 0, bossMaxHP = 0;
    double at = 0;                     // UTC ms

    static void fields(auto& self, auto&& field) {
        field("copymapid", self.copymapid); field("fightSceneId", self.fightSceneId); field("seconds", self.seconds);
        field("isBossDie", self.isBossDie); field("damage", self.damage); field("bossMaxHP", self.bossMaxHP); field("at", self.at);
    }
};
void keepDamage(const DamageSoFar& now);  // until that battle is over
