#pragma once
#include "engine/base/Containers.h"

// What a battle holds: monsters, stages and their waves, and the maps that lead to a stage.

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
    std::string curMonsterPre;       // written by the battle: leave it out
    int canback = 0;                 // 1: put ahead of the hero again when left behind
    int EndReachedDistance = 0;      // unused
    int noBlock = 0;                 // 1: is not held up by others in its way
    int disableBox2D = 0;            // 1: spawns without a body to hit
    int disableBossHP = 0;           // 1: no bar for its hit points
    int reduceHateBeenAttack = 0;    // taken off every hit
    std::string deathWhisper;        // monsters that its death calls
    int XUErhba = 0;                 // percent by which its death weakens the boss's flat reduction

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("monsterType", self.monsterType); field("name", self.name); field("HP", self.HP);
        field("HPadd", self.HPadd); field("HPadd2", self.HPadd2); field("hate", self.hate); field("drops", self.drops);
        field("canmove", self.canmove); field("speed", self.speed); field("skills", self.skills);
        field("skillAI", self.skillAI); field("exprate", self.exprate); field("moneyrate", self.moneyrate);
        field("money", self.money); field("monsterPre", self.monsterPre); field("curMonsterPre", self.curMonsterPre);
        field("canback", self.canback); field("EndReachedDistance", self.EndReachedDistance);
        field("noBlock", self.noBlock); field("disableBox2D", self.disableBox2D);
        field("disableBossHP", self.disableBossHP); field("reduceHateBeenAttack", self.reduceHateBeenAttack);
        field("deathWhisper", self.deathWhisper); field("XUErhba", self.XUErhba);
    }
};

struct stage {  // stages
    // stage id; 1 to 80 are the main road, 9999 the first fight, 9998 the opening scene
    int id = 0;
    std::string stageName;                 // title
    std::string name;                      // number on its map page, 1 to 10
    std::string wave;                      // the ms at which the waves start
    int bosstime = 0;                      // ms until the boss comes
    int bossid = 0;                        // the boss
    int bosswave = 0;                      // its wave
    std::string mapPre;                    // template of the map
    int mapW = 0, mapH = 0;                // size of the map, units
    int HPAtton = 0;                       // percent added to hit points
    int bossHPAtton = 0;                   // unused
    int speedAtton = 0, hateAtton = 0;     // percent added to speed and damage
    // 1 ordinary, 2 boss map, 3 guided, 6 room, 7 equipment tower, 8 treasure defence, 9 herb dungeon, 10 boss trial,
    // 11 guild boss
    int type = 0;
    std::string HeroXY;                    // where the hero starts; empty: the middle
    std::string BOSSXY;                    // where the boss appears
    std::string reward;                    // chest on the stage map
    std::string dropItems;                 // items of every win
    std::string randDropItems;             // items of a win by chance in percent
    int startEvent = 0, successEvent = 0;  // dialogues at the start and after a win
    std::string zhuangbei;                 // equipment drops: quality, least and most pieces
    int startStory = 0, successStory = 0;  // stories at the start and after a win
    int bossTimeToFreshForType2Sec = 0;    // s by which the boss comes later
    int avoidId = 0;                       // mark of the first clearance; stages with the same mark share it

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("stageName", self.stageName); field("name", self.name); field("wave", self.wave);
        field("bosstime", self.bosstime); field("bossid", self.bossid); field("bosswave", self.bosswave);
        field("mapPre", self.mapPre); field("mapW", self.mapW); field("mapH", self.mapH);
        field("HPAtton", self.HPAtton); field("bossHPAtton", self.bossHPAtton); field("speedAtton", self.speedAtton);
        field("hateAtton", self.hateAtton); field("type", self.type); field("HeroXY", self.HeroXY);
        field("BOSSXY", self.BOSSXY); field("reward", self.reward); field("dropItems", self.dropItems);
        field("randDropItems", self.randDropItems); field("startEvent", self.startEvent);
        field("successEvent", self.successEvent); field("zhuangbei", self.zhuangbei);
        field("startStory", self.startStory); field("successStory", self.successStory);
        field("bossTimeToFreshForType2Sec", self.bossTimeToFreshForType2Sec); field("avoidId", self.avoidId);
    }
};

struct stage_wave {  // groups of monsters
    int id = 0;             // wave id
    std::string enemy;      // monster and number; a special pattern reads up to five numbers
    int interval = 0;       // between two monsters, ms
    std::string direction;  // unused
    int spec = 0;           // 0 ordinary, above 0 a special pattern

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("enemy", self.enemy); field("interval", self.interval);
        field("direction", self.direction); field("spec", self.spec);
    }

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

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("stage", self.stage); field("time", self.time); field("mapW", self.mapW);
        field("mapH", self.mapH); field("wave", self.wave); field("mapPre", self.mapPre);
        field("speedAtton", self.speedAtton); field("hateAtton", self.hateAtton); field("HPAtton", self.HPAtton);
    }
};

struct copymap {  // battles entered from a screen
    int id = 0;                       // id that the screens pass
    std::string name;
    int stage = 0;                    // the stage fought
    int perDayTimes = 0, openLv = 0;  // unused
    std::string pic, animi;           // unused

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("stage", self.stage);
        field("perDayTimes", self.perDayTimes); field("openLv", self.openLv); field("pic", self.pic);
        field("animi", self.animi);
    }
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
    std::string listreward;       // for each place in the ranking
    std::string firstPassReward;  // illusion realm: added for the first kill
    int perTimesGiveAward = 0;    // 1: illusion realm

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("stage_1", self.stage_1); field("reward_1", self.reward_1);
        field("stage_2", self.stage_2); field("reward_2", self.reward_2); field("stage_3", self.stage_3);
        field("reward_3", self.reward_3); field("stage_4", self.stage_4); field("reward_4", self.reward_4);
        field("stage_5", self.stage_5); field("reward_5", self.reward_5); field("stage_6", self.stage_6);
        field("reward_6", self.reward_6); field("passreward", self.passreward); field("listreward", self.listreward);
        field("firstPassReward", self.firstPassReward); field("perTimesGiveAward", self.perTimesGiveAward);
    }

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

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("stage", self.stage); field("name", self.name); field("desc", self.desc);
        field("type", self.type); field("loop", self.loop); field("reward", self.reward); field("need", self.need);
    }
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

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("jingjie", self.jingjie); field("name", self.name); field("HP", self.HP);
        field("HPadd", self.HPadd); field("HPadd2", self.HPadd2); field("hate", self.hate); field("cir", self.cir);
        field("speed", self.speed); field("skills", self.skills); field("exprate", self.exprate);
        field("moneyrate", self.moneyrate); field("money", self.money); field("npcPre", self.npcPre);
        field("npchead", self.npchead); field("EndReachedDistance", self.EndReachedDistance);
    }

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
