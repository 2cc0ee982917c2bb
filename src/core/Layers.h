#pragma once
#include "engine/contact/Collider.h"

// What a collider is. Templates name these, queries ask for them: Layers::of({On::Monster}).
struct On {
    enum : Layer {
        Default,            // zones, drops, blocks, companions that nothing hits
        UI,                 // unused
        Player,             // the hero and who fights beside him
        Monster,
        PlayerSkill,        // skills and bullets of the hero's side
        EnemySkill,         // those of the enemies
        Enemy,              // unused: enemies stand on Monster
        Interact,           // things of a map that can be touched or shot: herbs, turrets, shells
        Obstacle,           // closed ground of maps
        MapBack,            // outline of a map, which holds the camera; meets nothing
        fishpond,           // unused
        kongqiqiang,        // air walls: they hold a dash
        zl_caiji,           // gathering points; they meet nothing, but are searched for
        PurificationWall,   // shelter from the wind
        fog,                // unused
        feet,               // the hero's: walls hold him and things notice him also while his own collider is off
        Count
    };
};

void defineLayers();        // their names, and which of them meet
