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
    static Wait untilEnded() { return seconds(1e6f); }         // by the scheduler
    float interval() const { return float(row().buttleInterval) / 1000; }
    float hpShare() const { return float(unit().HP) / float(unit().MAXHP); }
    float heroSide() const { return heroPlace().x > owner().position().x ? 1 : -1; }
    static Vec2 anyWay() { return Vec2::towards(float(Global::RDInt(0, 359))); }
    static void afflicts(simpleButtleControll& bullet, int buff, int stacks = 1);

    // The ground is red for so long, then it bursts, and hurts for a while whoever is on it.
    Task markedBlow(Vec2 at, float radius, float warns, float hurts, std::string effect = {});
    // Charges end at the edge of a map that has one; only who blinks may leave it.
    Vec2 withinMap(Vec2 to) const;                             // as far on the way there as the map goes
    // Where a dash along that way runs him over.
    Ref<Object> warnDash(std::string_view mark, Vec2 way, float seconds);
    Task dashAlongLane(Vec2 to, float warns, float seconds);   // the lane is red from now until it is there
    // A dash in which its touch hurts that much. Afterwards it hurts as its row says, whatever it did before.
    Task rush(Vec2 to, float seconds, int hate);
    void ended() override;
};
