#pragma once
#include "engine/base/Containers.h"

// Tells of each purchase that brings back more than it costs, once what was bought is sold, opened, identified or exchanged,
// and of parts of natal swords that give back more than was spent on them. One line each.
List<std::string> faultsOfTrades();
