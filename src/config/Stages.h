#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// What a battle holds: monsters, stages and their waves, and the maps that lead to a stage.
// Packed texts, attributes and units: docs/tables.md.

struct monsterInfo {  // monsters and bosses
    int id = 0;                      // monster id
    int monsterType = 0;             // 1 ordinary, 2 elite, 3 boss
    std::string name;
    double HP = 0;                   // base hit points
    int HPadd = 0, HPadd2 = 0;       // multipliers of a boss's hit points; below 2 counts as 1
    int hate = 0;                    // damage of its own
    std::string drops;               // unused
    int canmove = 0;                 // 1: walks towards the hero
    float speed = 0;                 // hundredths of a unit a second
    std::string skills;              // its skills
    std::string skillAI;             // its timeline: the second and the skills cast then
    int exprate = 0, moneyrate = 0;  // percent added to the chances to drop experience and coins
    int money = 0;                   // coins of a drop; 0: never
    std::string monsterPre;          // its templates, joined by ","; each battle draws one
    std::string curMonsterPre;       // the one drawn for this battle; empty in the table
    int canback = 0;                 // 1: put ahead of the hero again when left behind
    int EndReachedDistance = 0;      // unused
    int noBlock = 0;                 // 1: holds no other monster up
    int disableBox2D = 0;            // 1: spawns without a body to hit
    int disableBossHP = 0;           // 1: no bar for its hit points
    int reduceHateBeenAttack = 0;    // armour: taken off every hit
    std::string deathWhisper;        // monsters that its death calls
    int XUErhba = 0;                 // percent by which its death weakens the boss's armour
    FIELDS(id, monsterType, name, HP, HPadd, HPadd2, hate, drops, canmove, speed, skills, skillAI, exprate, moneyrate, money, monsterPre,
           curMonsterPre, canback, EndReachedDistance, noBlock, disableBox2D, disableBossHP, reduceHateBeenAttack, deathWhisper, XUErhba)
};

struct stage {  // stages
    // stage id; 1 to 80 are the main road, 9999 the first fight, 9998 the opening scene, 88888 the endless road
    int id = 0;
    std::string stageName;                 // title
    std::string name;                      // number on its map page, 1 to 10
    std::string wave;                      // the ms at which the waves start
    int bosstime = 0;                      // ms until the boss comes
    int bossid = 0;                        // the boss
    int bosswave = 0;                      // the wave that brings it
    std::string mapPre;                    // template of the map
    int mapW = 0, mapH = 0;                // size of the map, units
    int HPAtton = 0;                       // percent added to hit points
    int bossHPAtton = 0;                   // unused
    int speedAtton = 0, hateAtton = 0;     // percent added to speed and damage
    int type = 0;                          // StageType
    std::string HeroXY;                    // where the hero starts; empty: the middle
    std::string BOSSXY;                    // where the boss appears
    std::string reward;                    // items in its chest on the stage map
    std::string dropItems;                 // items of every win
    std::string randDropItems;             // items of a win by chance in percent
    int startEvent = 0, successEvent = 0;  // dialogues at the start and after a win
    std::string zhuangbei;                 // equipment drops: quality, least and most pieces
    int startStory = 0, successStory = 0;  // stories at the start and after a win
    int bossTimeToFreshForType2Sec = 0;    // of a boss map, in place of bosstime: s until the boss comes; 0: at once
    int avoidId = 0;                       // saves keep the first clearance by this id; stages can share one
    FIELDS(id, stageName, name, wave, bosstime, bossid, bosswave, mapPre, mapW, mapH, HPAtton, bossHPAtton, speedAtton, hateAtton, type,
           HeroXY, BOSSXY, reward, dropItems, randDropItems, startEvent, successEvent, zhuangbei, startStory, successStory,
           bossTimeToFreshForType2Sec, avoidId)
};

struct stage_wave {  // groups of monsters
    int id = 0;             // wave id
    // Monster and what its pattern reads. 0: monster:number, one by one. 1: monster:number:s:s:rings, a ring about the hero, how
    // long it stands, how long until the next, how many. 2: monster:template:s:way, a group that crosses the view, 1 up, 2 down,
    // 3 right, 4 left, 5 and 6 aslant. 3: monster, a square along the edges of the view. 4: npc_monsterinfo:number
    std::string enemy;
    int interval = 0;       // between two monsters, ms
    std::string direction;  // unused
    int spec = 0;           // pattern
    FIELDS(id, enemy, interval, direction, spec)

