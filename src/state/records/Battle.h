#pragma once

// Small records of a battle that no file keeps.

struct shenbinAttr {  // values of a divine weapon's skill at its level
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
