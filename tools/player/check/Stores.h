#pragma once
#include "tables/Source.h"

// Tells of goods that a source puts where none of their takers looks. Begins a new player.
List<std::string> faultsOfStores(const List<Source>& sources);
