#pragma once
#include "engine/base/Clock.h"
#include "engine/object/Object.h"

// Moves the player's state with time: what accrues, and adverts. Tells what went wrong with the saves. Lives for the whole run.
class GameService : public Component {
public:
    static constexpr int rank = Rank::Clocks;
    static constexpr double kAbsence = 10 * 60 * 1000;  // ms in which the game didn't run: the phone slept, or showed something else
    static void open();                // once, after the core's services; tells the widgets who grants and who pays
    void frame() override;

private:
    void countTime();
    double lookedAt = Clock::utcNow();
};
