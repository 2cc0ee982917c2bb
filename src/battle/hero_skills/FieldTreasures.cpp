#include "battle/hero/charStatus.h"
#include "battle/hero_skills/TreasureSkill.h"
#include "battle/skills/BulletParts.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/Roster.h"
#include "core/Layers.h"
#include "core/pure/Global.h"
#include "core/pure/Picks.h"
#include "engine/data/FieldList.h"
#include "engine/object/Tween.h"

// Treasures that fill the field about the hero: those of the skills 401, 601, 1001, 1501 and 1601.

// A lotus that slows, and pillars of fire about it.
class Skill100101 : public TreasureSkill {
public:
    Ref<Object> objBigQuan;            // the great ring, a zone
    FIELDS(objBigQuan)

private:
    Task DeploySkill() override {
        BulletSetting::setBullet(*objBigQuan, row());
        zoneOf(*objBigQuan).buff = BUFF::MONSTER_REDUCESPEED3;
        zoneOf(*objBigQuan).setSkAtton(XI::QI, 200);
        replaces(1001);
        for (co_await seconds(1);; co_await seconds(2)) {
            Object& pillar = shoot(0, "fabao_yongyanshu_hc2_3_1_2");
            pillar.setPosition(Helper::RandomCircle(object().position(), 6));
            pillar.setLocalScale(1);   // a bonus on range doesn't widen them
            hits(pillar).buff = BUFF::YIRAN;
            giveBack(pillar, 3.5f);
        }
    }
};
static const Registered<Skill100101> lotus("Skill100101");

// A sign, then ten blades about where the hero is by then.
class Skill150102 : public TreasureSkill {
    Task DeploySkill() override {
        replaces(1501);
        giveBack(mark(object().position(), "fabao_lingyuejian_hc2_2_2_1"), 2);
        co_await seconds(1);
        for (int i = 0; i < 10; ++i) fly(hero().object().position() + Vec2{Global::RDFloat(-6, 6), Global::RDFloat(-6, 6)}, 0, 1.5f);
    }
};

// Eight marks that blow up at a touch.
class Skill150103 : public TreasureSkill {
public:
    static void messages(auto&& on) { on("onTriggerEnemy2", &Skill150103::onTriggerEnemy2); }

private:
    Task DeploySkill() override {
        replaces(1501);
        for (const float angle : ring(8)) {
            Object& mine = tripwire(object().position() + Vec2::towards(angle) * 5);
            mine.setLocalScale(2);
            giveBack(mine, 5);
        }
        co_return;
    }
    void onTriggerEnemy2(const triggerEnemy& touch) {
        giveBack(touch.playerBullet);
        burst("fabao_lingyuejian_hc2_2_3_2", touch.target->position(), row().id, 200);
    }
};

// A sun that grows and leaves whom it reaches crumbling.
class Skill160103 : public TreasureSkill {
    Task DeploySkill() override {
        constexpr float kFirst = 1.5f;     // units
        Object& sun = shoot();
        hits(sun).buff = BUFF::BENGMIE;
        const auto grow = [&sun](float radius) {
            sun.need<Collider>().setRadius(radius);
            if (Object* disc = sun.child(0)) disc->setLocalScale(radius);
        };
        grow(kFirst);
        numberTo(sun, "radius", [] { return kFirst; }, 6, 7.3f, grow);    // to 6 units in 7.3 s
        co_return;
    }
};

// Six wheels that come from afar and vanish where they meet.
class Skill40101 : public TreasureSkill {
    Task DeploySkill() override {
        object().layer = On::Default;      // to feel the wheels arrive: bullets meet nothing of their own layer
        for (const float angle : ring(6)) {
            const Vec2 from = object().position() + Vec2::towards(angle) * float(Global::RDInt(20, 25));
            hits(fly(from, angle + 180, 4)).setSkAtton(XI::QI, 300);
        }
        co_return;
    }
    void touched(const Touch& touch) override {
        const simpleButtleControll* bullet = touch.object().get<simpleButtleControll>();
        if (bullet && bullet->skillCfg == &row()) giveBack(touch.object());
    }
};

// Five palms a second, anywhere in view, that stun.
class Skill60101 : public TreasureSkill {
    Task DeploySkill() override {
        for (;; co_await seconds(1))
            for (int i = 0; i < 5; ++i) {
                Object& palm = shoot();
                palm.setPosition(Helper::randInScreen());
                hits(palm).setSkAtton(XI::QI, 200);
                hits(palm).buff = BUFF::XUANYUN2;
                giveBack(palm, 2);
            }
    }
};

static const Roster roster{
    {.ids = {100101}, .script = script<Skill100101>},
    {.ids = {150102}, .script = script<Skill150102>},
    {.ids = {150103}, .script = script<Skill150103>},
    {.ids = {160103}, .script = script<Skill160103>},
    {.ids = {401001}, .script = script<Skill40101>},   // 40101 is a divine ability
    {.ids = {60101}, .script = script<Skill60101>},
};
