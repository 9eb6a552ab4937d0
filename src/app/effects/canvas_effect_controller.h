#pragma once

#include "engine/reactive/subscription.h"
#include "engine/scene/object.h"

#include <functional>
#include <vector>

namespace Quor {

class Camera;
class Canvas;
class Node;

/// While it is open, its canvases are drawn with a camera instead of over everything, so that effects can cover them.
class CanvasEffectController final : public Object {
public:
    /// Only the first call counts.
    void Initialize(Ref<Camera> camera);
    /// The actions run at the next `Open` and `Close` only.
    void Add(Ref<Canvas> canvas, std::function<void()> openAction = {}, std::function<void()> closeAction = {});
    void Open();
    void Close();

private:
    struct CanvasContent {
        Ref<Canvas> Target;
        Ref<Camera> WorldCamera;
        std::function<void()> OpenAction;
        std::function<void()> CloseAction;
    };

    void KeepSwitchedOff(Ref<Node> cameraNode);

    std::vector<CanvasContent> _content;
    Ref<Camera> _mainCamera;
    SubscriptionGroup _cameraWatches;
};

} // namespace Quor
