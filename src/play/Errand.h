#pragma once
#include "engine/ui/Controls.h"
#include <optional>

// What a mode wants of `auto` in this frame, besides fighting. All of it may be missing.
struct Errand {
    std::optional<Vec2> place;         // to walk to
    bool urgent = false;               // past all that lies about
    Ref<Button> tap, hold;
};

Errand dungeonErrand();                // nothing outside the rooms, the endless map, the herb valley and the defence
Errand defenceErrand();
