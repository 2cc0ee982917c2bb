#pragma once
#include "engine/base/Containers.h"

// Small records of a battle that no file keeps.

struct shenbinAttr {  // values of a divine weapon's skill at its level; what they mean differs by weapon
    float effect1 = 0, effect2 = 0;
};

struct jueShenBinDoing {  // a divine weapon's special effect under way
    shenbinAttr attr;
    float endTick = 0;  // engine time, s
};

struct buffShow {  // damage of a lasting effect until its next number is shown
    float lastShowTick = 0;  // engine time, s
    double totalHate = 0;
};

struct FightData {  // terms of a guild's fight
    int fateId = 0;                // stage of the guild's hunt; 0: a quest
    int initLevel = 0;             // battle level that the hero begins with
    int fightTime = 0;             // s
    List<int> attackFormationIds;  // the guild's formations by slot; 0: none there
};

struct GuildFightData {  // the quest that is fought for
    int guildId = 0, missionId = 0;
};
