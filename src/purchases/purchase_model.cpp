/*
 * Reports purchases made in the store to the server and applies what it grants. Each purchase
 * method picks the endpoint and the request for a tier and leaves the call to Pay, which adds the
 * receipt and updates what every reply has in common. The method then applies the parts peculiar
 * to its own reply and returns the purchase states, where null means that the purchase did not go
 * through. The remaining methods refresh the user's data or ask the server about purchase limits
 * and availability.
 */
#include "purchases/purchase_model.h"

#include "app/loading_manager.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/shops.h"
#include "network/endpoints/character.h"
#include "network/endpoints/gacha.h"
#include "network/endpoints/season.h"
#include "network/endpoints/shop.h"
#include "network/endpoints/user.h"
#include "protocol/schema/gachas.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/veyras.h"
#include "purchases/purchaser_manager.h"

namespace Quor {

REGISTER_COMPONENT(PurchaseModel);

// The request type is deduced from the endpoint alone, which lets callers pass a braced list of
// just the fields they know. The receipt, signature, currency and price are filled in here.
// Returns null for an invalid tier or a failed call.
template <class Reply, class Request>
Task<Shared<Reply>> PurchaseModel::Pay(Server::Endpoint<Reply, Request> endpoint, std::type_identity_t<Request> request,
                                       int tierId, StoreProduct product) {
    const MasterData::Tier tier = MasterUtility::GetTier(tierId);
    // An invalid tier ends here, before anything is sent.
    if (!tier.IsValid()) {
        co_return nullptr;
    }
    const auto parts = PurchaserManager::AnalysisReceipt(product);
    request.Receipt = parts.Receipt;
    request.Signature = parts.Signature;
    request.Currency = Currency;
    request.CurrencyPrice = static_cast<float>(tier.Japanese());

    // Lives until the coroutine ends, so it also spans the fetch of items further down.
    const Disposable indicator = LoadingManager::CreateConnectingTypeView();
    const auto [response, ok] = co_await CallApi(endpoint, request);
    if (!ok) {
        co_return nullptr;
    }
    const Shared<Reply> reply = response.Data;
    // Callers pass this list on and use null for failure, so a reply without states must carry an
    // empty list instead.
    if (!reply->PurchaseStates) {
        reply->PurchaseStates = EmptyList;
    }
    UpdatePossessions(*reply);
    // Decided at compile time by whether the reply type has such a member. If the fetch fails, the
    // purchase still counts as done and the items stay as they were.
    if (!requires { reply->UserItems; }) { // It leaves out those of a purchase bonus.
        co_await FetchItems();
    }
    co_return reply;
}

// The pack is looked up while the request is built, which happens before Pay checks the tier.
Task<PurchaseModel::States> PurchaseModel::PurchaseShopItemProccese(int tierId, StoreProduct product) {
    const auto reply = co_await Pay(Server::Shop::ShopPurchaseItemPost,
                                    {.ShopPackId = MasterUtility::GetShopPack(tierId).Id(), .Count = 1, .IsSkipAd = 0},
                                    tierId, product);
    if (!reply) {
        co_return nullptr;
    }
    co_return reply->PurchaseStates;
}

Task<PurchaseModel::States> PurchaseModel::ShopPurchaseDailyPackProccese(int tierId, StoreProduct product) {
    const auto reply = co_await Pay(Server::Shop::ShopPurchaseDailyPackPost,
                                    {.ShopPackId = MasterUtility::GetShopPack(tierId).Id()}, tierId, product);
    if (!reply) {
        co_return nullptr;
    }
    // Takes the whole reply, not just the states, so it has to run before only those are returned.
    UpdateDailyPackList(reply);
    co_return reply->PurchaseStates;
}

// The request starts empty, as Pay adds all that is sent beyond its defaults.
Task<PurchaseModel::States> PurchaseModel::SeasonPurchaseBattlePassPostProccese(int tierId, StoreProduct product) {
    const auto reply = co_await Pay(Server::Season::SeasonPurchaseBattlePassPost, {}, tierId, product);
    if (!reply) {
        co_return nullptr;
    }
    UpdateUserSeason(reply->UserSeason);
    co_return reply->PurchaseStates;
}

// Besides what Pay applies, this reply brings one changed item, which is stored along with the
// veyra.
Task<PurchaseModel::States> PurchaseModel::CharacterPurchaseVeyraProccese(int tierId, StoreProduct product) {
    const auto reply =
        co_await Pay(Server::Character::CharacterPurchaseVeyraPost,
                     {.VeyraId = MasterUtility::GetVeyraForRequirePriceValue(tierId).Id()}, tierId, product);
    if (!reply) {
        co_return nullptr;
    }
    UpdateUserVeyra(reply->UserVeyra);
    UpdateUserItem(reply->UserItem);
    co_return reply->PurchaseStates;
}

Task<PurchaseModel::States> PurchaseModel::PurchaseGachaPlayProccese(int tierId, StoreProduct product) {
    const auto reply =
        co_await Pay(Server::Gacha::GachaPlayGachaPost,
                     {.GachaId = MasterUtility::GetGachaData(tierId).Id(), .IsUseAd = 0}, tierId, product);
    if (!reply) {
        co_return nullptr;
    }
    // Stores the outcome of the play, since the caller gets only the purchase states.
    UpdateGachaResultData(reply);
    co_return reply->PurchaseStates;
}

// Works from the store's product alone: its store id leads to the tier, and its transaction id to
// its own state among those in the reply.
Task<PurchaseResponceState> PurchaseModel::PurchaseReStoreProccese(StoreProduct product) {
    const int tierId = MasterUtility::GetTierToAndroid(product.StoreSpecificId).Id();
    const auto reply = co_await Pay(Server::Shop::ShopIapRestorePost, {}, tierId, product);
    if (!reply) {
        co_return PurchaseResponceState::Failed;
    }
    // Applied before the states are judged, so the season is updated even when the result is
    // Allready or Failed.
    UpdateUserSeason(reply->UserSeason);
    // The call went through but lists no purchase, which is reported as Allready and not as a
    // failure.
    if (reply->PurchaseStates.empty()) {
        co_return PurchaseResponceState::Allready;
    }
    // The reply may list several purchases. If it holds only T2 while the product's transaction is
    // T1, the result is Failed.
    const auto own = reply->PurchaseStates.Find([&](const auto& state) { return state->Id == product.TransactionId; });
    co_return own ? static_cast<PurchaseResponceState>(own->State) : PurchaseResponceState::Failed;
}

// A failed call changes nothing, and the caller is not told.
Task<> PurchaseModel::FetchItems() {
    const auto [response, ok] = co_await CallApi(Server::User::UserGetStartupDataPost);
    if (ok) {
        UpdateSomeUserItems(response.Data->UserItems);
        UpdateSomeUserEquipments(response.Data->UserEquipments);
    }
}

// As with FetchItems, a failed call leaves the stored data as it was.
Task<> PurchaseModel::FetchVeyras() {
    const auto [response, ok] = co_await CallApi(Server::Character::CharacterGetUserVeyraListPost);
    if (ok) {
        UpdateUserEquipments(response.Data->UserEquipments);
        UpdateSomeUserVeyras(response.Data->UserVeyras);
    }
}

// On failure the result code is returned in place of the server's answer.
Task<int> PurchaseModel::RequestGetAvailablePurchase() {
    const auto [response, ok] = co_await CallApi(Server::Shop::ShopGetAvailablePurchasePost);
    co_return ok ? response.Data->Available : response.ResultCode;
}

Task<bool> PurchaseModel::RequestBirthData(int year, int month, int day) {
    const Disposable indicator = LoadingManager::CreateConnectingTypeView();
    const auto [response, ok] =
        co_await CallApi(Server::User::UserSetBirthDatePost, {.BirthYear = year, .BirthMonth = month, .BirthDay = day});
    // The user and the purchase limit for their age change together, and only once the server has
    // accepted the date.
    if (ok) {
        UpdateUser(response.Data->User);
        UpdateAgePurchaseLimit(response.Data->AgePurchaseLimit);
    }
    co_return ok;
}

} // namespace Quor
