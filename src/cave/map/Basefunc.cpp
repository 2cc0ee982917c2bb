/*
 * Finds which function of a thing an agent can use, measures the ground of things, and calls
 * residents to them. The lookups go through the components of an object in order and take the
 * first that fits, so the order in a template decides between several functions. Calling builds on
 * this: a resident is sent to a target when one of its functions does not refuse her, and the
 * advice for the HUD explains why nobody comes.
 */
#include "cave/map/Basefunc.h"
#include "cave/map/Things.h"
#include "cave/map/script_npc.h"
#include "core/widgets/Dialogs.h"

// Once one is found the remaining components are passed over without being asked. A null target
// gives null.
static Basefunc* firstFunc(Object* target, auto fits) {
    Basefunc* found = nullptr;
    if (target)
        target->eachComponent([&](Component& part) {
            if (auto* func = found ? nullptr : dynamic_cast<Basefunc*>(&part); func && fits(*func)) found = func;
        });
    return found;
}

Basefunc* Basefunc::GetAvailableFunc(Object* target, const script_npc& npc) {
    return firstFunc(target, [&](const Basefunc& func) { return func.CooperRequire(npc) != Refuses; });
}

Basefunc* Basefunc::workingFuncOf(Object* target) {
    return firstFunc(target, [](const Basefunc& func) { return !func.PartnerList.empty(); });
}

// Only the first function that does not refuse her counts: if that one answers OpensPanel, the
// result is false, even if a later one would take her.
bool Basefunc::takesWorker(Object* target, const script_npc& npc) {
    const Basefunc* func = GetAvailableFunc(target, npc);
    return func && func->CooperRequire(npc) == TakesWorker;
}

void Basefunc::releasePartners() {
    // Goes over a copy, because partners who find other work leave PartnerList while the loop
    // runs.
    for (const Ref<script_npc>& partner : List(PartnerList)) partner->FindAvailableWork(true);
}

Rect MapThing::ground() const {
    // The object's position is the middle of its footprint: at (10, 5) with 1 by 0.6, the ground
    // starts at (9.5, 4.7).
    const Vec2 low = object().position() - footprint / 2;
    return {low.x, low.y, footprint.x, footprint.y};
}

// A little wider than its ground, as a finger is not exact.
Rect MapThing::body() const { return {ground().x - 0.6f, ground().y - 0.2f, footprint.x + 1.2f, height}; }

// Clamping gives the nearest point of the area. From (5, 5) to an area from (0, 0) to (2, 1) that
// is (2, 1), so the distance is 5.
float distanceTo(const Rect& area, Vec2 at) { return (at - Vec2{clamp(at.x, area.x, area.high().x), clamp(at.y, area.y, area.high().y)}).length(); }

void MapThing::highlight(bool on) {
    // The template needs a child named "tips", as it is used without a check.
    object().find("tips")->activate(on);
    object().eachComponent([on](Component& part) {
        if (auto* func = dynamic_cast<Basefunc*>(&part)) func->nearChanged(on);
    });
}

// ---- Calling residents -------------------------------------------------------------------------------------------------

static bool sleeps(const script_npc& npc) { return npc.isSleeping() && !model().stayWorkAtNight; }

bool CanCall(Object& target) {
    return std::ranges::any_of(model().NpcTempList, [&](const Ref<script_npc>& npc) {
        return !sleeps(*npc) && !npc->isAway() && npc->WorkTarget() != &target && Basefunc::GetAvailableFunc(&target, *npc);
    });
}

std::string Basefunc::handsAdvice(WORKTYPE job) const {
    if (!PartnerList.empty() || CanCall(object())) return {};
    int suited = 0, asleep = 0;
    for (const Ref<script_npc>& npc : model().NpcTempList) {
        // Residents set to KONGXIAN suit any job, others only their own.
        if (npc->isAway() || (npc->npcAttribute->workType != WORKTYPE::KONGXIAN && npc->npcAttribute->workType != job)) continue;
        ++suited, asleep += sleeps(*npc);
    }
    if (suited == 0) return "没有空闲的居民。可亲自动手，或在“居民”中把一位的分工改为随意";
    // "Asleep" is told only if it holds for all who suit: with 2 of 3 asleep, the answer is that
    // they are busy.
    return suited == asleep ? "居民都已睡下，醒来便会过来" : "居民正忙，做完手头的活便来";
}

void CallAllNpcHere(Object& target, bool showTip) {
    int asleep = 0, resting = 0, called = 0;
    for (const Ref<script_npc>& npc : model().NpcTempList) {
        if (npc->isAway()) continue;
        if (sleeps(*npc)) ++asleep;
        else if (npc->isResting()) ++resting;
        else if (Basefunc::GetAvailableFunc(&target, *npc)) npc->setWorkTarget(&target), ++called;
    }
    if (!showTip) return;
    if (asleep) showTips("提示：部分修士正在睡眠...");
    if (resting) showTips("提示：部分修士正在小憩...");
    if (called) showTips("成功召集附近的" + std::to_string(called) + "位居民前来工作");
}

void CallOwenNpcHere(script_build& target, bool showTip) {
    script_npc* npc = model().getInsideNpc(target.buildAttribute->npcOnlyid);
    if (!npc || npc->isAway()) return;
    const bool free = !sleeps(*npc) && !npc->isResting();
    if (showTip) showTips(free ? "成功召集修士" + npc->npcAttribute->Name + "前来工作" : sleeps(*npc) ? "修士正在睡眠..." : "修士正在小憩...");
    if (!free) return;
    npc->setWorkTarget(&target.object());
    if (!npc->availableFunc) npc->FindAvailableWork(false);  // it has nothing to do for her: she was on her way in vain
}
