#pragma once
#include "battle/flow/FightCtrl.h"
#include "battle/monster_skills/MonsterSkill.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/Targets.h"
#include "core/pure/Global.h"
#include "engine/base/Log.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

// Moves that the scripts of several bosses share, and the headers that all of them need.
class BossSkill : public MonsterSkill {
protected:
    static Wait untilEnded() { return seconds(1e6f); }         // the scheduler ends the cast
    float interval() const { return float(row().buttleInterval) / 1000; }  // s
    float hpShare() const { return float(unit().HP) / float(unit().MAXHP); }  // 0 to 1
    float heroSide() const { return heroPlace().x > owner().position().x ? 1 : -1; }  // 1: he is to the right of the boss
    static Vec2 anyWay() { return Vec2::towards(float(Global::RDInt(0, 359))); }  // of length 1
    static void afflicts(simpleButtleControll& bullet, int buff, int stacks = 1);  // whom it hits gets that buff

    // The ground is red for `warns` s, then it bursts, and for `hurts` s it hurts whoever is on it. `effect`: a template shown in
    // place of the usual burst; then the ground stays red while it hurts.
    Task markedBlow(Vec2 at, float radius, float warns, float hurts, std::string effect = {});
    // Dashes end at the edge of a map that has one. Who blinks may leave it, and so may a HomingCharge, which turns back.
    Vec2 withinMap(Vec2 to) const;                             // `to`, or where the way there leaves the map
    // Marks the lane in which a dash runs the hero over. `way`: from the boss's place to the end of the dash.
    Ref<Object> warnDash(std::string_view mark, Vec2 way, float seconds);
    // Warns for `warns` s, then dashes for `lasts` s. The lane is red until the boss has arrived.
    Task dashAlongLane(Vec2 to, float warns, float lasts);
    // A dash in which the boss's touch does the damage `hate`. Afterwards it does that of the monster's row,
    // whatever it did before.
    Task rush(Vec2 to, float lasts, int hate);
    void ended() override;             // also ends the damage of this cast's rush
    bool rushing = false;              // the end of another cast leaves the damage alone
};
