#pragma once
#include "core/pure/Goods.h"

// Puts a find into the bag of a run through the room dungeon, and shows it. A winner takes home what is worth something there.
void findInRooms(const ItemInfo& item);
