/*
 * Opens one small room per case and compares what the player's flaws command says about it with
 * what is expected. The node text of a case becomes a template, the scene is opened from that
 * template, and the report is then read from the open scene. Loop and Templates outlive a case, so
 * both are emptied before the next room is built.
 */
#include "engine/object/Loop.h"
#include "engine/object/Templates.h"
#include "player/Player.h"
#include <gtest/gtest.h>

TEST(Flaws, AreToldOnlyOfWhatIsSeen) {
    struct Case { const char *nodes, *told; };
    // Letters are judged as they are drawn: 24 at a scale of 0.5 counts as 12. Two buttons 100
    // wide and 80 apart share a strip of 20 and overlap; 40 apart they share 60, and one counts as
    // covered.
    for (const Case& c : {Case{"  a : Text text=山门 font=18", ""},
                          Case{"  a : Text text=山门 font=16", "has letters of 16"},
                          Case{"  a scale=0.5 : Text text=山门 font=24", "has letters of 12"},
                          Case{"  a size=30,30 : Text text=山门告示 font=24 wrap=no shrink=yes", "has letters of 12"},
                          Case{"  a at=795,0 : Text text=山门告示 font=24", "leaves the screen"},
                          Case{"  a size=50,50 : Button surface=jade\n    b : Text text=山门告示 font=24", "spills out of a"},
                          Case{"  a size=300,80 : Image picture=panel_paper\n    b size=290,40 : Text text=山门告示山门告示山门告示 font=24", "touches the frame of a"},
                          Case{"  a size=350,80 : Image picture=panel_paper\n    b size=290,40 : Text text=山门告示山门告示山门告示 font=24", ""},
                          Case{"  a : Text text=山门 font=24\n  b at=10,0 : Text text=告示 font=24", "runs into Room/b"},
                          Case{"  a size=100,30 : Button", "is only 100 x 30"},
                          Case{"  a size=100,50 : Button surface=jade\n  b size=100,50 at=80,0 : Button surface=jade", "overlaps Room/a"},
                          Case{"  a size=100,50 : Button surface=jade\n  b size=100,50 at=40,0 : Button surface=jade", "a is covered by Room/b"},
                          Case{"  a : Text text=山门 font=16\n  dim anchor=stretch : Image picture=white takesTouches=yes", ""},
                          Case{"  a size=200,200 : Scroll\n    b size=200,900\n      c anchor=bottom : Text text=山门 font=24", ""}}) {
        SCOPED_TRACE(c.nodes);
        Loop::clear();
        Templates::clear();
        Templates::addText(std::string("Room size=1600,720 : Canvas\n") + c.nodes, "test");
        Player::run("scene Room");
        const std::string told = Player::run("flaws");
        // An empty told demands an empty report. Otherwise only the ending is compared, so
        // whatever precedes it is free.
        EXPECT_TRUE(*c.told ? told.ends_with(c.told) : told.empty()) << told;
    }
    Loop::clear();
}
