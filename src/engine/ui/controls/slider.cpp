/*
 * Turns a pointer position along the handle's parent into a number between _min and _max, and
 * shows that number through the fill amount and the handle's anchors. Presses and drags share one
 * path into SetValue, which lets SetValueSilently store and show the number, then notifies if it
 * differs from before.
 */
#include "engine/ui/controls/slider.h"

#include "engine/ui/controls/current_value.h"
#include "engine/ui/graphics/image.h"

#include <cmath>

namespace Quor {

REGISTER_COMPONENT(Slider);

void Slider::SetValue(float value) {
    const float before = _value;
    SetValueSilently(value);
    if (_value != before) {
        _changed.Send(GetValue());
    }
}

void Slider::SetValueSilently(float value) {
    // Rounding comes before clamping, so a fractional limit wins over whole numbers: in a range of
    // 0 to 2.5, 2.7 rounds to 3 and is stored as 2.5.
    _value = Clamp(WholeNumbers ? std::round(value) : value, _min, _max);
    const float fraction = InverseLerp(_min, _max, _value);
    const Vector2 place{fraction, _sliderHandle->Pivot().y};
    _sliderFill->SetFillAmount(fraction);
    _sliderHandle->SetAnchors(place, place);
}

void Slider::SetRange(float min, float max) {
    _min = min;
    _max = max;
    // Fits the old value into the new range, which notifies listeners only if it had to move.
    SetValue(_value);
}

Stream<float> Slider::Value() const {
    return WithCurrentValue(OnValueChanged(), this, &Slider::GetValue);
}

void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    OnDrag(event);
}

void Slider::OnPointerUp(PointerEvent& event) {
    Selectable::OnPointerUp(event);
    if (CanInteract()) {
        _released.Send();
    }
}

void Slider::OnDrag(PointerEvent& event) {
    if (!CanInteract()) {
        return;
    }
    RectTransform& track = *_sliderHandle->ParentRect();
    const Rect area = track.LocalRect();
    SetValue(Lerp(_min, _max, InverseLerp(area.x, area.Max().x, track.ScreenToLocal(event.Position).x)));
}

} // namespace Quor
