#pragma once
#include "engine/object/Ref.h"
#include "state/GameClock.h"
#include <functional>

// Something the battle does some seconds later, by the game's clock: also while a panel holds the battle still.
struct DelayAction {
    double startTick = 0;          // GameManager.flyTimes when it was made
    float continueTime = 0;        // s from then until it is due
    std::function<void()> ac;      // what is done
    Ref<Object> obj;               // whom it concerns; the start of the fight drops actions whose obj is gone or was never named

    DelayAction(float continuet, std::function<void()> acti, const Ref<Object>& _obj = {})
        : startTick(gameClock.flyTimes), continueTime(continuet), ac(std::move(acti)), obj(_obj) {}
    bool due() const { return gameClock.flyTimes - startTick >= continueTime; }
};
