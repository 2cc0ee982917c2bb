#pragma once
#include "engine/base/Containers.h"
#include <string>

// Something new to use in the weeks after the first, and what it waits for.
struct Door {
    std::string what;
    int stage = 0, realm = 0;          // cleared, and reached; 0: none
};
List<Door> allDoors();
