#include "battle/monster_skills/BossSkill.h"

// Monsters that appear behind the hero and slash.
class Slasher : public BossSkill {
public:
    float offset = 2;                  // units behind the hero, as the monster sees him
    float radius = 3, bigRadius = 5;   // reach of a slash and of a large one
    float angel = 120;                 // angle of the slash, degrees
    FIELDS(offset, radius, bigRadius, angel)

protected:
    static constexpr float kWarns = 1, kWarnsOfBig = 1.3f;  // s: enough to step out

    Vec2 behindHero() const { return heroPlace() + Vec2{heroSide() * offset, 0}; }
    Vec2 middle() const { return owner().position() + Vec2{0, 1}; }

    Task vanish() {
        co_await play("s1_1");
        show("boss_cike_s1_1", middle(), 1);
    }
    Task blink() {
        co_await vanish();
        owner().setPosition(behindHero());
        co_await play("s1_3");
    }

    // The marker shows what the slash will reach.
    Task slash(bool big, Vec2 dir) {
        const float reach = big ? bigRadius : radius;
        face(heroPlace());
        const Ref<Object> marker = sector("bullet_shanxing", middle(), dir, reach);
        co_await playFor(big ? "s3_a" : "s2_a", big ? kWarnsOfBig : kWarns);

        giveBack(marker);
        const Ref<Object> cut = sector(row().buttlePre, middle(), dir, reach);
        if (isHeroInSector(middle(), dir, reach, angel)) hurtHero(damage(), owner());
        co_await play("s2_b");
        giveBack(cut);
    }

    Ref<Object> sector(std::string_view name, Vec2 at, Vec2 dir, float reach) {
        const Ref<Object> made = make(name, at, dir.degrees());
        made->setLocalScale(reach);
        return made;
    }
};

// Some slashes, the last one large.
class monsterSkill_huidao : public Slasher {
public:
    int huidaoCount = 3;
    FIELDS_AFTER(Slasher, huidaoCount)

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        Log::debug("刺客挥刀");
        for (int left = huidaoCount; left > 0; --left) {
            co_await blink();
            co_await slash(left == 1, toHero());
        }
        Log::debug("挥刀结束");
    }
};

// Vanishes beyond the view, aims from there and dashes through the hero.
class monsterSkill_touxi : public Slasher {
public:
    float chongciSpeed = 0.8f;         // s of the dash
    float CastTime = 1;                // s from vanishing to the dash
    FIELDS_AFTER(Slasher, chongciSpeed, CastTime)

protected:
    Task ambush(Ref<Object> around) {  // it goes out of view, from the hero's place or from its own
        constexpr float kGoes = 0.1f, kBeyond = 3;     // s on its way there; units that it dashes beyond the hero
        co_await vanish();
        const Vec2 way = anyWay();
        {
            const Untouchable unseen(unit());
            co_await dash(around->position() + Vec2{20 * way.x, 10 * way.y}, kGoes);
        }
        play("s1_3");
        const Ref<Object> dirObj = warnDash("boss_warn_1", heroPlace() - owner().position() + toHero() * kBeyond, CastTime - kGoes);
        Task aiming = turnToHero(dirObj);
        co_await seconds(CastTime - kGoes);

        aiming.stop();
        giveBack(dirObj, chongciSpeed);
        const Ref<Object> fx_speed = hang("boss_cike_s2_1", toHero());
        animate("s1_2");
        co_await rush(heroPlace() + toHero() * kBeyond, chongciSpeed, damage());
        giveBack(fx_speed);
    }

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        co_await ambush(game.fightCtrl->player);
        co_await play("s1_2_b");
    }
};

// The ambush, a slash from behind, a dash past the hero, a large slash.
class monsterSkill_chongcihuidao : public monsterSkill_touxi {
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        Log::debug("刺客偷袭plus");
        co_await ambush(owner());
        co_await blink();
        co_await slash(false, {heroSide(), 0});
        {
            const Untouchable passing(unit());
            play("run");
            co_await dash(behindHero(), 0.1f);
        }
        co_await slash(true, toHero());
    }
};

// One slash to the side. It starts at the monster's feet and does the damage of the skill's row alone.
class monsterSkill_dafu_huidao : public Slasher {
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        co_await vanish();
        owner().setPosition(behindHero());
        co_await play("s1_2");

        const Vec2 dir{heroSide(), 0}, at = owner().position();
        face(heroPlace());
        const Ref<Object> marker = sector("bullet_shanxing", at, dir, radius);
        co_await playFor("s2_1", kWarns);
        giveBack(marker);
        giveBack(sector(row().buttlePre, at, dir, radius), length("s2_2"));
        if (isHeroInSector(at, dir, radius, angel)) hurtHero(row().hate, owner());
        co_await play("s2_2");
    }
};

static const Registered<monsterSkill_huidao> slashes("monsterSkill_huidao");
static const Registered<monsterSkill_touxi> ambush("monsterSkill_touxi");
static const Registered<monsterSkill_chongcihuidao> both("monsterSkill_chongcihuidao");
static const Registered<monsterSkill_dafu_huidao> axe("monsterSkill_dafu_huidao");
static const MonsterRoster roster{
    {.ids = {1010, 10101}, .script = script<monsterSkill_touxi>},
    {.ids = {1011, 10111}, .script = script<monsterSkill_huidao>},
    {.ids = {1012, 10121}, .script = script<monsterSkill_chongcihuidao>},
    {.ids = {1042}, .script = script<monsterSkill_dafu_huidao>},
};
