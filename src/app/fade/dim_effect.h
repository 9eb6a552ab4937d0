#pragma once

#include "engine/render/world/camera.h"
#include "engine/render/world/renderer.h"

namespace Quor {

/// Dims the battlefield, with a plate before the camera, while a special move plays.
class DimEffect final : public Component {
public:
    /// After every camera has moved.
    static constexpr int ExecutionOrder = 110;

    /// How strongly the plate covers, from 0, which hides it, to 1. The light changes gently.
    void ChangeDuration(float value);
    float GetDuration() const { return _duration; }

    /// Keeps the plate before that camera while it is active, instead of the one that it belongs to.
    void StandBefore(Ref<Camera> camera) { _guestCamera = camera; }

private:
    void OnCreate() override { _place = GetNode()->LocalPosition(); }
    void LateUpdate() override;

    Color _fogColor = Color::Black;
    float _duration = 0;
    OptionalRef<Renderer> _dimEffectRenderer;
    FIELDS(_fogColor, _duration, _dimEffectRenderer)

    Vector3 _place;
    Ref<Camera> _guestCamera;
};

} // namespace Quor
