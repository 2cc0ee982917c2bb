#include "battle/flow/FightCtrl.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/monster_skills/MonsterScripts.h"
#include "battle/monster_skills/MonsterSkill.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/Permutation.h"
#include "config/Stages.h"
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "state/GameClock.h"

// Leaps onto the spot where the hero stood, then is exposed for a while and shoots in rings. Some can only be hit then.
class MonsterSkill2001 : public MonsterSkill, public HitWindow {
public:
    float X = 6;                       // s that it is exposed
    float radius = 2.2f;               // of the slam, units
    FIELDS(X, radius)

    bool isCanHitStatus() const override { return startCanHiteTick > 0 && gameClock.flyTimes - startCanHiteTick <= X; }

private:
    Task DeploySkill() override {
        startCanHiteTick = 0;
        co_await leap();

        startCanHiteTick = gameClock.flyTimes;
        shake(0.1f);
        if (unit().characteAnimation) unit().characteAnimation->RemoveDBEventListener();  // it would end the pose
        animate("shouji");
        constexpr float kBetweenRings = 2;
        for (float since = 0; isCanHitStatus(); co_await seconds(Time::kStep)) {
            if ((since += Time::kStep) < kBetweenRings) continue;
            since = 0;
            shootRing();
        }
        co_await play("s1_4");
        ended();                       // it is exposed no longer, though the cast may go on
    }

    Task leap() {
        constexpr float kAims = 0.5f, kFlies = 1, kGroundBurns = 2;
        const Hold hold = holdOwner();
        const Untouchable inTheAir(unit());
        const Vec2 spot = heroPlace();
        const Ref<Object> mark = warn(spot, radius, kAims + length("s1_1") + std::max(kFlies, length("s1_2a")));
        co_await seconds(kAims);
        face(spot);
        co_await play("s1_1");

        const Task flight = dash(spot, kFlies, Ease::OutQuad);
        co_await play("s1_2a");
        co_await flight.pending();

        strike(mark);
        giveBack(onGround(shoot("bullet_monster_2001_down", spot, {1, 0}, kNeverSpent)), kGroundBurns);
        co_await play("s1_3");
    }

    void shootRing() {                 // the ring drifts along with the monster
        for (const float angle : Permutation::BulletPermutation360Data(row().buttleNum, 360, false))  // a full ring
            giveBack(hangOn(shoot(row().buttlePre, {1, 0}), Vec2::towards(angle)), 3);
    }

    void ended() override {
        startCanHiteTick = 0;
        if (unit().monsterConfig->disableBox2D == 1 && unit().boxcollider2D) unit().boxcollider2D->enable(false);  // open since the landing
        if (unit().isDead || unit().beenSkillControll || !unit().characteAnimation) return;
        unit().characteAnimation->AddDBEventListener();
        unit().characteAnimation->StandAnim();
    }

    double startCanHiteTick = 0;       // battle time since it can be hit; 0: it can't
};

static const Registered<MonsterSkill2001> entry("MonsterSkill2001");
static const MonsterRoster roster{{.ids = {2001}, .script = script<MonsterSkill2001>}};
