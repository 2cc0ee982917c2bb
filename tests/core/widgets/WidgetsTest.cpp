/*
 * Opens the game's widgets on one canvas made from the builtin UI templates and reads the results
 * back from the object tree by path. A test puts values into the global tables and state (SD,
 * game, features), calls a show function or a widget's init, moves time on with pass or frame, and
 * then looks at texts, active flags and counters. The set-up refills those globals before a canvas
 * is made, so tests may change them freely. The dialogue tests extend the same fixture with story
 * rows and two callback counters. Line breaking and the hours of day are checked as plain
 * functions without a canvas.
 */
#include "config/Equipment.h"
#include "config/Items.h"
#include "config/Npc.h"
#include "config/Story.h"
#include "support/CoreTest.h"
#include "core/SceneHelper.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "core/widgets/GetItemPanel.h"
#include "core/widgets/ItemTips.h"
#include "core/widgets/MeshText.h"
#include "core/widgets/ShopRows.h"
#include "core/widgets/Talk.h"
#include "core/widgets/TextTest.h"
#include "core/widgets/Touchables.h"
#include "core/widgets/storyCtrl.h"
#include "player/LoggedErrors.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/ui/Pointer.h"

namespace {

// The shared canvas with the game's own templates, a few rows and a bag.
struct WidgetsTest : CoreTest {
    // Set by SetUp. The helpers below dereference it unchecked, so a test that destroys the canvas
    // can't use them afterwards.
    Object* canvas = nullptr;

    void SetUp() override {
        CoreTest::SetUp();
        Pointer::clear();
        Clock::step(1767225600000);
        // Tests here leave the scale at 0 when they end, and it is global, so it is put back at
        // the start of each one.
        Time::setScale(1);
        game = {};
        features = {};
        Templates::addFolder("assets/templates/builtin/ui");
        Templates::addText("Canvas like=commonCanvas\n", "test");
        canvas = Templates::make("Canvas");
        Templates::wake(*canvas, nullptr, {});
        // Assigned anew for each test, which lets tests edit rows. Item 50 names three sources in
        // desc2, item 51 names one and has JustOnlyGetOne set; several expectations rest on these
        // differences.
        SD::Item_Dic = {{1, {.id = 1, .name = "铜钱", .type = 1}}, {50, {.id = 50, .colorlevel = 3, .name = "灵芝", .desc2 = "药园,历练,坊市"}},
                        {51, {.id = 51, .name = "剑谱", .desc2 = "活动", .JustOnlyGetOne = 1}}, {201, {.id = 201, .name = "灵石"}}, {300, {.id = 300, .name = "惊蛰雷鼓", .type = 6}}, {10112, {.id = 10112, .name = "卦"}},
                        {16, {.id = 16, .name = "声望", .type = 16}}, {98, {.id = 98, .name = "活跃", .type = 98}}, {90102, {.id = 90102, .name = "玉铃", .type = 200}}};
        // These callbacks take the bag as the whole economy. An item that isn't in it counts as 0,
        // so any positive price for it is refused.
        features.isEnough = [](const std::string& cost) {
            bool enough = true;
            for (const auto& [id, count] : Helper::AnalyzeReward(cost)) enough &= game.dicCaiLiao.get(id, 0) >= count;
            return enough;
        };
        // Subtracts without looking, so a count can fall below zero unless isEnough was asked
        // first.
        features.reduceCaiLiao = [](const std::string& cost) {
            for (const auto& [id, count] : Helper::AnalyzeReward(cost)) game.dicCaiLiao[id] -= count;
            return true;
        };
        // Hands the reward string back unchanged, so what is shown afterwards equals what went
        // into the bag.
        features.provideRewards = [](const std::string& rewards) {
            for (const auto& [id, count] : Helper::AnalyzeReward(rewards)) game.dicCaiLiao[id] += count;
            return rewards;
        };
        frame();
    }
    // A test fails on any error logged during it, even if its own expectations hold. The features
    // are dropped because tests install lambdas that refer to their local variables, which are
    // gone by now.
    void TearDown() override {
        EXPECT_EQ(loggedErrors(), List<std::string>());
        features = {};
        CoreTest::TearDown();
    }

