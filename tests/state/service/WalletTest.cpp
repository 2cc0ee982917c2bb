/*
 * Checks that Wallet sees and pays the same balances that addItem fills, whatever place an item is
 * kept in. A Cost may name several items; it is paid in full or leaves everything as it was.
 */
#include "state/service/Wallet.h"
#include "state/service/Rewards.h"
#include "support/HubFixture.h"

using WalletTest = HubFixture;

TEST_F(WalletTest, WhatWasGrantedCanBePaidAndNoMore) {
    game.zongMenData.zmid = 2;
    for (const int item : {1, 2, 3, 4, 5, 6, 7, 17, 18, 36, 61, 403, 412, 55101, 65001, 494011, 760001}) {
        SCOPED_TRACE(item);
        const int64_t before = Wallet::owned(item);
        addItem(item, 10, false);
        EXPECT_EQ(Wallet::owned(item), before + 10);
        // One more than is owned must be refused without taking anything, which the next balance,
        // 10 - 3 = 7 above the start, confirms.
        EXPECT_FALSE(Wallet::pay(Cost(item, before + 11)));
        EXPECT_TRUE(Wallet::pay(Cost(item, 3)));
        EXPECT_EQ(Wallet::owned(item), before + 7);
    }
}

TEST_F(WalletTest, FragmentsOfNatalSwordsAreCounted) {
    addItem(76012, 2, false);
    addItem(76013, 1, false);
    // The fragment of the neighbouring id must not be counted in.
    EXPECT_EQ(Wallet::held(76012), 2);
}

// times is capped at the 9 asked for, which is what a free price gives. Coins and bag allow
// min(1000/300, 5/2) = 2, yet pay() takes the price once.
TEST_F(WalletTest, APriceIsPaidWholeOrNotAtAll) {
    struct Case { const char* name; Cost cost; int times, money, pills; };
    for (const Case& c : {Case{"coins and bag", "1:300,55101:2", 2, 700, 3}, Case{"free", "", 9, 1000, 5},
                          Case{"the last is lacking", "1:300,55101:6", 0, 1000, 5}, Case{"named twice", "1:600,1:600", 0, 1000, 5},
                          Case{"two items of one balance", "401:100,494011:1", 0, 1000, 5}, Case{"a debt", "1:-5", 0, 1000, 5},
                          Case{"unknown", "1:1,123456789:1", 0, 1000, 5}, Case{"no item", "0:1", 0, 1000, 5},
                          Case{"beyond all numbers", Cost(1, int64_t(1) << 62) * 4, 0, 1000, 5}}) {
        SCOPED_TRACE(c.name);
        game.money = 1000;
        game.dicCaiLiao[55101] = 5;
        game.zongMenData.bangPoint[1] = 350;
        EXPECT_EQ(Wallet::timesPayable(c.cost, 9), c.times);
        EXPECT_EQ(Wallet::pay(c.cost), c.times > 0);
        EXPECT_EQ(game.money, c.money);
        EXPECT_EQ(Wallet::owned(55101), c.pills);
    }
    EXPECT_TRUE(Wallet::pay("55101:5"));
    EXPECT_FALSE(game.dicCaiLiao.has(55101));          // the bag lists nothing that is used up
    EXPECT_FALSE(Wallet::payOrTell("1:1,2:99999"));
    EXPECT_EQ(tip(), "灵石不足");
}
