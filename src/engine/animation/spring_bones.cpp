/*
 * Turns each bone towards a tip that lags behind in world space. A spring remembers its tip and
 * velocity from the last step, is pulled towards where the tip would be at rest, and turns the
 * bone by the angle between the two. Parents go first, because their new rotation moves the rest
 * tips of their children.
 */
#include "engine/animation/spring_bones.h"

namespace Quor {

REGISTER_COMPONENT(SpringBones);

void SpringBones::OnCreate() {
    for (const Ref<Node>& bone : _bones) {
        const Vector3 child = bone->ChildCount() > 0 ? bone->Child(0)->LocalPosition() : Vector3::Zero;
        _springs.push_back({bone, bone->LocalRotation(), child == Vector3::Zero ? _tip : child});
    }
}

void SpringBones::OnEnable() {
    Playback::OnEnable();
    ResetBones();
}

void SpringBones::ResetBones() {
    for (Spring& spring : _springs) {
        spring.Tip.reset();
        spring.Velocity = Vector3::Zero;
        if (spring.Bone) {
            spring.Bone->SetLocalRotation(spring.Rest);
        }
    }
}

void SpringBones::Settle(float seconds) {
    for (Spring& spring : _springs) {
        if (spring.Bone && seconds > 0) {
            Swing(spring, seconds);
        }
    }
}

void SpringBones::Swing(Spring& spring, float seconds) const {
    Node& bone = *spring.Bone;
    // Last step's turn is undone first, or it would count as part of the rest pose.
    bone.SetLocalRotation(spring.Rest);
    const Vector3 pivot = bone.Position();
    const Vector3 restTip = bone.TransformPoint(spring.LocalTip);
    const Vector3 tip = spring.Tip.value_or(restTip);

    // An implicit step, which stays calm however long the frame was.
    spring.Velocity += (restTip - tip) * (_stiffness * seconds);
    // With the default stiffness of 160 and damping of 12, a frame of 0.1 s divides by 1 + (12 +
    // 16) * 0.1 = 3.8.
    spring.Velocity /= 1 + (_damping + _stiffness * seconds) * seconds;

    const Quaternion lag = Quaternion::FromToRotation(restTip - pivot, tip + spring.Velocity * seconds - pivot);
    const Quaternion turn = RotateTowards(Quaternion::Identity, lag, _maxAngle);
    bone.SetRotation(turn * bone.Rotation());
    // Kept after the limit on the angle and at the rest distance from the pivot, so the next step
    // starts from what is shown.
    spring.Tip = pivot + turn * (restTip - pivot);
}

} // namespace Quor
