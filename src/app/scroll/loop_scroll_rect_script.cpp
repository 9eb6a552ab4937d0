/*
 * Hands a screen's callbacks to the recycling list and refills it, either at once or in the next
 * frame.
 */
#include "app/scroll/loop_scroll_rect_script.h"

#include "engine/reactive/streams.h"

namespace Quor {

REGISTER_COMPONENT(LoopScrollRectScript);

void LoopScrollRectScript::Setup(Owner owner, std::function<void(Ref<Node>, int)> refreshAction, int count,
                                 std::function<Ref<Node>(int)> rentAction,
                                 std::function<void(Ref<Node>)> retunrAction) {
    // The source must be set before the refill, which needs cells. Its order is rent, return,
    // refresh, unlike the parameters.
    List()->SetSource(owner, {std::move(rentAction), std::move(retunrAction), std::move(refreshAction)});
    ResetRefillCells(count);
    // The list has just been filled, so a refill still due from `OnEnable` would only repeat the
    // work.
    Clear();
}

void LoopScrollRectScript::ResetRefillCells(int count) {
    List()->TotalCount = count;
    List()->Refill();
}

void LoopScrollRectScript::ResetPoolScroll() {
    // Drops an earlier request, so that several calls in one frame lead to one refill.
    Clear();
    _pendingRefill = Streams::NextFrame().Subscribe(this, [this] { List()->Refill(); });
}

} // namespace Quor
