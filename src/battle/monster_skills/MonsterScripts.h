#pragma once
#include "engine/base/Basics.h"

// What a monster's own rules ask of its skills while they run, whatever their scripts are. A script also derives from
// what it can do:
//
//     if (const Ref<Object> cast = skillSystem->getRuningSkill(1001))
//         if (const HitPointLock* lock = cast->get<HitPointLock>(); lock && lock->isLockHP()) ...

// The monster can be hit while it leaps: skill 2001.
class HitWindow {
public:
    virtual ~HitWindow() = default;
    virtual bool isCanHitStatus() const = 0;
};

// On the map of the herb dungeon: how many waves of poison are still to come. Skills 1062 and 1063 ask.
class BossLoops {
public:
    virtual ~BossLoops() = default;
    virtual int wavesLeft() const = 0;
};

// Damage is gathered instead of taken: skill 1001.
class HitPointLock {
public:
    virtual ~HitPointLock() = default;
    virtual bool isLockHP() const = 0;
    virtual bool addXiShouHate(double damage) = 0;  // false: it takes no more
};
