/*
 * Runs the poison waves as a state machine that `UpdatePoisons` advances by one step at a time. A
 * wave passes from Warn through Life to Wait, and the poison that `enter` draws at random carries
 * it until the next draw. `isToIdle` diverts the ends of Warn and Life to Idle, the one state in
 * which a boss's call is answered.
 */
#include "core/pure/Global.h"
#include "engine/base/Text.h"
#include "modes/herbs/Poison.h"

// "2/5/3/1/-1" gives 3 to 4 s between endless waves. Reading stops at the first bad part, so on
// failure `info` may already hold the parts before it.
bool parseValue(std::string_view text, PoisonWorkInfo& info) {
    const List<std::string> parts = text::split(text, '/');
    return parts.count() == 5 && parseValue(parts[0], info.WarnTime) && parseValue(parts[1], info.LifeTime) && parseValue(parts[2], info.WaitTime) &&
           parseValue(parts[3], info.RandomWaitValue) && parseValue(parts[4], info.LoopNum);
}

void PoisonCycle::enter(PoisonState next) {
    state = currentPoisons.empty() ? PoisonState::None : next;
    if (currentPoisons.empty()) return;
    currentPoison = currentPoisons[Global::RDInt(0, currentPoisons.count() - 1)];
    if (state == PoisonState::Warn) currentPoison->StartWarnWind();
}

void PoisonCycle::SetCurrentPoisons(const Poisons& poisons, const PoisonWorkInfo& info) {
    // The old poison must be cleared before `enter` draws another, as nothing else refers to it
    // afterwards.
    if (currentPoison) currentPoison->PoisonReduceBoxAll();
    if (state == PoisonState::Life && brightens) brightens();
    currentPoisons = poisons;
    work = info;
    loopNum = info.LoopNum;
    isCancel = false;
    enter(info.FirstState);
}

void PoisonCycle::UpdatePoisons(float step) {
    switch (state) {
        case PoisonState::None:
            isCancel = false;
            if (isToIdle) state = PoisonState::Idle;
            return;
        case PoisonState::Warn:
            // The timer is tested before it grows: with a `WarnTime` of 1 and steps of 0.5, the
            // fourth call ends the warning.
            if (warnTimer > work.WarnTime) return endWarning();
            warnTimer += step;
            return;
        case PoisonState::Life:
            if (lifeTimer > work.LifeTime) return endLife();
            lifeTimer += step;
            return currentPoison->PoisonAddBox();
        case PoisonState::Wait: return pause(step);
        case PoisonState::Idle:
            isCancel = false;
            if (const Poisons* ofBoss = handOver && bossPoisons ? bossPoisons() : nullptr) {
                // The exchange empties `handOver`, so one call starts one set; without a list from
                // the boss it stays for a later step.
                SetCurrentPoisons(*ofBoss, *std::exchange(handOver, std::nullopt));
                // Left set, it would send the new set's first warning back to Idle.
                isToIdle = false;
            }
    }
}

void PoisonCycle::endWarning() {
    warnTimer = lifeTimer = 0;
    currentPoison->StopWarnWind();
    state = isToIdle ? PoisonState::Idle : PoisonState::Life;
    if (isToIdle) return;
    currentPoison->CreatePoisonWind();
    if (dims) dims(work.LifeTime);
}

void PoisonCycle::endLife() {
    lifeTimer = waitTimer = 0;
    if (brightens) brightens();
    const bool endless = loopNum == -1;
    // 3 gives three waves, and 0 still gives one, since the count is first looked at here; -1 is
    // never lowered.
    if (loopNum >= 1) --loopNum;
    if (isToIdle || (!endless && loopNum < 1)) {
        currentPoison->PoisonReduceBoxAll();
        state = PoisonState::Idle;
        return;
    }
    randomValue = Global::RDFloat(0, work.RandomWaitValue);
    state = PoisonState::Wait;
}

void PoisonCycle::pause(float step) {
    const float length = work.WaitTime + randomValue;
    if (waitTimer > length) {
        waitTimer = warnTimer = 0;
        currentPoison->PoisonReduceBoxAll();
        return enter(PoisonState::Warn);
    }
    waitTimer += step;
    // The request is used up here, so one made during Life holds until this pause.
    if (!std::exchange(isCancel, false)) return currentPoison->PoisonReduceBox(length);
    currentPoison->PoisonReduceBoxAll();
    state = isToIdle ? PoisonState::Idle : PoisonState::None;
}
