#pragma once
#include "tables/Source.h"

// The player's goods lie in several stores, such as the bag and the cave's. Tells of goods that something gives into a store where
// nobody who asks for them looks. Begins a new player, to try it.
List<std::string> faultsOfStores(const List<Source>& sources);
