#pragma once
#include "engine/base/Containers.h"
#include <string_view>

struct Helpful {                       // what makes the hero stronger
    std::string_view button, name;     // of the home screen
};
List<Helpful> whatHelps();             // the buttons with a red dot just now, the most helpful first: three at most
