/*
 * Plans ways on a grid with cells of 0.5 around rectangular obstacles, and checks each stretch of
 * them as well as the ends of ways whose start or goal is blocked.
 */
#include "engine/path/PathGrid.h"
#include "engine/base/Random.h"
#include <gtest/gtest.h>
#include <utility>

TEST(PathGrid, EveryWayKeepsClearOfObstaclesAndArrives) {
    PathGrid grid({-20, -10, 40, 20}, 0.5f);
    // The first wall leaves its gap at the top and the second at the bottom, so a way across has
    // to wind between them.
    grid.scan({{-2, -10, 1, 16}, {5, -4, 1, 14}, {-14, -3, 6, 3}});
    Random chance(1);
    for (int i = 0; i < 200; ++i) {
        Vec2 at{chance.real(-20, 20), chance.real(-10, 10)};
        const Vec2 to{chance.real(-20, 20), chance.real(-10, 10)};
        if (!grid.isFree(at) || !grid.isFree(to)) continue;
        // The exchange tests the stretch from the last corner to this one and moves `at` on. An
        // empty plan would leave `at` at the start and fail the check below.
        for (const Vec2 corner : grid.plan(at, to)) EXPECT_TRUE(grid.isClear(std::exchange(at, corner), corner));
        EXPECT_EQ(at, to);
    }
}

TEST(PathGrid, WhatIsWalledInIsApproachedAndWhoIsBuiltOverGetsOut) {
    PathGrid grid({0, 0, 20, 10}, 0.5f);
    grid.scan({{10, 0, 1, 10}, {2, 2, 3, 3}});
    const Vec2 end = grid.plan({1, 8}, {18, 8}).back();
    // The wall closes the whole height, so the way ends in the last cell before it: 9.5 to 10,
    // with its centre at 9.75.
    EXPECT_NEAR(end.x, 9.75f, 0.01f);
    EXPECT_NEAR(end.y, 8, 0.3f);
    EXPECT_EQ(grid.plan({3, 3}, {8, 8}).back(), (Vec2{8, 8}));
}
