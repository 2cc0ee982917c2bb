#pragma once
#include "core/widgets/ItemTile.h"
#include "engine/data/FieldList.h"

// The tile of a reward of the season pass or of the endless map. Template: txzItemRander.
class txzItemRander : public Component {
public:
    Ref<itemRander> item;
    FIELDS(item)

    void init(int itemid, int itemcount) { item->init(itemid, itemcount); }
};
