#include "battle/hero/charStatus.h"
#include "battle/hero_skills/TreasureSkill.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "engine/object/Time.h"

// Skill 13: a flash over the caster, then one strike after another where the enemies near stood. Strikes beyond their number
// fall on any of them; with nobody near all fall anywhere in the view.
class SkillShanDian : public IPlayerSkill {
    virtual int strikes() const { return count(); }

    Task DeploySkill() override {
        giveBack(FactroyManager::CreactSkillBullet("yujianshu_1", &object(), object().position(), 0, true), 0.5f);
        co_await seconds(0.5f);
        const List<Vec2> points = strikePoints();
        co_await seconds(0.1f);
        for (const Vec2 point : points) {
            Object& strike = shoot();
            strike.setPosition(point);
            strikeLate(strike);
            co_await seconds(0.2f);
        }
    }

    List<Vec2> strikePoints() const {
        const Targets near = enemiesWithin(8);
        List<Vec2> points;
        for (int i = 0, number = strikes(); i < number; ++i) {
            if (near.empty()) points.add(Helper::randInScreen());
            else points.add(near[i < near.count() ? i : Global::RDInt(0, near.count() - 1)]->position());
        }
        return points;
    }
};

// Lightning without a pause: the field of swords 88002 calls it down.
class EndlessLightning : public SkillShanDian {
    int strikes() const override { return 30; }        // 0.2 s each: until it is called anew after 6 s
};
static const Registered<EndlessLightning> endless("EndlessLightning");

// Skills 1301 and 40682, the two ways to fuse skill 13: strikes without end from the next step on, all over the view or on one
// enemy. Perks give them an element.
class SkillShanDian_hc : public IPlayerSkill {
    struct Variant {
        int perk;
        XI xi;
        int buff;                      // a strike in five lays it
        const char* bullet;
    };
    static constexpr Variant kVariants[] = {
        {31064, XI::LEI, BUFF::RUOLEI, "yujianshu_hc_lei"},
        {31065, XI::SHUI, BUFF::RUOSHUI, "yujianshu_hc_shui"},
        {31066, XI::HUO, BUFF::RUOHUO, "yujianshu_hc_huo"},
    };
    skillConfig ownElement;            // the row, in the element of the perk
    Variant variant{};                 // of this cast

    XI GetSkillXi() const { return variant.xi; }
    int GetRandomBuff() const { return Global::byChance(20) ? variant.buff : BUFF::NONE; }

    Task DeploySkill() override {
        variant = chosen();
        ownElement = row();
        if (variant.perk) ownElement.xi = std::to_string(int(variant.xi));
        const Targets near = Helper::findTargetCircle(caster(), 8);
        // Once that one has fallen, strikes go on where it lies.
        const Ref<Object> target = row().id == 40682 && !near.empty() ? near[0] : Ref<Object>();
        for (co_await seconds(Time::kStep);; co_await interval()) strike(target ? target->position() : Helper::randInScreen());
    }

    Variant chosen() const {
        const int perk = &caster() == &hero().object() ? level2() : 0;
        for (const Variant& one : kVariants)
            if (one.perk == perk) return one;
        return {0, XI::QI, BUFF::NONE, ""};
    }

    void strike(Vec2 at) {
        Object& bolt = shoot(0, variant.bullet);
        bolt.setPosition(at);
        simpleButtleControll& hit = hits(bolt);
        hit.skillCfg = &ownElement;
        hit.throughNumbber = 9999;
        hit.setSkAtton(GetSkillXi(), float(hero().getAttackAtton()));
        hit.buff = GetRandomBuff();
        hit.addbuffLay = 1;
        strikeLate(bolt);
        giveBack(bolt, 2.6f);
    }
};

// The third step of the bouncing fangs: strikes all over the view, from the next step on, that break armour.
class Skill120103 : public IPlayerSkill {
    Task DeploySkill() override {
        replaces(1201);
        for (co_await seconds(Time::kStep);; co_await interval()) {
            Object& bomb = place(Helper::randInScreen());
            bomb.setLocalScale(1);     // a bonus on range doesn't widen it
            hits(bomb).throughNumbber = 9999;
            hits(bomb).buff = BUFF::SUIJIA;
            strikeLate(bomb);
            giveBack(bomb, 2.6f);
        }
    }
};

static const Roster roster{
    {.ids = {120103}, .script = script<Skill120103>},
    {.ids = {13}, .script = script<SkillShanDian>},
    {.ids = {1301, 40682}, .script = script<SkillShanDian_hc>},
};
