/*
 * While the target is active, each LateUpdate turns its screen rectangle into the mask's space and
 * lays the highlight, the arrow and the pop-up around it. Otherwise the highlight and the arrow
 * are hidden, and the pop-up keeps its last place.
 */
#include "widgets/tutorial_grayscale_mask.h"

#include "engine/ui/layout/rect_transform.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(TutorialGrayscaleMask);

namespace {

/// What is left free between a pop-up and the screen's edge.
constexpr float StickingOutCoef = 15;

/// Where an arrow stands, and how far its picture, which points down, is turned.
struct ArrowSide {
    Vector2 Direction;
    float Degrees;
};

// Indexed by TutorialArrowDirectionType, so the order must stay Top, Bottom, Left, Right.
constexpr std::array ArrowSides{ArrowSide{{0, 1}, 0}, ArrowSide{{0, -1}, 180}, ArrowSide{{-1, 0}, 90},
                                ArrowSide{{1, 0}, -90}};

} // namespace

TutorialGrayscaleMask::TutorialGrayscaleMask() = default;

void TutorialGrayscaleMask::SetMaskData(Ref<RectTransform> target) {
    _target = target;
    // Lays things out at once instead of at the next LateUpdate.
    LateUpdate();
}

void TutorialGrayscaleMask::LateUpdate() {
    const bool isPointing = _target && _target->GetNode()->IsActiveInHierarchy();
    _highlight->GetNode()->SetActive(isPointing);
    _arrowObject->GetNode()->SetActive(isPointing);
    if (isPointing) {
        const Rect target = TargetArea();
        _highlight->SetSize(_target->Size());
        _highlight->SetAnchoredPosition(target.Center());
        SetArrowData(target);
        SetPopUpData(target);
    }
}

Rect TutorialGrayscaleMask::TargetArea() const {
    const Ref<RectTransform> mask = GetComponent<RectTransform>();
    const Rect onScreen = _target->ScreenRect();
    return Rect::FromMinMax(mask->ScreenToLocal(onScreen.Min()), mask->ScreenToLocal(onScreen.Max()));
}

void TutorialGrayscaleMask::SetPopUpData(Rect target) {
    if (_popUpGap > 0) {
        // With a mask 1000 wide and a pop-up of 600, x is held between -185 and 185. A pop-up too
        // wide for the mask stays at 0.
        const float freeWidth = GetComponent<RectTransform>()->Size().x - _popUp->Size().x;
        const float reach = std::max(freeWidth / 2 - StickingOutCoef, 0.0F);
        _popUp->SetAnchoredPosition({std::clamp(target.Center().x, -reach, reach), target.Max().y + _popUpGap});
    }
}

void TutorialGrayscaleMask::SetArrowData(Rect target) {
    const ArrowSide& side = ArrowSides.at(static_cast<std::size_t>(_arrowType));
    // The larger of two heights is at least half their sum, so arrow and target don't overlap: 100
    // and 60 put the centres 100 apart.
    const Vector2 distance = Max(target.Size(), _arrowObject->Size());
    _arrowObject->SetAnchoredPosition(target.Center() + Scale(side.Direction, distance));
    _arrowObject->GetNode()->SetLocalRotation(Quaternion::Euler({0, 0, side.Degrees}));
}

} // namespace Quor
