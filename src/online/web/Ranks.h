#pragma once
#include "engine/data/FieldList.h"
#include "online/web/Reply.h"

// Rankings. Lists are read by reply::record<List<rankData>> and the like. The player's own entry comes as a list of one, or as an
// empty list when there is none.

// What stands in a list in place of an account id, which is its owner's only credential. Each player's game makes the same
// mark of his own id, and so finds him; no mark tells the id.
inline std::string rankMark(std::string_view account) {
    uint64_t hash = 14695981039346656037u;             // FNV-1a
    for (const unsigned char c : account) hash = (hash ^ c) * 1099511628211u;
    return "r" + std::to_string(hash >> 16);           // 48 bits are enough to tell players apart
}

// In all of them: openid is a rankMark, rownum the place from 1, chenghao the item of the title worn. Most numbers come as texts.

struct rankData {                      // by time: endless tower, beast challenge
    std::string openid, name;
    std::string infiseconds;           // the time in s
    std::string chenghao, lv;
    int rownum = 0;
    FIELDS(openid, name, infiseconds, rownum, chenghao, lv)
};

struct rankData2 {                     // by damage: nine realms, May-Day, New-Year and dragon boss
    std::string openid, name;
    std::string hate;                  // the damage
    std::string chenghao;
    int rownum = 0;
    FIELDS(openid, name, hate, rownum, chenghao)
};

struct rankData3 {                     // boss trial
    std::string openid, name, score, chenghao, lv;
    int rownum = 0;
    FIELDS(openid, name, score, rownum, chenghao, lv)
};

struct myRankData {                    // the player's own, by time
    std::string getAward1;             // unused
    std::string infiseconds, rownum;
    FIELDS(getAward1, infiseconds, rownum)
};

struct myRankData2 {                   // the player's own, by damage
    std::string getAward1;             // unused
    std::string hate, rownum;
    FIELDS(getAward1, hate, rownum)
};

// Yesterday's place; none: no award to claim.
inline std::optional<int> readYesterdayPlace(std::string_view text) {
    return reply::has(text, "no_data") ? std::nullopt : reply::whole(text);
}
// Nine realms: the player's place and that of the sect. May-Day and New-Year: only the first counts.
inline std::optional<std::pair<int, int>> readYesterdayPlaces(std::string_view text) {
    return reply::has(text, "no_data") ? std::nullopt : reply::two(text, '_');
}
// Answers to the claim of an award, and to a score. The two named "Answer" are for deals (Deal.h): whether the reply is one at all.
inline bool isAwardGranted(std::string_view text) { return text == "success"; }
inline bool isAwardAnswer(std::string_view text) { return isAwardGranted(text) || text == "no_data"; }
inline bool isScoreAccepted(std::string_view text) { return reply::part(text, 0) == "ok"; }
inline bool isScoreAnswer(std::string_view text) { return isScoreAccepted(text) || text == "late" || text == "closed"; }
inline const char* whyScoreRefused(std::string_view text) {
    if (text == "late") return "那一天的排行已结束";
    return text == "closed" ? "本期已结束" : "数据上传失败";
}
