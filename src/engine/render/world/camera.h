#pragma once

#include "engine/math/color.h"
#include "engine/render/pictures/sprite.h"
#include "engine/render/world/view.h"
#include "engine/scene/component.h"

namespace Quor {

enum class CameraClear {
    /// Starts a new picture on the background colour.
    Color,
    /// Draws over what earlier cameras drew.
    Depth,
};

/// Draws the nodes of its layers, looking along its node's z axis.
class Camera final : public Component {
public:
    static constexpr unsigned AllLayers = ~0U;

    /// The active camera tagged "MainCamera", if there is one.
    static Ref<Camera> Main();

    View GetView() const;
    /// Of the target, or of the screen.
    Vector2Int PixelSize() const;
    bool Shows(int layer) const;

    /// Screen points are pixels from the bottom left corner, with the distance in front of the camera as z.
    Vector3 WorldToScreen(Vector3 point) const { return GetView().ToScreen(point); }
    Vector3 ScreenToWorld(Vector3 screenPoint) const { return GetView().ToWorld(screenPoint); }

    /// Cameras draw in ascending depth, those with a target before all others.
    float Depth = 0;
    unsigned CullingMask = AllLayers;
    CameraClear Clear = CameraClear::Color;
    Color Background{0.09F, 0.13F, 0.29F};
    /// Stands behind everything, in place of the background colour.
    Shared<Sprite> Backdrop;
    /// From top to bottom, in degrees.
    float FieldOfView = 60;
    bool Orthographic = false;
    /// Half the height of an orthographic picture.
    float OrthographicSize = 5;
    float NearPlane = 0.3F;
    float FarPlane = 200;
    /// From `Sprite::CreateRenderTarget`. Without one the camera draws on the screen.
    Shared<Sprite> Target;

private:
    void OnCreate() override;

    /// How a template gives the culling mask: by names.
    std::vector<std::string> _layers;
    FIELDS(Depth, CullingMask, Clear, Background, Backdrop, FieldOfView, Orthographic, OrthographicSize, NearPlane,
           FarPlane, Target, _layers)
};

/// Where a node is in the world, with its scale.
Basis BasisOf(const Node& node);

} // namespace Quor
