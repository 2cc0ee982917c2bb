#pragma once
#include "battle/monsters/monsterStatus.h"
#include "engine/data/FieldList.h"

// Bosses that are fought for damage: they hit harder with every minute, until the hero falls.

class GrowingBoss : public Component {
public:
    float flytimes = 0;
    int flyMintues = 0;

protected:
    virtual int base() const;                          // his attack when the fight begins: his row's
    void grow(std::span<const int> steps);             // each step of the battle; percent added, by minute
};

// Of the May-Day and New-Year events: as strong as the road at the player's own stage makes him, so that everyone can
// lose to him. After an hour the fight is over; so it is with the third dragon, whose own strikes don't grow.
class boss51HateAdd : public GrowingBoss {
public:
    bool isMinHate = false;                            // grows more gently
    FIELDS(isMinHate)
    void step() override;

private:
    int base() const override;
    bool isGameOver = false;
};

// Of the nine realms, with the affix of the weekday.
class jiuJieShuYao : public GrowingBoss {
public:
    static BOSSBUFF getbuffOnweekDay();
    void step() override;

private:
    std::optional<BOSSBUFF> affix;
    float lastErLeiTick = 0;
};