    // A frame is 0.02 s, so frame(3) moves 0.06 s.
    static void frame(int count = 1) { pass(count * 0.02); }
    // Splits at the first slash: "GetItemPanel/btnClose" finds the panel, then btnClose below it,
    // so equal names in other panels don't interfere. Without a slash the whole path is one name.
    // A missing object throws, which ends the test instead of dereferencing null.
    Object& at(std::string_view path) const {
        const size_t cut = path.find('/');
        Object* found = canvas->findBelow(path.substr(0, cut));
        if (found && cut != path.npos) found = found->findBelow(path.substr(cut + 1));
        if (!found) throw Failure("no " + std::string(path));
        return *found;
    }
    std::string text(std::string_view path) const { return at(path).need<Text>().text; }
    void tap(std::string_view path) const { at(path).need<Button>().tap(); }
    // Hidden panels are still found by at(), so the active flag decides. Text left in a hidden
    // panel reads as "".
    std::string tip() const { return at("TipsPanel").active() ? text("TipsPanel/tipsText") : ""; }
    Object& list() const { return Object::make("list", canvas); }
};

TEST_F(WidgetsTest, TheSharedTemplatesAreSound) {
    // The dialogue templates are added to the builtin ones so that check covers both. Every
    // problem becomes a failure of its own, and one run lists them all.
    Templates::addFolder("assets/templates/juqing");
    for (const std::string& problem : Templates::check()) ADD_FAILURE() << problem;
}

// ---- Items --------------------------------------------------------------------------------------------------------

TEST_F(WidgetsTest, ATileShowsCountAndChanceAndOpensItsTip) {
    Object& tiles = list();
    // The parts are item, count and an optional chance in percent. Item 51 may be had once, so its
    // tile says x1 although five are listed.
    Helper::showItems("50:5,51:5:30", tiles, true);
    ASSERT_EQ(tiles.childCount(), 2);
    const itemRander &many = tiles.child(0)->need<itemRander>(), &unique = tiles.child(1)->need<itemRander>();
    EXPECT_EQ(many.txtNum->text, "x5");
    EXPECT_FALSE(many.randomRoot2->active());
    EXPECT_EQ(unique.txtNum->text, "x1");
    EXPECT_TRUE(unique.randomRoot2->active());
    EXPECT_EQ(unique.txtRandomValue2->text, "30%");

    tiles.child(0)->need<Button>().tap();
    EXPECT_TRUE(at("ItemTips").active());
    EXPECT_NE(text("ItemTips/txtName").find("灵芝"), std::string::npos);

    // A pooled tile forgets its marks.
    itemRander& tile = tiles.child(1)->need<itemRander>();
    tile.showShouTong();
    // The tile still carries the 30% from item 51 and now the ShouTong mark too, so init has two
    // leftovers to switch off.
    tile.init(50, 2, true);
    EXPECT_FALSE(tile.imgShouTong->active() || tile.randomRoot2->active());
    EXPECT_FALSE(tile.mayPress());
}

TEST_F(WidgetsTest, ATipTellsWhatThePlayerOwnsAndWhereMoreComesFrom) {
    // Each kind of item is counted in a different place: money for 1, lingshi for 201, the bag for
    // 50, orginnum for 300, the standing with the current sect for 16, jifen2 for 90102. The
    // numbers all differ, so a tip that reads another place shows up.
    game.money = 7;
    game.lingshi = 8;
    game.dicCaiLiao = {{50, 9}};
    game.dicShenBin[300].orginnum = 2;
    game.zongMenData.zmid = 3, game.zongMenData.shenwang[3] = 40;
    game.year2026Data.jifen2 = 12;                     // no event's coins lie in the bag
    struct Case { int item; const char* owned; bool counted; int sources; };
    for (const Case& c : {Case{1, "7", true, 0}, Case{201, "8", true, 0}, Case{50, "9", true, 3}, Case{51, "0", true, 1}, Case{300, "2", true, 0}, Case{10112, "0", false, 0},
                          Case{16, "40", true, 0}, Case{90102, "12", true, 0}, Case{98, "0", false, 0}}) {
        SCOPED_TRACE(c.item);
        showItmTips(c.item, 1);
        const itemTips& tips = at("ItemTips").need<itemTips>();
        EXPECT_EQ(tips.text_value->text, c.owned);
        EXPECT_EQ(tips.panel_hasValue->active(), c.counted);
        EXPECT_EQ(tips.panel_from->active(), c.sources > 0);
        int shown = 0;
        for (const Ref<Object>& row : tips.fromItems) shown += row->active();
        // Rows are reused from tip to tip and their panel is hidden when there are no sources, so
        // their own flags are compared just when there are some.
        if (c.sources) EXPECT_EQ(shown, c.sources);
    }
    // One source more than any row of the table has. Joining the texts checks the order as well.
    SD::Item_Dic.at(51).desc2 = "a,b,c,d";
    showItmTips(51, 1);
    std::string sources;
    for (const Ref<Object>& row : at("ItemTips").need<itemTips>().fromItems) sources += row->getBelow<Text>()->text;
    EXPECT_EQ(sources, "abcd");
    // For an item marked isdongfuitem the cave's stock replaces the bag: 33 is shown, not the 9
    // that lie there.
    features.caveStock = [](int) { return 33; };
    SD::Item_Dic.at(50).isdongfuitem = 1;
    showItmTips(50, 1);
    EXPECT_EQ(text("ItemTips/text_value"), "33");
}

// Sits on the root that is handed to the row's init and receives the row's onBuy message. It
// records the limit from the row's data, which stays 3 however much has been bought.
struct Shop : Component {
    int asked = 0, left = 0;
    void onBuy(const myRander& row) { ++asked, left = row.getData().limit; }
    static void messages(auto&& on) { on("onBuy", &Shop::onBuy); }
};

TEST_F(WidgetsTest, AShopRowSellsUntilItsLimit) {
    game.boss51HuoDong.addBuyTimes_51BOSS(1, 2);
    Object& root = list();
    Shop& shop = root.add<Shop>();
    itemBuyRander& row = Helper::addPrefabitem("itemBuyRander", root)->need<itemBuyRander>();
    const wuyi_shop goods{.id = 1, .itemid = 50, .needitem = 1, .price = 20, .num = 3, .limit = 3};

    // Two of three are bought already, so the row shows 3 - 2 = 1.
    row.init(goods, root, ShopRow::MayDay);
    EXPECT_EQ(row.limite->text, "1");
    row.btnBuy->tap();
    EXPECT_EQ(shop.asked, 1);
    EXPECT_EQ(shop.left, 3);
    // The row isn't set up again, so the refusal proves that the tap itself looks up the
    // purchases, now 2 + 1 = 3 of 3.
    game.boss51HuoDong.addBuyTimes_51BOSS(1, 1);
    row.btnBuy->tap();
    EXPECT_EQ(shop.asked, 1);
    EXPECT_EQ(tip(), "库存已经不足");
    row.init(goods, root, 3);          // a shop without limits
    row.btnBuy->tap();
    EXPECT_EQ(shop.asked, 2);
    EXPECT_FALSE(row.hasBuy->active());

    SD::Item_Dic.at(50).JustOnlyGetOne = 1;
    game.dicCaiLiao[50] = 1;
    row.init(goods, root, 3);
    EXPECT_TRUE(row.hasBuy->active() && !row.btnBuy->object().active()) << "he has it, and sees no price";
}

TEST_F(WidgetsTest, RewardsCanBeClosedOnceTheyWereSeenAlsoWhilePaused) {
    // With the scale at 0 the panel gets on just by unscaled time; otherwise a reward shown during
    // a paused dialogue could never be closed.
    Time::setScale(0);
    EXPECT_TRUE(showGetItem("50:1,51:5"));
    Object& cells = at("GetItemPanel/listContent");
    ASSERT_EQ(cells.childCount(), 2);
    const getItemRander &one = cells.child(0)->need<getItemRander>(), &five = cells.child(1)->need<getItemRander>();
    EXPECT_EQ(one.txtNum->text, "");
    // Unlike a tile in a list, this panel shows the full five for item 51, and it leaves the
    // number out for a single piece.
    EXPECT_EQ(five.txtNum->text, "x5");
    const Button& close = at("GetItemPanel/btnClose").need<Button>();
    // At 0.9 s the first icon is hidden and the button locked; at 0.9 + 0.6 = 1.5 s both have
    // changed. The player can't close the panel before he has seen something.
    pass(0.9);
    EXPECT_FALSE(one.imgIcon->object().active());
    EXPECT_FALSE(close.mayPress());
    pass(0.6);
    EXPECT_TRUE(one.imgIcon->object().active());
    EXPECT_TRUE(close.mayPress());
    EXPECT_FALSE(at("GetItemPanel/fangshiBuyToggle").active());
    tap("GetItemPanel/btnClose");
    EXPECT_FALSE(at("GetItemPanel").active());
}

TEST_F(WidgetsTest, AReceiptForNothingLeavesLateGoodsToBeNamed) {
    lateNews.untold.add({50, 1});
    // An empty reward string still counts as success, but the waiting goods must stay in untold
    // for a receipt that has something to show.
    EXPECT_TRUE(showGetItem(""));
    EXPECT_EQ(lateNews.untold.count(), 1);
    EXPECT_TRUE(showGetItem("50:1"));
    EXPECT_TRUE(lateNews.untold.empty());
}

TEST_F(WidgetsTest, WhoTapsBesideTheRewardsHasThemAtOnceAndSeesThemBeforeTheNextTapTakesThem) {
    EXPECT_TRUE(showGetItem("50:1,51:5"));
    pass(0.2);
    tap("GetItemPanel/btnHurry");
    // Unhurried, even the first icon is hidden at 0.9 s. Here the second one shows 0.2 s after the
    // tap.
    pass(0.2);
    EXPECT_TRUE(at("GetItemPanel/listContent").child(1)->need<getItemRander>().imgIcon->object().active());
    // Goes through the pointer and not through a button's tap, so the position on the screen
    // decides what is hit.
    const auto tapBeside = [] {
        Pointer::settle();
        Pointer::press(0, {20, 300});
        frame();
        Pointer::release(0);
        frame();
    };
    tapBeside();
    EXPECT_TRUE(at("GetItemPanel").active());
    // The first tap beside came too soon after the icons appeared and was ignored. After this wait
    // the same tap closes the panel.
    pass(0.4);
    tapBeside();
    EXPECT_FALSE(at("GetItemPanel").active());
}

// ---- Tips and boxes -------------------------------------------------------------------------------------------------

TEST_F(WidgetsTest, ATipReplacesTheOneBeforeAndGoesAlsoWhilePaused) {
    Time::setScale(0);
    showTips("一");
    pass(0.5);
    const float risen = at("TipsPanel").localPosition().y;
    EXPECT_GT(risen, 1);
    // The new tip goes on from the height reached and doesn't jump back down, but its time starts
    // afresh: it still stands at 0.02 + 1.9 = 1.92 s and is gone at 2.12 s.
    showTips("二");
    frame();
    EXPECT_GE(at("TipsPanel").localPosition().y, risen);
    pass(1.9);
    EXPECT_EQ(tip(), "二");
    pass(0.2);
    EXPECT_EQ(tip(), "");
    showTips("三");
    frame();
    constexpr Vec2 kRisen{0, 300};                     // it is drawn above its place
    // The tip must vanish on the press, before the release.
    Pointer::press(0, Pointer::spotOf(at("TipsPanel")) - kRisen);
    frame();
    EXPECT_EQ(tip(), "") << "it may lie over what he wants to press";
    Pointer::release(0);
    frame();
}

TEST_F(WidgetsTest, ALongTipStaysUntilItIsRead) {
    const std::string words = "踏雪虎君【凝盾】每15秒得到气血上限4%的护盾，破盾后所受伤害提高30%。";
    showTips(words);
    // A short tip is gone after about two seconds. This one lasts longer than 5 s and less than 8
    // s, so the length of the text counts.
    pass(5);
    EXPECT_EQ(tip(), words);
    pass(3);
    EXPECT_EQ(tip(), "");
}

TEST_F(WidgetsTest, TheNextTipsStandBelowOneThatMustBeReadAndReplaceItAfterwards) {
    const std::string words = "踏雪虎君【凝盾】每15秒得到气血上限4%的护盾，破盾后所受伤害提高30%。";
    showTipsUntilRead(words);
    pass(1);
    for (const char* next : {"加速可能会造成卡顿", "加速已取消"}) {
        showTips(next);
        // The second tip takes the place of the first below the kept words; the lines don't pile
        // up.
        EXPECT_EQ(tip(), words + "\n" + next);
    }
    pass(6);
    showTips("一");
    EXPECT_EQ(tip(), "一");
}

TEST_F(WidgetsTest, OnlyYesRunsTheActionAndOnce) {
    int done = 0;
    showConfimPanel("走吗？", [&] { ++done; });
    tap("ConfimPanel/btnCancel");
    EXPECT_FALSE(at("ConfimPanel").active());
    EXPECT_EQ(done, 0);
    // The action opens the same panel again, so the panel has to close before it runs the action.
    // In the other order the new question would be shut at once.
    showConfimPanel("走吗？", [&] {
        ++done;
        showConfimPanel("真的走吗？", [&] { done += 10; });
    });
    tap("ConfimPanel/btnOK");
    EXPECT_EQ(done, 1);
    EXPECT_TRUE(at("ConfimPanel").active()) << "the next question stays open";
    tap("ConfimPanel/btnOK");
    // This tap reaches a panel that is already closed. The action must be gone by then: done stays
    // at 1 + 10 = 11.
    tap("ConfimPanel/btnOK");
    EXPECT_EQ(done, 11);
}

TEST_F(WidgetsTest, WithoutACanvasNothingHappens) {
    canvas->destroy();
    frame();
    showTips("无");
    showConfimPanel("无", [] { FAIL(); });
    showItmTips(50, 1);
    showFaBaoTips(1);
    showADLoading();
    // False tells the caller that nothing was shown, whereas an empty receipt on a living canvas
    // gives true.
    EXPECT_FALSE(showGetItem("50:1"));
}

TEST_F(WidgetsTest, TheCaveShowsTipsItsOwnWay) {
    std::string told;
    features.inCave = [] { return true; };
    features.caveTip = [&](const std::string& tips) { told = tips; };
    // Answers yes at once, after noting the question, so the action's text lands behind it.
    features.caveQuestion = [&](const std::string& question, auto yes) { told = question, yes(); };
    showTips("洞府");
    EXPECT_EQ(told, "洞府");
    showConfimPanel("拆除吗？", [&] { told += "是"; });
    EXPECT_EQ(told, "拆除吗？是");
    EXPECT_EQ(tip(), "");
}

// ---- Dialogues --------------------------------------------------------------------------------------------------------

struct TalkTest : WidgetsTest {
    // Counted apart: a dialogue that is finished or skipped raises ended, one broken off for lack
    // of items raises cancelled.
    int ended = 0, cancelled = 0;

