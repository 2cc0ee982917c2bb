/*
 * Three attacks written as coroutines, which the roster at the end ties to ids. Each holds its
 * owner through a local that lasts until the coroutine ends, early or not, and marks the ground it
 * threatens. The throw and the breath check isBinDong after their wind-up and are dropped if it is
 * set.
 */
#include "battle/monster_skills/BossSkill.h"
#include "battle/monster_skills/guardCheck.h"
#include "battle/skills/Homing.h"

// ChangYou, the water ape.

// Leaps onto the spot where its target stood.
class ChangYouJumpSkill : public BossSkill {
public:
    float radius = 2.6f;
    FIELDS(radius)

private:
    Task DeploySkill() override {
        constexpr float kCrouches = 0.9f, kFlies = 1, kSlams = 0.1f;
        const Hold hold = holdOwner();
        const Untouchable inTheAir(unit());
        const Vec2 spot = targetPlace();
        face(spot);
        // Started before the crouch and not awaited: its 0.9 + 1 = 1.9 s run beside the two waits
        // below, so the blow falls as he lands.
        markedBlow(spot, radius, kCrouches + kFlies, kSlams, row().buttlePre);
        co_await playFor("ready", kCrouches);
        play("s1");
        co_await dash(spot, kFlies, Ease::OutQuad);
        shake(kSlams);
        co_await seconds(kSlams);
    }
};

// Throws a stone that bursts where the hero stood.
class ChangYouSkill2 : public BossSkill {
    Task DeploySkill() override {
        constexpr float kBursts = 0.7f;                    // s from the stone's arrival until the burst hurts, as in its template
        const Hold hold = holdOwner();
        face(heroPlace());
        co_await windUp("s2", 1.7f);
        if (unit().isBinDong) co_return;

        // Read anew after the wind-up, so the stone goes where the hero stands now, not where he
        // stood when the skill began.
        const Vec2 targetPostion = heroPlace(), hand = object().position() + Vec2{0, 3.6f};
        const Ref<Object> stoneObject = make(row().buttlePre, hand, (targetPostion - hand).degrees());
        traceStone& stone = stoneObject->need<traceStone>();
        // Still true from the throw before; without this the wait below would end at once.
        arrived = false;
        stone.init(game.fightCtrl->player, [this] { arrived = true; });
        // The mark lasts for the flight and the burst's delay: 6 away at moveSpeed 12 gives 0.5 +
        // 0.7 = 1.2 s.
        const Ref<Object> mark = warn(targetPostion, 1, (targetPostion - hand).length() / stone.moveSpeed + kBursts);
        while (!arrived) co_await seconds(Time::kStep);

        giveBack(stoneObject);
        giveBack(mark, kBursts);
        giveBack(onGround(shoot("ChangYou2_buttle2", targetPostion, {1, 0})), 1.5f);
        shake(0.1f);
        co_await seconds(0.1f);
    }

    bool arrived = false;
};

// Breathes at the hero for three seconds. It hurts by the skill's row alone.
class ChangYouSkill3 : public BossSkill {
    Task DeploySkill() override {
        constexpr Vec2 kBreath{9, 1.6f};
        const Hold hold = holdOwner();
        // Taken once, so the lane shown and the breath point the same way even if the hero moves.
        const Vec2 way = toHero();
        face(heroPlace());
        const Ref<Object> lane = warnLane("monsterDangerLane", owner().position(), way, kBreath, 0.3f);
        play("s3");
        co_await seconds(0.3f);
        if (!unit().isBinDong) {
            const Ref<Object> parButtle = hang(row().buttlePre, way);
            // Shifted by half its length, 4.5, so that the box reaches from the owner 9 forward
            // instead of lying half behind him.
            onGround(*parButtle, {kBreath.x / 2, 0}).need<Collider>().setSize(kBreath);
            FartparticleCollision& partScript = parButtle->need<FartparticleCollision>();
            partScript.hate = row().hate;
            partScript.ownerMonster = owner();
            animate("channel");
            co_await seconds(3);
            giveBack(parButtle);
        }
        // Outside the condition, so the lane goes even when no breath came.
        giveBack(lane);
    }
};

static const Registered<ChangYouJumpSkill> leap("ChangYouJumpSkill");
static const MonsterRoster roster{
    {.ids = {6}, .script = script<ChangYouJumpSkill>},
    {.ids = {19}, .script = script<ChangYouSkill2>},
    {.ids = {20}, .script = script<ChangYouSkill3>},
};
