#pragma once
#include "engine/base/Containers.h"

// Plays the world map's stories by the tables, with every answer to every choice. Tells the jumps into nothing, the
// talks and stories that never end, the plays that stop under fog, and the lines and memories that no play meets.
List<std::string> faultsOfWorldMap();
