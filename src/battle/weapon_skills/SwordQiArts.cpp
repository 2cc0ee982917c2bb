// Divine abilities of the sword sect: blades that carry the hero's sword qi.
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "battle/weapon_skills/DivineArt.h"
#include "core/pure/Global.h"

namespace {

Object& tilted(Object& sword) {        // a few degrees to either side
    const float side = Global::RDInt(1, 2) == 1 ? 1 : -1;
    sword.setAngle(sword.angle() + side * Global::RDFloat(3, 4));
    return sword;
}

// The sword stands upright on a circle about its skill's object; it strikes only from 0.2 to 0.5 s after it was made.
void standInRing(Object& sword) {
    sword.moveAlong(4.5f);
    sword.setAngle(0);
    strikeBetween(sword, 0.2f, 0.5f);
    FactroyManager::Despawn(sword, 3.5f);
}

class SwordQiArt : public DivineArt {
protected:
    float swordQi() const { return ShenTongCtrl::getJianXiuAtton(hero(), &row()); }  // percent; asking may use the stacks up

    // Gives a sword its size, speed and pierce, and so many percent more damage. xi BUFF: on top of all else; JIAN: added to what the hero
    // has for swords, which is less. What else makes the hero's bullets faster doesn't count here.
    Object& charged(Object& sword, XI xi, float jianQiAtton) const {
        hits(readied(sword)).setSkAtton(xi, jianQiAtton);
        if (BulletMove* mover = sword.get<BulletMove>()) mover->speed = speed() * byArt(kFasterSwords);
        return sword;
    }

    // The target is chosen once; each launch aims at where it is then.
    Ref<Object> chooseTarget() const {
        const Targets near = enemiesWithin(6);
        return near.empty() ? nullptr : near[0];
    }
    Vec2 towards(const Ref<Object>& target) const { return target ? target->position() - object().position() : walking(); }
};

// 40102: pairs of swords, one at the enemy and one the other way, which gains less by sword qi.
class shenBin40102 : public SwordQiArt {
    Task DeploySkill() override {
        const Ref<Object> target = chooseTarget();
        const float jianQiAtton = swordQi();
        for (int left = bullets(kMoreSwords); left > 0; --left) {
            launch(towards(target), true, jianQiAtton);
            launch(-towards(target), false, jianQiAtton);
            co_await interval();
        }
    }

    void launch(Vec2 direction, bool aimed, float jianQiAtton) {
        simpleButtleControll& hit = hits(charged(tilted(shootTo(direction, getButtlePre("bullet_40102_red"))), aimed ? XI::BUFF : XI::JIAN, jianQiAtton));
        lay(hit, BUFF::LIUXUE, row().getCastEffect());
        if (gift(Gift::SplitSwordsFreeze)) lay(hit, BUFF::BINGSHUANG, 5);      // in place of the bleeding
        else if (gift(Gift::SplitSwordsFreezeToo) || (aimed && gift(Gift::AimedSwordsFreeze))) layToo(hit, BUFF::BINGSHUANG, 5);
        mayBleed(hit, AttrType::ATTR_72101);
    }
};

// 40104: one sword after the other at the same enemy.
class shenBin40104 : public SwordQiArt {
    Task DeploySkill() override {
        const Ref<Object> target = chooseTarget();
        const std::string_view name = getButtlePre("bullet_40104_red_jianqi", "bullet_40104_alpha");
        float jianQiAtton = swordQi();
        for (int left = bullets(kMoreSwords); left > 0; --left) {
            jianQiAtton *= growth();
            afflict(hits(charged(tilted(shootTo(towards(target), name)), XI::BUFF, jianQiAtton)));
            co_await interval();
        }
    }

    float growth() const {             // factor of the sword qi's percentage, from one sword to the next
        return (isPet(game, {7}) && hero().buffs(BUFF::JIANQI) >= 1'000'000 ? 8 : 1) * (1 + float(std::max(0, attr(AttrType::ATTR_759940))) / 100);
    }

