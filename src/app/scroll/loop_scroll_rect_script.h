#pragma once

#include "engine/ui/controls/recycling_list.h"

namespace Quor {

/// Feeds the recycling list on its node from a screen's callbacks, and starts it afresh whenever it is shown.
class LoopScrollRectScript final : public Component {
public:
    using Requires = RecyclingList;

    /// Fills the list from its first item.
    void Setup(Owner owner, std::function<void(Ref<Node> cell, int index)> refreshAction, int count,
               std::function<Ref<Node>(int index)> rentAction, std::function<void(Ref<Node> cell)> retunrAction);
    /// Starts again at the first item: now, or in the next frame.
    void ResetRefillCells(int count);
    void ResetPoolScroll();
    /// Calls off a refill that is due in the next frame.
    void Clear() { _pendingRefill.Dispose(); }

    int TotalCount() const { return List()->TotalCount; }
    /// Where cells live.
    Ref<Node> ParentTransform() const { return List()->Content()->GetNode(); }

private:
    void OnEnable() override { ResetPoolScroll(); }
    Ref<RecyclingList> List() const { return GetComponent<RecyclingList>(); }

    Subscription _pendingRefill;
};

} // namespace Quor
