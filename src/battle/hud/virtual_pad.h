#pragma once

#include "engine/engine.h"

namespace Quor {

class RectTransform;

/// The movement stick. It jumps under the finger, and its knob follows within a radius.
class VirtualPad final : public Component {
public:
    VirtualPad();

    /// The direction, at most 1 long, and zero while it is released.
    Vector2 Position() const { return _position; }
    /// Lets go of the stick.
    void OnEndDrag();

private:
    void OnCreate() override;
    void Start() override;
    void OnBeginPress();
    void OnEndPress();
    void OnDrag();
    Vector2 FingerPosition() const;
    void SetStickPosition(Vector2 position);

    Ref<RectTransform> _padRect;
    Ref<RectTransform> _stick;
    float _radius = 100;
    FIELDS(_padRect, _stick, _radius)

    Vector2 _position;
    Vector2 _defaultPosition;
    int _lastFingerId = -1;
    bool _canMoving = false;
};

} // namespace Quor
