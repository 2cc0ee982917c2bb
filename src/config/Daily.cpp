/*
 * Holds the tables for sign-in, tasks, passes, rankings and player names, and lists them by name
 * for loading. The functions below choose from loaded rows: a catch by a roll, awards by a rank, a
 * name by chance. Two rankings share one row type, which is why rankAwards takes the table as an
 * argument.
 */
#include "config/Daily.h"
#include "config/Refusals.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "config/Table.h"

Dict<int, qiandao> SD::qiandao_Dic;
Dict<int, qiandao> SD::qiandao_month;
Dict<int, qiandao2026> SD::qiandao2026_dic;
Dict<int, requst> SD::requst_Dic;
Dict<int, activePointConfig> SD::activePointReward_dic;
Dict<int, yindao> SD::yindao_Dic;
Dict<int, refusal> SD::refusalDic;
Dict<int, place> SD::placeDic;
Dict<int, PassCard> SD::passCardDic;
Dict<int, PasscardRequest> SD::PasscardRequestDic;
Dict<int, paihangbang> SD::paihangbang_Dic;
Dict<int, boss51RankAward> SD::boss51rankAward_dic;
Dict<int, boss51RankAward> SD::year2026RankAward_dic;
Dict<int, playername> SD::playername_Dic;
Dict<int, catchPondConfig> SD::catchPond_dic;

List<Table> dailyTables() {
    return {
        table("qiandao", SD::qiandao_Dic),
        table("qiandao_month", SD::qiandao_month),
        table("qiandao2026", SD::qiandao2026_dic),
        table("requst", SD::requst_Dic, &requst::initRewards),
        table("activePointReward", SD::activePointReward_dic),
        table("yindao", SD::yindao_Dic),
        table("refusal", SD::refusalDic),
        table("place", SD::placeDic),
        table("PassCard", SD::passCardDic),
        table("PasscardRequest", SD::PasscardRequestDic),
        table("paihangbang", SD::paihangbang_Dic),
        table("boss51RankAward", SD::boss51rankAward_dic),
        table("year2026RankAward", SD::year2026RankAward_dic),
        table("playername", SD::playername_Dic),
        table("catchPond", SD::catchPond_dic),
    };
}

void requst::initRewards() { rewards = parsed("reward", reward, Helper::AnalyzeReward); }

// The bounds add up and must ascend, as the first one that reaches the roll wins. With bounds 30
// and 80, a roll of 30 gives the first item, 31 the second, and 81 none, which is 0.
int catchPondConfig::catchAt(int roll) const {
    for (const ItemInfo& entry : Helper::AnalyzeReward(outputProbability))  // "item:bound"
        if (entry.itemCount >= roll) return entry.itemId;
    return 0;
}

std::string rankAwards(const Dict<int, boss51RankAward>& table, int rank) {
    // Both ends belong to the band: 4 to 10 covers rank 4 and rank 10. A rank outside the bands
    // gets an empty text.
    for (const auto& [id, band] : table)
        if (rank >= band.startRank && rank <= band.endRank) return band.awards;
    return {};
}

std::string Helper::RandPlayerName() {
    const auto half = [](int type) {
        List<std::string> all;
        for (const auto& [id, row] : SD::playername_Dic)
            if (row.type1 == type) all.add(row.name1);
        // Without rows of this type the half stays empty and nothing is drawn, so no index is
        // taken from an empty list.
        return all.empty() ? std::string() : all[Global::RDInt(0, all.count() - 1)];
    };
    const std::string first = half(1);                 // drawn first: + alone leaves the order open
    return first + half(2);
}
