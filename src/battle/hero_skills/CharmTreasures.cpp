#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/TreasureSkill.h"
#include "battle/skills/Roster.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

// Treasures of the burning charms, skill 901.

// A bullet that bends from its first way to a target within a fixed time, and vanishes then.
class testBullet : public Component {
public:
    float convergenceSpeed = 1;        // share of the bend a second: at 1 it flies for a second
    FIELDS(convergenceSpeed)

    Task start(Ref<Object> target, Vec2 initialVelocity, std::function<void()> arrived) {
        Body& rb = object().need<Body>();
        for (float progress = 0; progress < 1 - 1e-4f; progress += Time::kStep * convergenceSpeed) {
            const Vec2 homing = target ? (target->position() - object().position()).unit() * initialVelocity.length() : initialVelocity;
            rb.velocity = initialVelocity + (homing - initialVelocity) * progress;
            object().setRight(rb.velocity);
            co_await seconds(Time::kStep);
        }
        rb.velocity = {};
        FactroyManager::Despawn(&object(), 0.1f);
        arrived();
    }
};
static const Registered<testBullet> converging("testBullet");

// A fan of such bullets. When three have arrived, the target's place blows up.
class BulletSpawner : public Component {
public:
    float bulletSpeed = 10;            // units a second
    int bulletCount = 3;
    float spreadAngle = 30;            // degrees between two
    FIELDS(bulletSpeed, bulletCount, spreadAngle)

    void ShootBullets(const Ref<Object>& target) {
        okNum = 0;
        aimedAt = target;
        for (int i = 0; i < bulletCount; ++i) {
            const float angle = spreadAngle * (float(i) - float(bulletCount - 1) / 2);
            if (Object* bullet = FactroyManager::CreactSkillBullet("fabao_benyanzhou_hc2_2_1_1", object().position(), angle, true))
                bullet->need<testBullet>().start(target, Vec2::towards(angle) * bulletSpeed, [this] { arrived(); });
        }
    }

private:
    void arrived() {
        if (++okNum < 3) return;       // three, whatever bulletCount is
        okNum = 0;
        game.fightCtrl->addDelayAction(0.6f, [target = aimedAt] {
            const int burns = fightHero()->getSkillAddAttr(90101, AttrType::ATTR_NEWFABAO_ADDZHUOSHAO);
            if (target) burst("fabao_benyanzhou_hc2_2_1_2", target->position(), 90101, 200, burns > 0 ? BUFF::ZHUOSHAO : BUFF::NONE, burns);
        });
    }
    int okNum = 0;                     // bullets that have arrived
    Ref<Object> aimedAt;
};
static const Registered<BulletSpawner> spawner("BulletSpawner");

// The first form: the spawner on its template throws one fan.
class Skill90101 : public TreasureSkill {
    Task DeploySkill() override {
        replaces(901);
        if (Object* target = nearest(9)) object().need<BulletSpawner>().ShootBullets(target);
        co_return;
    }
};

// Charms that are aimed and burn. None flies longer than 2 s. All burn by the perks of 90102, and explode by the row of 90103.
class AimedCharms : public TreasureSkill {
protected:
    Object& send(Vec2 from, const Object& target, std::string_view bullet = {}) {
        Object& charm = fly(from, (target.position() - from).degrees(), 2, bullet);
        burn(charm, 90102);
        return charm;
    }
    // A charm's first hit sets off an explosion where its target is by then.
    static void blowUp(Object& charm, Object& target, float qi) {
        hits(charm).throughNumbber = 1;
        hits(charm).throughEndAC = [aim = Ref<Object>(target), qi] {
            if (aim) burst("fabao_benyanzhou_hc2_2_1_2", aim->position(), 90103, qi);
        };
    }
};

// Six, shared among the enemies near.
class Skill90102 : public AimedCharms {
    Task DeploySkill() override {
        replaces(901);
        const Targets near = enemiesWithin(8);
        for (int i = 0; i < 6 && !near.empty(); ++i) send(object().position(), *near[i < near.count() ? i : Global::RDInt(0, near.count() - 1)]);
        co_return;
    }
};

// Twice a second a charm at everyone who is close. This one and the next rest while the battle stands still; skills that wait for
// seconds() go on.
class Skill90103 : public AimedCharms {
    float lastCheck = 0;               // s since the last volley, also of an earlier cast

    Task DeploySkill() override {
        replaces(901);
        co_return;
    }
    void step() override {
        if (!game.fightCtrl || game.isFightStop || (lastCheck += Time::kStep) < 0.5f - 1e-4f) return;     // steps don't add up exactly
        lastCheck = 0;
        for (const Ref<Object>& target : enemiesWithin(4)) blowUp(send(object().position(), *target), *target, 200);
    }
};

// A circle that goes with the hero and sends three charms a second at the nearest enemy.
class Skill90104 : public AimedCharms {
    float lastCheck = 0;               // s since the last three

    Task DeploySkill() override {
        mark(object().position());
        co_return;
    }
    void step() override {
        if (!game.fightCtrl || game.isFightStop) return;
        follow({0, 0.9f});
        if ((lastCheck += Time::kStep) < 1 - 1e-4f) return;
        lastCheck = 0;
        Object* target = nearest(9);
        for (int i = 0; i < 3 && target; ++i) {
            const Vec2 from = object().position() + Vec2{Global::RDFloat(-1, 1), Global::RDFloat(-1, 1)};
            blowUp(send(from, *target, "fabao_benyanzhou_hc2_2_1_1_2_90104"), *target, 300);
        }
    }
};

static const Roster roster{
    {.ids = {90101}, .script = script<Skill90101>},
    {.ids = {90102}, .script = script<Skill90102>},
    {.ids = {90103}, .script = script<Skill90103>},
    {.ids = {90104}, .script = script<Skill90104>},
};