    List<std::string> enemyArr;

    void init();
};

struct stage_infi {  // waves of the endless mode
    int id = 0;
    int stage = 0;                      // the stage it belongs to
    int time = 0;                       // minute of its waves, from 1
    int mapW = 0, mapH = 0;             // unused
    std::string wave;                   // its waves
    std::string mapPre;                 // unused
    int speedAtton = 0, hateAtton = 0;  // percent added to speed and damage
    double HPAtton = 0;                 // percent added to hit points
    FIELDS(id, stage, time, mapW, mapH, wave, mapPre, speedAtton, hateAtton, HPAtton)
};

struct copymap {  // battles entered from a screen
    int id = 0;                       // id that the screens pass
    std::string name;
    int stage = 0;                    // the stage fought
    int perDayTimes = 0, openLv = 0;  // unused
    std::string pic, animi;           // unused
    enum Counts { OnlyWon, Fallen, Left };
    int counts = OnlyWon;             // 1: the damage done counts also when he falls; 2: or leaves
    FIELDS(id, name, stage, perDayTimes, openLv, pic, animi, counts)
};

struct bossfuben_reward {  // rewards of boss maps
    int id = 0;                   // boss map; for the illusion realm the stage
    std::string stage_1;          // least and most damage of the first band
    std::string reward_1;         // its reward
    std::string stage_2;          // second band
    std::string reward_2;         // its reward
    std::string stage_3;          // third band
    std::string reward_3;         // its reward
    std::string stage_4;          // fourth band
    std::string reward_4;         // its reward
    std::string stage_5;          // fifth band
    std::string reward_5;         // its reward
    std::string stage_6;          // sixth band
    std::string reward_6;         // its reward, also for the kill
    std::string passreward;       // added for the day's first kill; illusion realm: for each kill
    std::string listreward;       // for each place in the ranking, joined by "_"
    std::string firstPassReward;  // illusion realm: added for the first kill
    int perTimesGiveAward = 0;    // 1: illusion realm
    FIELDS(id, stage_1, reward_1, stage_2, reward_2, stage_3, reward_3, stage_4, reward_4, stage_5, reward_5, stage_6, reward_6,
           passreward, listreward, firstPassReward, perTimesGiveAward)

    // For damage without a kill; empty when no band holds it.
    const std::string& rewardFor(double damage) const;
};

struct StageReward {  // presents for clearing stages of the main road
    int id = 0;
    int stage = 0;           // stage to clear
    std::string name, desc;  // unused
    int type = 0, loop = 0;  // unused
    std::string reward;      // the present
    std::string need;        // unused
    FIELDS(id, stage, name, desc, type, loop, reward, need)
};

struct npc_monsterinfo {  // enemies of the disciples' kind
    int id = 0;                               // enemy id
    int jingjie = 0;                          // realm, from 0
    std::string name;
    int HP = 0;                               // base hit points
    int HPadd = 0, HPadd2 = 0;                // multipliers; below 2 counts as 1
    int hate = 0;                             // damage
    int cir = 0;                              // unused
    int speed = 0;                            // hundredths of a unit a second
    std::string skills;                       // its skills
    int exprate = 0, moneyrate = 0, money = 0;  // unused
    std::string npcPre;                       // template
    std::string npchead;                      // unused
    int EndReachedDistance = 0;               // unused
    FIELDS(id, jingjie, name, HP, HPadd, HPadd2, hate, cir, speed, skills, exprate, moneyrate, money, npcPre, npchead, EndReachedDistance)

    int64_t maxHP() const;
};

namespace SD {
extern Dict<int, monsterInfo> monster_Dic;
extern Dict<int, stage> stage_Dic;
extern Dict<int, stage_wave> stage_wave_Dic;
extern Dict<int, stage_infi> stage_infi_Dic;
extern Dict<int, copymap> copymap_Dic;
extern Dict<int, bossfuben_reward> bossfuben_reward_Dic;
extern Dict<int, StageReward> StageReward_Dic;
extern Dict<int, npc_monsterinfo> npc_monsterinfo_Dic;
}
