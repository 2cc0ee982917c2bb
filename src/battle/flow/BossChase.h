#pragma once
#include "battle/monster_skills/guardCheck.h"
#include "engine/object/Task.h"

class NpcStatus;

// On the map of the chase: notes the hero's trail and sends ten bosses along it, stronger and stronger. The tenth
// kill wins.
class recodePlayerTrace : public Component {
public:
    static constexpr int kBosses = 10;
    static constexpr int bossHpAdd[kBosses] = {100, 200, 400, 500, 800, 900, 1200, 1400, 2000, 2000};  // percent of the row's hit points

    Dict<int, Vec2> dicTraces;         // the hero's trail: places by index, from 1
    int maxIndex = 1;                  // of the next place
    float lastRecodeTick = 0, lastCreateBossTick = 0;  // s since the last place was noted, and since the last boss came
    List<Ref<NpcStatus>> listBoss;     // alive
    int bossNum = 0, killNum = 0;      // bosses sent, bosses killed
    bool isWin = false;                // the result is open
    Ref<guardCheck> guard;             // zone that shelters the hero from the map's thunder; it shrinks with time
    FIELDS(guard)

    int getTracePos(int index) const { return dicTraces.has(index) ? index : maxIndex - 1; }   // this index, or the newest if there is none
    Vec2 getTracePos2(int index) const { return dicTraces.at(index); }
    int getKillBossNum() const { return killNum; }

    void shown() override;
    void step() override;

private:
    void sendBoss();
    void attendBosses();               // counts the fallen, teaches the others
    Task win();
};

// On an NPC enemy: walks the hero's trail from point to point.
class npcTrace : public Component {
public:
    static constexpr int rank = Rank::Units;
    int traceIndex = 0;                // place of the trail that it walks to; 0: none yet
    Vec2 tracePos;                     // where that is

    static float getCurSpeed2(const NpcStatus& npc);   // units a second: frost slows it by a tenth at most, nothing else does

    void shown() override { traceIndex = 0; }
    void step() override;
};
