/*
 * Carries the tab pages on one snap-scrolling pager and passes its signals on. Initialize wires
 * the pager to the view's subjects and has to run before listeners can hear from it; after that,
 * drags and moves made through MoveScroll are both reported from the pager's own signals. Hiding
 * the shell and blocking raycasts both lead to SetTapBlock, which keeps header, footer and
 * flicking in the same state.
 */
#include "outgame/shell/base_home_view.h"

#include "app/scroll/snap_scroll_rect.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout/rect_transform.h"
#include "outgame/characters/abilities/ability_presenter.h"
#include "outgame/equipment/equip_presenter.h"
#include "outgame/events/event_presenter.h"
#include "outgame/home/home_presenter.h"
#include "outgame/shell/footer/footer_presenter.h"
#include "outgame/shell/header/header_presenter.h"
#include "outgame/shop/shop_presenter.h"

namespace Quor {

REGISTER_COMPONENT(BaseHomeView);

void BaseHomeView::Initialize() {
    _initializing.Begin();
    SnapScrollRect& pager = *_snapScrollRect;
    pager.Setup(TotalUI);
    // Skip(1) drops the first index delivered, so listeners hear of later changes and not of the
    // starting page.
    pager.Index().Skip(1).Subscribe(this, [this](int index) { OnChangeScrollIndex.Send(index); });
    pager.OnStartDraggingOrMoving.Subscribe(this, [this] { OnStartMoveScroll.Send(CurrentIndex()); });
    pager.OnUpdateDraggingOrMoving.Subscribe(this,
                                             [this] { OnUpdateMoveScroll.Send(_snapScrollRect->CurrentViewIndex()); });
    pager.OnFinishDraggingOrMoving.Subscribe(this, [this] { OnFinishMoveScroll.Send(CurrentIndex()); });
    IsInitialized = true;
}

void BaseHomeView::MoveScroll(int index, bool isFlash) {
    OnScroll.Send();
    if (isFlash) {
        _snapScrollRect->ChangeIndex(index);
    } else {
        _snapScrollRect->MoveAt(index);
    }
}

void BaseHomeView::Realign() {
    // Calls the pager directly, since MoveScroll would also send OnScroll.
    _snapScrollRect->ChangeIndex(CurrentIndex());
}

int BaseHomeView::CurrentIndex() const {
    return _snapScrollRect->Index().Value();
}

void BaseHomeView::SetTapBlock(bool isBlock) {
    _headerUIPresenter->SetTapBlock(isBlock);
    _footerUIPresenter->SetTapBlock(isBlock);
    _snapScrollRect->FlickEnable = !isBlock;
}

void BaseHomeView::SetActiveForMainCanvas(bool active) {
    // Without a canvas group nothing happens, and taps stay as they were. With one, hiding passes
    // false on, which becomes SetTapBlock(true).
    if (_canvasGroup) {
        _canvasGroup->Alpha = active ? 1 : 0;
        _canvasGroup->Interactable = active;
        SetBlockRaycastsForMainCanvas(active);
    }
}

void BaseHomeView::SetBlockRaycastsForMainCanvas(bool raycast) {
    if (_canvasGroup) {
        _canvasGroup->BlocksRaycasts = raycast;
        SetTapBlock(!raycast);
    }
}

} // namespace Quor
