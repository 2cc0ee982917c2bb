#include "battle/hero_skills/TreasureSkill.h"
#include "battle/skills/BulletParts.h"
#include "battle/skills/Roster.h"

// Treasures of the rings of waves, skill 201. All stay where they were cast.

// A pool that slows.
class Skill20101 : public TreasureSkill {
protected:
    void open(int buff) {              // a pool that gives this buff
        Object& aura = shoot();
        zoneOf(aura).buff = buff;
        keepUp(aura);
    }
    Task DeploySkill() override {
        replaces(201);
        open(BUFF::MONSTER_REDUCESPEED3);
        co_return;
    }
};

// A pool that makes those in it easily hurt, beside the rings of waves.
class Skill20103 : public Skill20101 {
    Task DeploySkill() override {
        open(BUFF::YISHANG);
        co_return;
    }
};

// Four whirls that drag the monsters in.
class Skill20102 : public TreasureSkill {
    Task DeploySkill() override {
        replaces(201);
        for (const float angle : ring(4)) {
            Object& orb = shoot(angle);
            orb.moveAlong(6);
            AdsorbEnemy& pull = orb.need<AdsorbEnemy>();
            pull.radisLen = zoneOf(orb).radiusLen;
            pull.lastAdsorbTick = pull.IntervalTime = 0.5f;    // at once, and again
        }
        co_return;
    }
};

static const Roster roster{
    {.ids = {20101}, .script = script<Skill20101>},
    {.ids = {20102}, .script = script<Skill20102>},
    {.ids = {20103}, .script = script<Skill20103>},
};
