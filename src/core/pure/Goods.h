#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// Small records that rewards, drops and draws are made of.

struct ItemInfo {  // items of one kind
    int itemId = 0, itemCount = 0;
    FIELDS(itemId, itemCount)
    bool operator==(const ItemInfo&) const = default;
};

struct getZhuangBeiInfo {  // a piece of equipment: its row and quality
    int id = 0, quality = 0;
    FIELDS(id, quality)
    bool operator==(const getZhuangBeiInfo&) const = default;
};

struct ItemRandomCountInfo {  // an item with the least and greatest count
    int itemId = 0, itemCountMin = 0, itemCountMax = 0;

    bool operator==(const ItemRandomCountInfo&) const = default;
};

struct randNT {  // an entry of a weighted list; rolls from min to max pick it
    int id = 0, quality = 0, min = 0, max = 0;

    bool operator==(const randNT&) const = default;
};
