/*
 * Asks the navigation mesh for paths over a small field with box obstacles, without nodes or
 * agents. The layout is given directly, and the tests look at the status of the path and at its
 * corners. A goal that cannot be reached still yields a path, marked Partial; only a mesh without
 * ground to stand on yields none.
 */
#include "engine/navigation/nav_mesh.h"

#include <gtest/gtest.h>

namespace Quor {
namespace {

constexpr Rect Field{-6, -6, 12, 12};

// Takes the centre and the full width and depth. The box reaches from the ground up to a height of
// 2.
Shape Block(float x, float z, float width = 1, float depth = 1) {
    return Shape::Box({x, 1, z}, {width / 2, 1, depth / 2});
}

TEST(NavMesh, PassesAGapOfOneCellWithoutBrushingIt) {
    // The first block covers x from -6 to 3 and the second from 4 to 6, which leaves a gap one
    // unit wide. Start and goal are both at x = -4, so the path has to swing out to it.
    const NavLayout layout{.Ground = Field, .Obstacles = {Block(-1.5F, 0, 9), Block(5, 0, 2)}};
    NavPath path;
    ASSERT_TRUE(NavMesh(layout).FindPath({-4, 0, -4}, {-4, 0, 4}, AllNavAreas, path));
    EXPECT_EQ(path.Status, NavPathStatus::Complete);
    for (std::size_t i = 1; i < path.Corners.size(); ++i) {
        // Sweeps a body of radius 0.3 along each leg, as corners that are free themselves may
        // still be joined by a leg that cuts a block.
        const Shape leg = Shape::Capsule(path.Corners[i - 1], path.Corners[i], 0.3F);
        EXPECT_FALSE(Touches(leg, layout.Obstacles[0]) || Touches(leg, layout.Obstacles[1]));
    }
}

TEST(NavMesh, EndsAsNearAsItCan) {
    // The first block spans the whole width of the field, so nothing at z above 0.5 can be reached
    // from the start.
    const NavMesh mesh({.Ground = Field, .Obstacles = {Block(0, 0, 12), Block(3, -3)}});
    const struct {
        const char* Name;
        Vector3 Goal;
        NavPathStatus Status;
        float MaxMiss;
    } cases[] = {
        {"in a corner", {-6, 0, -6}, NavPathStatus::Complete, 0.6F},
        {"behind a wall", {0, 0, 4}, NavPathStatus::Partial, 5},
        {"inside a block", {3, 0, -3}, NavPathStatus::Partial, 1},
        {"far away", {0, 0, -9999}, NavPathStatus::Partial, 9993.5F},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.Name);
        NavPath path;
        ASSERT_TRUE(mesh.FindPath({0, 0, -3}, test.Goal, AllNavAreas, path));
        EXPECT_EQ(path.Status, test.Status);
        EXPECT_LT(Distance(path.Corners.back(), test.Goal), test.MaxMiss);
    }
}

TEST(NavMesh, WithoutGroundThereIsNoPath) {
    // One layout has no ground at all, the other has a block of 20 by 20 over a field of 12 by 12.
    for (const NavLayout& layout : {NavLayout{}, NavLayout{.Ground = Field, .Obstacles = {Block(0, 0, 20, 20)}}}) {
        NavPath path;
        EXPECT_FALSE(NavMesh(layout).FindPath({}, Vector3::One, AllNavAreas, path));
        EXPECT_EQ(path.Status, NavPathStatus::Invalid);
    }
}

} // namespace
} // namespace Quor
