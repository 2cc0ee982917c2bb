#include "battle/monster_skills/BossSkill.h"
#include "engine/draw/Camera.h"

// Drenches the hero's spot, some times in a row.
class ShuYao2SkillDeployer : public BossSkill {
public:
    int ContinueTimes = 3;             // drenchings in a cast
    float radius = 2.2f;
    FIELDS(ContinueTimes, radius)
    static void messages(auto&& on) { on("aimAt", &ShuYao2SkillDeployer::aimAt); }
    void aimAt(Ref<Object> hero) { target = hero; }    // in co-op, once it is cast

private:
    Ref<Object> target;                // none: this device's hero

    Task DeploySkill() override {
        target = nullptr;
        play("attack");
        co_await seconds(0.9f);
        for (int currentTimes = 0; currentTimes < ContinueTimes; ++currentTimes) {
            co_await markedBlow(target ? target->position() : heroPlace(), radius, 1.5f, 0.5f, row().buttlePre);
            co_await seconds(1.6f);
        }
    }
};

// Roots sweep the whole view: first in columns, then in rows.
class ShuYao3SkillDeployer : public BossSkill {
    static constexpr float kPhase = 2, kRises = 0.4f;          // s: a lane warns, then the roots stand as long; until they hurt
    static constexpr float kWidth = 1.6f, kBeyond = 10;        // of a lane; how far it reaches out of the view at each end

    Task DeploySkill() override {
        play("attack1");
        Rect view = Camera::main()->view();
        float apart = (view.width - 11) / 10 + 3;              // from lane to lane: the wider the view, the farther
        // The lanes begin at the view's lower left corner. They go on past its far edge: the hero may walk there meanwhile.
        for (float x = 0.5f; x < view.width + kBeyond / 2; x += apart)
            sweep({view.x + x, view.y - kBeyond}, {0, 1}, view.height + 2 * kBeyond);
        co_await seconds(2 * kPhase);

        play("attack1");
        view = Camera::main()->view();
        apart = (view.height - 5) / 7 + 3;
        for (float y = 0; y < view.height + kBeyond / 2; y += apart)
            sweep({view.x - kBeyond, view.y + y}, {1, 0}, view.width + 2 * kBeyond);
        co_await seconds(kPhase);
        shake(0.2f);                   // only as the rows rise
    }
    Task sweep(Vec2 from, Vec2 way, float length) {
        constexpr float kApart = 2.2f;  // from root to root
        const Ref<Object> lane = warnLane("monsterDangerLane", from, way, {length, kWidth}, kPhase);
        co_await seconds(kPhase);
        giveBack(lane, kPhase);        // the ground stays red while they stand
        for (float along = kBeyond / 2; along < length - kBeyond / 2; along += kApart) giveBack(make(row().buttlePre, from + way * along), kPhase);
        co_await seconds(kRises);
        blowLane(from, way, {length, kWidth}, kPhase - kRises);
    }
};

// No skill uses it so far: does nothing until its time is up.
class ShuYao4SkillDeployer : public BossSkill {
    Task DeploySkill() override { co_return; }
};

static const Registered<ShuYao2SkillDeployer> water("ShuYao2SkillDeployer");
static const Registered<ShuYao4SkillDeployer> idle("ShuYao4SkillDeployer");
static const MonsterRoster roster{
    {.ids = {10, 879000}, .script = script<ShuYao2SkillDeployer>, .whileHeld = true},
    {.ids = {11}, .script = script<ShuYao3SkillDeployer>, .whileHeld = true},
};
