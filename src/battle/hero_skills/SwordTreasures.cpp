#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/TreasureSkill.h"
#include "battle/skills/Roster.h"
#include "core/SceneHelper.h"
#include "core/pure/Global.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

// Treasures of the sword formation, skill 1101, and of the chain swords, skill 301.

// Swords that circle the hero, about half of them frosty. The ring is laid anew every 5 s.
class Skill110101 : public TreasureSkill {
    Task DeploySkill() override {
        replaces(1101);
        for (;; co_await seconds(5)) createJian();
    }
    void createJian() {
        Helper::clearSkillButtle(object());
        for (const float angle : ring(count())) {
            Object& sword = shoot(angle);
            sword.moveAlong(3.5f);
            sword.setAngle(0);         // upright
            if (Global::byChance(50)) hits(sword).buff = BUFF::BINGSHUANG;
        }
    }
    void step() override {
        follow({0, 1});
        // A second: a tenth of the row's speed, and one for each percent of a bonus.
        const int degrees = hero().getBallisticSpeed() + row().buttleSpeed / 10 + hero().getSkillBallisticSpeed(row().id);
        object().eachChild([=](Object& sword) { sword.setLocalPosition(sword.localPosition().turned(Time::kStep * float(degrees))); });
    }
};

// One sword that pierces all and throws off two more at each hit.
class Skill110102 : public TreasureSkill {
    Task DeploySkill() override {
        replaces(1101);
        simpleButtleControll& first = sword(object().position(), 0, 5);       // it aims itself
        first.throughNumbber = 9999;
        first.callback2 = [this](simpleButtleControll& hit) {
            for (int i = 0; i < 2; ++i) sword(hit.object().position(), Global::anyAngle(), 3.5f);
        };
        co_return;
    }
    simpleButtleControll& sword(Vec2 from, float degrees, float seconds) {
        simpleButtleControll& hit = hits(fly(from, degrees, seconds));
        hit.setSkAtton(XI::QI, float(20 * count()));   // not more swords for more bullets, but stronger ones
        return hit;
    }
};

// Eight swords. Where one hits, a second blade goes on, which gathers lightning for the hero.
class Skill110103 : public TreasureSkill {
    Task DeploySkill() override {
        replaces(1101);
        for (const float angle : ring(8)) {
            simpleButtleControll& sword = hits(fly(object().position(), angle, 4));
            sword.throughNumbber = 1;
            sword.callback2 = [this](simpleButtleControll& hit) { secondBlade(hit.object().position()); };
        }
        co_return;
    }
    void secondBlade(Vec2 at) {
        simpleButtleControll& blade = hits(fly(at, 0, 2, "fabao_caifengjian_hc2_2_3_2"));  // it aims itself
        blade.setSkAtton(XI::QI, 150);
        blade.callback = [] {
            if (Global::byChance(50)) fightHero()->buffManager->addBuff(BUFF::SHANDIAN, 0, 0, {}, {});
        };
    }
};

// One plain bullet. Nothing casts it yet: the perk of this skill lays a formation instead (newFabaoSkill.cpp).
class Skill110104 : public IPlayerSkill {
    Task DeploySkill() override {
        shoot();
        co_return;
    }
};

// A sword case at the left edge of the view: three swords at each beat.
class skill30101 : public IPlayerSkill {
public:
    List<float> beats;                 // s from one to the next
    FIELDS(beats)

private:
    Task DeploySkill() override {
        for (const float beat : beats) {
            co_await seconds(beat);
            OnAttack();
        }
    }
    void OnAttack() {
        for (const Vec2 offset : {Vec2{-0.1f, 3.51f}, Vec2{}, Vec2{-0.1f, -3.51f}}) {
            Object& sword = shoot();
            sword.setLocalPosition(offset);
            giveBack(sword, 2);
        }
    }
};
static const Registered<skill30101> swordCase("skill30101");  // for its template, which sets the beats

static const Roster roster{
    {.ids = {110101}, .script = script<Skill110101>},
    {.ids = {110102}, .script = script<Skill110102>},
    {.ids = {110103}, .script = script<Skill110103>},
    {.ids = {110104}, .script = script<Skill110104>},
    {.ids = {30101}, .script = script<skill30101>},
};
