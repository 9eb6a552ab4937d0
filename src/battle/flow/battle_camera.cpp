/*
 * Copies one camera's field of view to another, and moves a node after its target across the floor
 * at a fixed height.
 */
#include "battle/flow/battle_camera.h"

#include "engine/loop/time.h"
#include "engine/render/world/camera.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(BattleCamera);
REGISTER_COMPONENT(CameraController);

void BattleCamera::LateUpdate() {
    _frontCamera->FieldOfView = _mainCamera->FieldOfView;
}

void CameraController::Update() {
    const Vector3 position = GetNode()->Position();
    const Vector3 toTarget = (FollowObject->Position() - position).WithY(0);
    // With the defaults, a target 5 away gives a lag of 5 - 2.8 = 2.2, of which a frame of 0.02 s
    // covers 0.08, about 0.18. Within 2.8 the lag is 0 and only the height is set.
    const float lag = std::max(toTarget.Length() - (CameraDistance + CameraPlayDiatance), 0.0F);
    const Vector3 step = toTarget.Normalized() * (lag * Time::Delta() * FollowSmooth);
    GetNode()->SetPosition((position + step).WithY(CameraHeight));
}

} // namespace Quor
