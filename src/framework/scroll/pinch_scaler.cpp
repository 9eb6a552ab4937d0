/*
 * Scales the content by a two-finger pinch or by an axis, and eases the scale back into its range
 * when neither is in use. Cell size and position are derived from stored values for scale 1, so
 * repeated scaling does not build on earlier results.
 */
#include "framework/scroll/pinch_scaler.h"

#include "engine/input/input.h"
#include "engine/loop/time.h"
#include "engine/ui/layout/layout_groups.h"

#include <cmath>

namespace Quor::Kestrel {

REGISTER_COMPONENT(PinchScaler);

void PinchScaler::UpdateScaling() {
    _content->SetCell(_defauldCellSize * _scale);
    _content->GetNode()->SetLocalPosition(_center * _scale);
    _wrapper->SetLocalScale({_scale, _scale, 1});
}

void PinchScaler::Start() {
    // Must be read before UpdateScaling overwrites the cell.
    _defauldCellSize = _content->Cell();
    _center = _content->GetNode()->LocalPosition() / _scale;
    UpdateScaling();
    const Ref<RectTransform> rect = _content->GetRect();
    rect->SetAnchoredPosition(rect->AnchoredPosition() * _scale);
}

void PinchScaler::Update() {
    const std::span<const Touch> touches = Input::Touches();
    if (touches.size() >= 2) {
        Pinch(Distance(touches[0].Position, touches[1].Position));
    } else if (!_isAxisHeld) {
        _maxDistance.reset();
        EaseBack();
    }
}

void PinchScaler::ControlByAxis(float axis) {
    constexpr float DeadZone = 0.001F;
    const bool wasHeld = std::exchange(_isAxisHeld, std::abs(axis) >= DeadZone);
    if (!_isAxisHeld) {
        return;
    }
    // The position is taken only when a hold begins; scaling itself moves the content afterwards.
    if (!wasHeld) {
        _center = _content->GetNode()->LocalPosition() / _scale;
    }
    SetNewScale(_scale + axis * Time::Delta());
    UpdateScaling();
}

void PinchScaler::Pinch(float fingerDistance) {
    if (fingerDistance <= 0) {
        return;
    }
    if (!_maxDistance) {
        _center = _content->GetNode()->LocalPosition() / _scale;
        // The finger distance that stands for scale 1: 200 apart at scale 2 stores 100, so
        // spreading to 300 asks for scale 3.
        _maxDistance = fingerDistance / _scale;
    }
    SetNewScale(fingerDistance / *_maxDistance);
    UpdateScaling();
}

void PinchScaler::EaseBack() {
    const float target = Clamp(_scale, _rangeLimitedScale.Min, _rangeLimitedScale.Max);
    if (_scale == target || _tweenSecond <= 0) {
        return;
    }
    const float eased = Lerp(_scale, target, Time::Delta() / _tweenSecond);
    // Each step covers a share of what is left and would never quite arrive, so a step too small
    // to notice jumps to the target. While time stands still there is no step at all, and the
    // check on the delta prevents that jump.
    _scale = Approximately(eased, _scale) && Time::Delta() > 0 ? target : eased;
    UpdateScaling();
}

} // namespace Quor::Kestrel
