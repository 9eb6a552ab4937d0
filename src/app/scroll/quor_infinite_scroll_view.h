#pragma once

#include "engine/ui/canvas.h"
#include "framework/scroll/infinite_scroll_view.h"

namespace Quor {

/// The framework's recycling list, which can also space its items so that each has the screen's width to itself.
template <class TItemRefreshData>
class QuorInfiniteScrollView : public Kestrel::InfiniteScrollView<TItemRefreshData> {
protected:
    void InstantiateItems() override {
        if (_isAdjustSpaceOnScreenSize) {
            const Ref<Canvas> canvas = this->template GetComponentInParent<Canvas>();
            const float space = canvas->GetRect()->Size().x - this->ItemScale();
            if (space > 0) {
                this->_space = space;
            }
        }
        Kestrel::InfiniteScrollView<TItemRefreshData>::InstantiateItems();
    }

private:
    bool _isAdjustSpaceOnScreenSize = false;
    FIELDS(_isAdjustSpaceOnScreenSize)
};

} // namespace Quor
