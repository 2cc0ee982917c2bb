#pragma once
#include "engine/object/Object.h"

// Moves the player's state with time: what accrues outside battles, and adverts. Tells what went wrong with the saves. Lives for
// the whole run.
class GameService : public Component {
public:
    static constexpr int rank = Rank::Clocks;
    static void open();                // once, after the core's services; tells the widgets who grants and who pays
    void frame() override;
};
