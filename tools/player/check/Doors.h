#pragma once
#include "engine/base/Containers.h"
#include <string>

// Something new to use that opens as the player gets on.
struct Door {
    std::string what;                  // its name in the game
    int stage = 0, realm = 0;          // opens once this stage is cleared and this realm reached; 0: needs none
};
List<Door> allDoors();                 // by the tables; a few by the code