    void SetUp() override {
        WidgetsTest::SetUp();
        SD::story_dic = {};
        // Both events start at row 1. Event 8 can't be skipped and leaves no entry in
        // dicJuQingEvent.
        SD::eventTable_dic = {{7, {.id = 7, .startStoryid = 1}}, {8, {.id = 8, .startStoryid = 1, .noskip = 1, .dontsave = 1}}};
        SD::npc_eventTable_Dic = {};
        SD::storyPoint_Dic = {};
    }
    void TearDown() override {
        // Comes before the base class, so an error logged while unloading is still caught by its
        // check.
        game.juqingAB.unload();
        WidgetsTest::TearDown();
    }
    void row(story step) { SD::story_dic.set(step.id, step); }
    Talk& open(int eventid) {
        showJuQing(eventid, nullptr, [this] { ++ended; }, {}, true, [this] { ++cancelled; });
        frame(3);
        return at("TalkPanel").need<Talk>();
    }
    talkPanelNPC& talkTo(Shared<npcInfo> npc, int step) {
        showNpcEvent(npc, step, nullptr, [this] { ++ended; });
        frame(3);
        return at("TalkPanelNpc").need<talkPanelNPC>();
    }
    static void next(Talk& talk) {                     // all of the text, then on
        // The wait keeps the second tap from being dropped as part of a double tap.
        talk.btnNext->tap(), pass(0.4);
        talk.btnNext->tap();
    }
};

TEST_F(TalkTest, TypesPausesTheGameAndEnds) {
    row({.id = 1, .desc = "一二三四五六七八九十一二三四五六七八九十", .nextid = 2});
    row({.id = 2, .desc = "完"});
    // A scale other than 1 shows that the end restores the former value and doesn't just set the
    // normal one.
    Time::setScale(2);
    Talk& talk = open(7);
    EXPECT_EQ(Time::scale(), 0);
    EXPECT_TRUE(game.isFightStop);
    // Of twenty letters, between 6 and 14 are visible about 0.26 s after opening, although the
    // game's scale is 0.
    pass(0.2);
    EXPECT_GT(talk.txtContent->visible, 5);
    EXPECT_LT(talk.txtContent->visible, 15);
    talk.btnNext->tap();
    EXPECT_EQ(talk.txtContent->visible, -1) << "the first tap shows the whole text";
    talk.btnNext->tap();
    EXPECT_EQ(talk.storyId, 1) << "a double tap skips no line";
    pass(0.4);
    talk.btnNext->tap();
    EXPECT_EQ(talk.storyId, 2);
    next(talk);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(talk.object().active());
    EXPECT_EQ(Time::scale(), 2);
    EXPECT_FALSE(game.isFightStop);
    EXPECT_EQ(game.curSelectTalkId, 2);
    EXPECT_EQ(game.dicJuQingEvent.get(7, 0), 1);
    showJuQing(0, nullptr, [this] { ++ended; });
    EXPECT_EQ(ended, 2) << "no event: straight on";
}

TEST_F(TalkTest, AnAnswerLeadsOnAndOneWithoutAWayEnds) {
    // Answers and their next rows are parallel lists split at "|": the first leads to row 2, the
    // second to row 3. Row 2 offers an answer with no next row, which must end the dialogue.
    row({.id = 1, .desc = "去吗", .select = "去|不去", .npcnextid = "2|3"});
    row({.id = 2, .desc = "好", .select = "走"});
    Talk& talk = open(8);
    EXPECT_FALSE(talk.btnSkip->object().active());
    EXPECT_FALSE(talk.btnNext->object().active() || talk.btnCloseAll->object().active());
    EXPECT_TRUE(talk.listSelectBtns[1]->object().active());
    EXPECT_FALSE(talk.listSelectBtns[2]->object().active());
    talk.listSelectBtns[0]->tap();
    EXPECT_EQ(talk.storyId, 2);
    // Without an end action the panel still has to close, since closing is what starts the game's
    // time again.
    talk.setEndAction(nullptr);
    talk.listSelectBtns[0]->tap();
    EXPECT_FALSE(talk.object().active()) << "else the game would stand still for ever";
    EXPECT_EQ(game.curSelectTalkId, 2);
    EXPECT_EQ(game.curSelectTalkIndex, 0);
    EXPECT_FALSE(game.dicJuQingEvent.has(8));
}

TEST_F(TalkTest, SkippingEndsItAlsoAtAChoice) {
    row({.id = 1, .desc = "去吗", .select = "去|不去", .npcnextid = "2|2"});
    Talk& talk = open(7);
    EXPECT_FALSE(talk.btnNext->object().active() || talk.btnCloseAll->object().active());
    talk.btnSkip->tap();
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(talk.curSelectIndex, -1);
}

TEST_F(TalkTest, AStepCostsAndGivesOnce) {
    // Three of item 50 pay for the first step, 3 - 2 = 1, but not for the second, which asks for 2
    // again. That one closes the panel through the cancel action and leaves the end action alone.
    row({.id = 1, .desc = "换", .nextid = 2, .giveitem = "51:1", .useitem = "50:2"});
    row({.id = 2, .desc = "再换", .useitem = "50:2"});
    game.dicCaiLiao = {{50, 3}};
    Talk& talk = open(7);
    next(talk);
    EXPECT_EQ(game.dicCaiLiao.get(50, 0), 1);
    EXPECT_EQ(game.dicCaiLiao.get(51, 0), 1);
    EXPECT_TRUE(at("GetItemPanel").active());
    next(talk);
    EXPECT_EQ(tip(), "所需物品不足");
    EXPECT_FALSE(talk.object().active());
    EXPECT_EQ(ended, 0);
    EXPECT_EQ(cancelled, 1);
}

TEST_F(TalkTest, ADiscipleSpeaksForHimselfAndChangesHisMind) {
    const Shared<npcInfo> npc{npcInfo{.name = "白浅", .npcpic = 3, .zongmen = 4}};
    row({.id = 1, .desc = "我是%t。", .nextid = 2, .gethaogan = -2});
    // With kNarration as the speaker the picture stays and the name plate goes; %t is still
    // replaced by the disciple's name.
    row({.id = 2, .righthero = std::string(kNarration), .desc = "%t看着你。"});
    talkPanelNPC& talk = talkTo(npc, 1);
    EXPECT_EQ(talk.txtContent->text, "我是白浅。");
    EXPECT_TRUE(talk.rightNameBK->active());
    EXPECT_EQ(talk.txtRightName->text, "白浅");
    EXPECT_EQ(talk.txtRightZongMenName->text, "北邙派");
    EXPECT_FALSE(talk.btnSkip->object().active());
    next(talk);
    // The -2 of the row isn't simply added: one of two values comes out, so the tip is compared
    // with the number the disciple really has.
    EXPECT_TRUE(npc->haogan == -10 || npc->haogan == -12) << npc->haogan;
    EXPECT_EQ(tip(), "白浅 对你的好感度 " + std::to_string(npc->haogan));
    EXPECT_EQ(talk.txtContent->text, "白浅看着你。");
    EXPECT_TRUE(talk.rightImage->object().active() && !talk.rightNameBK->active()) << "she is there, but doesn't speak";
    next(talk);
    EXPECT_EQ(game.lastNpcTalkSelectIndex, -1);
    EXPECT_EQ(ended, 1);
}

TEST_F(TalkTest, StoriesDecideWhichAnswersShow) {
    // All four lists run in parallel. The first answer needs story 77; the second needs nothing
    // (0) and records 77 when chosen.
    row({.id = 1, .desc = "问", .select = "旧事|告辞", .npcnextid = "2|2", .insertStroyID = "0|77", .npcNextneed = "77|0"});
    row({.id = 2, .desc = "答", .deletestoryid = "5", .saveToDB = 1});
    storyCtrl::insertStory(5);
    talkPanelNPC& talk = talkTo({}, 1);
    EXPECT_FALSE(talk.listSelectBtns[0]->object().active());
    talk.listSelectBtns[1]->tap();
    // No time passes after the tap, so arriving at row 2 is enough to store story 2 and to delete
    // story 5.
    EXPECT_TRUE(storyCtrl::hasCompleteStory(77));
    EXPECT_TRUE(storyCtrl::hasCompleteStory(2));
    EXPECT_FALSE(storyCtrl::hasCompleteStory(5));
    next(talk);
    // The same row again, but 77 is known now, and the first answer appears.
    talkPanelNPC& again = talkTo({}, 1);
    EXPECT_TRUE(again.listSelectBtns[0]->object().active());
}

TEST(TalkTimes, DayAndNight) {
    // Day runs from 5:00:00 to 16:59:59 and night from 17:00:00 to 4:59:59, except that midnight
    // to the second belongs to neither.
    struct Case { int hour, minute, second; bool day, night; };
    for (const Case& c : {Case{4, 59, 59, false, true}, Case{5, 0, 0, true, false}, Case{16, 59, 59, true, false},
                          Case{17, 0, 0, false, true}, Case{0, 0, 0, false, false}, Case{0, 0, 1, false, true}}) {
        const DateTime time = DateTime::of(2026, 1, 5, c.hour, c.minute, c.second);
        EXPECT_EQ(talkPanel::IsTimeBetween(time), c.day) << c.hour;
        EXPECT_EQ(talkPanel::IsTimeBetween2(time), c.night) << c.hour;
    }
}

// ---- Texts, buttons, frames ----------------------------------------------------------------------------------------------

// Every letter is one wide.
std::string broken(const std::string& content, float width, int DiffNum = 2) {
    std::vector<MeasuredLetter> letters;
    for (size_t at = 0; at < content.size();) {
        const size_t from = at;
        const char32_t code = text::next(content, at);
        // The views point into content, which outlives the list. A line end has no width, so it
        // doesn't fill its line.
        letters.push_back({std::string_view(content).substr(from, at - from), code, code == '\n' ? 0.f : 1.f});
    }
    return brokenLines(letters, width, DiffNum);
}

TEST(LineBreaks, KeepNumbersWhole) {
    struct Case { const char* text; const char* lines; };
    // A run of digits or closing marks isn't split. At width 4 a run that is one letter too long
    // stands out; with three too many it moves down whole, and closing marks take the letter
    // before them along.
    for (const Case& c : {Case{"攻击提高十二点", "攻击提高\n十二点"},
                          Case{"攻击高12点伤害", "攻击高12\n点伤害"},          // a short rest stands out
                          Case{"攻击高1250点", "攻击高\n1250\n点"},             // a long one takes its beginning along
                          Case{"攻击提高。好", "攻击提高。\n好"},
                          Case{"攻击提高）。！好", "攻击提\n高）。！\n好"},    // no line begins with a closing mark
                          Case{"攻击高12\n点伤害", "攻击高12\n点伤害"},        // the text's own end of line is enough
                          Case{"攻\n击提高了二", "攻\n击提高了\n二"},
                          Case{"提高\n1234。，！好", "提高\n1234。，！\n好"}})  // a run that begins a line takes nothing from the one before
        EXPECT_EQ(broken(c.text, 4), c.lines) << c.text;
}

TEST_F(WidgetsTest, NumbersInTheWorldStandByWholeUnits) {
    struct Case { MeshText::HorizontalAlignType align; const char* text; float cells; };
    // The start is a whole number of cells left of the origin: three centred letters begin at -1,
    // not at -1.5.
    for (const Case& c : {Case{MeshText::Left, "12", 0}, Case{MeshText::Center, "12", -1}, Case{MeshText::Right, "12", -2}, Case{MeshText::Center, "123", -1}}) {
        MeshText& number = Object::make("number").add<MeshText>();
        number.HAlignType = c.align;
        number.set(c.text);
        EXPECT_FLOAT_EQ(number.start(), c.cells) << c.text;
    }
}

TEST_F(WidgetsTest, AHeldButtonReportsUntilItIsLetGo) {
    ButtonPress& button = Object::make("press", canvas).add<ButtonPress>();
    setSize(button.object(), {100, 100});
    int held = 0, ended = 0;
    button.OnPress.listen(button, "count", [&] { ++held; });
    button.OnPressEnd.listen(button, "count", [&] { ++ended; });
    const auto press = [&](double seconds) {
        Pointer::settle();
        Pointer::press(0, Pointer::spotOf(button.object()));
        pass(seconds);
        Pointer::release(0);
        frame();
    };
    // Too short for OnPress, yet OnPressEnd comes all the same, so a listener can't expect the two
    // in pairs.
    press(0.1);
    EXPECT_EQ(held, 0);
    EXPECT_EQ(ended, 1);
    press(1);
    // One second has 50 frames of 0.02 s. About 40 reports leave room for the delay at the
    // beginning.
    EXPECT_NEAR(held, 40, 2);
    EXPECT_EQ(ended, 2);
}

TEST_F(WidgetsTest, FramesPlayOnceInALoopOrBackAndForth) {
    struct Case { XuLieZhen::LoopModle pattern; const char* shown; };
    for (const Case& c : {Case{XuLieZhen::NoLoop, "0122222222"}, Case{XuLieZhen::CommonLoop, "0121212121"}, Case{XuLieZhen::PingPang, "0122112211"}}) {
        Object& object = Object::make("frames", canvas);
        Image& image = object.add<Image>();
        XuLieZhen& player = object.add<XuLieZhen>();
        for (const char* name : {"tile_1", "tile_2", "tile_3"}) player.sprites.add(Picture(name));
        player.loopPattern = c.pattern;
        // Where a repeat starts: the loop goes back to picture 1 and picture 0 is seen once. Back
        // and forth shows each end twice, 0 1 2 2 1 1 2 2.
        player.LoopIndex = 1;
        std::string shown;
        for (int i = 0; i < 10; ++i) {
            frame();
            shown += std::to_string(player.sprites.indexOf(image.picture));
        }
        EXPECT_EQ(shown, c.shown);
    }
}

}  // namespace
