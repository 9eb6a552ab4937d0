#pragma once

#include "engine/scene/component.h"

namespace Quor {

class Camera;

/// Makes the front camera, which draws over the dimmed field, zoom with the main one.
class BattleCamera final : public Component {
private:
    void LateUpdate() override;

    Ref<Camera> _mainCamera;
    Ref<Camera> _frontCamera;
    FIELDS(_mainCamera, _frontCamera)
};

/// A plain follow camera, for scenes without a rig.
class CameraController final : public Component {
public:
    Ref<Node> FollowObject;
    float CameraDistance = 2.5F;
    /// The slack on top of the distance.
    float CameraPlayDiatance = 0.3F;
    float FollowSmooth = 4;
    float CameraHeight = 14;

private:
    void Update() override;

    FIELDS(FollowObject, CameraDistance, CameraPlayDiatance, FollowSmooth, CameraHeight)
};

} // namespace Quor