    void afflict(simpleButtleControll& hit) const {
        lay(hit, BUFF::LIUXUE, row().getCastEffect());
        if (!frostsFirst(hit)) {
            if (const int stacks = gift(Gift::MeteorsFreeze)) lay(hit, BUFF::BINGSHUANG, stacks);
            else if (gift(Gift::MeteorsFreezeToo)) layToo(hit, BUFF::BINGSHUANG, 5);
        }
        if (shenBinCtrl::hasEquipShenBin(372)) hit.listBuffToAdd.add(BUFF::JIANQI);
        mayBleed(hit, AttrType::ATTR_72102);
    }
};

// 40105: a stream of swords from about its caster, all one way, the first an interval after the cast. The row's buttleNum doesn't count.
class ShenBin40105 : public SwordQiArt {
    Task DeploySkill() override {
        const Vec2 sendDir = aimFrom(object(), 6);
        const float jianQiAtton = swordQi();
        for (int left = 1 + moreBullets() + countOf(art(kMoreSwords)); left > 0; --left) {
            co_await interval();
            Object& sword = charged(shootTo(sendDir, getButtlePre({}, "bullet_40105_alpha")), XI::BUFF, jianQiAtton);
            sword.setPosition(caster().position() + Global::aside());
        }
    }
};

// 40106: a ring of swords that strikes once.
class ShenBin40106 : public SwordQiArt {
    static inline float ShenBinAgen = 0;               // degrees by which the ring has turned from cast to cast

    Task DeploySkill() override {
        ShenBinAgen += 5;
        const float jianQiAtton = swordQi();
        if (const int number = bullets(kMoreSwords); number > 0)
            for (const float angle : ring(number))
                standInRing(charged(shoot(angle + ShenBinAgen, getButtlePre("bullet_40106_red", "bullet_40106_alpha")), XI::BUFF, jianQiAtton));
        co_return;
    }
};

// 401061, which may come in place of 40106: swords that strike anywhere in view.
class ShenBin401062 : public DivineArt {
    Task DeploySkill() override {
        for (;; co_await interval()) {
            Object& sword = shoot();
            sword.setPosition(Helper::randInScreen());
            sword.setLocalScale(1);
            hits(sword).throughNumbber = 9999;
            strikeBetween(sword, 0.2f, 0.5f);
            giveBack(sword, 3.5f);
        }
    }
};

// The aura of 40108: beside its zone's damage it makes enemies bleed, and turns much bleeding into a deep wound.
class bullet_40108 : public Component {
public:
    float radius = 3;                  // units
    FIELDS(radius)

    void Init(const skillConfig& row) {
        const float interval = float(row.buttleInterval) / 1000;
        simpleAreButtleControll& zone = object().need<simpleAreButtleControll>();
        zone.checktick = interval;
        zone.radiusLen = radius;
        object().setLocalScale(1);
        repeat("Attack", interval, interval, [this, &row] {
            eachWithin(object().position(), radius, On::Monster, [&](Object& enemy) { if (enemy.tag == "Enemy") Attack(enemy, row); });
        });
    }

private:
    static void Attack(Object& enemy, const skillConfig& row) {
        constexpr int kDeep = 2000;    // stacks
        BuffManager* buffs = enemy.get<BuffManager>();
        if (!buffs) return;
        buffs->addBuff(BUFF::LIUXUE, 0, 0, {}, {}, row.getCastEffect());
        if (!buffs->removeBuff(BUFF::LIUXUE, kDeep)) return;
        buffs->addBuff(BUFF::SHENDULIUXUE, 0, 0, {}, {});
        DivineArt::show("bullet_40108_2", enemy.position(), 2);
    }
};
const Registered<bullet_40108> auraEntry("bullet_40108");

// 40108: each cast hangs one more aura on the hero. They stay until the skill is taken away.
class Skill40108 : public DivineArt {
    Task DeploySkill() override {
        Object& aura = place({});
        aura.moveTo(&hero().object());
        aura.setLocalPosition({0, 1});
        aura.need<bullet_40108>().Init(row());
        co_return;
    }
    void endSkill() override {         // not called as a cast's time is up (Casts.cpp)
        hero().object().eachChild([](Object& child) { if (child.get<bullet_40108>()) giveBack(child); });
    }
};

// 40904: seven points about the hero that pour out swords, at a boss if one is near.
class ShenBin40904 : public DivineArt {
    static constexpr int kPoints = 7;

