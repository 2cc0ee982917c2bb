/*
 * Plays a guide over a small panel with two buttons and taps on it through the pointer, as a
 * player would. The fixture builds the panel and notes which button was reached; the tests follow
 * the guide from button to button, the shrinking of its hole and what happens to messages once it
 * is gone. A test of the object pool stands at the end and needs none of this.
 */
#include "core/Guide.h"
#include "support/CoreTest.h"
#include "core/MessageCenter.h"
#include "engine/ui/Pointer.h"

namespace {

struct GuideTest : CoreTest {
    std::string tapped;
    Guide* guide = nullptr;

    void SetUp() override {
        CoreTest::SetUp();
        // The pointer is shared by the tests, so what an earlier one left of it is dropped before
        // the panel is made.
        Pointer::clear();
        Templates::addText(
            "panel size=1600,720 : Canvas\n"
            "  a at=-300,0 size=60,80 : Button\n"
            "  b at=300,0 size=200,200 : Button\n"
            "  mask anchor=stretch : Guide targets=a;b : EventPermeate\n", "test");
        Object* panel = Templates::make("panel");
        Templates::wake(*panel, nullptr, {});
        // Each button adds its letter to tapped, so the string shows which taps got through the
        // mask and in which order.
        for (const char* name : {"a", "b"}) panel->find(name)->need<Button>().onTap([this, name] { tapped += name; });
        guide = panel->find("mask")->get<Guide>();
        pass(0.02);
    }
    static void tap(Vec2 at) {
        Pointer::settle();
        // Turns a place on the panel, counted from its centre with y upwards, into screen pixels
        // counted from the top left corner: (-300, 0) becomes (500, 360). Time passes after the
        // press and again after the release, so that they don't fall into the same frame.
        Pointer::press(0, {800 + at.x, 360 - at.y});
        pass(0.02);
        Pointer::release(0);
        pass(0.02);
    }
};

TEST_F(GuideTest, OnlyTheSpotlitControlCanBePressedAndLeadsToTheNext) {
    guide->startGuide();
    // b isn't lit yet, so this tap reaches nothing and the guide stays at its first target.
    tap({300, 0});
    EXPECT_EQ(tapped, "");
    EXPECT_EQ(guide->index, 0);
    tap({-300, 0});
    EXPECT_EQ(tapped, "a");
    EXPECT_EQ(guide->index, 1);
    tap({-300, 0});
    tap({300, 0});
    tap({300, 0});                     // after the last button nothing follows: it stays lit
    EXPECT_EQ(tapped, "abb");
    EXPECT_EQ(guide->index, 1);
}

TEST_F(GuideTest, TheHoleShrinksFromTheScreensSizeOntoTheControl) {
    guide->startGuide();
    // The hole starts large enough to reach the farthest corner. Button a lies 300 left of the
    // centre, so that corner is 800 + 300 = 1100 away across and 360 up or down.
    EXPECT_NEAR(guide->radius(), std::hypot(1100, 360), 0.1);
    pass(0.3);
    const float half = guide->radius();
    EXPECT_GT(half, 300);
    EXPECT_LT(half, 700);
    pass(2);
    EXPECT_NEAR(guide->radius(), 50, 0.5);             // half the diagonal of 60 x 80
}

TEST_F(GuideTest, AGuideThatIsGoneHearsNothingMore) {
    int heard = 0;
    // The listener belongs to the game manager, not to the guide, and so must outlive it. It
    // counts values: the message with two of them makes 2, and message 99 isn't its own.
    MessageCenter::Instance().AddListerner(1, *GameManager::instance, [&](const MessageCenter::Values& values) { heard += int(values.size()); });
    guide->object().destroy();
    MessageCenter::Instance().Brocast(1, {1, std::string("two")});
    MessageCenter::Instance().Brocast(99);
    EXPECT_EQ(heard, 2);
}

TEST(ObjectPool, HandsOutTheRecordStoredLastAsItWasLeft) {
    struct Buff { int id = 0; };
    int made = 0;
    ObjectPool<Buff> pool(4, {}, [&](Buff&) { ++made; });
    Buff *a = pool.New(), *b = pool.New();
    a->id = 7;
    // a is stored after b and so comes out first, with its id still 7. Both later calls of New()
    // are served from the store, which is why made stays at 2.
    pool.Store(b);
    pool.Store(a);
    EXPECT_EQ(pool.New()->id, 7);
    EXPECT_EQ(pool.New(), b);
    EXPECT_EQ(made, 2);
}

}  // namespace
