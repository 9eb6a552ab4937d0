/*
 * Moves between the five pages and does the work due when one is left or reached. A flick is
 * recorded at the press, judged at the release and passed to the footer as a change of tab, while
 * ChangeActiveBaseObject scrolls the view directly. When the pager reports an arrival,
 * ChangeActiveBaseContent runs the leaving work from _lastObjectType, then the arriving work. The
 * tabs must have been registered through SetBaseObject before that, since their presenters are
 * called without a null check.
 */
#include "outgame/shell/base_home_model.h"

#include "app/game_manager.h"
#include "app/input_guard.h"
#include "engine/input/input.h"
#include "engine/scene/lookup.h"
#include "outgame/equipment/equip_model.h"
#include "outgame/equipment/equip_presenter.h"
#include "outgame/home/home_presenter.h"
#include "outgame/shell/base_home_view.h"
#include "outgame/shell/footer/footer_model.h"
#include "outgame/shell/footer/footer_presenter.h"
#include "outgame/shop/shop_presenter.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <cmath>

namespace Quor {
namespace {

/// A swipe travels at least this many pixels, in at most this many seconds.
constexpr float FlickDistance = 60;
constexpr float FlickTime = 0.4F;

bool IsPage(int index) {
    return index >= 0 && index < BaseHomeView::TotalUI;
}

} // namespace

BaseHomeModel::ObjectType BaseHomeModel::GetObjectTypeByIndex(int index) {
    return IsPage(index) ? static_cast<ObjectType>(index) : ObjectType::Shop;
}

// Goes through GetObjectTypeByIndex so that a value outside the pages becomes the shop's index
// instead of reaching the array.
int BaseHomeModel::GetIndexByObjectType(ObjectType type) {
    return static_cast<int>(GetObjectTypeByIndex(static_cast<int>(type)));
}

void BaseHomeModel::SetBaseHomePresenter(Ref<BaseHomePresenter> presenter) {
    _footerPresenter->SetBaseHomePresenter(presenter);
}

void BaseHomeModel::SetBaseObject(ObjectType type, Ref<HomeUIPresenterBase> presenter) {
    _baseHomePresenterDict[GetIndexByObjectType(type)] = presenter;
}

void BaseHomeModel::ChangeActiveBaseObject(ObjectType type, bool isFlash) {
    _view->MoveScroll(GetIndexByObjectType(type), isFlash);
}

void BaseHomeModel::ChangeActiveAroundBaseContent(int index) {
    // The neighbours are activated too, so that they have content while the pager slides. At index
    // 0 the page -1 is skipped, leaving 0 and 1.
    for (const int page : {index - 1, index, index + 1}) {
        if (IsPage(page)) {
            _baseHomePresenterDict[page]->SetContentActive(true);
        }
    }
}

void BaseHomeModel::ChangeActiveBaseContent(int index) {
    const ObjectType reached = GetObjectTypeByIndex(index);
    _baseHomePresenterDict[GetIndexByObjectType(reached)]->AddScenes();

    // _lastObjectType still names the page being left here, which is why it is overwritten at the
    // very end.
    if (_lastObjectType == ObjectType::Shop) {
        SetActiveShopBadge();
    } else if (_lastObjectType == ObjectType::Equip) {
        SetEquipRebuildRootLayoute();
    }
    if (reached != ObjectType::Equip) {
        _view->EquipUIPresenter->SetActiveCharacter(false);
        _view->EquipUIPresenter->RefreshEquipIcon();
    }
    _view->HomeUIPresenter->SetContentActive(reached == ObjectType::Home);
    if (reached == ObjectType::Event) {
        // Started without waiting, so the arrival finishes before the answer is known. On the shop
        // page the same check runs inside TransitionShopEvent.
        IslivingEvent();
    } else if (reached == ObjectType::Shop) {
        TransitionShopEvent();
    }
    _lastObjectType = reached;
}

BaseHomeModel::ObjectType BaseHomeModel::GetActiveObjectType() const {
    return GetObjectTypeByIndex(_view->CurrentIndex());
}

void BaseHomeModel::ChangeSideActiveBaseObject(bool isLeft) {
    // From Home at 2, left gives Equip at 1 and right gives Ability at 3. Past either end the step
    // is ignored rather than wrapped.
    const int target = GetIndexByObjectType(GetActiveObjectType()) + (isLeft ? -1 : 1);
    if (IsPage(target)) {
        _footerPresenter->ChangeFooter(GetObjectTypeByIndex(target));
    }
}

void BaseHomeModel::OnBeginPress() {
    _press = {Input::PointerPosition(), Time::Realtime()};
}

void BaseHomeModel::OnEndDrag() {
    // Taking the press out clears it, so one press can turn at most one page.
    const auto press = std::exchange(_press, std::nullopt);
    if (!press || Time::Realtime() - press->Time > FlickTime) {
        return;
    }
    const Vector2 travel = Input::PointerPosition() - press->Position;
    // A travel of (80, 30) turns the page, (50, 10) is too short, and (60, 70) is more vertical
    // than horizontal.
    if (travel.Length() >= FlickDistance && std::abs(travel.x) >= std::abs(travel.y)) {
        // The page follows the finger, so a move to the right brings in the page on the left.
        ChangeSideActiveBaseObject(travel.x >= 0);
    }
}

bool BaseHomeModel::CanFlick() {
    return !QuorDialogUtility::IsOpen() && !GameManager::IsTapBlock && !InputGuard::AreTapsBlocked();
}

void BaseHomeModel::SetActiveShopBadge() {
    _footerPresenter->Model()->SetActiveBadge(ObjectType::Shop, _view->ShopUIPresenter->IsFreeShopItem());
}

void BaseHomeModel::SetActiveEquipBadge() {
    _footerPresenter->Model()->SetActiveEquipBadge(_view->EquipUIPresenter->CanSynthesisEquip());
}

void BaseHomeModel::SetActiveEquipBadgeEvent() {
    _view->EquipUIPresenter->BindEvent(this, [this] { SetActiveEquipBadge(); });
}

void BaseHomeModel::SetEquipRebuildRootLayoute() {
    _view->EquipUIPresenter->RebuildRootLayout();
}

void BaseHomeModel::UpdateShopContent() {
    _view->ShopUIPresenter->UpdateContent();
}

Task<> BaseHomeModel::TransitionShopEvent() {
    // The shop is redrawn after the answer, because the redraw takes it as an argument. The home
    // tab has been told by then if the event ended.
    const bool hasEventEnded = co_await IslivingEvent();
    _view->ShopUIPresenter->UpdateShopUI(hasEventEnded);
}

Task<bool> BaseHomeModel::IslivingEvent() {
    const bool hasEventEnded = co_await FindComponent<EquipModel>()->IsLeavingEvent();
    if (hasEventEnded) {
        _view->HomeUIPresenter->EventSubject.Send();
    }
    co_return hasEventEnded;
}

} // namespace Quor
