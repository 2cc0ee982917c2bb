/*
 * Checks the reading of texts that pack numbers, items and rewards with commas and colons, and
 * what the readers refuse with a Failure.
 */
#include "core/pure/Packed.h"
#include <gtest/gtest.h>

using Items = List<ItemInfo>;

TEST(PackedTexts, ListsSkipEmptyEntriesButNotBlankOnes) {
    EXPECT_EQ(Helper::getSplitArray(""), List<int>());
    EXPECT_EQ(Helper::getSplitArray("  "), List<int>());
    EXPECT_EQ(Helper::getSplitArray("3,3,,1, -2 ,"), (List<int>{3, 3, 1, -2}));
    EXPECT_EQ(Helper::getSplitDoubleArray("1.5,2e1"), (List<double>{1.5, 20}));
    EXPECT_EQ(Helper::getSplitDictionary("5,7"), (Dict<int, int>{{5, 1}, {7, 1}}));
    // Nothing between two commas is skipped, but a blank there is an entry without a number. The
    // last text doesn't fit into an int.
    for (const char* bad : {"1, ,2", "1,x", "1.5", "3000000000"})
        EXPECT_THROW(Helper::getSplitArray(bad), Failure) << bad;
    EXPECT_THROW(Helper::getSplitDictionary("5,5"), Failure);
}

TEST(PackedTexts, RewardsReadTheirFieldsAndRefuseAnEmptyText) {
    // The third field, 9, is passed over here.
    EXPECT_EQ(Helper::AnalyzeReward("101:5:9,102:1"), (Items{{101, 5}, {102, 1}}));
    EXPECT_EQ(Helper::getMaterialDic("101:2,102:5", 3), (Dict<int, int>{{101, 6}, {102, 15}}));
    EXPECT_EQ(Helper::AnalyzeRandomCountReward("101:9:3"), (List<ItemRandomCountInfo>{{101, 9, 3}}));
    // Without a third field the chance is 100.
    EXPECT_EQ(Helper::AnalyzeRewardAndChance("101:5,102:1:30"),
              (List<std::pair<ItemInfo, int>>{{{101, 5}, 100}, {{102, 1}, 30}}));
    EXPECT_THROW(Helper::AnalyzeReward(""), Failure);
    EXPECT_THROW(Helper::AnalyzeRewardAndChance("101"), Failure);
    EXPECT_THROW(Helper::getMaterialDic("1:1,1:1"), Failure);

    // The first field tells the kind: 1 is an item, 2 is equipment. The entry of kind 3 and the
    // one with too few fields are left out.
    const auto [equipment, items] = Helper::AnalyzeRewardToItemOrEquip("1:101:5,2:3001:4,3:1:1,1:5");
    EXPECT_EQ(equipment, (List<getZhuangBeiInfo>{{3001, 4}}));
    EXPECT_EQ(items, (Items{{101, 5}}));
}

TEST(PackedTexts, DescriptionsTakeOneOrTwoValues) {
    EXPECT_EQ(Helper::GetEffectDescription("+Y%, -X%", "30"), "+30%, -X%");
    EXPECT_EQ(Helper::GetEffectDescription("+Y%, -X%", "30,5"), "+30%, -5%");
    // Three values fit neither form, so the text comes back as it was.
    EXPECT_EQ(Helper::GetEffectDescription("+Y%", "1,2,3"), "+Y%");
}
