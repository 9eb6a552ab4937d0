/*
 * Shows a long list with a few items that change places. ShowData makes the items on its first
 * call, fills them and sizes the content to the data. Update then compares the scroll offset with
 * the first item's position and moves items from one end of the deque to the other, placing and
 * refilling each one. The deque stays in list order, and its front always stands at
 * `_currentItemNo`.
 */
#include "framework/scroll/infinite_scroll_view.h"

#include "engine/ui/controls/scroll_view.h"

#include <algorithm>

namespace Quor::Kestrel {

InfiniteScrollViewBase::InfiniteScrollViewBase() = default;

float InfiniteScrollViewBase::ItemScale() {
    // Measured once and kept, so a later change of the prototype's size has no effect.
    if (_itemScale < 0) {
        const Vector2 size = _itemPrototype->Size();
        _itemScale = IsHorizontal() ? size.x : size.y;
    }
    return _itemScale;
}

bool InfiniteScrollViewBase::IsHorizontal() const {
    return _scrollRect->Horizontal;
}

bool InfiniteScrollViewBase::IsLoopContent() const {
    return _scrollRect->Movement == ScrollMovement::Unrestricted;
}

Ref<RectTransform> InfiniteScrollViewBase::Content() const {
    return _scrollRect->Content();
}

float InfiniteScrollViewBase::AnchoredPosition() const {
    const Vector2 offset = _scrollRect->Offset();
    return IsHorizontal() ? -offset.x : -offset.y;
}

void InfiniteScrollViewBase::InstantiateItems() {
    ItemScale(); // Measured while the prototype still shows.
    // The prototype is only a pattern and stays hidden; each clone is switched on by itself.
    _itemPrototype->GetNode()->SetActive(false);
    for (int position = 0; position < _instantateItemCount; ++position) {
        const Ref<RectTransform> item = Clone(_itemPrototype, Content()->GetNode());
        item->GetNode()->Name = std::to_string(position);
        Place(item, position);
        _itemList.push_back(item);
        item->GetNode()->SetActive(true);
        if (OnInstantiateItem) {
            OnInstantiateItem(item->GetNode());
        }
    }
}

void InfiniteScrollViewBase::ShowData(int count) {
    if (_itemList.empty()) {
        InstantiateItems();
    }
    _dataCount = count;
    int position = _currentItemNo;
    for (const Ref<RectTransform>& item : Items()) {
        UpdateItem(position++, item);
    }
    // There is no gap after the last item: three items of 100 with a space of 10 need 3 * 110 - 10
    // = 320.
    const float length = count > 0 ? Step() * static_cast<float>(count) - _space : 0;
    if (IsHorizontal()) {
        Content()->SetWidth(length);
    } else {
        Content()->SetHeight(length);
    }
    MarkRefreshed();
}

void InfiniteScrollViewBase::Update() {
    ViewBase::Update();
    // A step of zero would mean a division by zero below, and there is nothing to move before the
    // first ShowData.
    if (_itemList.empty() || Step() <= 0) {
        return;
    }
    const auto itemsKeptBefore = static_cast<float>(std::max(_offsetCount - 1, 0));
    // With a step of 100, an offset of 250 and no items kept before, this is 2.5, and the first
    // item settles at position 2. With `_offsetCount` at 2 it is 1.5, and the first settles at 1.
    const float wantedFirst = -AnchoredPosition() / Step() - itemsKeptBefore;
    // The two loops leave a whole step between their limits, so an item moved by one is not moved
    // back by the other.
    while (wantedFirst > static_cast<float>(_currentItemNo + 1)) {
        MoveFirstItemToEnd();
    }
    while (wantedFirst < static_cast<float>(_currentItemNo)) {
        MoveLastItemToFront();
    }
}

void InfiniteScrollViewBase::MoveFirstItemToEnd() {
    // The position just past the last item: with nine items from 0 it is 9, and the first becomes
    // 1.
    const int position = _currentItemNo++ + _instantateItemCount;
    _itemList.push_back(_itemList.front());
    _itemList.pop_front();
    Place(_itemList.back(), position);
    UpdateItem(position, _itemList.back());
}

void InfiniteScrollViewBase::MoveLastItemToFront() {
    const int position = --_currentItemNo;
    _itemList.push_front(_itemList.back());
    _itemList.pop_back();
    Place(_itemList.front(), position);
    UpdateItem(position, _itemList.front());
}

void InfiniteScrollViewBase::Place(Ref<RectTransform> item, int position) {
    item->SetAnchoredPosition((IsHorizontal() ? Vector2::Right : Vector2::Down) *
                              (Step() * static_cast<float>(position)));
}

void InfiniteScrollViewBase::UpdateItem(int position, Ref<RectTransform> item) {
    const bool wraps = IsLoopContent() && _dataCount > 0;
    // The remainder of a negative number is negative in C++, so the count is added: for 13
    // entries, position -1 gives -1, then 12, the last entry.
    const int dataIndex = wraps ? (position % _dataCount + _dataCount) % _dataCount : position;
    const Ref<ViewBase<>> view = item->GetComponent<ViewBase<>>();
    // Without looping, positions before the start or past the end hide their item. With no data
    // every item is hidden, and `wraps` is false, which avoids a remainder by zero.
    const bool isShown = view && dataIndex >= 0 && dataIndex < _dataCount;
    item->GetNode()->SetActive(isShown);
    if (isShown) {
        FillItem(*view, dataIndex);
    }
}

} // namespace Quor::Kestrel
