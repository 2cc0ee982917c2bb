#pragma once
#include "story/board/Model.h"

// Follows every jump of a story board's script. Tells what is malformed, leads nowhere, can't be reached or never ends, a line each.
// A sound script is then rehearsed (Rehearsal.h), which finds the lines whose conditions never hold, and dead ends.
List<std::string> faultsOf(const BoardScript& script, const mapConfig& map);
