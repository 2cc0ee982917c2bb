#pragma once
#include "core/pure/Goods.h"
#include "engine/base/Containers.h"

// What brings the player back each day: sign-in, tasks, passes, rankings.

struct qiandao {  // daily and monthly sign-in
    int id = 0;          // day, from 1
    std::string reward;  // its present

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("reward", self.reward);
    }
};

struct qiandao2026 {  // New Year sign-in
    int id = 0;          // day, from 1
    std::string desc;    // unused
    std::string awards;  // its present
    std::string icon;

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("desc", self.desc); field("awards", self.awards); field("icon", self.icon);
    }
};

struct requst {  // daily tasks and achievements
    int id = 0;                          // task id
    std::string name;
    std::string desc;
    int type = 0;                        // the counter it reads
    int loop = 0;                        // 0 daily, 1 achievement
    int value = 0;                       // count to reach
    std::string reward;                  // reward; the first count is also the activity points
    int need = 0;                        // task to finish first
    int isBangTask = 0, bangReward = 0;  // unused

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("desc", self.desc); field("type", self.type);
        field("loop", self.loop); field("value", self.value); field("reward", self.reward); field("need", self.need);
        field("isBangTask", self.isBangTask); field("bangReward", self.bangReward);
    }

    List<ItemInfo> rewards;

    void initRewards();
};

struct activePointConfig {  // presents for activity points
    int id = 0;          // step 1, 2, 3...
    int Need = 0;        // points
    std::string Reward;  // the present

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("Need", self.Need); field("Reward", self.Reward);
    }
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
    std::string way;     // the controls that lead there: see hub/YinDao.h

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("dec", self.dec); field("reward", self.reward);
        field("type", self.type); field("value", self.value); field("need", self.need); field("way", self.way);
    }
};

struct PassCard {  // levels of the season pass
    int id = 0;           // level
    std::string itemid1;  // first reward
    std::string Paytime;  // unused
    std::string itemid2;  // second reward
    int exp = 0;          // unused

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("itemid1", self.itemid1); field("Paytime", self.Paytime);
        field("itemid2", self.itemid2); field("exp", self.exp);
    }
};

struct PasscardRequest {  // tasks of the season pass
    int id = 0;              // counter id
    std::string name;        // unused
    std::string desc;        // text
    int type = 0, loop = 0;  // unused
    int value = 0;           // count to reach
    std::string reward;      // reward; the count is pass experience

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("desc", self.desc); field("type", self.type);
        field("loop", self.loop); field("value", self.value); field("reward", self.reward);
    }
};

struct paihangbang {  // yesterday's endless ranking
    int id = 0;          // rank
    std::string name;    // unused
    std::string reward;  // reward

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("reward", self.reward);
    }
};

struct boss51RankAward {  // rankings of event bosses
    int id = 0;
    int startRank = 0, endRank = 0;  // first and last rank of the band
    std::string awards;              // awards

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("startRank", self.startRank); field("endRank", self.endRank);
        field("awards", self.awards);
    }
};

struct playername {  // halves of random names
    int id = 0;
    std::string name1;  // the half
    int type1 = 0;      // 1 first half, 2 second half

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name1", self.name1); field("type1", self.type1);
    }
};

struct catchPondConfig {  // casting nets
    int id = 0;                     // net 1 or 2
    std::string outputProbability;  // catches with rising bounds; the last is frequency - 1 or more
    int totalNum = 0;               // catches of a cast
    int frequency = 0;              // rolls run from 0 to frequency - 1

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("outputProbability", self.outputProbability); field("totalNum", self.totalNum);
        field("frequency", self.frequency);
    }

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
