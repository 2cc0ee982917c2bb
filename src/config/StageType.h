#pragma once

// Column `type` of the stages: how a battle begins, goes on and ends. No stage is of type 4 or 5.
namespace StageType {
enum {
    Road = 1,   // ordinary
    BossMap,
    Guided,     // the opening scene and the first fight
    Rooms = 6,  // of the room dungeon and the endless map
    Tower,      // of equipment
    Defence,    // of the treasure
    Herbs,
    Trial,      // of bosses
    GuildBoss
};
}
