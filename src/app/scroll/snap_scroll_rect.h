#pragma once

#include "engine/tween/tween.h"
#include "engine/ui/controls/scroll_view.h"

#include <deque>

namespace Quor {

/// A horizontal pager: it snaps to the nearest page after a drag, and a flick turns one page.
class SnapScrollRect final : public ScrollView {
public:
    SnapScrollRect();

    /// Call it with the number of pages once the content is filled.
    void Setup(int objLength);

    void MoveNext() { MoveAt(std::min(_index + 1, MaxIndex())); }
    void MovePrev() { MoveAt(std::max(_index - 1, 0)); }
    /// Ignored during a drag. A flash move arrives with the next frame.
    void MoveAt(int index, bool isFlash = false);
    /// Jumps, and sends none of the notifications below.
    void ChangeIndex(int index);
    /// Switching it off during a drag puts the pager back on its page.
    void SetIsDragEnable(bool isEnable);
    void StopMove();

    /// The page that it rests on or moves to.
    const ReadOnlyProperty<int>& Index() const { return _currentIndex; }
    /// The page under the middle of the view.
    int CurrentViewIndex() const { return _currentViewIndex; }
    int MaxIndex() const { return _itemCount - 1; }
    bool IsMoving() const { return _isMoving; }

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    bool OnWheel(Vector2 notches) override { return false; }

    /// Without it the content does not follow the finger.
    bool FlickEnable = true;

    /// A move has arrived.
    Subject<> OnFinishEvent;
    /// The start, each frame, and the end of a spell of dragging and moving.
    Subject<> OnStartDraggingOrMoving;
    Subject<> OnUpdateDraggingOrMoving;
    Subject<> OnFinishDraggingOrMoving;

private:
    void Update() override;

    bool IsPaged() const { return Horizontal && _itemCount > 1; }
    int GetCenterIndex();
    int ClampIndex(int index) const;
    float GetSnapPosition() const;
    void KillSnapTween();
    void StartMove(float seconds);
    void FinishMove();
    void BeginSpell();
    bool TryFlick();

    bool _snapEnable = true;
    /// Durations in seconds: of a move, of a flash move and of the snap after a drag.
    float _scrollSpeed = 1;
    float _flashScrollSpeed = 0;
    float _snapSpeed = 0.25F;
    FIELDS(FlickEnable, _snapEnable, _scrollSpeed, _flashScrollSpeed, _snapSpeed)

    Property<int> _currentIndex;
    int _currentViewIndex = 0;
    int _index = 0;
    int _itemCount = 0;
    bool _isDragging = false;
    bool _isMoving = false;
    bool _isDraggingOrMoving = false;
    bool _isDragEnable = true;
    Tween _snapTween;
    std::deque<float> _dragDeltas;
};

} // namespace Quor
