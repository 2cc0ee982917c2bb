#pragma once
#include "engine/data/FieldList.h"

enum class CollectPointType { Normal, Plus, Enemy, EnemyPlus, Boss };

struct CollectionPointData {  // a finished point of the herb valley
    int id = 0;            // place in the map's list of points
    int ownerStageId = 0;  // the copy that owns it
    CollectPointType pointType = CollectPointType::Normal;
    FIELDS(id, ownerStageId, pointType)
};
