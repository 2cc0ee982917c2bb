#pragma once
#include "core/pure/Goods.h"

// Boxes open as they are received. What was in them is shown at home, once the receipt that names the box is closed.
void showFromBox(const ItemInfo& found);
