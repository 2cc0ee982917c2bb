#pragma once
#include "engine/base/Containers.h"

// Tells of each purchase that brings back more than it costs, once what was bought is sold, opened, identified or exchanged.
List<std::string> faultsOfTrades();
