#pragma once
#include "engine/base/Containers.h"

// What the server last said of the timed events. Never saved: their screens fill them anew when they open.

struct BOSS51HuoDongData {             // May-Day boss
    int weeks = 1;                     // odd and even weeks have different maps
    int jifen = 0;                     // points
    Dict<int, int> dicBuy;             // shop row: times bought

    int getBuyTimes_51BOSS(int id) const { return dicBuy.get(id, 0); }
    void addBuyTimes_51BOSS(int id, int num) { dicBuy[id] += num; }
};

struct BOSSShiJianHuoDongData {        // ranked boss trial
    int jifen = 0;
    Dict<int, int> dicBuy;

    int getBuyTimes_ShiJianBOSS(int id) const { return dicBuy.get(id, 0); }
    void addBuyTimes_ShiJianBOSS(int id, int num) { dicBuy[id] += num; }
};

struct NewYear2026Data {
    static constexpr int kFirst = 90101, kSecond = 90102;  // items that stand for its two kinds of points
    int jifen = 0, jifen2 = 0;
    Dict<int, int> dicBuy;

    int getJifen(int itemid) const { return itemid == kFirst ? jifen : jifen2; }
    void reduceJiFen(int itemid, int num) {
        if (itemid == kFirst) jifen -= num;
        if (itemid == kSecond) jifen2 -= num;
    }
    int getBuyTimes(int id) const { return dicBuy.get(id, 0); }
    void addBuyTimes(int id, int num) { dicBuy[id] += num; }
};
