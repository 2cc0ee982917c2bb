#pragma once
#include "battle/monsters/monsterStatus.h"
#include "engine/data/FieldList.h"

// Bosses that are fought for damage: they hit harder with every minute, until the hero falls.

class GrowingBoss : public Component {
public:
    float flytimes = 0;
    int flyMintues = 0;

protected:
    void grow(std::span<const int> steps);             // each step of the battle; percent added, by minute
};

// Bosses of the May-Day and New-Year events. After an hour the fight is over.
class boss51HateAdd : public GrowingBoss {
public:
    bool isMinHate = false;                            // grows more gently
    FIELDS(isMinHate)
    void step() override;

private:
    bool isGameOver = false;
};

// The boss of the nine realms, with the affix of the weekday.
class jiuJieShuYao : public GrowingBoss {
public:
    static BOSSBUFF getbuffOnweekDay();
    void step() override;

private:
    std::optional<BOSSBUFF> affix;
    float lastErLeiTick = 0;
};
