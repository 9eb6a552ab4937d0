#pragma once

#include "engine/animation/playback.h"

namespace Quor {

/// Lets hair, tails and capes trail behind a model's movement. Each bone turns about its node's origin, and no clip
/// should turn it as well.
class SpringBones final : public Playback {
public:
    /// Puts the bones at rest, for a model that has been moved at a stroke. Enabling does so too.
    void ResetBones();

    /// The two sets of meshes that a model switches between.
    std::vector<Ref<Node>> DefaultMeshes;
    std::vector<Ref<Node>> SpecialMeshes;

private:
    struct Spring {
        Ref<Node> Bone;
        Quaternion Rest;
        Vector3 LocalTip;
        /// Unknown until the first frame after a reset.
        std::optional<Vector3> Tip;
        Vector3 Velocity;
    };

    void OnCreate() override;
    void OnEnable() override;
    void Settle(float seconds) override;
    void Swing(Spring& spring, float seconds) const;

    /// Parents before their children.
    std::vector<Ref<Node>> _bones;
    /// Where a bone ends, unless its first child lies off its origin and so shows that.
    Vector3 _tip{0, -0.3F, 0};
    float _stiffness = 160;
    float _damping = 12;
    float _maxAngle = 45;
    FIELDS(_bones, _tip, _stiffness, _damping, _maxAngle, DefaultMeshes, SpecialMeshes)

    std::vector<Spring> _springs;
};

} // namespace Quor
