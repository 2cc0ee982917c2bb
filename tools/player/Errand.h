#pragma once
#include "engine/ui/Controls.h"
#include <optional>

// What the command `auto` has to do in this frame for the battle's mode, besides fighting. All of it may be missing.
struct Errand {
    enum Haste {                       // what the hero still minds on his way to `place`:
        Easy,                          // enemies and what lies about
        Urgent,                        // enemies
        Straight                       // nothing
    };
    std::optional<Vec2> place;         // to walk to, in the world
    Haste haste = Easy;
    Ref<Button> tap, hold;             // buttons to tap once, or to keep a finger on
};

Errand dungeonErrand();                // for any battle: asks the two below in their modes
Errand defenceErrand();                // the treasure's defence
Errand valleyErrand();                 // the herb valley

Ref<Button> buttonAt(std::string_view path);           // none when it is not in sight
std::optional<Vec2> dropNearby();                      // the nearest thing to pick up, if it lies near the hero
