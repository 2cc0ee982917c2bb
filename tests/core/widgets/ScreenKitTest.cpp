/*
 * Checks the shared parts of the screens, mostly by touching them as a player would. open() makes
 * a screen from template text, tap() presses and releases a control through Pointer, and step and
 * pass let frames and time go by. The tests then compare what the callbacks were told with what
 * the screen shows, from lists, tabs, amounts and countdowns to windows that wait for each other.
 */
#include "core/widgets/ScreenKit.h"
#include "engine/base/Clock.h"
#include "engine/object/Scene.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "engine/ui/Pointer.h"
#include "support/HubFixture.h"
#include <numeric>

namespace {

struct ScreenKitTest : HubFixture {
    // lines goes on directly behind the name, so it may start with like=, with a component or with
    // a new line for the first child.
    static Object& open(const std::string& lines) {
        Templates::addText("trial " + lines, "test");
        Object& screen = *openScreen("trial");
        pass(0.3);
        return screen;
    }
    static void tap(const Object& control) {
        Pointer::settle();
        Pointer::press(0, Pointer::spotOf(control));
        step();
        Pointer::release(0);
        step(2);
    }
    static void tap(const Object& root, std::string_view name) { tap(nodeBelow(root, name)); }
    static List<int> numbers(int count) {
        List<int> all(size_t(count), 0);
        std::iota(all.begin(), all.end(), 1);
        return all;
    }
};

TEST_F(ScreenKitTest, ALongListHasOnlyTheCellsInSightAndKeepsItsChoice) {
    Object& screen = open("like=listFrame");
    ListView& list = partOf<ListView>(screen, "list");
    int told = 0;
    const auto fill = [&](int count) {
        list.fill<itemRander>(numbers(count), [](itemRander& tile, int n) { tile.init(1, n); }, [&](int n) { told = n; });
        step();
    };
    fill(300);
    // Nobody has tapped yet: filling chooses the first entry and tells it.
    EXPECT_EQ(told, 1);
    EXPECT_LT(list.cells->childCount(), 60);
    tap(*list.cellAt(9));
    EXPECT_EQ(told, 10);
    EXPECT_EQ(list.ring->position(), list.cellAt(9)->position());

    // Choosing scrolls there as well, so place 9 loses its cell and cellAt gives null for it.
    list.choose(299);
    step();
    EXPECT_FALSE(list.cellAt(9));
    EXPECT_LT(list.cells->childCount(), 60);
    tap(*list.cellAt(297));
    EXPECT_EQ(told, 298);
    fill(299);                                         // the list stays where it was
    EXPECT_EQ(list.cellAt(297)->need<itemRander>().num, 298);
    // The choice was at place 297, which no longer exists, so it falls back to the last entry, 3.
    // The list must scroll back, too, or the first cell couldn't be tapped.
    fill(3);
    EXPECT_EQ(told, 3);
    EXPECT_EQ(Pointer::refusal(list.cellAt(0)->need<Button>()), "");
    EXPECT_FALSE(list.emptyNote->shown());
    fill(0);
    EXPECT_EQ(list.chosen(), -1);
    EXPECT_TRUE(list.emptyNote->shown());
}

TEST_F(ScreenKitTest, TabsShowTheirPagesUnlessLocked) {
    Object& screen = open("like=sheetFrame\n  panel\n    tabs : TabBar names=a;b;c pages=one;two;three\n    one\n    two\n    three");
    TabBar& tabs = partOf<TabBar>(screen, "tabs");
    List<int> told;
    tabs.onChosen([&](int tab) { told.add(tab); });
    tabs.lockedBy(2, [] { return "未到时候"; });
    // Four taps but one call: the first tab is open from the start, a second tap on the same tab
    // tells nothing, and place 2, the third tab, is locked.
    for (const char* name : {"tab1", "tab2", "tab2", "tab3"}) tap(screen, name);
    EXPECT_EQ(told, List<int>{1});
    EXPECT_EQ(tip(), "未到时候");
    for (const std::string page : {"one", "two", "three"}) EXPECT_EQ(nodeBelow(screen, page).shown(), page == "two") << page;
}

TEST_F(ScreenKitTest, AnAmountIsBoughtOnlyAsFarAsItCanBePaid) {
    Object& screen = open("like=dialogFrame\n  panel\n    amount like=amountPicker\n    buttons\n      buy like=costButton");
    AmountPicker& amount = partOf<AmountPicker>(screen, "amount");
    const Cost each(Currency::Copper, 300);
    int bought = 0;
    game.money = 1000;
    amount.upTo([&] { return Wallet::timesPayable(each, 99); });
    partOf<CostButton>(screen, "buy").costs([&] { return each * amount.value(); }).onPaid([&] { ++bought; });
    // 1000 pays for three at 300 each, so the amount stops at 3, and it doesn't go below 1 either.
    for (const auto& [button, value] : {std::pair{"btnLess", 1}, {"btnMore", 2}, {"btnMost", 3}, {"btnMore", 3}}) {
        tap(screen, button);
        EXPECT_EQ(amount.value(), value) << button;
    }
    // The first costs 900 and leaves 100; the second can't be paid and gives only the tip.
    tap(screen, "buy");
    tap(screen, "buy");
    EXPECT_EQ(bought, 1);
    EXPECT_EQ(game.money, 100);
    EXPECT_EQ(tip(), "铜钱不足");
}

TEST_F(ScreenKitTest, AnAmountStaysWhereAHeldButtonIsLetGo) {
    AmountPicker& amount = partOf<AmountPicker>(open("like=dialogFrame\n  panel\n    amount like=amountPicker"), "amount");
    amount.upTo([] { return 99; });
    Pointer::settle();
    Pointer::press(0, Pointer::spotOf(amount.btnMore->object()));
    pass(1);
    const int reached = amount.value();
    EXPECT_GT(reached, 3);
    Pointer::release(0);
    step(2);
    EXPECT_EQ(amount.value(), reached);
    tap(amount.btnMore->object());
    EXPECT_EQ(amount.value(), reached + 1);
}

TEST_F(ScreenKitTest, ACountdownTellsTheTimeLeftAndItsEndOnce) {
    Countdown& text = partOf<Countdown>(open("\n  left : Countdown pattern=in{} over=done"), "left");
    double end = 0;
    int ended = 0;
    // The end is a function that is asked again, so changing the variable is enough to move it.
    text.endsAt([&] { return end; }).onOver([&] { ++ended; });
    for (const auto& [seconds, words] : {std::pair{-5, "done"}, {183845, "in2天03:04:05"}, {3600, "in01:00:00"}, {2, "in00:02"}}) {
        end = Clock::utcNow() + seconds * 1000.0;
        step();
        EXPECT_EQ(text.text, words);
    }
    // The end at -5 seconds was already past when it was first seen, and such an end isn't
    // reported.
    EXPECT_EQ(ended, 0);
    pass(3);
    EXPECT_EQ(ended, 1);

    text.endsAt(Countdown::nextDay);                   // its end moves on at midnight, 16:00 UTC
    EXPECT_EQ(Countdown::nextDay(), 1767225600000 + 16 * 3600'000.0);
    // The countdown has to see this end before the clock jumps to it, because from then on nextDay
    // gives the midnight after.
    step();
    Clock::set(Countdown::nextDay());
    step(2);
    EXPECT_EQ(ended, 2);
}

TEST_F(ScreenKitTest, WindowsTakeTurns) {
    Object& screen = open("like=dialogFrame");
    List<int> opened;
    // The message opened here holds back the second window until it is closed.
    inTurn([&] { opened.add(1), showMessage("first"); });
    inTurn([&] { opened.add(2); });
    pass(1);
    EXPECT_TRUE(opened.empty());
    tap(screen, "btnClose");
    pass(1);
    EXPECT_EQ(opened, List<int>{1});
    tap(*Object::findInScene("Canvas/MessagePanel"), "btnOK");
    EXPECT_EQ(opened, (List<int>{1, 2}));
}

TEST_F(ScreenKitTest, AWindowIsNotLostWithTheSceneThatIsBeingLeft) {
    int opened = 0;
    Scene::open("Stage");
    // Called while the scene is changing: it waits for the new one and then opens once.
    inTurn([&] { ++opened; });
    EXPECT_EQ(opened, 0);
    pass(3);
    EXPECT_EQ(opened, 1);
}

TEST_F(ScreenKitTest, ARevealCanBeSkippedButNotMissedAlsoWhileTheGameStandsStill) {
    Time::setScale(0);
    int closed = 0, again = 0;
    showReveal({.tiles = tilesOf("1:3000,2:5"), .againLabel = "again", .again = [&] { ++again; }, .closed = [&] { ++closed; }});
    showReveal({.numbers = {{"attack", 1, 5'000'000'001}}, .closed = [&] { ++closed; }});
    step();
    Object& panel = *Object::findInScene("Canvas/RevealPanel");
    tap(panel, "btnAgain");                            // the button isn't there yet: this only ends the unfolding
    EXPECT_EQ(closed + again, 0);
    EXPECT_EQ(partOf<Text>(panel, "txtNum").text, "x3000");
    tap(panel, "btnAgain");                            // still too early: the player shall see what came
    EXPECT_EQ(closed + again, 0);
    pass(0.5);
    // Again closes the first reveal as well, so this one tap calls both functions, which makes 2,
    // and the second reveal takes over the panel.
    tap(panel, "btnAgain");
    EXPECT_EQ(closed + again, 2);
    pass(3);
    EXPECT_EQ(partOf<BeforeAfter>(panel, "numbers/cell1").txtAfter->line(0), "50亿");
    tap(panel, "btnClose");
    EXPECT_EQ(closed, 2);
    EXPECT_FALSE(panel.shown());
    showReveal({.caption = "words take longer to read", .tiles = tilesOf("1:1"), .closed = [&] { ++closed; }});
    step();
    // left is the number of closings expected after each tap. The first tap ends the unfolding,
    // the second, at 0.9 seconds, is too early for a caption, and the third, at 1.8, closes.
    // Without a caption 0.5 seconds were enough.
    for (const int left : {2, 2, 3}) {                 // taps of somebody who is in a hurry
        partOf<Button>(panel, "btnSkip").tap();        // a tap beside the words, which take none themselves
        EXPECT_EQ(closed, left);
        pass(0.9);
    }
    // The scale is global, so it must not stay at 0 for the tests that follow.
    Time::setScale(1);
}

struct CountsMaking : Component {
    int times = 0;
    void made() override { ++times; }
};
// Adds a child during its own made(), while the screen is still being made. The child must then be
// made neither twice nor not at all.
struct AddsACell : Component {
    void made() override { addCell("counted", object()); }
};
const Registered<CountsMaking> countsEntry("CountsMaking");
const Registered<AddsACell> addsEntry("AddsACell");

TEST_F(ScreenKitTest, ACellAddedWhileItsScreenIsMadeIsMadeOnce) {
    Templates::addText("counted : CountsMaking", "test");
    EXPECT_EQ(partOf<CountsMaking>(open(": AddsACell"), "counted").times, 1);
}

}  // namespace
