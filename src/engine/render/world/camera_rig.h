#pragma once

#include "engine/scene/component.h"

namespace Quor {

/// A box, along the world's axes, that a camera rig may be kept inside.
class CameraVolume final : public Component {
public:
    Vector3 ClosestPoint(Vector3 point) const;

    /// From the node's position.
    Vector3 Center;
    Vector3 Size = Vector3::One;
    FIELDS(Center, Size)
};

/// Moves its node after a target, once everything else has moved. It leaves the rotation alone.
class CameraRig final : public Component {
public:
    static constexpr int ExecutionOrder = 100;

    /// Goes to where it is heading, without damping.
    void Snap();

    OptionalRef<Node> Follow;
    /// From the target to the camera, in the world.
    Vector3 Offset;
    /// For each axis, the seconds it takes to catch up. 0 follows at once.
    Vector3 Damping;
    OptionalRef<CameraVolume> Confiner;
    /// The shake's reach in world units. It shakes for as long as this is not 0.
    float ShakeAmplitude = 0;
    float ShakeFrequency = 12;

private:
    void OnEnable() override;
    void LateUpdate() override;
    Vector3 Confined(Vector3 position) const;
    Vector3 Shake() const;

    /// Where the camera would be without the shake.
    Vector3 _steadyPosition;
    bool _isFollowing = false;
    FIELDS(Follow, Offset, Damping, Confiner, ShakeAmplitude, ShakeFrequency)
};

} // namespace Quor
