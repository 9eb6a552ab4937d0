/*
 * Small helpers for the way a unit faces, working on the level plane.
 */
#include "battle/ai/headings.h"

#include "engine/loop/time.h"
#include "engine/scene/node.h"
#include "framework/utility/math_utility.h"

#include <cmath>

namespace Quor::Headings {

std::optional<Vector3> ScreenDirection(StayHeading heading) {
    switch (heading) {
    case StayHeading::UnderDirection:
        return MathUtility::UnderDirectionVector;
    case StayHeading::UpDirection:
        return MathUtility::UpDirectionVector;
    case StayHeading::RightDirection:
        return MathUtility::RightDirectionVector;
    case StayHeading::LeftDirection:
        return MathUtility::LeftDirectionVector;
    default:
        // Other headings have no fixed direction, so the caller must handle an empty result.
        return std::nullopt;
    }
}

void FaceRandomly(Ref<Node> node) {
    node->SetLocalRotation(Quaternion::Euler(MathUtility::RandomDirectionRotate()));
}

void FaceAlong(Ref<Node> node, Vector3 direction) {
    const Vector3 level = direction.WithY(0).Normalized();
    // A zero or purely vertical direction has no level part, so the node keeps its rotation.
    if (level != Vector3::Zero) {
        node->SetRotation(Quaternion::LookRotation(level));
    }
}

float ShareOfTurn(float share) {
    constexpr float SharesPerSecond = 60;
    // The share is meant for one frame at 60 a second. For 0.2 and a frame of 1/30 second the
    // exponent is 2, giving 1 - 0.64 = 0.36, the same as two short frames.
    return 1 - std::pow(1 - Clamp01(share), Time::Delta() * SharesPerSecond);
}

Vector3 Yawed(Vector3 direction, float degrees) {
    return Quaternion::AngleAxis(degrees, Vector3::Up) * direction;
}

} // namespace Quor::Headings
