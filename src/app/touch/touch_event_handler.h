#pragma once

#include "engine/engine.h"
#include "engine/ui/pointer.h"
#include "framework/core/singleton.h"

#include <map>

namespace Quor {

/// The battle's touch surface: it reports the presses, drags and pinches on its node. Distances are screen pixels.
class TouchEventHandler final : public SingletonComponent<TouchEventHandler>,
                                public IPointerDownHandler,
                                public IPointerUpHandler,
                                public IDragHandler {
public:
    bool IsPressing() const { return _isPressing; }
    bool IsDragging() const { return _isDragging; }
    bool IsPinching() const { return _isPinching; }

    /// The newest finger, in the main camera's world.
    Vector3 GetTapWorldPoint() const;
    /// Measures the first two dragging fingers. Whoever wants pinches calls it for each drag.
    void OnPinch();

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

    Subject<bool> Press;
    Subject<> BeginPress;
    Subject<> EndPress;
    Subject<Vector2> Drag;
    Subject<Vector3> DragIn3D;
    Subject<> BeginDrag;
    Subject<> EndDrag;
    Subject<float> Pinch;
    Subject<> BeginPinch;
    Subject<> EndPinch;

private:
    bool _isPressing = false;
    bool _isDragging = false;
    bool _isPinching = false;
    Vector3 _beforeTapWorldPoint;
    float _beforeDistanceOfPinch = 0;
    /// The positions of the dragging fingers, by pointer id.
    std::map<int, Vector2> _draggingDataDict;
};

} // namespace Quor
