/*
 * Sends the requests of the event screens and applies each response to the user's data just when
 * the call succeeded. Callers wait for the returned task and learn the outcome from it: a bool in
 * most cases, the result code for the home data.
 */
#include "outgame/events/event_model.h"

#include "app/game_manager.h"
#include "base/scope_guard.h"
#include "network/endpoints/event.h"
#include "network/endpoints/gacha.h"
#include "network/endpoints/home.h"
#include "network/endpoints/shop.h"
#include "outgame/events/event_content.h"
#include "rules/pack_request.h"

namespace Quor {

REGISTER_COMPONENT(EventModel);

void EventModel::Initialize() {
    _initializing.Begin();
    // Initialize returns at once. IsInitialized turns true later, when the game manager reports
    // that it has loaded.
    GameManager::IsLoaded().Subscribe(this, [this] { IsInitialized = true; });
}

Task<bool> EventModel::RequestGetEventList() {
    // The exchange tests and sets the flag in one step. A second call during a running one sends
    // nothing and gets false, the same answer as for a failure.
    if (std::exchange(_isRequest, true)) {
        co_return false;
    }
    // Clears the flag on every way out, exceptions included. It stands after the test so that a
    // refused call does not clear the flag of the one still running.
    const ScopeGuard endRequest([this] { _isRequest = false; });
    co_await WaitForTurn();
    const auto [response, ok] = co_await CallApi(Server::Event::EventGetEventListPost);
    if (ok) {
        EventContent::StoreList(*response.Data);
    }
    co_return ok;
}

Task<bool> EventModel::PurchaseItem(Shared<Models::ShopPack> shopPack, int count, std::string receipt,
                                    std::string signature) {
    auto request = PackRequest<Models::PurchaseItemRequest>(*shopPack, receipt, signature, false);
    request.Count = count;
    // Leaves the skip-ad field empty, whatever PackRequest put there.
    request.IsSkipAd.reset();
    const auto [response, ok] = co_await CallApi(Server::Shop::ShopPurchaseItemPost, request);
    if (ok) {
        StorePurchasedPack(*response.Data);
    }
    co_return ok;
}

Task<bool> EventModel::ShopPresentItem(int presentId, int count) {
    const auto [response, ok] =
        co_await CallApi(Server::Shop::ShopPresentItemPost, {.PresentId = presentId, .Count = count});
    if (ok) {
        UpdatePossessions(*response.Data);
    }
    co_return ok;
}

Task<bool> EventModel::GachaUnlockNextBoxGachaPost(int gachaId) {
    const auto [response, ok] = co_await CallApi(Server::Gacha::GachaUnlockNextBoxGachaPost, {.GachaId = gachaId});
    if (ok) {
        UpdateUserGachaData(response.Data->UserGachas, response.Data->Gachas);
    }
    co_return ok;
}

Task<int> EventModel::RequestGetHomeInfo() {
    const auto [response, ok] = co_await CallApi(Server::Home::HomeGetHomeInfoPost);
    if (ok) {
        UpdateHome(response.Data);
        FinishCallApi();
    }
    // The code is returned on failure too, so the caller can tell one result from another.
    co_return response.ResultCode;
}

} // namespace Quor
