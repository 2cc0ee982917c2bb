#pragma once
#include "core/pure/Goods.h"

// Puts a find into the bag of a run through the room dungeon, and shows it. A winner takes along what is of use at home.
void findInRooms(const ItemInfo& item);
