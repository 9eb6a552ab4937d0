#pragma once

#include "engine/ui/graphics/image.h"

namespace Quor {

class Camera;

/// The screen of the kit's `Stage`. The cameras of the set draw into it, so that their picture takes its place among
/// the canvases instead of lying under them all.
class StagePicture final : public Image {
public:
    void Paint(DrawList& list, Rect area) override;

private:
    void LateUpdate() override;
    void OnDisable() override;
    void Connect(Camera& camera) const;
    void KeepCanvasesInPicture(Ref<Camera> camera) const;

    Ref<Node> _set;
    /// What shows while no camera runs.
    Color _curtain = Color::Black;
    FIELDS(_set, _curtain)

    bool _hasPicture = false;
};

} // namespace Quor
