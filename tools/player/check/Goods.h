#pragma once
#include "engine/base/Containers.h"

// Follows all ways (Ways.h) from a new player on. Tells of each item, hero, pet, weapon, art and the like that he can never have, of
// each item that he can do nothing with or whose text doesn't say with what, and of each tip that names a place where its item is not.
List<std::string> faultsOfGoods();
