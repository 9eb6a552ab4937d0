#pragma once

#include "engine/reactive/stream.h"
#include "engine/ui/controls/selectable.h"

namespace Quor {

class Image;

/// A number chosen by dragging a handle from left to right along the handle's parent.
class Slider : public Selectable, public IDragHandler {
public:
    float GetValue() const { return _value; }
    /// Clamped to the range, and rounded if only whole numbers are allowed.
    void SetValue(float value);
    void SetValueSilently(float value);
    float MinValue() const { return _min; }
    float MaxValue() const { return _max; }
    void SetRange(float min, float max);
    /// The present value at subscription, and then every change.
    Stream<float> Value() const;
    /// Changes only.
    Stream<float> OnValueChanged() const { return _changed; }
    /// The finger has let go.
    Stream<> OnReleased() const { return _released; }
    void RemoveAllListeners() { _changed.ClearSubscribers(); }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

    bool WholeNumbers = false;

protected:
    void OnCreate() override { SetValueSilently(_value); }

private:
    float _value = 0;
    float _min = 0;
    float _max = 1;
    Ref<Image> _sliderFill;
    Ref<RectTransform> _sliderHandle;
    FIELDS(_value, _min, _max, WholeNumbers, _sliderFill, _sliderHandle)

    Subject<float> _changed;
    Subject<> _released;
};

} // namespace Quor
