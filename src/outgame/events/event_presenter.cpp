/*
 * Wires the event tab's view to its model and hands the view the server calls as callbacks, so
 * that the view needs no presenter or model of its own. Initialize passes these on, then a
 * separate task waits for readiness before the first list is built. Purchases and presents run
 * through AfterGrant, which tells the rest of the UI about the change, while gacha plays go to the
 * treasure box presenter.
 */
#include "outgame/events/event_presenter.h"

#include "app/game_manager.h"
#include "engine/scene/lookup.h"
#include "outgame/events/event_model.h"
#include "outgame/events/event_view.h"
#include "outgame/gacha/treasure_box_content_presenter.h"
#include "outgame/gacha/treasure_box_data.h"
#include "protocol/local_app_const.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

REGISTER_COMPONENT(EventPresenter);

EventPresenter::EventPresenter() = default;

void EventPresenter::Initialize() {
    _initializing.Begin();
    _model->Initialize();
    const Ref<EventPresenter> self = this;
    _view->Initialize([model = _model] { return model->RequestGetEventList(); },
                      {
                          .PurchaseApi = [self](auto... order) { return self->PurchaseItem(order...); },
                          .PresentApi = [self](int id, int count) { return self->ShopPresentItem(id, count); },
                          .PlayGachaApi = PlayGacha,
                          .NextBoxGachaApi = [self](int gachaId) { return self->GachaUnlockNextBoxGacha(gachaId); },
                          .GetHomeInfo = [model = _model] { return model->RequestGetHomeInfo(); },
                      });
    // Not awaited, so Initialize returns without waiting for IsReady; code that needs the bound
    // tab must look at IsInitialized.
    BindWhenReady();
}

Task<> EventPresenter::BindWhenReady() {
    co_await WaitUntil([this] { return IsReady; });
    _view->OnClickTipsButton().Subscribe(
        this, [] { QuorDialogUtility::ShowTipsDialog(LocalAppConst::TriggerHelpScene::Event); });
    // Starts the view's refresh without waiting for it, so IsInitialized can turn true before the
    // panels exist.
    UpdateContent();
    IsInitialized = true;
}

void EventPresenter::StartMoveScroll() {
    _view->UpdateHoldings();
}

void EventPresenter::UpdateContent() {
    _view->UpdateEventListContents();
}

void EventPresenter::ResetEventSelect() {
    _view->ResetSelectEvent();
}

Task<bool> EventPresenter::PurchaseItem(Shared<Models::ShopPack> shopPack, int count, std::string receipt,
                                        std::string signature) {
    return AfterGrant(_model->PurchaseItem(shopPack, count, std::move(receipt), std::move(signature)));
}

Task<bool> EventPresenter::ShopPresentItem(int presentId, int count) {
    return AfterGrant(_model->ShopPresentItem(presentId, count));
}

// Takes the request as a task so that both kinds of grant share one ending. A failed request sends
// no update, and true reaches the view only after the stack limit check has finished.
Task<bool> EventPresenter::AfterGrant(Task<bool> request) {
    if (!co_await request) {
        co_return false;
    }
    OnShouldUpdateUI.Send();
    co_await GameManager::CheckItemStackLimitOverDialog();
    co_return true;
}

Task<bool> EventPresenter::PlayGacha(Shared<TreasureBoxData> gacha, int count) {
    // Inactive nodes are searched too, as the gacha content may be switched off while the event
    // tab is in front.
    const auto gachas = FindComponent<TreasureBoxContentPresenter>(Inactive::Include);
    co_await gachas->PlayTreasureBox(gacha->Data->Category, /*isUseAd=*/false, /*eventId=*/0, gacha->PayItemId, count,
                                     nullptr);
    co_return true;
}

Task<bool> EventPresenter::GachaUnlockNextBoxGacha(int gachaId) {
    return _model->GachaUnlockNextBoxGachaPost(gachaId);
}

} // namespace Quor
