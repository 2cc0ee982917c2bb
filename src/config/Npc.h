#pragma once
#include "engine/base/Containers.h"

// Disciples: what a new one can be, its traits, fates, arts and cards.

struct npc {  // what a new disciple can be
    int id = 0;                // disciple level 1 to 71
    std::string name1, name2;  // halves of names, joined by ","
    int hp = 0;                // hit points
    int exp = 0;               // qi to break through from here
    std::string xingbie;       // unused
    std::string xingge;        // characters 1 to 3
    std::string pianhao;       // unused
    std::string npchead;       // heads; head, picture and template are taken from the same place
    std::string npcpic;        // pictures
    std::string npcPre;        // templates, joined by ","
    std::string zongmen;       // sects
    int friendhp = 0;          // hit points as a companion
    std::string npcevent;      // fates
    int CultivationSpeed = 0;  // qi a minute

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name1", self.name1); field("name2", self.name2); field("hp", self.hp);
        field("exp", self.exp); field("xingbie", self.xingbie); field("xingge", self.xingge);
        field("pianhao", self.pianhao); field("npchead", self.npchead); field("npcpic", self.npcpic);
        field("npcPre", self.npcPre); field("zongmen", self.zongmen); field("friendhp", self.friendhp);
        field("npcevent", self.npcevent); field("CultivationSpeed", self.CultivationSpeed);
    }
};

struct npc_buff {  // traits
    int id = 0;                       // trait id
    std::string name;
    int type = 0;                     // 1 drawn at random, 2 at breakthroughs, others only given
    int effect = 0;                   // attribute
    int effectVal = 0;                // its value
    int effect2 = 0, effectVal2 = 0;  // a second attribute and value
    int value = 0;                    // quality 1 to 3
    std::string desc;                 // description; %t = the disciple's name
    int rate = 0;                     // weight
    int id2 = 0;                      // unused

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("type", self.type); field("effect", self.effect);
        field("effectVal", self.effectVal); field("effect2", self.effect2); field("effectVal2", self.effectVal2);
        field("value", self.value); field("desc", self.desc); field("rate", self.rate); field("id2", self.id2);
    }
};

struct npc_buff_type {  // units of disciple attributes
    int id = 0;                 // attribute id
    std::string name, jiajian;  // name and sign
    std::string danwei;         // unit after the value

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("jiajian", self.jiajian); field("danwei", self.danwei);
    }
};

struct npc_eventTable {  // fates
    int id = 0;                // fate id
    std::string name;
    int type = 0;              // 1 one disciple at a time, 2 never drawn
    std::string startStoryid;  // up to four steps
    std::string noskip;        // unused

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("type", self.type);
        field("startStoryid", self.startStoryid); field("noskip", self.noskip);
    }
};

struct npc_pifu {  // looks of a disciple's figure
    int id = 0;        // picture number
    std::string desc;  // slot and what it shows

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("desc", self.desc);
    }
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

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("desc", self.desc); field("type", self.type);
        field("icon", self.icon); field("only", self.only); field("series", self.series); field("need", self.need);
        field("cd", self.cd); field("time", self.time); field("effect", self.effect); field("miaoshu", self.miaoshu);
        field("rate", self.rate); field("dingzhi", self.dingzhi);
    }

    Dict<int, List<double>> dicEffect;  // by parameter, from 0

    void Init();
    double value(int parameter, int quality) const;  // 0 when there is none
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

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("buff1", self.buff1); field("buff2", self.buff2);
        field("shentong", self.shentong); field("lv", self.lv); field("haogandu", self.haogandu);
        field("type", self.type); field("npcpic", self.npcpic); field("zongmen", self.zongmen);
        field("npcevent", self.npcevent);
    }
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
