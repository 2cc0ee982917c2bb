#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// Beside a Layout: it still grows with what it holds, but is never lower than this.
struct LeastHeight : Component {
    float height = 0;
    FIELDS(height)
};
