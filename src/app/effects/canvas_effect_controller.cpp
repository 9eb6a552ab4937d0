/*
 * Moves canvases to the main camera on opening and back to overlay on closing. `Add` records a
 * canvas with the camera it has at that moment, and closing gives that camera back. In between,
 * the recorded cameras are kept switched off. Entries stay in the list, so a later opening treats
 * the same canvases again, but without their actions.
 */
#include "app/effects/canvas_effect_controller.h"

#include "engine/reactive/streams.h"
#include "engine/render/world/camera.h"
#include "framework/extensions/ui_extensions.h"

namespace Quor {

void CanvasEffectController::Initialize(Ref<Camera> camera) {
    if (!_mainCamera) {
        _mainCamera = camera;
    }
}

void CanvasEffectController::Add(Ref<Canvas> canvas, std::function<void()> openAction,
                                 std::function<void()> closeAction) {
    _content.push_back({canvas, canvas->WorldCamera, std::move(openAction), std::move(closeAction)});
}

void CanvasEffectController::Open() {
    for (const CanvasContent& content : _content) {
        if (content.OpenAction) {
            content.OpenAction();
        }
        if (content.WorldCamera) {
            KeepSwitchedOff(content.WorldCamera->GetNode());
        }
        Utility::ChangeCanvasRenderMode(content.Target, CanvasMode::Camera, _mainCamera);
    }
}

void CanvasEffectController::KeepSwitchedOff(Ref<Node> cameraNode) {
    // Repeating this every frame undoes whatever switches the node on meanwhile. The node may be
    // gone by then, hence the check.
    _cameraWatches += Streams::NowAndEveryFrame().Subscribe(this, [cameraNode] {
        if (cameraNode) {
            cameraNode->SetActive(false);
        }
    });
}

void CanvasEffectController::Close() {
    // The watches have to end first, or they would switch off again the cameras that the loop
    // turns on.
    _cameraWatches.Clear();
    for (CanvasContent& content : _content) {
        if (content.CloseAction) {
            content.CloseAction();
        }
        content.OpenAction = content.CloseAction = nullptr;
        content.Target->Mode = CanvasMode::Overlay;
        content.Target->WorldCamera = content.WorldCamera;
        if (content.WorldCamera) {
            content.WorldCamera->GetNode()->SetActive(true);
        }
    }
}

} // namespace Quor
