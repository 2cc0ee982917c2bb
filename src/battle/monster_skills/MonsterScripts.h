#pragma once
#include "engine/base/Basics.h"

// What the rules of monsters ask of a skill that runs, without knowing its script. The script derives from the class that
// answers:
//
//     if (const Ref<Object> cast = skillSystem->getRuningSkill(1001))
//         if (const HitPointLock* lock = cast->get<HitPointLock>(); lock && lock->isLockHP()) ...

// Skill 2001: after its leap the monster can be hit for a while, and creeps on with its back to the hero.
class HitWindow {
public:
    virtual ~HitWindow() = default;
    virtual bool isCanHitStatus() const = 0;
};

// On the map of the herb valley: how many waves of poison are still to come. Skills 1062 and 1063 ask.
class BossLoops {
public:
    virtual ~BossLoops() = default;
    virtual int wavesLeft() const = 0;
};

// Skill 1001: for a while the monster loses no hit points. Skill 1004 has the same script, but the rules don't ask it.
class HitPointLock {
public:
    virtual ~HitPointLock() = default;
    virtual bool isLockHP() const = 0;
    virtual bool addXiShouHate(double damage) = 0;  // a hit that it swallows; false: the monster takes it
};
