#pragma once
#include "core/pure/Goods.h"
#include <string>

// A hero, pet, title, skin, art or book: a second one is of no use.

bool hasForGood(int item);                             // the player owns it, and it is such an item
List<ItemInfo> insteadOf(int item);                    // what comes in place of a second one; empty: the item itself
std::string inWords(const List<ItemInfo>& goods);      // "铜钱x300 灵石x5"
