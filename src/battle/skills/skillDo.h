#pragma once
#include "engine/object/Ref.h"

// One cast of a skill by the hero's scheduler. Those of monsters and NPCs keep one of these for each skill: its last cast.
struct skillDo {
    int id = 0;                        // the skill's row
    int lv = 1;                        // unused
    float lastCD = 0;                  // s: when the cast began, on the scheduler's clock
    Ref<Object> skillPre, skillGameObject;     // the cast's object by both names: who sets one sets both
    bool isRuning = false;

    skillDo() = default;
    skillDo(int id, int lv, float lastCD, const Ref<Object>& skillPre) : id(id), lv(lv), lastCD(lastCD), skillPre(skillPre) {}
};
