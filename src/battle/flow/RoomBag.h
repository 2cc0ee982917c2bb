#pragma once
#include "core/pure/Goods.h"

// Into the bag of a run through the room dungeon, and told on the screen. What is worth something outside leaves with a winner.
void findInRooms(const ItemInfo& item);
