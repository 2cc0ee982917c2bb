/*
 * Checks what the bag takes in, pays out and lists. The tests write game.dicCaiLiao directly, call
 * CaiLiaoCtrl and read the counts back; for a refused surplus they also read the tip from the log.
 * The fixture sets up four materials of kind 11, whose number is limited by cailiaoPackNum, and a
 * pill of kind 12, which has no such limit.
 */
#include "support/ServiceTest.h"
#include "state/service/CaiLiaoCtrl.h"

namespace {

struct BagTest : ServiceTest {
    BagTest() {
        // The last digit makes the name, so 55001 is 药1 in the tips expected below.
        for (const int material : {55001, 55002, 55003, 55004}) item(material, 11).name = "药" + std::to_string(material % 10);
        item(56001, 12);
        game.dicCaiLiao.clear();
    }
};

}  // namespace

TEST(needCaiLiao, IsReadFromText) {
    const needCaiLiao need("55001:12");
    EXPECT_EQ(need.ItemId, 55001);
    EXPECT_EQ(need.Count, 12);
    EXPECT_ANY_THROW(needCaiLiao("55001"));
}

// The order of the cases matters, since refused amounts add up in one tip: the second case refuses
// 60 + 30 - 70 = 20 of 药1, the fifth 5 more, hence 25. That fifth case also starts above the room,
// 80 in 70: nothing is added, but nothing is taken away either.
TEST_F(BagTest, OnlyAlchemyMaterialsNeedRoom) {
    struct Case { int item, held, added, room, left; const char* told; };
    for (const Case& c : {Case{55001, 60, 10, 70, 70, ""},
                          {55001, 60, 30, 70, 70, "药1少收20"},
                          {55002, 70, 5, 70, 70, "药1少收20、药2少收5"},  // at the same moment as the case before, so both are told in one tip
                          {55001, 70, 5, 90, 75, ""},
                          {55001, 80, 5, 70, 80, "药1少收25、药2少收5"},
                          {56001, 70, 5, 70, 75, ""}}) {
        SCOPED_TRACE(std::to_string(c.held) + " + " + std::to_string(c.added));
        Log::clear();
        game.danyaoSys.cailiaoPackNum = c.room;
        game.dicCaiLiao = {{c.item, c.held}};
        CaiLiaoCtrl::addCaiLiao(c.item, c.added);
        EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(c.item), c.left);
        std::string tip;
        // Keeps the last tip of this case; the log was cleared before it, so an empty tip means
        // that nothing was told.
        Log::each([&](const Log::Line& line) { if (line.text.starts_with("tip: ")) tip = line.text; });
        EXPECT_EQ(tip, *c.told ? "tip: 炼丹材料背包已满，请扩容 " + std::string(c.told) : "");
    }
}

TEST_F(BagTest, AUniqueItemComesOnce) {
    item(56002, 12).JustOnlyGetOne = 1;
    CaiLiaoCtrl::addCaiLiao(56002, 1);
    CaiLiaoCtrl::addCaiLiao(56002, 1);
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(56002), 1);
}

// times is how often the cost could be paid, limited by the scarcest item: with 10 and 5 held, 3
// and 2 give min(10/3, 5/2) = 2. reduceCaiLiao still pays just once, leaving 7 and 3. If one part
// is lacking, the other must stay untouched.
TEST_F(BagTest, ACostIsPaidWhollyOrNotAtAll) {
    struct Case { const char* cost; int times; int left1, left2; };
    for (const Case& c : {Case{"55001:3,55002:2", 2, 7, 3},
                          {"55001:2,55002:6", 0, 10, 5},
                          {"55001:10", 1, 0, 5},
                          {"55001:6,55001:6", 0, 10, 5},   // together more than there is
                          {"55003:1", 0, 10, 5}}) {
        SCOPED_TRACE(c.cost);
        game.dicCaiLiao = {{55001, 10}, {55002, 5}};
        EXPECT_EQ(CaiLiaoCtrl::isEnough(c.cost), c.times > 0);
        EXPECT_EQ(CaiLiaoCtrl::isEnoughNum(c.cost), c.times);
        EXPECT_EQ(CaiLiaoCtrl::reduceCaiLiao(c.cost), c.times > 0);
        EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(55001), c.left1);
        EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(55002), c.left2);
        // An item used up leaves the bag altogether instead of staying with a count of 0.
        EXPECT_EQ(game.dicCaiLiao.has(55001), c.left1 > 0);
    }
}

// Skins are of kind 512 and are told apart by their value, here 4 and 6; they must not turn up
// among the pills. The two-argument getCaiLiaoNum counts by kind and value instead of by id.
TEST_F(BagTest, ListsPillsSkinsAndTheRoomLeft) {
    item(57001, 512, 4);
    item(57002, 512, 6);
    game.dicCaiLiao = {{57001, 1}, {56001, 8}, {57002, 2}};
    const List<needCaiLiao> pills = CaiLiaoCtrl::getAllDanYao();
    ASSERT_EQ(pills.count(), 1);
    EXPECT_EQ(pills[0].ItemId, 56001);
    EXPECT_EQ(pills[0].Count, 8);
    ASSERT_EQ(CaiLiaoCtrl::getPiFuList(6).count(), 1);
    EXPECT_EQ(CaiLiaoCtrl::getPiFuList(6)[0]->id, 57002);
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(512, 6), 2);
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(512, 5), 0);
    game.danyaoSys.cailiaoPackNum = 70;
    game.dicCaiLiao = {{55004, 10}};
    // The room is a limit on the count of a material: 10 + 60 just fills 70, 11 + 60 is one too
    // many.
    EXPECT_TRUE(CaiLiaoCtrl::getCaiLiaoGeZiIsEought(60));
    game.dicCaiLiao = {{55004, 11}};
    EXPECT_FALSE(CaiLiaoCtrl::getCaiLiaoGeZiIsEought(60));
}
