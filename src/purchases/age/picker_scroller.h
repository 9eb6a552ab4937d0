#pragma once

#include "engine/reactive/stream.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_element.h"

namespace Quor {

/// The motion of a vertical picker: it follows drags, taps and the wheel, and always comes to rest on an item.
/// Positions count items, and the item at the position lies in the middle of the node.
class PickerScroller final : public UiElement, public IDragHandler, public IPointerClickHandler, public IWheelHandler {
public:
    void SetTotalCount(int count);
    void JumpTo(int index);

    Stream<float> OnValueChanged() const { return _moved; }
    /// The item that the player has chosen, as soon as the picker heads for it.
    Stream<int> OnSelectionChanged() const { return _chosen; }

private:
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    bool OnWheel(Vector2 notches) override;
    void OnDisable() override;
    void Update() override;

    /// How many items a screen point lies above the middle.
    float ItemsAboveMiddle(Vector2 screenPoint);
    int NearestItem(float position) const;
    void HeadFor(float position);
    void MoveTo(float position);

    float _itemHeight = 80;
    FIELDS(_itemHeight)

    int _totalCount = 0;
    int _target = 0;
    float _position = 0;
    /// While a finger drags: the position less that finger's height, and the speed in items per second.
    std::optional<float> _dragOffset;
    float _velocity = 0;
    float _lastPosition = 0;
    Subject<float> _moved;
    Subject<int> _chosen;
};

} // namespace Quor
