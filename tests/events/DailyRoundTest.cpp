/*
 * Plays through a day of tasks, draws, market, sign-in, stamina and adverts, and checks what is
 * paid, refused and forgotten at midnight. Most tests set fields of the global game, act through a
 * controller or by tapping a button, and read the wallet, a counter or a tip. Time is moved by
 * hand: Clock::advance moves the clock on by seconds, while pass also lets a started advert run to
 * its end. Since the clock starts at 08:00 in China, sixteen hours lead exactly to the next day
 * there.
 */
#include "config/Daily.h"
#include "config/Items.h"
#include "core/Settings.h"
#include "core/pure/Packed.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Clock.h"
#include "equipment/Draws.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "events/ShopCtrl.h"
#include "events/taskCtrl.h"
#include "hub/HubFeatures.h"
#include "online/web/Events.h"
#include "state/Counters.h"
#include "state/EventRecord.h"
#include "state/service/Daily.h"
#include "state/service/Rewards.h"
#include "support/HubFixture.h"

using namespace taskCtrl;

namespace {

// In seconds, the unit that Clock::advance takes.
constexpr double kHour = 3600;

// The clock starts at 08:00 in China.
struct DailyRound : HubFixture {
    void SetUp() override {
        HubFixture::SetUp();
        game.bLogined = true;          // adverts play only then
    }
    // Tests here change settings.host and settings.store, which are global and would otherwise
    // leak into the next test.
    void TearDown() override {
        settings = {};
        charJingJie = 0;
        HubFixture::TearDown();
    }
    static const requst& task(int id) { return SD::requst_Dic.at(id); }
    static void tap(Object& screen, std::string_view button) { partOf<Button>(screen, button).tap(); }
};

TEST_F(DailyRound, ADailyTaskIsPaidOnceADayAndItsCounterEndsAtMidnightInChina) {
    const requst& breakThrough = task(12);
    EXPECT_FALSE(claim(breakThrough));
    addTUPONum(game);
    EXPECT_TRUE(canGetRewardTask());
    EXPECT_TRUE(claim(breakThrough));
    // 08:00 plus 15:59 is 23:59, still the same day, so the refusal comes from the claim already
    // made.
    Clock::advance(16 * kHour - 60);
    EXPECT_FALSE(claim(breakThrough));
    EXPECT_EQ(activePoints(), 10);

    Clock::advance(60);
    EXPECT_FALSE(claim(breakThrough));                 // yesterday's breakthrough
    EXPECT_EQ(activePoints(), 0);
    addTUPONum(game);
    EXPECT_TRUE(claim(breakThrough));
}

TEST_F(DailyRound, ActiveRewardsComeOnceAndTheLastEndsTheRedMark) {
    addTUPONum(game);
    ActivePointAddHandle(60);
    // Adding nothing runs the handler again at the same 60 points, which must not pay the three
    // rewards a second time.
    ActivePointAddHandle(0);
    EXPECT_EQ(activeRewardsGot(), 3);
    EXPECT_EQ(Wallet::owned(7), 2);                    // one each of the first and the third
    ActivePointAddHandle(40);
    // With 100 points the last active reward is taken and the mark goes out, although task 12 can
    // still be claimed, as the next line shows.
    EXPECT_FALSE(canGetRewardTask());
    EXPECT_TRUE(claim(task(12)));
}

TEST_F(DailyRound, OneKeyClaimsAChainOfAchievementsWithoutActivePoints) {
    game.lv = 21;
    EXPECT_EQ(tasksOf(Kind::Achievement)[0]->id, 101);
    EXPECT_FALSE(claim(task(102)));                    // its prerequisite first
    // One call has to follow the chain: claiming 101 opens 102, and that opens 103. A single pass
    // over what was claimable at the start would return 1.
    EXPECT_EQ(claimAll(Kind::Achievement), 3);
    EXPECT_EQ(claimAll(Kind::Achievement), 0);
    EXPECT_EQ(activePoints(), 0);
    EXPECT_EQ(tasksOf(Kind::Achievement).back()->id, 103);
}

TEST_F(DailyRound, ADrawWithoutWeightsEnds) {
    EXPECT_EQ(Draws::chouKa(10).count(), 10);
    for (auto [id, row] : SD::chouka_Dic) row.rate = 0;
    // With every rate at 0 there is no weight to draw by, so the result must be empty instead of a
    // search that finds no end.
    EXPECT_TRUE(Draws::chouKa(10).empty());
}

TEST_F(DailyRound, ThePassCountsOnlyWhileItRunsAndOnlyToday) {
    Draws::dig();
    // A dig without a running pass does not even create the task record, so counting begins with
    // the pass.
    EXPECT_FALSE(game.huanjingdata.passTask);
    game.passCardLeftDays = 3;
    Draws::exploreFree();
    Draws::exploreTen();
    Draws::forgeByAdvert(Draws::Forge::Green);
    txzTask& tasks = passTasks(game.huanjingdata);
    setTaskGotReward(tasks, 10);
    EXPECT_EQ(getTaskNum(tasks, 10), 2);
    EXPECT_FALSE(getTaskIsComplete(tasks, 8, 0));
    Clock::advance(16 * kHour);
    EXPECT_FALSE(isTaskGotReward(tasks, 10));
    EXPECT_EQ(getTaskNum(tasks, 10), 0);
}

TEST_F(DailyRound, HomeMarksThePassesTasksUntilItsLastLevel) {
    constexpr int kPurchase = 8;
    const auto marked = [] { return std::ranges::any_of(homeMarks(), [](const HomeMark& mark) { return mark.button == "btnPassCard" && mark.waits(); }); };
    game.passCardLeftDays = 3;
    countPassTask(game, kPurchase);
    // Raised level by level, with each reward noted as taken, until the state reports itself full.
    PassCardState allTaken;
    while (!allTaken.isFull()) ++allTaken.level, Helper::append(allTaken.gotRewards, "2");
    allTaken.note();
    // The purchase counted above still waits for its reward, but a full pass has no use for it.
    // The fresh state noted next brings the mark back for the same purchase.
    EXPECT_FALSE(marked());
    PassCardState().note();
    EXPECT_TRUE(marked());
}

TEST_F(DailyRound, TheEventRecordKeepsBestDamageTierAndADaysStamina) {
    huanjingData& record = game.huanjingdata;
    // 0.3 is lower and NaN compares false, so a plain "greater than" would turn both away.
    // Infinity would pass such a test and has to be refused on its own account.
    for (const float damage : {0.4f, 0.3f, NAN, INFINITY}) setFuLongMaxHate(record, 1, damage);
    EXPECT_EQ(getFuLongHate(record, 1), 0.4f);
    game.lv = 40;
    EXPECT_EQ(getCurJingJieHuanJingBuffId(), 31);
    game.lv = 41;
    EXPECT_EQ(getCurJingJieHuanJingBuffId(), 31);

    // A stock of 190 stands for the rest of its day, but the new day sets it to 130 and does not
    // carry the surplus over.
    record.tili = 190;
    addKillOnToday(record, 3011);
    EXPECT_EQ(getTiLi(record), 190);
    EXPECT_FALSE(isFirstKillonToday(record, 3011));
    Clock::advance(16 * kHour);
    EXPECT_EQ(getTiLi(record), 130);
    EXPECT_TRUE(isFirstKillonToday(record, 3011));
    // Unlike the first kill of the day, this does not come back at midnight.
    EXPECT_FALSE(isShouTong(record, 3011));
}

TEST_F(DailyRound, TheMarketsFloorGoesByTheStageReached) {
    struct Case { int stage, floor, slots; };
    // Stages 3 and 4, 8 and 9, and 15 and 16 lie on both sides of a change of floor. Slots are
    // numbered from 1, so the last item's pos is also their count.
    for (const Case& c : {Case{3, 1, 4}, {4, 2, 4}, {8, 3, 6}, {9, 4, 6}, {15, 5, 8}, {16, 6, 8}, {20, 7, 12}}) {
        game.curStageID = c.stage;
        ShopCtrl::freshShop();
        EXPECT_EQ(game.SmShopData.shopCeng, c.floor);
        EXPECT_EQ(game.SmShopData.listShopItem.back().pos, c.slots);
    }
    // The stock lasts two hours. With 1.5 seconds left it still stands; with 0.5 left it already
    // counts as stale, so less than a whole second is as good as none.
    Clock::advance(2 * kHour - 1.5);
    EXPECT_FALSE(ShopCtrl::isStale());
    Clock::advance(1);
    EXPECT_TRUE(ShopCtrl::isStale());
}

TEST_F(DailyRound, HerbsThatAFullBagWouldRefuseAreClaimedOnlyIfHeSaysSo) {
    game.qiandaoMonthNum = 15;                         // next: ten each of two herbs
    // Leaves room for all ten of the first herb but for four of the second, hence the 6 that the
    // question says would be lost.
    game.dicCaiLiao = {{55001, game.danyaoSys.cailiaoPackNum - 10}, {55002, game.danyaoSys.cailiaoPackNum - 4}};
    Object& screen = *openScreen("PanelQianDaoMonth");
    tap(screen, "btnQianDao");
    // The tap has merely asked; the day stays unclaimed until btnOK.
    EXPECT_TRUE(canQianDaoMonth());
    EXPECT_NE(partOf<Text>(*Object::findInScene("Canvas/ConfimPanel"), "txtTips").text.find("现在领取，凝露草少收6。"), std::string::npos);
    tap(*Object::findInScene("Canvas/ConfimPanel"), "btnOK");
    EXPECT_FALSE(canQianDaoMonth());
    EXPECT_EQ(Wallet::owned(55002), game.danyaoSys.cailiaoPackNum);
    EXPECT_FALSE(Draws::chouKa(100).empty());
    EXPECT_EQ(Wallet::owned(55002), game.danyaoSys.cailiaoPackNum) << "draws have no more room";
}

TEST_F(DailyRound, TheReceiptOfAllTasksAtOnceTellsWhatCame) {
    constexpr int kRealm = 14;
    // Replaces the whole table, so that the two rows below are all there is to claim. Their value
    // is the present level, which makes both complete at once, the second as soon as the first is
    // claimed.
    SD::requst_Dic = {};
    SD::requst_Dic[1] = {.id = 1, .type = kRealm, .loop = 1, .value = game.lv, .reward = "55001:6", .rewards = {{55001, 6}}};
    SD::requst_Dic[2] = {.id = 2, .type = kRealm, .loop = 1, .value = game.lv, .reward = "55002:6", .need = 1, .rewards = {{55002, 6}}};
    // The first herb has no room and the second has room for one. The promise names the full 6 and
    // 6, both tasks count as claimed, and the receipt shows the single herb that went in.
    game.dicCaiLiao = {{55001, game.danyaoSys.cailiaoPackNum}, {55002, game.danyaoSys.cailiaoPackNum - 1}};
    EXPECT_EQ(promisedByAll(Kind::Achievement), (List<ItemInfo>{{55001, 6}, {55002, 6}}));
    EXPECT_EQ(claimAll(Kind::Achievement), 2);
    List<ItemInfo> shown;
    Object::findInScene("Canvas/GetItemPanel")->eachBelow<getItemRander>([&](getItemRander& one) { shown.add({one.itemid, one.num}); });
    EXPECT_EQ(shown, (List<ItemInfo>{{55002, 1}}));
}

TEST_F(DailyRound, ASlotIsSoldOnceAndOnlyTheDaysFirstIsCheaper) {
    SD::shop_Dic.at(1).item = "55001:1:2:5:0|4401:8:1:100:30";
    ShopCtrl::freshShop();
    const List<shopItem>& stock = game.SmShopData.listShopItem;
    EXPECT_EQ(ShopCtrl::getPrice(stock[0]), 100) << "who lacks that constellation pays in full";
    game.dicHeroMingZuo[15] = 7;
    // The first purchase of the day costs 90 instead of 100, so 189 is one copper short of buying
    // a second at the full 100. The 99 left at the end proves that no refused purchase took money.
    game.money = 189;
    EXPECT_EQ(ShopCtrl::buy(stock[0]), "");
    EXPECT_EQ(ShopCtrl::buy(stock[0]), "该物品已经售罄，请等待补货");
    EXPECT_EQ(ShopCtrl::buy(stock[1]), "铜钱不足");
    game.dicCaiLiao[55001] = game.danyaoSys.cailiaoPackNum;
    // A slot made up by hand for 1 copper, so that the full bag is the one reason left to refuse.
    EXPECT_EQ(ShopCtrl::buy({.pos = 3, .itemid = 55001, .num = 1, .priceType = 1, .price = 1}), "炼丹材料背包已满，请扩容");
    EXPECT_EQ(game.money, 99);
    EXPECT_EQ(Wallet::owned(4401), 8);
}

TEST_F(DailyRound, AnAdvertThatFailsOrOutlastsTheMarketGivesNothing) {
    Object& market = *openScreen("shopPanel");
    tap(market, "btnFresh");
    // The screen closes while the advert still runs. The advert is counted, but its reward finds
    // no open market and the refresh is not given.
    market.activate(false);
    pass(5);
    EXPECT_EQ(game.totalAD, 1);
    EXPECT_EQ(game.SmShopData.nADfreshTimes, 0);

    settings.host.advertFails = true;
    Object& draws = *openScreen("choukaPanel");
    for (const char* button : {"btnMoney", "btnADFu1", "btnADJuan"}) tap(draws, button), pass(5);
    EXPECT_EQ(game.money + Wallet::owned(7) + game.dicZhuangBei.count(), 0);
}

TEST_F(DailyRound, AnAdvertCoversTheScreenWhileItLasts) {
    Object& cover = *Object::findInScene("Canvas/ADLoadingTips");
    // Default host settings give the advert its default length: still running after 3 seconds,
    // over and paid after 4.
    settings.host = {};
    tap(*openScreen("choukaPanel"), "btnMoney");
    pass(3);
    EXPECT_TRUE(cover.shown());
    pass(1);
    EXPECT_FALSE(cover.shown());
    EXPECT_EQ(game.money, 3000);
}

TEST_F(DailyRound, DrawsByAdvertEndAtTheirDailyLimits) {
    Object& draws = *openScreen("choukaPanel");
    settings.host.advertSeconds = 0;
    for (int i = 0; i < 20; ++i) tap(draws, "btnADJuan"), pass(0.7);
    EXPECT_EQ(Wallet::owned(7), 25);
    EXPECT_FALSE(nodeBelow(draws, "btnADJuan").shown());
    // One tap more than the limit, so that the 26th leaves the tip.
    for (int i = 0; i < 26; ++i) tap(draws, "btnADFu1"), pass(1);
    EXPECT_EQ(tip(), "每日限制25次看广告初级锻造");
    // Sets the day's counter straight to its limit instead of drawing 200 times.
    setPerDayDoData(game, DayCounter::AdvertDraws, 200);
    tap(draws, "btnChouKa");
    EXPECT_EQ(tip(), "每日限制200次10连探索");
    Clock::advance(16 * kHour);
    EXPECT_EQ(Draws::advertForgesLeft(Draws::Forge::Green), 25);
}

// With vouchers, which stand for adverts.
TEST_F(DailyRound, OtherScreensThatPayForAdvertsShareTheLimitsOfTheDraws) {
    game.dicCaiLiao[7] = 100;
    Object& panel = *openScreen("rewardPanel");
    // Lets a second go by and skips a button that cannot be pressed, as a player would, so asking
    // for more presses than are allowed does no harm.
    const auto press = [](Button& button) {
        pass(1);
        if (button.mayPress()) button.tap();
    };
    const auto watch = [&](const char* offer, int times) {
        for (int i = 0; i < times; ++i) press(partOf<Button>(nodeBelow(panel, offer), "watch"));
    };
    // Of 30 presses 25 go through: each takes one voucher, 100 down to 75, and yields one piece.
    watch("first", 30);
    EXPECT_EQ(Wallet::owned(7), 75);
    int pieces = 0;
    for (const auto& [row, owned] : game.dicZhuangBei) pieces += owned.count();
    EXPECT_EQ(pieces, 25);
    EXPECT_EQ(Draws::advertForgesLeft(Draws::Forge::Green), 0);
    // The wait runs to midnight, 16 hours after the start; the 60 allow for the seconds spent on
    // the presses.
    EXPECT_NEAR(Draws::secondsToForge(Draws::Forge::Green), 16 * kHour, 60);
    EXPECT_EQ(Draws::secondsToForge(Draws::Forge::Orange), 0);

    watch("third", 1);
    step(1);
    EXPECT_EQ(partOf<Text>(nodeBelow(panel, "third"), "left").text, "02:00:00后刷新");
    watch("third", 2);
    EXPECT_EQ(game.money, 6000);
    Object& stamina = *openScreen("getTiLiPanel");
    stamina.send("ShowType", 1);
    game.tili = 0;
    for (const int stands : {5, 10}) {
        stamina.activate(true);
        press(partOf<Button>(stamina, "btnB"));
        EXPECT_EQ(game.tili, stands) << "it never waits";
    }
}

TEST_F(DailyRound, AReviewIsPaidOnlyWhenTheStoresPageOpened) {
    struct Case { bool inStore; int error, coins; bool staysOpen; };
    // Money carries over from case to case, so the one that pays must come last. The vouchers
    // checked after the loop are likewise the sum of all three.
    for (const Case& c : {Case{false, 0, 0, false}, {true, 1, 0, true}, {true, 0, 3000, false}}) {
        game.isInTapTap = c.inStore;
        settings.store.error = c.error;
        Object& panel = *openScreen("sharePanel");
        tap(panel, "btnShare");
        pass(1);
        EXPECT_EQ(game.money, c.coins);
        EXPECT_EQ(panel.shown(), c.staysOpen);
    }
    EXPECT_EQ(Wallet::owned(7), 5);
}

}  // namespace
