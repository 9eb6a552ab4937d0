/*
 * Declares the camera settings that a scene stores and the lookups that turn a layer into a depth
 * or a mask. Changing a public field has no effect on the camera until `Setup` runs.
 */
#pragma once

#include "engine/engine.h"

namespace Quor {

class Camera;

/// Sets up the camera on its node for one of the screen's layers.
class CameraSetter final : public Component {
public:
    // `DepthOnly` stops after the depth; the later types also set the projection. `Non` leaves the
    // camera alone.
    enum class SettingType {
        Non,
        DepthOnly,
        Standard2D,
        Standard2D_ExceptCullingMask,
        Standard3D,
        StandardRenderTexture
    };

    // The values index the layer table in the source file, so both must keep the same order.
    enum class DepthType {
        Non,
        Background,
        Scene_Under,
        Scene_Middle,
        Scene_Over,
        Header,
        Adv,
        CommonDialog,
        ScreenMask,
        SystemDialog,
        TouchEffect,
        RenderTexture1,
        RenderTexture2,
    };

    static constexpr float RenderTextureOrthographicSize = 60;

    static int CalcDepth(DepthType basis, int offset);
    static unsigned GetCullingMask(DepthType basis);

    void Setup();
    void ReInitializeDepth(int depth);

    SettingType Type = SettingType::Standard2D;
    DepthType Depth = DepthType::Scene_Middle;
    int DepthOffset = 0;

private:
    void OnCreate() override;
    void SetProjection(Camera& camera) const;

    FIELDS(Type, Depth, DepthOffset)
};

} // namespace Quor
