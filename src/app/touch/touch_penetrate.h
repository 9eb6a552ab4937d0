#pragma once

#include "engine/engine.h"
#include "engine/ui/pointer.h"

namespace Quor {

/// A layer that hands each of its pointer events to everything that lies under it.
class TouchPenetrate final : public Component,
                             public IPointerDownHandler,
                             public IPointerUpHandler,
                             public IPointerClickHandler,
                             public IDragHandler,
                             public IPassesPointersOn {
private:
    using Nodes = std::vector<Ref<Node>>;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

    void CallEvent(Nodes targets, PointerMessage message, PointerEvent& event);

    /// What the last press hit, and those of them that the finger has left.
    Nodes _cacheBeginResults;
    Nodes _cacheExitResult;
};

} // namespace Quor
