#pragma once
#include "engine/object/Ref.h"

// One cast of a skill, or with schedulers of monsters the skill itself.
struct skillDo {
    int id = 0, lv = 1;
    float lastCD = 0;                  // start of the cast, on the scheduler's clock
    Ref<Object> skillPre;              // the skill's object
    Ref<Object> skillGameObject;       // the same
    bool isRuning = false;

    skillDo() = default;
    skillDo(int id, int lv, float, const Ref<Object>& skillPre) : id(id), lv(lv), skillPre(skillPre) {}
};
