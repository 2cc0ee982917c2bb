#pragma once
#include "core/pure/Goods.h"
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// What brings the player back each day: sign-in, tasks, passes, rankings. Packed texts, attributes and units: docs/tables.md.

struct qiandao {  // daily and monthly sign-in
    int id = 0;          // day, from 1
    std::string reward;  // its present
    FIELDS(id, reward)
};

struct qiandao2026 {  // New Year sign-in
    int id = 0;          // day, from 1
    std::string desc;    // unused
    std::string awards;  // its present
    std::string icon;
    FIELDS(id, desc, awards, icon)
};

struct requst {  // daily tasks and achievements
    int id = 0;                          // task id
    std::string name;
    std::string desc;
    int type = 0;                        // what it counts, see events/taskCtrl.cpp
    int loop = 0;                        // 0 daily, 1 achievement
    int value = 0;                       // count to reach
    std::string reward;                  // reward; the first count is also the activity points
    int need = 0;                        // task to finish first
    int isBangTask = 0, bangReward = 0;  // unused
    FIELDS(id, name, desc, type, loop, value, reward, need, isBangTask, bangReward)

    List<ItemInfo> rewards;

    void initRewards();
};

struct activePointConfig {  // presents for activity points
    int id = 0;          // step 1, 2, 3...
    int Need = 0;        // points
    std::string Reward;  // the present
    FIELDS(id, Need, Reward)
};

struct yindao {  // the hub's guide
    int id = 0;          // step, from 1
    std::string name;    // title
    std::string dec;     // text
    std::string reward;  // reward
    // 29 stage cleared, 30 skill owned, 31 item held, 32 level reached, 33 sect joined, 34 cave opened
    int type = 0;
    int value = 0;       // stage, skill, item or level
    std::string need;    // unused
    std::string way;     // the controls that lead there (hub/YinDao.h), with "#row" behind one that must be about that recipe or star
    FIELDS(id, name, dec, reward, type, value, need, way)
};

struct PassCard {  // levels of the season pass
    int id = 0;           // level
    std::string itemid1;  // first reward
    std::string Paytime;  // unused
    std::string itemid2;  // second reward; the server gives it to everyone, see PassCardState::buyType
    int exp = 0;          // unused
    FIELDS(id, itemid1, Paytime, itemid2, exp)
};

struct PasscardRequest {  // tasks of the season pass
    int id = 0;              // what countPassTask counts
    std::string name;        // unused
    std::string desc;        // text
    int type = 0, loop = 0;  // unused
    int value = 0;           // count to reach
    std::string reward;      // reward; the count is pass experience
    FIELDS(id, name, desc, type, loop, value, reward)
};

struct paihangbang {  // yesterday's endless ranking
    int id = 0;          // rank
    std::string name;    // unused
    std::string reward;  // reward
    FIELDS(id, name, reward)
};

struct boss51RankAward {  // rankings of event bosses
    int id = 0;
    int startRank = 0, endRank = 0;  // first and last rank of the band
    std::string awards;              // items for each rank of the band
    FIELDS(id, startRank, endRank, awards)
};

struct playername {  // halves of random names
    int id = 0;
    std::string name1;  // the half
    int type1 = 0;      // 1 first half, 2 second half
    FIELDS(id, name1, type1)
};

struct catchPondConfig {  // casting nets
    int id = 0;                     // net 1 or 2
    std::string outputProbability;  // catches, each with the last roll that brings it; the last is frequency - 1 or more
    int totalNum = 0;               // catches of a cast
    int frequency = 0;              // rolls run from 0 to frequency - 1
    FIELDS(id, outputProbability, totalNum, frequency)

    int catchAt(int roll) const;  // item id; 0 when no bound reaches the roll
};

namespace SD {
extern Dict<int, qiandao> qiandao_Dic;
extern Dict<int, qiandao> qiandao_month;
extern Dict<int, qiandao2026> qiandao2026_dic;
extern Dict<int, requst> requst_Dic;
extern Dict<int, activePointConfig> activePointReward_dic;
extern Dict<int, yindao> yindao_Dic;
extern Dict<int, PassCard> passCardDic;
extern Dict<int, PasscardRequest> PasscardRequestDic;
extern Dict<int, paihangbang> paihangbang_Dic;
extern Dict<int, boss51RankAward> boss51rankAward_dic;
extern Dict<int, boss51RankAward> year2026RankAward_dic;
extern Dict<int, playername> playername_Dic;
extern Dict<int, catchPondConfig> catchPond_dic;
}

// The awards of a rank; empty outside every band.
std::string rankAwards(const Dict<int, boss51RankAward>& table, int rank);
namespace Helper {
std::string RandPlayerName();
}
