/*
 * Starts a figure's walk by choosing speed and animation from its errand, load, San and kind, then
 * leaving the route and the closing action to PathFollower. The choice is made once, so San that
 * drops on the way tells only in the next walk.
 */
#include "cave/map/MyFindPath.h"
#include "cave/map/script_npc.h"

static const Registered<MyFindPath> entry("MyFindPath");

namespace {

struct Gait {
    const char* animation;
    float speed, pace;                                 // units a second, and how fast the animation plays
};

Gait gaitOf(const script_npc& npc) {
    constexpr float kTooTiredToRun = 30;               // San, of 120
    constexpr float kCarryingSpeed = 4.375f;           // for each level of the ability
    constexpr Gait kRun{"run", 8.75f, 1.4f}, kFly{"yujian", 14, 1}, kTrudge{"walk", 3.5f, 0.8f}, kStroll{"walk", 1.9444444f, 0.55f};
    const NpcAttribute& own = *npc.npcAttribute;
    if (!npc.WorkTarget() && !npc.isGotoSleepOrGotoEat) return npc.isPlayer() ? kRun : kStroll;
    // A load counts before tiredness: at level 2 a carrier moves at 8.75, as fast as a run, even
    // with San 10.
    if (npc.CarriedItem) return {"carry", float(own.Abilitys[Basefunc::Carrying]) * kCarryingSpeed, 1.3f};
    if (own.San <= kTooTiredToRun) return kTrudge;
    return own.NpcType == cave::kMortal ? kRun : kFly;
}

}  // namespace

void MyFindPath::StartNewPath(Vec2 targetPos, std::function<void()> actionOnEnd) {
    script_npc& npc = object().need<script_npc>();
    const Gait gait = gaitOf(npc);
    const float haste = 0.6f + 0.4f * npc.SpeedMultiply;  // 1 for the usual speed of work
    // A sleeper's body was hidden by hotelFunc::EventAfter.
    npc.showBody(true);
    npc.play(gait.animation, gait.pace * haste);
    maxSpeed = gait.speed * haste;
    walkTo(targetPos, std::move(actionOnEnd));
}
