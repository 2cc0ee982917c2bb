#pragma once
#include "engine/base/Containers.h"
#include <string_view>

struct Helpful {                       // what makes the hero stronger
    std::string_view button;           // of the home screen
    std::string_view name;             // that the player reads on it
};
List<Helpful> whatHelps();             // the buttons with a red dot just now, the most helpful first: three at most
