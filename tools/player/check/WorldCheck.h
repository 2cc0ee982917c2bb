#pragma once
#include "engine/base/Containers.h"

// Plays the world map's stories by the tables, with every answer to every choice. Tells the jumps into nothing, the
// talks that come back to a line, the stories that are never complete, the plays that stop under fog, and the lines
// and memories that no play meets.
List<std::string> faultsOfWorldMap();
