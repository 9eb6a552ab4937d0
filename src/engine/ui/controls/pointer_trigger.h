#pragma once

#include "engine/reactive/stream.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_element.h"

namespace Quor {

/// Offers its node's presses and clicks as streams. Drags still go to a scroll view above.
class PointerTrigger final : public UiElement,
                             public IPointerDownHandler,
                             public IPointerUpHandler,
                             public IPointerClickHandler,
                             public IPointerExitHandler {
public:
    Subject<PointerEvent> Pressed;
    Subject<PointerEvent> Released;
    Subject<PointerEvent> Clicked;
    Subject<PointerEvent> Exited;

private:
    void OnPointerDown(PointerEvent& event) override { Pressed.Send(event); }
    void OnPointerUp(PointerEvent& event) override { Released.Send(event); }
    void OnPointerClick(PointerEvent& event) override { Clicked.Send(event); }
    void OnPointerExit(PointerEvent& event) override { Exited.Send(event); }
};

/// Offers the drags that start on its node as streams.
class DragTrigger final : public UiElement, public IDragHandler {
public:
    Subject<PointerEvent> Began;
    Subject<PointerEvent> Dragged;
    Subject<PointerEvent> Ended;

private:
    void OnBeginDrag(PointerEvent& event) override { Began.Send(event); }
    void OnDrag(PointerEvent& event) override { Dragged.Send(event); }
    void OnEndDrag(PointerEvent& event) override { Ended.Send(event); }
};

} // namespace Quor
