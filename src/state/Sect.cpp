/*
 * Keeps the player's standing with each sect in maps of `game.zongMenData` under the sect's id;
 * reading an id without an entry gives 0 and adds none.
 */
#include "state/Sect.h"
#include "state/GameRuning.h"

int getZhiWei(const GameRuning& game, int zmid) { return game.zongMenData.zhiwei.get(zmid, 0); }
void setZhiwei(GameRuning& game, int zmid, int val) { game.zongMenData.zhiwei[zmid] = val; }

int getShenWanng(const GameRuning& game, int zmid) { return game.zongMenData.shenwang.get(zmid, 0); }
void setShenWanng(GameRuning& game, int zmid, int val) { game.zongMenData.shenwang[zmid] = val; }
void addShenWang(GameRuning& game, int zmid, int val) {
    int& points = game.zongMenData.shenwang[zmid];
    // Two ints can overflow an int, so the sum is taken in 64 bits before it is narrowed.
    points = narrow<int>(int64_t(points) + val);
}

int getBangPoint(const GameRuning& game, int zmid) { return game.zongMenData.bangPoint.get(zmid, 0); }
void setBangPoint(GameRuning& game, int zmid, int val) { game.zongMenData.bangPoint[zmid] = val; }
void addBangPoint(GameRuning& game, int zmid, int val) {
    int* points = game.zongMenData.bangPoint.find(zmid);
    // With 3 points, adding -5 stores 0.
    if (points) *points = std::max(narrow<int>(int64_t(*points) + val), 0);
    else setBangPoint(game, zmid, val);
}

// Compares ids of single talismans, so another of the same kind doesn't count.
bool getFuFaIsEquiped(const GameRuning& game, const oneFu& fu) {
    for (const auto& [place, onlyId] : game.zongMenData.dicEquipNewFuFa)
        if (onlyId == fu.onlyId) return true;
    return false;
}