    Task DeploySkill() override {
        for (const float angle : ring(kPoints)) hang(bulletName(), object(), angle).moveAlong(2.5f);
        for (;;) {
            co_await seconds(0.03f);
            const Targets near = Helper::findTargetCircleJustBoss(object(), 12);
            int next = 0;
            object().eachChild([&](Object& point) {
                sendBullet(point, near.empty() ? point.position() - object().position() : near[next++ % near.count()]->position() - point.position());
            });
        }
    }
    void step() override { follow({0, 1}); }

    void sendBullet(Object& point, Vec2 direction) {
        point.setRight(direction);
        Object& sword = place(point.position(), "bullet_40904_2");
        sword.setRight(direction - Vec2{0, Global::RDFloat(-0.3f, 0.3f)});
        sword.setLocalScale(1);
        sword.need<BulletMove>().speed = 30;
        simpleButtleControll& hit = hits(sword);
        hit.throughNumbber = 4;
        lay(hit, BUFF::BINGSHUANG, 5);
        // The bonus of sword cultivation is asked for each sword, not once a cast: the first may use up the stacks.
        hit.setSkAtton(XI::JIAN, ShenTongCtrl::getJianXiuAtton(hero(), &row()));
        giveBack(sword, 1.2f);
    }
};

// The formation of row 40907: one sword, which bounces off enemies and the edges of the view for the whole fight. Its template names this
// script; who learns 40907 as a skill throws the darts of SkillFeiBiao.
class ShenBin40907 : public DivineArt {
    Task DeploySkill() override {
        co_await seconds(2);
        while (enemiesWithin(6).empty()) co_await seconds(Time::kStep);
        simpleButtleControll& hit = hits(shootTo(aimFrom(object(), 6)));
        hit.setIsReflex();
        hit.setIsWindowReflex(true);
    }
};
const Registered<ShenBin40907> bouncingEntry("ShenBin40907");

// 40908: the burst after a critical hit of a sword.
class ShenBin40908 : public DivineArt {
    Task DeploySkill() override {
        Object& burst = place(object().position());
        burst.setLocalScale(1);
        hits(burst).throughNumbber = 99999;
        giveBack(burst, 1.2f);
        co_return;
    }
};

const Roster roster{
    {.ids = {40102}, .script = script<shenBin40102>},  {.ids = {40104}, .script = script<shenBin40104>},
    {.ids = {40105}, .script = script<ShenBin40105>},  {.ids = {40106}, .script = script<ShenBin40106>},
    {.ids = {401061}, .script = script<ShenBin401062>}, {.ids = {40108}, .script = script<Skill40108>},
    {.ids = {40904}, .script = script<ShenBin40904>},  {.ids = {40908}, .script = script<ShenBin40908>},
};

// ---- Twins -------------------------------------------------------------------------------------------------------

// One sword after the other at the same foe.
template <bool kAlsoBackwards>
class SwordsInTurn : public INpcSkill {
    Task DeploySkill() override {
        const Targets near = foesWithin(6);
        if (near.empty()) co_return;
        const Ref<Object> target = near[0];
        for (int left = count(); left > 0 && target && hasUnit(); --left) {
            const Vec2 direction = target->position() - object().position();
            tilted(shootTo(direction));
            if (kAlsoBackwards) tilted(shootTo(-direction));
            co_await interval();
        }
    }
};
class shenBin40102_NPC : public SwordsInTurn<true> {};
class shenBin40104_NPC : public SwordsInTurn<false> {};

class ShenBin40106_NPC : public INpcSkill {
    static inline float ShenBinAgen = 0;

    Task DeploySkill() override {
        ShenBinAgen += 5;
        if (count() > 0)
            for (const float angle : ring(count())) standInRing(shoot(angle + ShenBinAgen));
        co_return;
    }
};

const NpcRoster twins{
    {.ids = {10101}, .script = script<shenBin40102_NPC>},
    {.ids = {10102}, .script = script<shenBin40104_NPC>},
    {.ids = {10103}, .script = script<ShenBin40106_NPC>},
};

}  // namespace
