#pragma once
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "battle/skills/simpleButtleControll.h"

// What the later forms of treasures share. Most take the place of their fused skill, which they tell by `replaces`; the
// others come beside it.
class TreasureSkill : public IPlayerSkill {
protected:
    Object& mark(Vec2 at, std::string_view bullet = {});       // goes with the cast, not set up: it hurts nobody unless its template does
    Object& tripwire(Vec2 at);                                 // such a mark, which tells its touches
    Object& fly(Vec2 from, float degrees, float seconds, std::string_view bullet = {});  // a shot for that long, whatever becomes of the cast

    // ---- Zones
    static simpleAreButtleControll& zoneOf(Object& bullet) { return bullet.need<simpleAreButtleControll>(); }
    Task keepUp(Ref<Object> aura);                             // every 2 s: its damage, size and pace follow the hero's values

private:
    int getFaBaoReduceCD() const;                              // percent off the cooldown of treasures
};

// From now on the skill gets "onTriggerEnemy2" when an enemy touches that bullet.
void tellTouches(Object& bullet, Object& skill);

// An explosion of 2 s with so many percent of qi damage on top, and stacks of that buff.
void burst(std::string_view bullet, Vec2 at, int skillid, float qi, int buff = BUFF::NONE, int stacks = 1);

// Lightning shows where it will strike: it hurts from 0.4 s on, for a moment.
void strikeLate(Object& strike);
