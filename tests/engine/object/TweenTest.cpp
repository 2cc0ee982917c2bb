/*
 * Checks tweens by running the loop in frames of a tenth of a second and comparing an object's
 * values at known moments. Each test gets a new `thing` in a cleared loop and an empty log. A
 * tween reads its start at its first update, then writes its value frame by frame until it ends as
 * Done or is Cut by a stop, a replacement, an error or the loss of its object. Its handle, its
 * `then` callbacks and tasks that wait on its Pending all learn of the end this way.
 */
#include "engine/object/Tween.h"
#include "engine/base/Log.h"
#include "engine/object/Loop.h"
#include "engine/object/Pool.h"
#include "engine/object/Task.h"
#include "engine/object/Time.h"
#include "engine/ui/Area.h"
#include <gtest/gtest.h>

namespace {

struct Tinted : Component {
    Colour tint;
};

struct TweenTest : testing::Test {
    TweenTest() {
        Log::clear();
        // The fixture is built anew for each test, so the static registers the finder just once in
        // the process. The finder gives null for an object without Tinted, which then has nothing
        // to fade.
        static const bool once = [] {
            Tweens::findAlpha([](Object& o) -> float* { Tinted* t = o.get<Tinted>(); return t ? &t->tint.a : nullptr; });
            return true;
        }();
        (void)once;
    }
    static void pass(float seconds) {  // in frames of a tenth of a second
        for (int i = int(std::lround(seconds * 10)); i > 0; --i) Loop::frame(0.1);
    }
    // The comma clears the loop before the new object is made. A reference has to be bound here
    // and can't wait for SetUp.
    Object& thing = (Loop::clear(), Object::make("thing"));
    float x() const { return thing.localPosition().x; }
    float y() const { return thing.localPosition().y; }
};

TEST(Ease, RunsFromNoneToAll) {
    const std::pair<Ease, float> middles[] = {
        {Ease::Linear, 0.5f}, {Ease::InQuad, 0.25f}, {Ease::OutQuad, 0.75f}, {Ease::InOutQuad, 0.5f},
        {Ease::InCubic, 0.125f}, {Ease::OutCubic, 0.875f}, {Ease::InQuint, 0.03125f}, {Ease::OutQuint, 0.96875f},
        {Ease::InSine, 0.29289f}, {Ease::OutSine, 0.70711f}, {Ease::InOutSine, 0.5f}, {Ease::InExpo, 0.03125f},
        {Ease::OutExpo, 0.96875f}, {Ease::InCirc, 0.13397f}, {Ease::OutCirc, 0.86603f}, {Ease::InBack, -0.0877f},
        {Ease::OutBack, 1.0877f},
    };
    for (const auto& [ease, middle] : middles) {
        SCOPED_TRACE(int(ease));
        // The ends are compared exactly, so that a finished tween stands on its target. In between
        // a value may leave the range: InBack is at -0.0877 halfway.
        EXPECT_EQ(eased(ease, 0), 0);
        EXPECT_NEAR(eased(ease, 0.5f), middle, 1e-4);
        EXPECT_EQ(eased(ease, 1), 1);
    }
}

TEST_F(TweenTest, StartsWhereTheTargetIsAtItsFirstUpdate) {
    int told = 0;
    const Tween tween = moveTo(thing, {10, 4}, 1).then([&] { ++told; }).then([&] { ++told; });
    thing.setPosition({2, 0});  // a pool places it after its own first lines
    pass(0.5f);
    // The way starts at 2, not at the 0 of the call: 2 + 8 * 0.75 = 8, where a start read too
    // early would give 7.5.
    EXPECT_NEAR(x(), 8, 1e-3);  // quadratic-out: three quarters of the way
    EXPECT_TRUE(tween.running());
    pass(0.5f);
    EXPECT_EQ(thing.position(), (Vec2{10, 4}));
    EXPECT_EQ(tween.pending().state(), Pending::State::Done);
    EXPECT_EQ(told, 2);
    thing.setPosition({});
    pass(0.2f);
    EXPECT_EQ(x(), 0);
}

TEST_F(TweenTest, OutlivesSwitchingOffButNotDestroyingNorANewTaking) {
    Object& root = Object::make("pool");
    Pool pool(root);
    const auto make = [] { return &Object::make("unit"); };
    bool told = false;
    const auto pull = [&](Object& target) { return moveTo(target, {10, 0}, 1).ease(Ease::Linear).then([&] { told = true; }); };

    thing.activate(false);
    pull(thing);
    pass(1);
    EXPECT_EQ(x(), 10);
    EXPECT_TRUE(std::exchange(told, false));

    Object* unit = pool.take("unit", {}, 0, make);
    const Tween pulled = pull(*unit);
    pass(0.5f);
    pool.giveBack(unit);
    // The pool has to hand out the same object again, or the tween of its former use couldn't
    // disturb its new place.
    ASSERT_EQ(pool.take("unit", {3, 3}, 0, make), unit);
    pass(1);
    EXPECT_EQ(unit->position(), (Vec2{3, 3}));
    EXPECT_EQ(pulled.pending().state(), Pending::State::Cut);

    const Tween lost = pull(*unit);
    unit->destroy();
    pass(1.1f);
    EXPECT_EQ(lost.pending().state(), Pending::State::Cut);
    EXPECT_FALSE(told);
}

TEST_F(TweenTest, ANewOneOfTheSameValueReplacesTheOld) {
    const Tween up = moveLocalTo(thing, {10, 10}, 1).ease(Ease::Linear);
    const Tween turning = turnBy(thing, 720, 1).ease(Ease::Linear);
    const Tween back = moveXTo(thing, 0, 0.5f).delay(0.5f);  // waits for half a second, then takes over x alone
    pass(0.5f);
    EXPECT_NEAR(x(), 5, 1e-3);
    pass(0.5f);
    // `up` has lost x to `back` at half time but still brings y to 10. The angle stays 720 and
    // isn't wrapped to 0.
    EXPECT_EQ(thing.localPosition(), (Vec2{0, 10}));
    EXPECT_EQ(thing.localAngle(), 720);

    const Tween first = scaleTo(thing, {3, 3}, 1), second = scaleTo(thing, {2, 2}, 1);
    pass(1);
    EXPECT_EQ(first.pending().state(), Pending::State::Cut);
    EXPECT_EQ(thing.localScale(), (Vec2{2, 2}));

    // A bar that is sent to its value anew each frame still gets there.
    float bar = 0;
    for (int i = 0; i < 100; ++i) {
        // Each round replaces the tween after a single frame, so a new one has to advance in its
        // very first update. Were each to cover just a tenth of what is left, 0.9^100 would leave
        // about 0.00003.
        numberTo(thing, "bar", [&] { return bar; }, 1, 1, [&](float value) { bar = value; });
        pass(0.1f);
    }
    EXPECT_GT(bar, 0.99f);
}

TEST_F(TweenTest, RealTimeGoesOnWhileTheGameStands) {
    const Tween scaled = moveXTo(thing, 1, 0.3f);
    const Tween real = moveYTo(thing, 1, 0.3f).realTime();
    Time::setScale(0);
    pass(0.5f);
    EXPECT_EQ(x(), 0);
    EXPECT_EQ(y(), 1);
    Time::setScale(1);
    pass(0.3f);
    EXPECT_EQ(x(), 1);
    EXPECT_FALSE(scaled.running() || real.running());
}

TEST_F(TweenTest, Passes) {
    struct Case {
        int count;
        bool back;
        float after, at;
        bool running;
    };
    // The count is of passes, -1 for no end, and `back` makes every second one run backwards:
    // after 1.2 s the second pass is at 10 - 2 = 8, without `back` at 2. At 50.3 s fifty passes
    // are over, so the next one goes forward and is at 3.
    for (const Case& c : {Case{2, true, 1.2f, 8, true}, {2, true, 2, 0, false}, {3, true, 3, 10, false},
                          {3, false, 1.2f, 2, true}, {3, false, 3, 10, false}, {-1, true, 50.3f, 3, true}}) {
        SCOPED_TRACE(testing::Message() << c.count << " " << c.after);
        thing.setLocalPosition({});
        Tween tween = moveXTo(thing, 10, 1).ease(Ease::Linear).loops(c.count, c.back);
        pass(c.after);
        EXPECT_NEAR(x(), c.at, 0.01);
        EXPECT_EQ(tween.running(), c.running);
        // A tween that is still running would otherwise go on moving the thing in the next case.
        tween.stop();
    }
}

TEST_F(TweenTest, StopsWhereItIsOrAtItsEnd) {
    int told = 0;
    for (const bool complete : {false, true}) {
        thing.setLocalPosition({});
        Tween tween = moveXTo(thing, 10, 1).ease(Ease::Linear).then([&] { ++told; });
        pass(0.5f);
        tween.stop(complete);
        tween.stop(true);  // a second stop does nothing
        EXPECT_NEAR(x(), complete ? 10 : 5, 1e-3);
        // A plain stop doesn't call `then`, a completing one does, so the count is 0 after the
        // first round and 1 after the second.
        EXPECT_EQ(told, complete);
    }
    moveXTo(thing, 20, 1).then([&] { ++told; });
    scaleTo(thing, {5, 5}, 1);
    stopTweens(thing, true);  // also what has not begun
    EXPECT_EQ(x(), 20);
    EXPECT_EQ(thing.localScale(), (Vec2{5, 5}));
    EXPECT_EQ(told, 2);

    // A handle of one that has ended doesn't touch the tween that came after it.
    Tween old = moveXTo(thing, 0, 0.1f);
    pass(0.2f);
    const Tween next = moveXTo(thing, 7, 0.5f);
    old.stop();
    pass(0.5f);
    EXPECT_EQ(x(), 7);
}

TEST_F(TweenTest, TurnsTheShortestWayAndJumpsInArcs) {
    thing.setLocalAngle(350);
    turnTo(thing, 20, 1).ease(Ease::Linear);
    jumpTo(thing, {4, 2}, 3, 2, 1).ease(Ease::Linear);
    pass(0.5f);
    // The short way from 350 to 20 is 30 degrees up, so the angle runs on to 380 and is at 365
    // halfway.
    EXPECT_NEAR(thing.localAngle(), 365, 1e-3);
    EXPECT_NEAR(y(), 1, 1e-3);  // between two jumps
    pass(0.2f);
    // At 0.7 s the straight line is at 2 * 0.7 = 1.4, and the second jump is 0.4 through its arc:
    // 4 * 0.4 * 0.6 = 0.96 of the height 3.
    EXPECT_NEAR(y(), 1.4 + 3 * 0.96, 1e-3);
    pass(0.3f);
    EXPECT_EQ(thing.position(), (Vec2{4, 2}));
    EXPECT_NEAR(thing.localAngle(), 380, 1e-3);
    jumpTo(thing, {0, 0}, 3, 1, 1);
    moveYTo(thing, 5, 0.5f);    // takes the height from the jump
    pass(0.8f);
    EXPECT_NEAR(y(), 5, 1e-3);
}

TEST_F(TweenTest, ShakesLeaveNothingBehind) {
    moveLocalTo(thing, {10, 0}, 1).ease(Ease::Linear);
    shakePosition(thing, 2, 0.5f);
    shakePosition(thing, 1.5f, 0.5f);  // replaces the first
    shakeScale(thing, 1, 0.3f).then([this] { punchScale(thing, {0.8f, 0.8f}, 0.5f, 10, 0.5f); });
    float most = 0, widest = 0, narrowest = 9;
    for (int i = 1; i <= 20; ++i) {
        pass(0.1f);
        // What is left after taking away the straight move, which goes one unit per frame up to
        // 10. Two shakes of strength 0.5 added together could pass the bound below, so it also
        // shows that the second replaced the first.
        const Vec2 away = thing.localPosition() - Vec2{std::min(10.f, float(i)), 0};
        EXPECT_LE(away.length(), 0.501f);
        most = std::max(most, away.length());
        // The shake of the scale lasts ten frames, so from the twelfth on it is the punch that is
        // measured.
        if (i > 11) widest = std::max(widest, thing.localScale().x), narrowest = std::min(narrowest, thing.localScale().x);
    }
    EXPECT_GT(most, 0.1f);
    EXPECT_GT(widest, 1.2f);
    EXPECT_LT(narrowest, 0.95f);
    EXPECT_NEAR(x(), 10, 1e-4);
    EXPECT_NEAR(y(), 0, 1e-4);
    EXPECT_NEAR(thing.localScale().x, 1, 1e-4);

    Tween cut = shakePosition(thing, 1, Vec2{5, 0});
    pass(0.3f);
    EXPECT_NE(x(), 10);
    EXPECT_NEAR(y(), 0, 1e-4);  // sideways only
    // Unlike a move, which stays where it is stopped, a shake takes its offset back.
    cut.stop();
    EXPECT_NEAR(x(), 10, 1e-4);

    moveXTo(thing, 20, 1);             // one way, while it is shaken the other
    shakePosition(thing, 0.5f, Vec2{0, 5});
    pass(1);
    EXPECT_NEAR(x(), 20, 1e-4);
    EXPECT_NEAR(y(), 0, 1e-4);
}

TEST_F(TweenTest, FadesAndMovesOnACanvas) {
    Tinted& tinted = thing.add<Tinted>();
    tinted.tint = {0, 0, 1, 1};
    fadeTo(thing, 0, 0.2f);
    pass(0.2f);
    EXPECT_EQ(tinted.tint, (Colour{0, 0, 1, 0}));

    thing.area = std::make_unique<Area>();
    moveLocalTo(thing, {-360, 20}, 0.2f);
    pass(0.2f);
    EXPECT_EQ(thing.area->position, (Vec2{-360, 20}));

    // Nothing to fade: it takes its time and tells its end all the same.
    Object& bare = Object::make("bare");
    bool told = false;
    fadeTo(bare, 0, 0.2f).then([&] { told = true; });
    pass(0.3f);
    EXPECT_TRUE(told);
}

TEST_F(TweenTest, AnErrorEndsOnlyItsOwnTween) {
    // The setter throws, which has to cut this tween and log one error while the other tween goes
    // on.
    const Tween broken = numberTo(thing, "bad", [] { return 0.f; }, 1, 1, [](float) { throw Failure("no such bar"); });
    const Tween sound = moveXTo(thing, 1, 0.2f);
    pass(0.3f);
    EXPECT_EQ(broken.pending().state(), Pending::State::Cut);
    EXPECT_EQ(x(), 1);
    EXPECT_EQ(Log::errors(), 1);
}

TEST_F(TweenTest, TasksWaitForThem) {
    struct Waiter : Component {
        std::string heard;
        // Takes the handle by value, so that the coroutine keeps its own copy after the caller's
        // temporary is gone.
        Task watch(Tween tween) {
            const bool done = co_await tween.pending();
            heard += done ? "done " : "cut ";
        }
    };
    Waiter& waiter = thing.add<Waiter>();
    Tween stopped = moveXTo(thing, 1, 5);
    waiter.watch(moveYTo(thing, 1, 0.2f));
    waiter.watch(stopped);
    pass(0.3f);
    EXPECT_EQ(waiter.heard, "done ");
    stopped.stop();
    pass(0.1f);
    EXPECT_EQ(waiter.heard, "done cut ");
}

}  // namespace
