/*
 * Fixes the handedness of rotations, their round trips through angles and directions, and the
 * colour notations that are accepted.
 */
#include "engine/math/color.h"
#include "engine/math/quaternion.h"

#include <gtest/gtest.h>

namespace Quor {
namespace {

TEST(Quaternion, IsLeftHanded) {
    EXPECT_TRUE(Approximately(Quaternion::Euler(0, 90, 0) * Vector3::Forward, Vector3::Right));
    EXPECT_TRUE(Approximately(Quaternion::Euler(90, 0, 0) * Vector3::Forward, Vector3::Down));
    EXPECT_FLOAT_EQ(SignedAngle(Vector3::Forward, Vector3::Right, Vector3::Up), 90);
}

TEST(Quaternion, ComesBackFromAnglesAndFromDirections) {
    // Pitches of 90 and 270 are the hard cases: yaw and roll turn about the same axis there, so
    // the expected angles have a roll of 0.
    for (const Vector3 angles : {Vector3{0, 270, 0}, {30, 200, 75}, {300, 10, 350}, {90, 40, 0}, {270, 180, 0}}) {
        const Quaternion rotation = Quaternion::Euler(angles);
        EXPECT_LT(Distance(rotation.EulerAngles(), angles), 0.01F);
        const Vector3 forward = rotation * Vector3::Forward;
        EXPECT_LT(Angle(Quaternion::LookRotation(forward, rotation * Vector3::Up), rotation), 0.1F);
        // Opposite directions leave the rotation axis open, so only the result is checked.
        EXPECT_TRUE(Approximately(Quaternion::FromToRotation(forward, -forward) * forward, -forward));
    }
}

TEST(Color, ParsesNamesAndEveryHexLength) {
    for (const char* red : {"RED", "#f00", "#F00F", "#ff0000", "#FF0000ff"}) {
        EXPECT_EQ(ParseColor(red), Color::Red) << red;
    }
    // "#-10000" has the right length, but a sign is no hex digit.
    for (const char* bad : {"", "#", "#ff000", "#gg0000", "#-10000", "ff0000"}) {
        EXPECT_FALSE(ParseColor(bad)) << bad;
    }
}

} // namespace
} // namespace Quor
