#pragma once
#include "battle/monsters/monsterStatus.h"
#include "engine/data/FieldList.h"

// Bosses that are fought for damage: they hit harder with every minute, until the hero falls.

class GrowingBoss : public Component {
public:
    float flytimes = 0;                                // s of battle
    int flyMintues = 0;                                // full minutes after which it has grown

protected:
    void grow(std::span<const int> steps);             // to be called at each step; steps: percent added to its row's damage, by minute
};

// Bosses of the May-Day and New-Year events. After an hour the fight is over.
class boss51HateAdd : public GrowingBoss {
public:
    bool isMinHate = false;                            // its damage grows more slowly
    FIELDS(isMinHate)
    void step() override;

private:
    bool isGameOver = false;
};

// The boss of the nine realms, with the affix of the weekday. Its fight has no time limit.
class jiuJieShuYao : public GrowingBoss {
public:
    static BOSSBUFF getbuffOnweekDay();                // today's affix, by the weekday on the device
    void step() override;

private:
    std::optional<BOSSBUFF> affix;                     // none until the battle runs; stays when midnight passes
    float lastErLeiTick = 0;                           // s since thunder last fell on the hero
};
