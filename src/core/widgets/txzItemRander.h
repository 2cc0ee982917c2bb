#pragma once
#include "core/widgets/ItemTile.h"
#include "engine/data/FieldList.h"

// A reward of a pass: the season's, or the endless map's. Template: txzItemRander.
class txzItemRander : public Component {
public:
    Ref<itemRander> item;
    FIELDS(item)

    void init(int itemid, int itemcount) { item->init(itemid, itemcount); }
};
