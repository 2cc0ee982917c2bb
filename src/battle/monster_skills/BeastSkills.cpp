#include "battle/monster_skills/BossSkill.h"

// Leaps, dashes and strikes of the great beasts. The row's bullet is the look of the blow, one unit in radius.
class BeastSkill : public BossSkill {
public:
    float radius = 2.4f;               // of the blow
    FIELDS(radius)

protected:
    static constexpr float kWarns = 1.5f;  // s that the ground is red, where a skill names no other time

    Hold begin(const char* animation, float untilBlow) {  // s until the animation's middle
        face(heroPlace());
        windUp(animation, untilBlow);
        return holdOwner();
    }
};

// Leaps onto the hero's spot.
class MonsterSkill44 : public BeastSkill {
    Task DeploySkill() override {
        constexpr float kCrouches = 1, kFlies = 1, kHurts = 1.5f;
        const Hold hold = begin("s1", 1.5f);
        const Untouchable inTheAir(unit());
        const Vec2 spot = heroPlace();
        markedBlow(spot, radius, kCrouches + kFlies, kHurts, row().buttlePre);
        co_await seconds(kCrouches);
        co_await dash(spot, kFlies, Ease::OutQuad);
        animate("stand");
        co_await seconds(kHurts);
    }
};

// Dashes far past the hero.
class MonsterSkill45 : public BeastSkill {
    Task DeploySkill() override {
        const Hold hold = begin("s2", 1);
        hang(row().buttlePre, toHero());
        after(kWarns, [this] { animate("s2_2"); });
        co_await dashAlongLane(heroPlace() + toHero() * 10, kWarns, 1);
        giveBack(object());            // ends the cast
    }
};

// Bombs all over the view.
class MonsterSkill46 : public BeastSkill {
    Task DeploySkill() override {
        const Hold hold = begin("s3", 2);
        for (int i = 0; i < row().buttleNum; ++i) bomb(Helper::randInScreen(), 2 + float(i) * Time::kStep);  // one a step
        co_await seconds(4);
    }
    Task bomb(Vec2 at, float lies) {
        const Ref<Object> mark = warn(at, radius, lies);
        co_await seconds(lies);
        strike(mark);
        Object& fire = shoot(row().buttlePre, at, {1, 0}, 2);
        fire.setLocalScale(radius);
        onGround(fire);
        giveBack(fire, 2);
    }
};

// An aura that stuns, unless the beast is frozen by then.
class MonsterSkill47 : public BeastSkill {
    Task DeploySkill() override {
        const Hold hold = begin("s1", kWarns);
        const Ref<Object> mark = warn(owner().position(), radius, kWarns);
        co_await seconds(kWarns);
        giveBack(mark);
        if (!unit().isBinDong) {
            const Ref<Object> fx = hangOn(shoot(row().buttlePre, {}, {1, 0}, kNeverSpent), {1, 0});
            fx->setLocalScale(radius);
            onGround(*fx);
            afflicts(fx->need<simpleButtleControll>(), BUFF::XUANYUN2);
        }
        co_await untilEnded();
    }
};

// One blow on the hero's spot.
class MonsterSkill48 : public BeastSkill {
    Task DeploySkill() override {
        const Hold hold = begin("s2", kWarns);
        co_await markedBlow(heroPlace(), radius, kWarns, 0.5f, row().buttlePre);
        co_await seconds(0.5f);
    }
};

// Dashes past the hero as a phantom: only what its template carries hurts.
class MonsterSkill49 : public BeastSkill {
    Task DeploySkill() override {
        constexpr float kWarns = 1, kReach = 1.2f;
        const Hold hold = holdOwner();
        const Untouchable phantom(unit());
        const Vec2 way = toHero(), endPos = withinMap(heroPlace() + way * 8);
        face(heroPlace());
        warnLane("monsterDangerLane", owner().position(), way, {(endPos - owner().position()).length() + kReach, 2 * kReach}, kWarns);
        co_await playFor("s3", kWarns);
        animate("s3_2");
        if (unit().isBinDong) co_await untilEnded();  // frozen: it doesn't dash any more
        onGround(*hang(row().buttlePre, way));
        co_await dash(endPos, 1);
        giveBack(object());            // ends the cast
    }
};

// Three blows on the hero's spot.
class MonsterSkill50 : public BeastSkill {
    Task DeploySkill() override {
        const Hold hold = begin("s4", kWarns);
        const Vec2 spot = heroPlace();
        for (const auto& [after, lasts] : {std::pair{0.f, 0.4f}, {0.4f, 0.5f}, {0.9f, 0.5f}}) markedBlow(spot, radius, kWarns + after, lasts, row().buttlePre);
        co_await untilEnded();
    }
};

// A lasting blow where its target stood. No skill number starts it; a cast's template may carry it.
class MonsterSkill51 : public BeastSkill {
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        co_await markedBlow(targetPlace(), radius, 1, 4, row().buttlePre);
        co_await seconds(4);
    }
};

static const Registered<MonsterSkill44> leap("MonsterSkill44");
static const Registered<MonsterSkill46> bombs("MonsterSkill46");
static const Registered<MonsterSkill47> aura("MonsterSkill47");
static const Registered<MonsterSkill48> single("MonsterSkill48");
static const Registered<MonsterSkill50> threefold("MonsterSkill50");
static const Registered<MonsterSkill51> lasting("MonsterSkill51");
static const MonsterRoster roster{
    {.ids = {44}, .script = script<MonsterSkill44>}, {.ids = {45}, .script = script<MonsterSkill45>},
    {.ids = {46}, .script = script<MonsterSkill46>}, {.ids = {47}, .script = script<MonsterSkill47>},
    {.ids = {48}, .script = script<MonsterSkill48>}, {.ids = {49}, .script = script<MonsterSkill49>},
    {.ids = {50}, .script = script<MonsterSkill50>},
};
