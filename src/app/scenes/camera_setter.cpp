/*
 * Configures a camera from two choices: the layer it draws and the kind of projection it needs.
 * `Setup` writes the depth first, then the culling mask, then the projection, and leaves early for
 * the types that need less. Depth and mask both come from one table, indexed by `DepthType`.
 * `OnCreate` applies the stored settings, and `ReInitializeDepth` applies them again with a new
 * offset.
 */
#include "app/scenes/camera_setter.h"

#include "engine/render/screen.h"
#include "engine/render/world/camera.h"
#include "framework/extensions/transform_extensions.h"

#include <array>

namespace Quor {

REGISTER_COMPONENT(CameraSetter);

namespace {

struct ScreenLayer {
    int Depth;
    std::string_view LayerName;
};

/// In the order of `DepthType`.
constexpr std::array<ScreenLayer, 13> ScreenLayers{{
    {0, ""},
    {-1000, "Background"},
    {-100, "Scene-under"},
    {0, "Scene-middle"},
    {100, "Scene-over"},
    {1000, "Header"},
    {2000, "ADV"},
    {5000, "CommonDialog"},
    {10000, "ScreenMask"},
    {11000, "SystemDialog"},
    {20000, "TouchEffect"},
    {-100, "RenderTexture1"},
    {-100, "RenderTexture2"},
}};

constexpr float NearPlane = 0.3F;
constexpr float FarPlane = 1000;
constexpr float FieldOfView3D = 12;

// `at` throws for a value beyond the table, so a new `DepthType` needs its row here.
const ScreenLayer& LayerOf(CameraSetter::DepthType basis) {
    return ScreenLayers.at(static_cast<std::size_t>(basis));
}

} // namespace

// The offset orders cameras within a layer: `Header` with offset 5 gives 1005. `Non` gives 0
// whatever the offset.
int CameraSetter::CalcDepth(DepthType basis, int offset) {
    return basis == DepthType::Non ? 0 : LayerOf(basis).Depth + offset;
}

unsigned CameraSetter::GetCullingMask(DepthType basis) {
    return basis == DepthType::Non ? 0 : Layers::Mask({LayerOf(basis).LayerName});
}

void CameraSetter::OnCreate() {
    ReInitializeDepth(DepthOffset);
}

void CameraSetter::ReInitializeDepth(int depth) {
    // A disabled setter ignores the call and does not keep the new offset for later.
    if (IsEnabled()) {
        DepthOffset = depth;
        Setup();
    }
}

void CameraSetter::Setup() {
    if (Type == SettingType::Non) {
        return;
    }
    Camera& camera = *GetComponent<Camera>();
    // `Non` leaves the depth that the camera already has, and below also its culling mask.
    if (Depth != DepthType::Non) {
        camera.Depth = static_cast<float>(CalcDepth(Depth, DepthOffset));
    }
    if (Type == SettingType::DepthOnly) {
        return;
    }
    // Layers may share a depth, as `Scene_Under` and the render textures do at -100, so the mask
    // is what tells them apart.
    if (Depth != DepthType::Non && Type != SettingType::Standard2D_ExceptCullingMask) {
        camera.CullingMask = GetCullingMask(Depth);
    }
    SetProjection(camera);
}

void CameraSetter::SetProjection(Camera& camera) const {
    camera.NearPlane = NearPlane;
    camera.FarPlane = FarPlane;
    camera.Orthographic = Type != SettingType::Standard3D;
    // A 3D camera keeps its own clear settings and its node's transform; only the plain 2D types
    // reset the transform.
    if (Type == SettingType::Standard3D) {
        camera.FieldOfView = FieldOfView3D;
    } else if (Type == SettingType::StandardRenderTexture) {
        camera.Clear = CameraClear::Color;
        camera.Background = Color::Clear;
        camera.OrthographicSize = RenderTextureOrthographicSize;
    } else {
        TransformExtension::Reset(GetNode());
        camera.Clear = CameraClear::Depth;
        // Follows the screen: a height of 1080 gives 540. It is read only here, so a later change
        // of size needs another `Setup`.
        camera.OrthographicSize = static_cast<float>(Screen::Size().y) / 2;
    }
}

} // namespace Quor
