#pragma once
#include "state/records/benMingData.h"
#include "state/records/zhuangbeiLV.h"

// Entries of sorted lists, and the order of each for std::sort. The game itself needs only sortIteminfo.

struct sortID {  // anything with an id
    int id = 0;
    int64_t sortVal = 0;
    int type = 0;
    std::string info;
};
inline constexpr auto scoreSortIDRank = [](const sortID& a, const sortID& b) { return a.sortVal > b.sortVal; };

struct sortIteminfo {  // items of one kind
    int itemid = 0, count = 0;
};
inline constexpr auto scoreItemRank = [](const sortIteminfo& a, const sortIteminfo& b) { return a.itemid < b.itemid; };

struct sortBenmingSuiPian {  // fragment of a natal sword
    int64_t sortVal = 0;
    Shared<benMingSuiPian> suipian;
};
inline constexpr auto scoreBenMingSuiPianRank = [](const sortBenmingSuiPian& a, const sortBenmingSuiPian& b) {
    return a.sortVal < b.sortVal;
};

struct sortShengBin {  // a divine weapon (sbLV) or a piece of equipment (zblv)
    Shared<shengbinLV> sbLV;
    int64_t sortVal = 0;
    int itemid = 0, num = 0;
    Shared<zhuangbeiLV> zblv;
};
inline constexpr auto scoreShengBinRank = [](const sortShengBin& a, const sortShengBin& b) { return a.sortVal > b.sortVal; };
