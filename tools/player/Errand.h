#pragma once
#include "engine/ui/Controls.h"
#include <optional>

// What a mode wants of `auto` in this frame, besides fighting. All of it may be missing.
struct Errand {
    enum Haste { Easy, Urgent, Straight };             // he picks up what lies about; only dodges; not even that
    std::optional<Vec2> place;         // to walk to
    Haste haste = Easy;
    Ref<Button> tap, hold;
};

Errand defenceErrand();
Errand dungeonErrand();                // in other battles: to a boss that is out of reach
Errand valleyErrand();

Ref<Button> buttonAt(std::string_view path);           // if it is in sight
std::optional<Vec2> dropNearby();
