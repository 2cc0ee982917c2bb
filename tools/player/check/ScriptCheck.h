#pragma once
#include "story/board/Model.h"

// Follows every jump of a board's script. Tells what is malformed, leads nowhere, can't be reached or never ends.
// A sound script is then rehearsed, which finds the lines whose conditions never hold, and dead ends.
List<std::string> faultsOf(const BoardScript& script, const mapConfig& map);
