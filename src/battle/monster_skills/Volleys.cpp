#include "battle/monster_skills/BossSkill.h"

// ---- A fan of shots. It ends one step short of its far edge, so that 360 degrees make an even ring --------------------------

class FanVolley : public BossSkill {
public:
    float angle = 60;                  // of the whole fan, degrees
    FIELDS(angle)

protected:
    // The fan is aimed at the hero as seen from `aimsFrom`; the shots start at `muzzle`.
    Task volley(const char* animation, Ref<Object> aimsFrom, Ref<Object> muzzle) {
        const Hold hold = holdOwner();
        const float aim = (heroPlace() - aimsFrom->position()).degrees();
        face(heroPlace());
        Wait over = play(animation);
        co_await seconds(0.2f);
        for (int i = 0; i < row().buttleNum; ++i)
            shoot(row().buttlePre, muzzle->position(), Vec2::towards(aim - angle / 2 + angle * float(i) / float(row().buttleNum)));
        co_await over;
    }
};

class monsterSkill_cikeFeidao : public FanVolley {     // the assassin's knives
    Task DeploySkill() override { return volley("s4_1", unit().HitFxPos, unit().HitFxPos); }
};
class monsterSkill_she_s1 : public FanVolley {
    Task DeploySkill() override { return volley("s1", unit().HitFxPos, unit().topPos); }
};
class monsterSkill_ren : public FanVolley {
    Task DeploySkill() override { return volley("s1", unit().topPos, unit().topPos); }
};
class monsterSkill_ji : public monsterSkill_she_s1 {};

// ---- Marked blasts: one on the hero, the others about him. They do the damage of the skill's row alone -------------------

class monsterSkill_she_s2 : public BossSkill {
public:
    float Radius = 2;                  // of a blast; also how far from the hero the others fall
    FIELDS(Radius)

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        for (int i = 0; i < row().buttleNum; ++i) blast(heroPlace() + (i == 0 ? Vec2{} : anyWay() * Radius));
        co_await play("s2");
    }
    Task blast(Vec2 at) {
        constexpr float CheckTime = 2;
        const Ref<Object> mark = warn("boss_warn_2", at, Radius, CheckTime);
        co_await seconds(CheckTime);
        strike(mark);
        show("bullet_monster_bigmap_boss_she_s2", at, 2);
        hitHeroAround(at, Radius, row().hate, owner());
    }
};

static const Registered<monsterSkill_cikeFeidao> knives("monsterSkill_cikeFeidao");
static const Registered<monsterSkill_she_s1> snake("monsterSkill_she_s1");
static const Registered<monsterSkill_she_s2> blasts("monsterSkill_she_s2");
static const Registered<monsterSkill_ren> man("monsterSkill_ren");
static const Registered<monsterSkill_ji> bird("monsterSkill_ji");
static const MonsterRoster roster{
    {.ids = {55}, .script = script<monsterSkill_she_s1>, .whileHeld = true},
    {.ids = {56}, .script = script<monsterSkill_she_s2>, .whileHeld = true},
    {.ids = {57}, .script = script<monsterSkill_ren>, .whileHeld = true},
    {.ids = {58}, .script = script<monsterSkill_ji>, .whileHeld = true},
    {.ids = {1013, 10131}, .script = script<monsterSkill_cikeFeidao>},
};
