#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// On a boss whose skills start from its parts: where these are.
class MonsterSkillSpecInfo : public Component {
public:
    Ref<Object> head, jiao, weiba;     // jiao: horn, weiba: tail
    FIELDS(head, jiao, weiba)
};
