#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// Stands on the object of a Layout that grows with what it holds, and keeps that from getting lower than `height`.
struct LeastHeight : Component {
    float height = 0;                  // canvas units
    FIELDS(height)
};
