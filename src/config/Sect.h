#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// The sects: posts, tasks, arts and chores. Packed texts, attributes and units: docs/tables.md.

struct zongmen {  // sects
    int id = 0;               // 1 to 6 can be joined, and after ascending 11, the immortal realm
    std::string name;
    std::string desc, desc2;  // descriptions
    FIELDS(id, name, desc, desc2)
};

struct zongmen_requst {  // bounties
    int id = 0;          // task id
    std::string name;
    std::string desc;
    int type = 0;        // what it counts, see events/taskCtrl.cpp
    int value = 0;       // count to reach
    std::string reward;  // reward
    FIELDS(id, name, desc, type, value, reward)
};

struct zongmen_cangjingge {  // the library's offers
    int id = 0;        // sect; 100: what all sects offer, in a hall of its own
    std::string item;  // kind (sect::Offer), id, contribution points and post needed
    FIELDS(id, item)
};

struct zongmen_xinfa {  // mind arts
    int id = 0;           // art id
    std::string name;
    std::string desc;     // description; Y = value
    int type = 0;         // unused
    std::string icon;
    int quality = 0;      // 1 to 3
    std::string upgrade;  // value at each level
    std::string cost;     // unused
    std::string danwei;   // unused
    std::string buff;     // buffs it explains
    std::string xi;       // element; 100 adds divine sense
    std::string huchi;    // arts that exclude it
    std::string needs;    // mind arts: unless one of these is worn, too, it does next to nothing
    std::string serves;   // read by checks alone: the divine abilities that it strengthens by itself; 0: none; empty: all of its element
    FIELDS(id, name, desc, type, icon, quality, upgrade, cost, danwei, buff, xi, huchi, needs, serves)

    List<float> upgrades;

    void initupgrades();
};

struct zongmen_shentong {  // divine abilities
    int id = 0;          // ability id, also its skill's
    std::string name;
    std::string desc;
    int type = 0;        // unused
    std::string icon;
    int quality = 0;     // 1 to 4
    std::string danwei;  // unused
    int skillid = 0;     // the skill it casts
    std::string buff;    // buffs it explains
    std::string xi;      // element
    int huchi = 0;       // an ability that excludes it
    FIELDS(id, name, desc, type, icon, quality, danwei, skillid, buff, xi, huchi)
};

struct zongmen_neiwu {  // chores inside the sect; unused
    int id = 0;
    std::string name;
    std::string desc;
    std::string reward;  // reward
    FIELDS(id, name, desc, reward)
};

struct zongmen_assignment {  // chores for disciples
    int id = 0;           // chore id
    std::string name;
    std::string desc;
    std::string reward;   // reward
    int time = 0;         // hours
    std::string require;  // what must be held
    int position = 0;     // post needed, from 1
    int zongmenid = 0;    // sect
    int type = 0;         // 47000 + tab, from 0; above tab 0 also the item that its chores bring and ask for
    FIELDS(id, name, desc, reward, time, require, position, zongmenid, type)
};

namespace SD {
extern Dict<int, zongmen> zongmen_dic;
extern Dict<int, zongmen_requst> zongmen_requst_dic;
extern Dict<int, zongmen_cangjingge> zongmen_cangjingge_dic;
extern Dict<int, zongmen_xinfa> zongmen_xinfa_dic;
extern Dict<int, zongmen_shentong> zongmen_shentong_dic;
extern Dict<int, zongmen_neiwu> zongmen_neiwu_dic;
extern Dict<int, zongmen_assignment> zongmen_assignment_Dic;
}
