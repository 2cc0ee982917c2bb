#pragma once
#include "engine/object/Ref.h"
#include "state/GameClock.h"
#include <functional>

// Something the battle does some seconds later, by the game's clock: also while a panel holds the battle still.
struct DelayAction {
    double startTick = 0;          // GameManager.flyTimes when it was made
    float continueTime = 0;        // s from then until it is due
    std::function<void()> ac;      // what is done
    // Whom it concerns. As a fight starts, actions from before are dropped: they belong to the loading or the stage before. Only those
    // stay whose obj is there.
    Ref<Object> obj;

    DelayAction(float continuet, std::function<void()> acti, const Ref<Object>& _obj = {})
        : startTick(gameClock.flyTimes), continueTime(continuet), ac(std::move(acti)), obj(_obj) {}
    bool due() const { return gameClock.flyTimes - startTick >= continueTime; }
};
