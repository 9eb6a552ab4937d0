#pragma once

#include "framework/core/view_base.h"

#include <deque>

namespace Quor {
class RectTransform;
class ScrollView;
} // namespace Quor

namespace Quor::Kestrel {

/// A list of any length from a fixed number of items: one that leaves the view at one end comes back at the other.
/// With unrestricted scrolling the list goes round for ever.
///
/// The content is no layout group, and the item prototype is anchored at its top or left.
class InfiniteScrollViewBase : public ViewBase<> {
public:
    /// First to last on the screen.
    std::vector<Ref<RectTransform>> Items() const { return {_itemList.begin(), _itemList.end()}; }

    /// The length of an item along the list.
    float ItemScale();
    bool IsHorizontal() const;
    bool IsLoopContent() const;
    Ref<RectTransform> Content() const;
    /// Falls as the player scrolls on.
    float AnchoredPosition() const;

    /// Called once for each item, when the first refresh makes it.
    std::function<void(Ref<Node>)> OnInstantiateItem;

protected:
    InfiniteScrollViewBase();

    void Update() override;
    virtual void InstantiateItems();

    /// Fills the items again where they are, for data of this length.
    void ShowData(int count);

    float _space = 0;
    /// With more than 1, that many items less one are kept before the start of the view.
    int _offsetCount = 0;

private:
    static constexpr int DefaultItemCount = 9;

    virtual void FillItem(ViewBase<>& item, int dataIndex) = 0;

    float Step() { return ItemScale() + _space; }
    void Place(Ref<RectTransform> item, int position);
    void UpdateItem(int position, Ref<RectTransform> item);
    void MoveFirstItemToEnd();
    void MoveLastItemToFront();

    Ref<RectTransform> _itemPrototype;
    Ref<ScrollView> _scrollRect;
    int _instantateItemCount = DefaultItemCount;
    /// Negative until it has been taken from the prototype.
    float _itemScale = -1;
    FIELDS(_itemPrototype, _scrollRect, _instantateItemCount, _space, _offsetCount, _itemScale)

    std::deque<Ref<RectTransform>> _itemList;
    /// The position in the list of the first item.
    int _currentItemNo = 0;
    int _dataCount = 0;
};

/// The list for one type of data; its items are `ViewBase<T>`. Register it under a name to use it in a template.
template <class T>
class InfiniteScrollView : public InfiniteScrollViewBase {
public:
    void Refresh(std::vector<T> items) {
        _itemDataArrayCache = std::move(items);
        ShowData(static_cast<int>(_itemDataArrayCache.size()));
    }

    void RefreshAny(const std::any& data) final { Refresh(std::any_cast<std::vector<T>>(data)); }

private:
    void FillItem(ViewBase<>& item, int dataIndex) final {
        const T data = _itemDataArrayCache.at(dataIndex);
        if (auto* typed = dynamic_cast<ViewBase<T>*>(&item)) {
            typed->Refresh(data);
        } else {
            item.RefreshAny(data);
        }
    }

    std::vector<T> _itemDataArrayCache;
};

} // namespace Quor::Kestrel
