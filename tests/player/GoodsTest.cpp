/*
 * Spoils the item tables on purpose and compares the faults that faultsOfGoods and faultsOfStores
 * then tell. A test changes rows in the shared SD tables first and asks for the faults afterwards,
 * because the checks read the tables as they stand at the call. Where whole lists are compared, a
 * further fault fails the test as surely as a missing one.
 */
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/Perks.h"
#include "config/Refusals.h"
#include "engine/base/Text.h"
#include "player/check/Goods.h"
#include "player/check/ProjectFile.h"
#include "player/check/Stores.h"
#include "support/HubFixture.h"

// The shipped tables, which have no such fault, with some rows added or spoilt.

namespace {

using Lines = List<std::string>;

struct Goods : HubFixture {
    // The default text says what the item is for, which keeps that fault out of tests about
    // something else. An existing row with this id is replaced.
    static Item& addItem(int id, const char* tip = "") {
        return SD::Item_Dic[id] = {.id = id, .name = "试", .desc = "可换取奖励。", .desc2 = tip, .type = 200};
    }
    static void draw(int item, int weight = 1) { SD::chouka_Dic[item] = {.id = item, .rate = weight}; }
    static void sell(int item, int coin) {
        // The id is taken from the count before the row goes in, so a second sale gets the next
        // number and doesn't replace the first.
        const int id = 1000 + SD::wuyishop_dic.count();
        SD::wuyishop_dic[id] = {.id = id, .itemid = item, .needitem = coin, .price = 1, .num = 1, .limit = 1};
    }
    static Lines faults() {            // what is told, without the reasons
        Lines told;
        for (const std::string& fault : faultsOfGoods()) told.add(text::split(fault, ';')[0]);
        return told;
    }
};

TEST_F(Goods, AShopCountsOnlyWhenItsCoinCanBeHad) {
    addItem(7001), addItem(7002);
    // Each is sold only for the other, so neither can be had first. Once 7001 can be drawn, it
    // also buys 7002.
    sell(7001, 7002), sell(7002, 7001);
    EXPECT_EQ(faults(), (Lines{"item 7001 试 has no source", "item 7002 试 has no source"}));
    draw(7001);
    EXPECT_EQ(faults(), Lines{});
    SD::Item_Dic.at(7001).desc = "山下捡来的。";
    EXPECT_EQ(faults(), (Lines{"item 7001 试: its text doesn't say what it is for"}));
}

TEST_F(Goods, WhatHasNoChanceIsNoSource) {
    addItem(7001), addItem(7002);
    // Being taken as a coin gives both items a use, which leaves the missing source as their only
    // fault.
    sell(1, 7001), sell(1, 7002);
    draw(7001, 0);
    SD::libao_dic.at(99002).item += ",7002:1:0";
    EXPECT_EQ(faults(), (Lines{"item 7001 试 has no source", "item 7002 试 has no source"}));
}

TEST_F(Goods, AHeroIsLostWithHisFragmentsAndAnArtWithItsPerk) {
    addItem(7001);
    // Hero 10 now needs fragments that nothing gives, so he loses his source, and his old
    // fragment, item 81000, loses its use.
    SD::chip_dic.at(1).chipid = 7001;
    SD::Item_Dic.at(80010).desc2.clear();
    for (const auto& [id, perk] : SD::entries_Dic)
        if (perk.addSkill == 4050141) perk.addSkill = 1;
    EXPECT_EQ(faults(), (Lines{"hero 10 has no source", "item 7001 试 has no source", "skillInfo 4050141 has no source", "item 81000 闻人昼·残符 has no use",
                                 "hero 10 闻人昼 isn't sold, and no charm tells where he is found"}));
}

TEST_F(Goods, WhatComesLongBeforeItsUseSaysSo) {
    for (auto&& [id, place] : SD::placeDic)
        if (place.name == "祈符坛") place.goods.clear();
    const Lines told = faults();
    EXPECT_TRUE(std::ranges::any_of(told, [](const std::string& fault) { return fault.starts_with("item 64001 符墨 can be had long before"); }));
}

TEST_F(Goods, WhatComesOnceHasANameOfItsOwn) {
    SD::Item_Dic.at(80003).name = SD::Item_Dic.at(80002).name;
    const Lines told = faults();
    EXPECT_TRUE(std::ranges::any_of(told, [](const std::string& fault) { return fault.ends_with("is named as item 80002: who has the one can still buy the other"); }));
}

TEST_F(Goods, WhatIsGivenNeedsAUseAndATrueTip) {
    addItem(7001, "探索,坊市");
    // The draw counts as 探索, so of the two places in the tip only 坊市 is false.
    draw(7001);
    EXPECT_EQ(faults(), (Lines{"item 7001 试 has no use", "item 7001 试: its tip names 坊市, but it comes from 探索"}));
}

TEST_F(Goods, WhatTheCaveOrAPackWouldKeepFromItsTakersIsTold) {
    SD::Item_Dic.at(33001).canPortTo = 2;
    SD::libao_dic.at(99002).item += ",1:5000:100";
    EXPECT_EQ(faultsOfStores(Source::readAll(projectFile("src"))),
              (Lines{"item 33001 逆流玉蛹 from merChant lies where none of its takers looks", "item 1 铜钱 from libao lies in the bag, where it is no use"}));
}

}  // namespace
