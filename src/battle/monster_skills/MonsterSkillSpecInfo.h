#pragma once
#include "engine/object/Object.h"

// On a boss whose skills start from its parts: where these are.
class MonsterSkillSpecInfo : public Component {
public:
    Ref<Object> head, jiao, weiba;     // jiao: horn, weiba: tail
    static void fields(auto& self, auto&& field) { field("head", self.head); field("jiao", self.jiao); field("weiba", self.weiba); }
};
