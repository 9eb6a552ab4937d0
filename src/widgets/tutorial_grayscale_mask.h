#pragma once

#include "engine/math/rect.h"
#include "engine/scene/component.h"

namespace Quor {

class RectTransform;

/// Keeps a highlight, an arrow and a pop-up on a target, wherever that moves.
class TutorialGrayscaleMask final : public Component {
public:
    /// The side of the target on which the arrow stands.
    enum class TutorialArrowDirectionType { Top, Bottom, Left, Right };

    TutorialGrayscaleMask();

    /// With an empty target it points at nothing.
    void SetMaskData(Ref<RectTransform> target);

private:
    void LateUpdate() override;

    /// In the mask's own space.
    Rect TargetArea() const;
    void SetPopUpData(Rect target);
    void SetArrowData(Rect target);

    Ref<RectTransform> _highlight;
    Ref<RectTransform> _arrowObject;
    Ref<RectTransform> _popUp;
    TutorialArrowDirectionType _arrowType = TutorialArrowDirectionType::Top;
    /// Between the target and the pop-up above it. At 0 the pop-up stays where the template has it.
    float _popUpGap = 0;
    FIELDS(_highlight, _arrowObject, _popUp, _arrowType, _popUpGap)

    Ref<RectTransform> _target;
};

} // namespace Quor
