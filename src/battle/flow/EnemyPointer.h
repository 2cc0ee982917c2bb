#pragma once
#include "engine/object/Object.h"

// An arrow near the hero, towards an enemy that his treasures don't reach, or that is out of sight or at the screen's edge,
// where the controls hide it.
class EnemyPointer {
public:
    explicit EnemyPointer(Object& parent);             // below which arrow and head are made
    static bool leadsTo(const Object& enemy);          // the enemy is so far away or hidden that it needs the arrow
    void pointAt(const Object* enemy) const;           // null: the arrow is hidden

private:
    Ref<Object> arrow, head;                           // head: the badge of a boss on it
};

const Object* nearestBoss();                           // null: none, or a dungeon, which leads to its bosses in other ways
