#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// Disciples: what a new one can be, its traits, fates, arts and cards. Packed texts, attributes and units: docs/tables.md.

struct npc {  // what a new disciple can be
    int id = 0;                // disciple level 1 to 71
    std::string name1, name2;  // halves of names, joined by ","
    int hp = 0;                // hit points against the hero; what a disciple's arts heal goes by them, too
    int exp = 0;               // cultivation to break through from here
    std::string xingbie;       // unused
    std::string xingge;        // characters 1 to 3
    std::string pianhao;       // unused
    std::string npchead;       // heads; head, picture and template are taken from the same place
    std::string npcpic;        // pictures
    std::string npcPre;        // templates, joined by ","
    std::string zongmen;       // sects
    int friendhp = 0;          // hit points as a companion
    std::string npcevent;      // fates
    int CultivationSpeed = 0;  // cultivation a minute
    FIELDS(id, name1, name2, hp, exp, xingbie, xingge, pianhao, npchead, npcpic, npcPre, zongmen, friendhp, npcevent, CultivationSpeed)
};

struct npc_buff {  // traits
    int id = 0;                       // trait id
    std::string name;
    int type = 0;                     // 1 drawn at random, also at breakthroughs; 2 drawn by checkAutoBreak() alone; others only given
    int effect = 0;                   // attribute
    int effectVal = 0;                // its value
    int effect2 = 0, effectVal2 = 0;  // a second attribute and value, for a companion in battle
    int value = 0;                    // quality 1 to 3
    std::string desc;                 // description; %t = the disciple's name
    int rate = 0;                     // weight
    int id2 = 0;                      // unused
    FIELDS(id, name, type, effect, effectVal, effect2, effectVal2, value, desc, rate, id2)
};

struct npc_buff_type {  // names and units of attributes where a disciple has them; shenbing_type has the hero's
    int id = 0;                 // attribute id
    std::string name, jiajian;  // name and sign
    std::string danwei;         // unit after the value
    FIELDS(id, name, jiajian, danwei)
};

struct npc_eventTable {  // fates
    int id = 0;                // fate id
    std::string name;
    int type = 0;              // 1 one disciple at a time, 2 never drawn
    std::string startStoryid;  // dialogues, at most four, told in this order
    std::string noskip;        // unused
    FIELDS(id, name, type, startStoryid, noskip)
};

struct npc_pifu {  // looks of a disciple's figure
    int id = 0;        // picture number
    std::string desc;  // slot and what it shows; the slot "figure" is the whole drawing
    FIELDS(id, desc)
};

struct npcShenTong {  // arts of disciples
    int id = 0;           // art id; of type 0 also its companion skill's
    std::string name;
    std::string desc;     // description; Y, X, Z = the values
    int type = 0;         // 0 divine ability, 1 mind art
    std::string icon;
    int only = 0;         // unused
    int series = 0;       // root 1 to 5 that it suits
    int need = 0;         // unused
    int cd = 0;           // cooldown as a companion's skill, s
    int time = 0;         // unused
    std::string effect;   // values at quality 1, 2 and 3, parameters joined by |
    std::string miaoshu;  // unused
    std::string rate;     // weights at quality 3, 2 and 1
    int dingzhi = 0;      // 1: never drawn
    FIELDS(id, name, desc, type, icon, only, series, need, cd, time, effect, miaoshu, rate, dingzhi)

    Dict<int, List<double>> dicEffect;  // by parameter, from 0

    void Init();
    double value(int parameter, int quality) const;  // parameter from 0, quality from 1; 0 when there is none
};

struct NPCInspectCard {  // disciple cards
    int id = 0;                // card id, named by an item's value
    std::string name;          // the disciple's name
    std::string buff1, buff2;  // traits and fate changes
    std::string shentong;      // arts, all at quality 3
    int lv = 0, haogandu = 0;  // unused
    int type = 0;              // 2: recruited in the cave; others are sold as items
    int npcpic = 0;            // picture: its place in the lists of npc 71 from 1; type 2: the picture itself
    int zongmen = 0;           // sect; type 2: 0 = any
    int npcevent = 0;          // fate of type 2
    FIELDS(id, name, buff1, buff2, shentong, lv, haogandu, type, npcpic, zongmen, npcevent)
};

namespace SD {
extern Dict<int, npc> npc_dic;
extern Dict<int, npc_buff> npc_buff_dic;
extern Dict<int, npc_buff_type> npc_buff_type_dic;
extern Dict<int, npc_eventTable> npc_eventTable_Dic;
extern Dict<int, npc_pifu> npc_pifu_Dic;
extern Dict<int, npcShenTong> npcShenTong_Dic;
extern Dict<int, NPCInspectCard> NPCInspectCardDic;
}
