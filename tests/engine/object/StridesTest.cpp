/*
 * Tests that things are drawn between their last two steps while the rules go on seeing whole
 * ones. Runner moves its object by stride in a step. While a Strides::Drawn lives, position and
 * scale read as drawn; once it is gone, the same calls give the stepped values again.
 */
#include "engine/object/Loop.h"
#include "engine/object/Pool.h"
#include "engine/object/Strides.h"
#include "engine/object/Time.h"
#include <gtest/gtest.h>

namespace {

struct Runner : Component {
    float stride = 1;
    void step() override { object().setPosition(object().position() + Vec2{stride, 0}); }
};

struct StridesTest : testing::Test {
    void SetUp() override {
        Loop::clear();
        object = Object::make("runner");
        runner = object->add<Runner>();
        Loop::frame(Time::kStep * 2);
    }
    float drawnAt(const Object& one) {
        const Strides::Drawn drawn;
        return one.position().x;
    }
    Ref<Object> object;
    Ref<Runner> runner;
};

TEST_F(StridesTest, WhatIsDrawnLiesBetweenTheLastTwoSteps) {
    Object& hat = Object::make("hat", object.get());
    hat.setLocalPosition({0.5f, 0});
    Loop::frame(Time::kStep);
    const float before = drawnAt(*object);
    for (int i = 1; i <= 12; ++i) {
        // Frames of three quarters of a step do not line up with the steps, yet the drawn place
        // must advance by 0.75 each time: 3 after four frames.
        Loop::frame(Time::kStep * 0.75);
        EXPECT_NEAR(drawnAt(*object), before + 0.75f * float(i), 1e-3);
        EXPECT_NEAR(drawnAt(hat), drawnAt(*object) + 0.5f, 1e-3);
        EXPECT_EQ(object->position().x, std::round(object->position().x));  // the rules see whole steps
    }
}

TEST_F(StridesTest, WhatGrowsInStepsIsDrawnGrowingEvenlyAndTurnsRoundAtOnce) {
    struct Grower : Component {
        void step() override { object().setLocalScale(object().localScale().x + 0.1f); }
    };
    const auto drawnSize = [&] {
        const Strides::Drawn drawn;
        return object->localScale().x;
    };
    Grower& grower = object->add<Grower>();
    Loop::frame(Time::kStep * 2);
    const float before = drawnSize();
    for (int i = 1; i <= 8; ++i) {
        Loop::frame(Time::kStep * 0.75);
        EXPECT_NEAR(drawnSize(), before + 0.075f * float(i), 1e-3);
    }
    grower.enable(false);
    // With the growing stopped, a change of sign shows at once instead of shrinking through zero.
    object->setLocalScale(-1);
    EXPECT_EQ(drawnSize(), -1);
}

TEST_F(StridesTest, WhatLeaptWasPlacedOrJustAppearedIsDrawnWhereItIs) {
    runner->stride = 50;
    Loop::frame(Time::kStep);
    // 50 in one step counts as a leap, so nothing is drawn in between.
    EXPECT_EQ(drawnAt(*object), object->position().x);

    runner->stride = 1;
    Loop::frame(Time::kStep);
    // Shows that the drawn place does lag at this stride, so the equality after placing means
    // something.
    EXPECT_NE(drawnAt(*object), object->position().x);
    object->activate(false);
    object->setPosition({7, 0});
    object->activate(true);
    EXPECT_EQ(drawnAt(*object), 7);
}

TEST_F(StridesTest, WhatFollowsFromFrameToFrameIsDrawnAsFarBehind) {
    Object& bar = Object::make("bar");
    for (int i = 0; i < 8; ++i) {
        Loop::frame(Time::kStep * 0.4);
        // Called after the frame, it puts bar at the stepped place, yet bar must be drawn with the
        // same lag as its target.
        Strides::follow(bar, *object, {0, 1});
        EXPECT_EQ(bar.position().x, object->position().x);
        EXPECT_NEAR(drawnAt(bar), drawnAt(*object), 1e-4);
    }
}

TEST_F(StridesTest, WhatIsDestroyedIsForgotten) {
    Loop::frame(Time::kStep);
    object->destroy();
    Loop::frame(Time::kStep * 0.1);
    // Nothing to compare: drawing after the destruction just has to work without the object.
    const Strides::Drawn drawn;
}

}  // namespace
