#pragma once
#include "engine/object/Object.h"

// An arrow near the hero, towards an enemy that is out of sight or at the screen's edge, where the controls hide it.
class EnemyPointer {
public:
    explicit EnemyPointer(Object& parent);
    void pointAt(const Object* enemy) const;           // none: it is hidden

private:
    Ref<Object> arrow, head;
};
