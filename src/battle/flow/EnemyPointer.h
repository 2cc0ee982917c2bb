#pragma once
#include "engine/object/Object.h"

// An arrow near the hero, towards an enemy that his treasures don't reach, or that is out of sight or at the screen's edge,
// where the controls hide it.
class EnemyPointer {
public:
    explicit EnemyPointer(Object& parent);
    static bool leadsTo(const Object& enemy);
    void pointAt(const Object* enemy) const;           // null: the arrow is hidden

private:
    Ref<Object> arrow, head;
};

const Object* nearestBoss();                           // null: none; always in dungeons, which lead to their bosses in other ways
