#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// On a boss whose skills start from parts of its body: where these are.
class MonsterSkillSpecInfo : public Component {
public:
    Ref<Object> head, jiao, weiba;     // jiao: horn; weiba: tail, from which no skill starts
    FIELDS(head, jiao, weiba)
};
