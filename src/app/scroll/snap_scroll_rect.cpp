/*
 * Moves a horizontal scroll view page by page. Three indices work together: `_index` is the
 * target, `_currentIndex` publishes that target to others, and `_currentViewIndex` follows what is
 * in view. A drag ends in a flick or a snap, both of which go through `StartMove`, and its tween
 * ends in `FinishMove`. `Update` reports the spell of dragging and moving and notices its end.
 * `Setup` must have given the page count, or there is only position 0.
 */
#include "app/scroll/snap_scroll_rect.h"

#include "base/numeric.h"
#include "engine/render/screen.h"

#include <algorithm>
#include <numeric>

namespace Quor {

REGISTER_COMPONENT(SnapScrollRect);

namespace {

/// A drag is a flick when its last steps average more than this share of the screen's width.
constexpr float FlickThreshold = 0.01F;
constexpr std::size_t FlickStepCount = 10;

} // namespace

SnapScrollRect::SnapScrollRect() {
    Horizontal = true;
    Vertical = false;
    // After a release the snap tween alone should move the content; inertia would pull against it.
    Inertia = false;
}

void SnapScrollRect::Setup(int objLength) {
    _itemCount = objLength;
}

int SnapScrollRect::GetCenterIndex() {
    // Positions run from 0 to 1 over the gaps between pages. With 5 pages, 0.6 * 4 = 2.4 gives
    // page 2.
    return IsPaged() ? ClampIndex(RoundToInt(HorizontalPosition() * static_cast<float>(MaxIndex()))) : 0;
}

int SnapScrollRect::ClampIndex(int index) const {
    // With no pages `MaxIndex` is -1, and `std::clamp` needs an upper bound that is not below the
    // lower.
    return std::clamp(index, 0, std::max(MaxIndex(), 0));
}

float SnapScrollRect::GetSnapPosition() const {
    // The reverse of `GetCenterIndex`: page 3 of 5 lies at 3 / 4 = 0.75. `IsPaged` also keeps a
    // single page from dividing by zero.
    return IsPaged() ? static_cast<float>(ClampIndex(_index)) / static_cast<float>(MaxIndex()) : 0;
}

void SnapScrollRect::MoveAt(int index, bool isFlash) {
    if (!_isDragging) {
        // Stored as given, even out of range. It is clamped wherever it becomes a position or a
        // published page.
        _index = index;
        StartMove(isFlash ? _flashScrollSpeed : _scrollSpeed);
    }
}

void SnapScrollRect::ChangeIndex(int index) {
    KillSnapTween();
    _index = index;
    StopMovement();
    SetHorizontalPosition(GetSnapPosition());
    _currentViewIndex = ClampIndex(_index);
    _currentIndex.Set(_currentViewIndex);
}

void SnapScrollRect::StartMove(float seconds) {
    _snapTween.Kill();
    BeginSpell();
    _isMoving = true;
    const auto step = [this](float position) {
        StopMovement();
        SetHorizontalPosition(position);
        _currentViewIndex = GetCenterIndex();
        // Publishes the target from the first step on, not the page passing by, so listeners hear
        // of the new page before it arrives.
        _currentIndex.Set(ClampIndex(_index));
    };
    _snapTween =
        Tweens::To(this, HorizontalPosition(), GetSnapPosition(), seconds, step).SetUnscaled().OnComplete([this] {
            FinishMove();
        });
}

void SnapScrollRect::FinishMove() {
    _isMoving = false;
    _currentViewIndex = ClampIndex(_index);
    _currentIndex.Set(_currentViewIndex);
    OnFinishEvent.Send();
}

void SnapScrollRect::StopMove() {
    _isDragging = false;
    // The next drag must not count the steps of this one towards a flick.
    _dragDeltas.clear();
    KillSnapTween();
}

void SnapScrollRect::KillSnapTween() {
    _snapTween.Kill();
    _isMoving = false;
}

void SnapScrollRect::SetIsDragEnable(bool isEnable) {
    // The flag has to be cleared here, as the coming `OnEndDrag` then finds no drag and starts no
    // snap.
    if (!isEnable && std::exchange(_isDragging, false)) {
        ChangeIndex(_currentIndex.Value());
    }
    _isDragEnable = isEnable;
}

void SnapScrollRect::BeginSpell() {
    // Sends once per spell: a drag and the snap that follows it share one start.
    if (!std::exchange(_isDraggingOrMoving, true)) {
        OnStartDraggingOrMoving.Send();
    }
}

void SnapScrollRect::OnBeginDrag(PointerEvent& event) {
    if (!_isDragEnable) {
        return;
    }
    ScrollView::OnBeginDrag(event);
    BeginSpell();
    // Stops a running move, so that tween and finger do not both set the position. It clears
    // `_isDragging` too, so the flag is set after it.
    StopMove();
    _isDragging = true;
}

void SnapScrollRect::OnDrag(PointerEvent& event) {
    if (!FlickEnable || !_isDragging) {
        return;
    }
    ScrollView::OnDrag(event);
    _dragDeltas.push_back(event.Delta.x);
    if (_dragDeltas.size() > FlickStepCount) {
        _dragDeltas.pop_front();
    }
}

void SnapScrollRect::OnEndDrag(PointerEvent& event) {
    ScrollView::OnEndDrag(event);
    // Cleared before the flick is tried, because `MoveAt` ignores calls during a drag.
    if (!std::exchange(_isDragging, false)) {
        return;
    }
    const int previousIndex = std::exchange(_index, GetCenterIndex());
    // A flick counts only if the drag itself has not changed the page; otherwise it would turn
    // two. From page 2 of 5, release at 0.6 is still page 2 and may flick, while 0.7 * 4 = 2.8 is
    // page 3 and just snaps.
    const bool isFlick = _index == previousIndex && TryFlick();
    if (!isFlick && _snapEnable) {
        StartMove(_snapSpeed);
    }
}

bool SnapScrollRect::TryFlick() {
    if (_dragDeltas.empty()) {
        return false;
    }
    const float mean = std::reduce(_dragDeltas.begin(), _dragDeltas.end()) / static_cast<float>(_dragDeltas.size());
    // On a screen 1000 wide the mean must exceed 10. Steps of 12, 15 and 18 average 15, and being
    // positive, a move to the right, they turn back a page.
    if (std::abs(mean) <= FlickThreshold * static_cast<float>(Screen::Size().x)) {
        return false;
    }
    if (mean > 0) {
        MovePrev();
    } else {
        MoveNext();
    }
    return true;
}

void SnapScrollRect::Update() {
    if (_isDragging) {
        _currentViewIndex = GetCenterIndex();
    }
    if (_isDragging || _isMoving) {
        OnUpdateDraggingOrMoving.Send();
    } else if (std::exchange(_isDraggingOrMoving, false)) {
        OnFinishDraggingOrMoving.Send();
    }
}

} // namespace Quor
