#pragma once
#include "online/coop/GameModels.h"

// The boss of a room. It strikes as hard as the weaker player can bear, and has as many bars of hit points as both can empty.
class RoomBoss {
public:
    RoomBoss(int level, int otherLevel);               // of the two players

    double fullHp() const { return hpPerBar * bars; }
    double damage() const { return taken; }
    bool isDead() const { return taken >= fullHp(); }
    bool hurt(double more);                            // true: a bar broke
    void leaveFor(int level);                          // one player of that level goes on alone: no more bars than he can empty
    GameModels::BossInfo info() const;

private:
    int barsFor(double damage) const;                  // damage: column of break_Dic, summed over all who fight the boss
    int bar() const;                                   // the one that is being emptied, from 1

    int stageId, bars;
    double hpPerBar, taken = 0;                        // taken: hit points that it has lost
};

std::string wholeText(double number);                  // rounded up
