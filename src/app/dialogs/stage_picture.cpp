/*
 * Shows what the cameras below a node draw as an image among the canvases. Each late update fits
 * the render target to the screen, points the cameras at it, inactive ones too, and notes whether
 * one of them runs. Painting goes by that note and otherwise fills the area with a plain colour.
 */
#include "app/dialogs/stage_picture.h"

#include "engine/render/draw_list.h"
#include "engine/render/pictures/texture.h"
#include "engine/render/screen.h"
#include "engine/render/world/camera.h"
#include "engine/ui/canvas.h"

namespace Quor {

REGISTER_COMPONENT(StagePicture);

void StagePicture::Paint(DrawList& list, Rect area) {
    if (_hasPicture) {
        Image::Paint(list, area);
    } else {
        list.AddBox(area, {.color = _curtain});
    }
}

void StagePicture::LateUpdate() {
    if (!GetSprite() || GetSprite()->GetTexture()->Size() != Screen::Size()) {
        SetSprite(Sprite::CreateRenderTarget(Screen::Size()));
    }
    _hasPicture = false;
    for (const Ref<Camera>& camera : _set->GetComponentsInChildren<Camera>(Inactive::Include)) {
        Connect(*camera);
        if (camera->IsActiveAndEnabled()) {
            _hasPicture = true;
            KeepCanvasesInPicture(camera);
        }
    }
}

void StagePicture::OnDisable() {
    Image::OnDisable();
    _hasPicture = false;
}

void StagePicture::Connect(Camera& camera) const {
    camera.Target = GetSprite();
    // A mask that is already narrowed stays. For a camera on layer 5, the full mask becomes 1 << 5
    // = 32.
    if (camera.CullingMask == Camera::AllLayers) {
        camera.CullingMask = 1U << camera.GetNode()->Layer();
    }
}

void StagePicture::KeepCanvasesInPicture(Ref<Camera> camera) const {
    // This runs for each active camera in turn, so with several the canvases end up with the last.
    for (const Ref<Canvas>& canvas : _set->GetComponentsInChildren<Canvas>()) {
        canvas->Mode = CanvasMode::Camera;
        canvas->WorldCamera = camera;
    }
}

} // namespace Quor
