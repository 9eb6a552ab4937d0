#pragma once

#include "engine/engine.h"
#include "engine/ui/pointer.h"

namespace Quor {

/// Offers its node's pointer events as streams, and notices a pinch anywhere on the screen. The mouse wheel over
/// the node pinches too.
class OperationEventTrigger final : public Component,
                                    public IPointerDownHandler,
                                    public IPointerUpHandler,
                                    public IPointerClickHandler,
                                    public IDragHandler,
                                    public IWheelHandler {
public:
    bool IsPinching() const { return _isPinching; }
    static bool IsMultiTapping();
    /// Between the first two fingers, in screen pixels.
    static float GetPinchDistance();
    static void SetEnableMultTap(bool isEnable);

    Subject<PointerEvent> OnPointerDownEvent;
    Subject<PointerEvent> OnPointerUpEvent;
    Subject<PointerEvent> OnClickEvent;
    Subject<PointerEvent> OnBeginDragEvent;
    Subject<PointerEvent> OnDragEvent;
    Subject<PointerEvent> OnEndDragEvent;
    Subject<> OnBeginPinch;
    /// The change of the distance in each frame.
    Subject<float> OnPinch;

private:
    void Update() override;

    void OnPointerDown(PointerEvent& event) override { OnPointerDownEvent.Send(event); }
    void OnPointerUp(PointerEvent& event) override { OnPointerUpEvent.Send(event); }
    void OnPointerClick(PointerEvent& event) override { OnClickEvent.Send(event); }
    void OnBeginDrag(PointerEvent& event) override { OnBeginDragEvent.Send(event); }
    void OnDrag(PointerEvent& event) override { OnDragEvent.Send(event); }
    void OnEndDrag(PointerEvent& event) override { OnEndDragEvent.Send(event); }
    bool OnWheel(Vector2 notches) override;

    bool _isPinching = false;
    float _pinchDistance = 0;
};

} // namespace Quor
