/*
 * Checks sweeps, overlap tests and penetration on bare shapes, with no scene or frame loop.
 * Expected values come from plane geometry, mostly for targets around z 5 approached from the
 * origin along z. Sweep results are cross-checked with Touches, so the two must agree on where
 * contact begins. The shapes at the top are shared constants and are only read.
 */
#include "engine/physics/shape.h"

#include <gtest/gtest.h>

#include <cmath>

namespace Quor {
namespace {

const float Root2 = std::sqrt(2.0F);
const Shape Cube = Shape::Box({0, 0, 5}, Vector3::One);
const Shape Diamond = Shape::Box({0, 0, 5}, Vector3::One, Quaternion::Euler(0, 45, 0));
const Shape Ball = Shape::Sphere({0, 0, 5}, 1);
const Shape Post = Shape::Capsule({0, -1, 5}, {0, 1, 5}, 0.5F);
const Shape LongWall = Shape::Box({0, 1, 5}, {13, 1, 0.5F});

// Stands on y 0 and reaches up to 1.6, since the radius of 0.4 extends beyond both ends of the
// axis.
Shape Walker(float x, float z) {
    return Shape::Capsule({x, 0.4F, z}, {x, 1.2F, z}, 0.4F);
}

TEST(Sweep, AgreesWithClosedForms) {
    const struct {
        const char* Name;
        Shape Moving;
        Shape Target;
        float Distance;
        Vector3 Normal;
    } cases[] = {
        {"ray on a face", Shape::Point({0.3F, 0.2F, 0}), Cube, 4, Vector3::Back},
        {"ray along the floor", Shape::Point({7, 0, 0}), LongWall, 4.5F, Vector3::Back},
        {"ray on a turned face", Shape::Point({0.5F, 0, 0}), Diamond, 5.5F - Root2, Vector3{1, 0, -1} / Root2},
        {"ray on a ball", Shape::Point({0.6F, 0, 0}), Ball, 4.2F, {0.6F, 0, -0.8F}},
        {"sphere on an edge", Shape::Sphere({1.3F, 0, 0}, 0.5F), Cube, 3.6F, {0.6F, 0, -0.8F}},
        {"sphere on a cap", Shape::Sphere({0, 1.6F, 0}, 0.5F), Post, 4.2F, {0, 0.6F, -0.8F}},
        {"sphere grazing", Shape::Sphere({0.999F, 0, 0}, 0.5F), Post, 5 - 0.04471F, {0.999F, 0, -0.04471F}},
        {"crossed capsules", Shape::Capsule({-1, 0, 0}, {1, 0, 0}, 0.25F), Post, 4.25F, Vector3::Back},
        {"lengthwise capsule", Shape::Capsule({0, 0, -1}, {0, 0, 1}, 0.25F), Cube, 2.75F, Vector3::Back},
        {"walker on a wall", Walker(-9, 0), LongWall, 4.1F, Vector3::Back},
        {"box on a face", Shape::Box({1.2F, 0, 0}, Vector3::One / 2), Cube, 3.5F, Vector3::Back},
        {"box on an edge", Shape::Box({}, Vector3::One / 2), Diamond, 4.5F - Root2, Vector3::Back},
        {"box on a ball", Shape::Box({}, Vector3::One / 2), Ball, 3.5F, Vector3::Back},
    };
    // Box sizes are half extents, so the cube's near face is at z 4 and the turned one's edge at 5
    // - Root2. For the sphere on an edge, x 1.3 is 0.3 beside the edge at 1; with radius 0.5 the
    // centre stops 0.4 before z 4, at 3.6, and the normal is (0.3, -0.4) / 0.5. The grazing case
    // leaves sqrt(1 - 0.999 * 0.999) = 0.04471.
    for (const auto& test : cases) {
        SCOPED_TRACE(test.Name);
        const auto impact = Sweep(test.Moving, Vector3::Forward, 99, test.Target, StartOverlap::Skip);
        ASSERT_TRUE(impact);
        EXPECT_NEAR(impact->Distance, test.Distance, 5e-4);
        EXPECT_LT(Distance(impact->Normal, test.Normal), 1e-3);
        EXPECT_TRUE(Touches(Shape::Point(impact->Point), test.Target, 1e-3F));

        // A sweep 0.001 too short must find nothing, and the shape moved to 0.005 before or after
        // the impact must be clear or touching.
        EXPECT_FALSE(Sweep(test.Moving, Vector3::Forward, test.Distance - 0.001F, test.Target, StartOverlap::Skip));
        EXPECT_FALSE(Touches(test.Moving.Moved({0, 0, test.Distance - 0.005F}), test.Target));
        EXPECT_TRUE(Touches(test.Moving.Moved({0, 0, test.Distance + 0.005F}), test.Target));
    }
}

TEST(Sweep, MissesByAHair) {
    EXPECT_FALSE(Sweep(Shape::Sphere({1.001F, 0, 0}, 0.5F), Vector3::Forward, 99, Post, StartOverlap::Report));
    EXPECT_FALSE(Sweep(Shape::Point({1.001F, 0, 0}), Vector3::Forward, 99, Cube, StartOverlap::Report));
}

TEST(Sweep, ReportsOrSkipsWhatItStartsIn) {
    for (const Shape& inside : {Ball, Shape::Point({0, 0, 4.01F}), Shape::Sphere({0, 0, 4.2F}, 0.5F)}) {
        for (const Shape& target : {Cube, Ball}) {
            EXPECT_FALSE(Sweep(inside, Vector3::Forward, 9, target, StartOverlap::Skip));
            // A sweep of length 0 still reports an overlap at the start. The normal is then the
            // reverse of the sweep's direction, not that of a surface: Right gives Left.
            const auto impact = Sweep(inside, Vector3::Right, 0, target, StartOverlap::Report);
            ASSERT_TRUE(impact);
            EXPECT_EQ(impact->Distance, 0);
            EXPECT_EQ(impact->Normal, Vector3::Left);
        }
    }
}

TEST(Sweep, AWalkerAgainstAWallSlidesAlongButNeverThrough) {
    for (float x = -12; x < 12; x += 0.37F) {
        for (const float gap : {0.001F, 0.0F, -0.001F, -0.3F}) {
            // The wall's face is at 4.5, so the walker touches it at z 4.1, and a negative gap
            // puts it inside. Even at -0.3 its axis, at 4.4, is still in front of the face. Moving
            // in must then be stopped despite Skip, while moving along or away must stay free.
            const Shape walker = Walker(x, 4.1F - gap);
            const auto impact = Sweep(walker, Vector3{1, 0, 1} / Root2, 0.1F, LongWall, StartOverlap::Skip);
            ASSERT_TRUE(impact) << x;
            EXPECT_TRUE(Approximately(impact->Normal.z, -1)) << x;
            EXPECT_FALSE(Sweep(walker, Vector3::Right, 0.1F, LongWall, StartOverlap::Skip)) << x;
            EXPECT_FALSE(Sweep(walker, Vector3::Back, 0.1F, LongWall, StartOverlap::Skip)) << x;
        }
    }
}

TEST(Penetration, GivesTheShortestWayOut) {
    const struct {
        Shape Intruder;
        Shape Obstacle;
        Penetration Expected;
    } cases[] = {
        {Shape::Sphere({0, 0, 3.8F}, 0.5F), Cube, {Vector3::Back, 0.3F}},
        {Shape::Sphere({0.9F, 0, 5.1F}, 0.5F), Cube, {Vector3::Right, 0.6F}},
        {Shape::Box({-1.2F, 0, 5}, Vector3::One / 2), Cube, {Vector3::Left, 0.3F}},
        {Shape::Box({-1.2F, 0, 5}, Vector3::One / 2, Quaternion::Euler(0, 90, 0)), Cube, {Vector3::Left, 0.3F}},
        {Walker(0, 0.5F), Walker(0, 0), {Vector3::Forward, 0.3F}},
        {Walker(0, 0), Walker(0, 0), {Vector3::Right, 0.8F}},
    };
    // The direction is the way the intruder has to move. The sphere at x 0.9 leaves sideways by
    // 0.1 + 0.5 = 0.6, as the way along z would take 0.9 + 0.5. Two walkers in the same place have
    // no direction between them; the answer is then Right, by both radii.
    for (const auto& test : cases) {
        const auto found = ComputePenetration(test.Intruder, test.Obstacle);
        ASSERT_TRUE(found);
        EXPECT_NEAR(found->Depth, test.Expected.Depth, 1e-3);
        EXPECT_LT(Distance(found->Direction, test.Expected.Direction), 1e-3);
    }
    EXPECT_FALSE(ComputePenetration(Walker(0, 0), Cube));
}

} // namespace
} // namespace Quor
