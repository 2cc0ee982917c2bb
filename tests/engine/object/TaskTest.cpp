/*
 * Drives the loop by hand to check coroutine tasks, named timers and fixed steps. Tasks append
 * words to the shared string `told`, and the tests compare it after a counted number of frames, so
 * one text shows both what ran and in which order. SetUp clears the loop before it makes a new
 * Caster. Calling a task runs its first part at once; what follows a wait needs Loop::frame.
 */
#include "engine/base/Log.h"
#include "engine/object/Loop.h"
#include "engine/object/Task.h"
#include "engine/object/Time.h"
#include <gtest/gtest.h>

namespace {

std::string told;

struct Caster : Component {
    Pending blow = Pending::open();

    Task cast() {
        told += "begin ";
        co_await seconds(0.1f);
        told += "strike ";
        told += co_await blow ? "hit " : "cut ";
    }
    Task outer() {
        told += co_await cast() ? "done " : "short ";
    }
    Task leaves() {
        object().activate(false);
        // Still runs, because switching the object off can't unwind a coroutine in the middle of
        // its first part; the task ends at the co_await below.
        told += "stillHere ";
        co_await nextFrame();
        told += "never ";
    }
    Task breaks() {
        co_await nextFrame();
        throw Failure("a broken task of this test");
    }
};

struct TaskTest : testing::Test {
    Caster* caster = nullptr;
    void SetUp() override {
        Loop::clear();
        told.clear();
        caster = &Object::make("caster").add<Caster>();
    }
    void run(int frames) {
        // One step of 0.02 s per frame, so the 0.1 s wait in cast is over after five frames, not
        // four.
        for (int i = 0; i < frames; ++i) Loop::frame(Time::kStep);
    }
};

TEST_F(TaskTest, TheFirstPartRunsInsideTheCallAndTheRestAfterItsWaits) {
    caster->outer();
    EXPECT_EQ(told, "begin ");
    run(4);
    EXPECT_EQ(told, "begin ");
    run(1);
    EXPECT_EQ(told, "begin strike ");
    caster->blow.finish();
    EXPECT_EQ(told, "begin strike ");  // never inside the call that ended it
    run(1);
    EXPECT_EQ(told, "begin strike hit done ");
}

// The wait on `blow` is what gets cut: cast still runs on to its own end, so outer gets true and
// adds "done ".
TEST_F(TaskTest, WhatIsCutShortAnswersFalse) {
    caster->outer();
    run(5);
    caster->blow.cut();
    run(1);
    EXPECT_EQ(told, "begin strike cut done ");
}

TEST_F(TaskTest, ATaskEndsWithItsOwnersObject) {
    const Task cast = caster->cast();
    caster->object().activate(false);
    caster->object().activate(true);
    run(20);
    EXPECT_EQ(told, "begin ");
    EXPECT_FALSE(cast.running());

    told.clear();
    caster->leaves();
    run(3);
    EXPECT_EQ(told, "stillHere ");

    told.clear();
    caster->cast();  // of a hidden object: never begins
    run(3);
    EXPECT_EQ(told, "");
}

TEST_F(TaskTest, AnErrorEndsOnlyTheTask) {
    const int before = Log::errors();
    const Task broken = caster->breaks();
    caster->cast();
    run(6);
    EXPECT_FALSE(broken.running());
    EXPECT_EQ(broken.pending().state(), Pending::State::Cut);
    EXPECT_EQ(told, "begin strike ");
    EXPECT_EQ(Log::errors(), before + 1);
}

TEST_F(TaskTest, ALambdaMayCaptureWhenItIsRun) {
    auto text = std::make_shared<std::string>("kept ");
    ::run(*caster, [text](Component&) -> Task {
        co_await nextFrame();
        told += *text;
    });
    // Gives up the test's own share, so the text lives on through the lambda's capture alone. The
    // lambda was a temporary of the call above, so ::run must keep it as long as the task.
    text.reset();
    run(3);
    EXPECT_EQ(told, "kept ");
}

TEST_F(TaskTest, WhatALambdaCapturedOutlivesItsTaskAlsoWhenThatIsCutShortInItsFirstPart) {
    struct AtEnd {
        std::weak_ptr<int> captured;
        // Runs when the coroutine's locals are destroyed and tells whether the lambda's number is
        // still alive then; a lambda freed before its coroutine would give "lost ".
        ~AtEnd() { told += captured.expired() ? "lost " : "kept "; }
    };
    ::run(*caster, [number = std::make_shared<int>(1)](Component& owner) -> Task {
        const AtEnd atEnd{number};
        owner.object().activate(false);
        co_await nextFrame();
    });
    run(1);
    EXPECT_EQ(told, "kept ");
}

TEST_F(TaskTest, PausedTimeStopsScaledWaitsOnly) {
    ::run(*caster, [](Component&) -> Task { co_await seconds(0.1f); told += "scaled "; });
    ::run(*caster, [](Component&) -> Task { co_await realSeconds(0.1f); told += "real "; });
    ::run(*caster, [](Component&) -> Task { co_await endOfFrame(); told += "end "; });
    Time::setScale(0);
    run(10);
    EXPECT_EQ(told, "end real ");
    Time::setScale(2);
    run(3);
    EXPECT_EQ(told, "end real scaled ");
}

TEST_F(TaskTest, RepeatingTimersFireAsOftenAsFitsAndEndWithTheObject) {
    int ticks = 0;
    caster->repeat("fast", 0, 0.001f, [&] { ++ticks; });  // never closer than a step
    Loop::frame(0.1);
    // One call for the zero delay and one for each of the five steps in 0.1 s. The next frame adds
    // five more and a single 100 from the timer that cancels itself: 6 + 5 + 100 = 111.
    EXPECT_EQ(ticks, 6);
    caster->repeat("self", 0, 0.02f, [&] { caster->cancel("self"); ticks += 100; });
    Loop::frame(0.1);
    EXPECT_EQ(ticks, 111);
    caster->object().activate(false);
    caster->object().activate(true);
    run(5);
    EXPECT_EQ(ticks, 111);
}

TEST_F(TaskTest, ALoopOfScaledWaitsGoesRoundEquallyOftenAtAnyFrameRateAndSpeed) {
    for (const int rate : {30, 60, 144})
        for (const int speed : {1, 2}) {
            // Clears the loop by hand between rounds, as the former task holds a reference to the
            // former `rounds`, which is gone.
            SetUp();
            int rounds = 0;
            ::run(*caster, [&](Component&) -> Task {
                for (;; ++rounds) co_await seconds(0.03f);  // two steps
            });
            Time::setScale(float(speed));
            // Covers 2 s of scaled time: 60 frames at rate 30 and speed 1, 30 at speed 2. A wait
            // of 0.03 s takes two steps of 0.02 s, so 2 / 0.04 gives 50 rounds. The extra
            // microsecond keeps rounding from losing the last step.
            for (int i = 0; i < 2 * rate / speed; ++i) Loop::frame(1.0 / rate + 1e-6);
            EXPECT_EQ(rounds, 50) << rate << " frames a second at speed " << speed;
        }
}

struct Steps : Component {
    int count = 0;
    void step() override {
        if (++count == 3) Time::setScale(0);
    }
};

TEST_F(TaskTest, StepsFollowTheScaleAndStopWithIt) {
    Steps& steps = Object::make("steps").add<Steps>();
    const double before = Time::now();
    Loop::frame(0.1);  // the third step stops the time
    EXPECT_EQ(steps.count, 3);
    EXPECT_NEAR(Time::now() - before, 0.06, 1e-6);
    run(5);
    EXPECT_EQ(steps.count, 3);
    Time::setScale(1);
    Loop::frame(5);  // a long hang counts only as many steps as a frame may have
    EXPECT_EQ(steps.count, 3 + Time::kMostSteps);
    EXPECT_NEAR(Time::now() - before, 0.06 + 0.02 * Time::kMostSteps, 1e-6);
}

}  // namespace
