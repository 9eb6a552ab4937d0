/*
 * Sends the shop's requests to the server and its purchases to the store. Callers get only a bool
 * back, because a fetched catalogue or a completed server purchase is put into the stored data,
 * from which the rest of the shop reads it. The pass dialog joins both ways of buying, since a
 * pass may or may not have a store tier.
 */
#include "outgame/shop/shop_model.h"

#include "app/dialogs/custom_dialog.h"
#include "base/scope_guard.h"
#include "engine/scene/lookup.h"
#include "masterdata/queries/shops.h"
#include "network/endpoints/shop.h"
#include "outgame/bonuses/season_reward_buy_pass_confirm_dialog.h"
#include "outgame/shell/base_home_model.h"
#include "persistence/stores/reply_stores.h"
#include "purchases/purchaser_manager.h"
#include "rules/pack_request.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

REGISTER_COMPONENT(ShopModel);

namespace {

using PassParameter = SeasonRewardBuyPassConfirmDialogParameter;

Shared<PassParameter> DescribePass(const Models::ShopPack& pack) {
    using enum PassParameter::PassCategory;
    const int price = MasterUtility::GetTier(pack.TierId).Japanese();
    // The price is tested before this category is used: price 0 gives TutorialADSkipPass whatever
    // the limit is. At price 480, a limit of 0 gives ADSkipPass and a limit of 1 gives
    // FirstADSkipPass.
    const auto paidCategory = pack.PurchaseLimit < 1 ? ADSkipPass : FirstADSkipPass;
    return Share(PassParameter{
        .Price = price,
        .Category = price < 1 ? TutorialADSkipPass : paidCategory,
        .Banner = "shop_banner_ad_skip_001",
    });
}

} // namespace

void ShopModel::Initialize() {
    _initializing.Begin();
    IsInitialized = true;
}

Task<bool> ShopModel::RequestGetShopList() {
    if (_isLoading) {
        co_return false;
    }
    co_await WaitForTurn();
    _isLoading = true;
    // The guard clears the flag on every way out, also when the call fails. If it stayed set, all
    // later requests would be turned away with false.
    const ScopeGuard loading([this] { _isLoading = false; });
    const auto [response, ok] = co_await CallApi(Server::Shop::ShopGetShopListPost);
    if (ok) {
        UpdateShopList(response.Data);
        UpdateUserGachaData(response.Data->UserGachas, response.Data->Gachas, response.Data->UserBoxGachaItems);
    }
    co_return ok;
}

Task<bool> ShopModel::PurchaseItem(Shared<Models::ShopPack> shopPack, int count, std::string receipt,
                                   std::string signature, bool isSkipAd) {
    auto request = PackRequest<Models::PurchaseItemRequest>(*shopPack, receipt, signature, isSkipAd);
    request.Count = count;
    const auto [response, ok] = co_await CallApi(Server::Shop::ShopPurchaseItemPost, request);
    if (ok) {
        StorePurchasedPack(*response.Data);
    }
    co_return ok;
}

Task<bool> ShopModel::PurchaseInStore(Shared<Models::ShopPack> shopPack) {
    // The && stops at the first false, so the store is not asked to sell while purchases are
    // unavailable.
    co_return co_await PurchaserManager::CheckAvailablePurchase() &&
        co_await PurchaserManager::Instance()->BuyProductID(MasterUtility::GetTier(shopPack->TierId));
}

Task<bool> ShopModel::PurchaseAdSkip(Shared<Models::ShopPack> shopPack) {
    // A pack without a valid tier goes to the server instead, as a single item with an empty
    // receipt and signature.
    const bool isSoldInStore = MasterUtility::GetTier(shopPack->TierId).IsValid();
    return isSoldInStore ? PurchaseInStore(shopPack) : PurchaseItem(shopPack, 1, "", "", false);
}

Task<bool> ShopModel::ShowPurchaseSkipAdPassDialog(Shared<Models::ShopPack> shopPack) {
    const auto dialog = co_await CustomDialog<SeasonRewardBuyPassConfirmDialogView>::Open(DescribePass(*shopPack));
    // The lambda holds its own share of the pack, which keeps the pack alive for as long as the
    // dialog may call it.
    if (!co_await dialog->Sell([this, shopPack] { return PurchaseAdSkip(shopPack); })) {
        co_return false;
    }
    // The shell may be absent. The pass still counts as bought then, and only this refresh is left
    // out.
    if (const auto shell = FindComponent<BaseHomeModel>()) {
        shell->UpdateShopContent();
    }
    co_await QuorDialogUtility::ShowBuyFinishDialog(TextManager::Get("free_skip_pass_purchase_text"));
    co_await PurchaserManager::Instance()->ShowPurchaseBonusCampaignDialog();
    co_return true;
}

} // namespace Quor
