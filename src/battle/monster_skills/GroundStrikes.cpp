/*
 * Two strikes that warn on the ground before they hurt: spikes that rise one after another away
 * from the owner, and a burst around it with eight shots. Both hold the owner, show a mark, play a
 * wind-up of the same length and only then test for the hero. The roster ties each script to its
 * skill row, which supplies the prefab.
 */
#include "battle/monster_skills/MonsterSkill.h"
#include "engine/data/FieldList.h"
#include "engine/object/Tween.h"

// ---- A line of spikes towards the hero ---------------------------------------------------------------------------------

// The line is half as long as the skill's attackRange.
class monsterSkill_Rockman_Spike : public MonsterSkill {
    static constexpr float kRadius = 0.5f, kWarns = 1.1f;      // of a spike, units; s

    Task DeploySkill() override {
        const Hold hold = holdOwner();
        face(heroPlace());
        const Ref<Object> lane = warnLane("monsterDangerLane", owner().position(), toHero(), {float(row().attackRange / 2), 2 * kRadius}, kWarns);
        Task aiming = turnToHero(lane);
        co_await playFor("s1_1", kWarns);
        aiming.stop();
        // Not awaited, so the spikes rise while s1_2 plays.
        raiseAll(lane);
        co_await play("s1_2");
    }

    // The lane comes by value, so the coroutine keeps its own reference across its waits.
    Task raiseAll(Ref<Object> lane) {
        const Vec2 way = toHero();
        const auto reach = float(row().attackRange / 2);
        for (int i = 0; i < row().buttleNum; ++i) {
            const float part = float(i) / float(row().buttleNum);
            // With attackRange 12 and five spikes, reach is 6 and the factors are 1, 2, 3, 4, 5:
            // the last stays short of reach.
            raise(owner().position() + way * (1 + (reach - 1) * part));
            co_await seconds(0.1f);
        }
        giveBack(lane);
    }

    void raise(Vec2 at) {
        const Ref<Object> spike = make(row().buttlePre, at);
        spike->setLocalScale({1, 0.1f});
        scaleTo(*spike, {1, 1}, 0.12f);
        hitHeroWithin(kRadius, at);
    }
};

// ---- A warning mark, a burst around the owner, eight shots outwards --------------------------------------------------

class monsterSkill_kuangmo_Boom : public MonsterSkill {
public:
    float boomRadius = 3;              // units
    FIELDS(boomRadius)

private:
    Task DeploySkill() override {
        const float warns = timeToLeave(boomRadius);
        const Hold hold = holdOwner();
        face(heroPlace());
        const Ref<Object> mark = warn("bullet_monster_1011", owner().position(), boomRadius, warns);
        co_await playFor("s1_1", warns);

        strike(mark);
        hitHeroWithin(boomRadius);
        // From 90 down to -225 degrees, a full circle in steps of 45.
        for (int i = 0; i < 8; ++i) shoot(row().buttlePre, owner().position(), Vec2::towards(90 - 45 * float(i)));
        co_await play("s1_2");
    }
};

static const Registered<monsterSkill_kuangmo_Boom> entry("monsterSkill_kuangmo_Boom");
static const MonsterRoster roster{
    {.ids = {1036}, .script = script<monsterSkill_kuangmo_Boom>},
    {.ids = {1038}, .script = script<monsterSkill_Rockman_Spike>},
};
