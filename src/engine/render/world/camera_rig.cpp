/*
 * Moves a node after a target in three steps: damp towards the goal, confine the result, then add
 * the shake. _steadyPosition carries the unshaken place from frame to frame. Enabling clears
 * _isFollowing, so the next LateUpdate with a target snaps to it instead of gliding in from afar.
 */
#include "engine/render/world/camera_rig.h"

#include "engine/loop/time.h"

#include <cmath>

namespace Quor {
namespace {

/// The share of the distance that is left after the damping time.
constexpr float Remainder = 0.01F;

// The shares left multiply over frames, so the pace does not hang on the frame rate: with seconds
// at 1, two frames of 0.5 leave 0.1 * 0.1 = 0.01.
float Damped(float from, float to, float seconds) {
    return seconds > 0 ? Lerp(to, from, std::pow(Remainder, Time::Delta() / seconds)) : to;
}

/// From -1 to 1. Two waves whose periods never line up pass for noise.
float Wobble(double cycles) {
    constexpr double SecondWave = 1.618;
    return static_cast<float>(std::sin(cycles * 2 * Pi) + std::sin(cycles * 2 * Pi * SecondWave)) / 2;
}

} // namespace

REGISTER_COMPONENT(CameraVolume);
REGISTER_COMPONENT(CameraRig);

Vector3 CameraVolume::ClosestPoint(Vector3 point) const {
    const Vector3 centre = GetNode()->Position() + Center;
    // A negative size counts as 0, so the lower corner never passes the upper one.
    const Vector3 reach = Max(Size, Vector3::Zero) / 2;
    return Min(Max(point, centre - reach), centre + reach);
}

void CameraRig::OnEnable() {
    _steadyPosition = GetNode()->Position();
    _isFollowing = false;
}

void CameraRig::Snap() {
    if (Follow) {
        _steadyPosition = Confined(Follow->Position() + Offset);
        _isFollowing = true;
        GetNode()->SetPosition(_steadyPosition);
    }
}

void CameraRig::LateUpdate() {
    if (!_isFollowing) {
        Snap();
    }
    if (Follow) {
        const Vector3 goal = Follow->Position() + Offset;
        _steadyPosition =
            Confined({Damped(_steadyPosition.x, goal.x, Damping.x), Damped(_steadyPosition.y, goal.y, Damping.y),
                      Damped(_steadyPosition.z, goal.z, Damping.z)});
    }
    // The shake is added on the way out and not stored, or the damping would chase it.
    GetNode()->SetPosition(_steadyPosition + Shake());
}

Vector3 CameraRig::Confined(Vector3 position) const {
    return Confiner ? Confiner->ClosestPoint(position) : position;
}

Vector3 CameraRig::Shake() const {
    constexpr double UpwardRate = 0.83;
    const double cycles = Time::Now() * ShakeFrequency;
    return (GetNode()->Right() * Wobble(cycles) + GetNode()->Up() * Wobble(cycles * UpwardRate)) * ShakeAmplitude;
}

} // namespace Quor
