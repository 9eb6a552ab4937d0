#pragma once

#include "engine/ui/controls/scroll_view.h"

namespace Quor {

/// A scroll view inside others. Limited to one axis, it leaves them the drags that start along the other; without a
/// limit all of them follow every drag.
class NestedScrollRect final : public ScrollView {
public:
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    bool HasLimitScroll() const { return _isOnlyHorizontal || _isOnlyVertical; }
    void PassOn(void (IDragHandler::*handle)(PointerEvent&), PointerEvent& event);

    bool _isOnlyHorizontal = false;
    bool _isOnlyVertical = false;
    FIELDS(_isOnlyHorizontal, _isOnlyVertical)

    bool _isPrioritizeParent = false;
};

/// Passes every drag on its node to all the drag handlers above.
class NestedScroll final : public UiElement, public IDragHandler {
public:
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
};

} // namespace Quor
