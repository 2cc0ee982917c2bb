#pragma once
#include "story/board/Model.h"

// Follows every jump of a board's script. Tells what is malformed, leads nowhere, can't be reached or never ends.
List<std::string> faultsOf(const BoardScript& script, const mapConfig& map);
