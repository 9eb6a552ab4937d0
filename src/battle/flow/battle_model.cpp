/*
 * Sends the requests of a battle, its shops and the action point recovery to the server, and on
 * success copies the reply into the data stores, this model and the running battle. A successful
 * start stores the transaction id that the finish, retreat, revival and field character requests
 * send along. A failed call leaves the stores as they were. Requests whose caller has to tell one
 * failure from another return the server's result code, with 0 for success, and the others return
 * a plain bool.
 */
#include "battle/flow/battle_model.h"

#include "app/dialogs/custom_dialog.h"
#include "app/game_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/battle_presenter.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/shops.h"
#include "network/endpoints/battle.h"
#include "network/endpoints/event.h"
#include "network/endpoints/item.h"
#include "network/endpoints/shop.h"
#include "network/endpoints/user.h"
#include "outgame/events/event_content.h"
#include "outgame/shop/pack_display.h"
#include "persistence/quor_save_utility.h"
#include "persistence/save_keys.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/schema/tiers.h"
#include "purchases/ads_manager.h"
#include "purchases/purchaser_manager.h"
#include "rules/local_push_notification.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/dialogs/recovery_action_point_dialog.h"

namespace Quor {

namespace {

using namespace Server::Battle;
using namespace Server::Shop;

void HandResultToBattle(const Models::FinishBattleResponse& reply) {
    // The manager may be gone by the time the reply arrives. The result is then dropped, while the
    // possessions have already been updated by the caller.
    if (const Ref<BattleManager> battle = BattleManager::Instance()) {
        battle->ResultStageClearRate = reply.StageClearRate;
        battle->ReceiveItems = reply.ReceiveItems;
        battle->ReceiveClearRankBonusItems = reply.ReceiveClearRankRewardItems;
        battle->ReceiveClearRank = reply.ClearRank;
    }
}

/// Offers the crystal shop to a player who is short.
Task<bool> CanPayActionPointRecovery() {
    const int price = MasterUtility::GetConstInt("staminashop_gem_purchase");
    // The shop dialog opens only when the balance falls short. Its answer is taken as it is, and
    // the price is not compared a second time.
    co_return Utility::CanBuy(MasterUtility::GetConstInt("crystal_item_id"), price) ||
        co_await FindComponent<BattlePresenter>()->ShowBuyCrystalDialog();
}

} // namespace

REGISTER_COMPONENT(BattleModel);

void BattleModel::Initialize() {
    // A second call throws both while the first still waits for the game to load and after it has
    // finished.
    if (IsInitialized || _initializing) {
        throw std::logic_error("初期化済みです。");
    }
    // Set before subscribing. If the callback ran inside `Subscribe`, setting the flag afterwards
    // would leave it true for good.
    _initializing = true;
    GameManager::IsLoaded().Subscribe(this, [this] {
        _initializing = false;
        IsInitialized = true;
    });
}

// Lets the base class judge the reply first, then overrules it when a battle has ended and the
// server's verdict on it is still missing.
Task<NetworkModelBase::ResponseCheck> BattleModel::CheckResponse(ApiResult response) {
    const ResponseCheck check = co_await NetworkModelBase::CheckResponse(response);
    const Ref<BattleManager> battle = BattleManager::Instance();
    const bool goesOn = battle->IsRetreating() && check.Type == ReactionType::None;
    // The base's reaction stands in three cases: a retreat for which it asks no reaction, a result
    // code that `MayEndLater` accepts, or a battle that is not waiting for its outcome. In the
    // remaining case the state becomes `Error` and the player is sent to the title.
    if (goesOn || MayEndLater(response.ResultCode) || !battle->IsOutcomeMissing()) {
        co_return check;
    }
    BattleState = APIBattleState::Error;
    co_return {ReactionType::MoveTitle};
}

Task<int> BattleModel::RequestStartBattle() {
    // The chapter comes from the save and the party from its store, so both have to be written
    // before this call.
    const Models::StartBattleRequest request{
        .ChapterId = QuorSaveUtility::LoadOrDefault<int>(SaveKeys::BattleChapterId),
        .UserParty = GetDataStore<UserPartyDataStore>()->Data,
    };
    const auto [response, ok] = co_await CallApi(BattleStartBattlePost, request);
    if (ok) {
        // The id has to be kept here, since the later requests of the battle take it from this
        // field and not from their callers.
        TransactionId = response.Data->TransactionId;
        UpdateUser(response.Data->User);
        UpdateStageWaves(response.Data->StageWaves);
        UpdateStageDropItems(response.Data->StageDropItems);
    }
    co_return response.ResultCode;
}

Task<int> BattleModel::RequestFinishBattle(int stageNumber, Shared<Models::BattleLog> battleLog) {
    const auto [response, ok] = co_await CallApi(
        BattleFinishBattlePost, {.TransactionId = TransactionId, .StageNumber = stageNumber, .BattleLog = battleLog});
    if (ok) {
        BattleState = static_cast<APIBattleState>(response.Data->BattleState);
        // The possessions go to the stores whether or not a battle is still running. The hand-over
        // after this only serves the result display.
        UpdatePossessions(*response.Data);
        HandResultToBattle(*response.Data);
    }
    co_return response.ResultCode;
}

// Sends the same data as a finish, to the cancel endpoint. The rewards and clear rank are not
// handed to the manager, so its result fields keep what they held.
Task<int> BattleModel::RequestRetreatBattle(int stageNumber, Shared<Models::BattleLog> battleLog) {
    const auto [response, ok] = co_await CallApi(
        BattleCancelBattlePost, {.TransactionId = TransactionId, .StageNumber = stageNumber, .BattleLog = battleLog});
    if (ok) {
        BattleState = static_cast<APIBattleState>(response.Data->BattleState);
        UpdatePossessions(*response.Data);
    }
    co_return response.ResultCode;
}

Task<int> BattleModel::RequestReviveBattle(int costType, bool isSkipAd) {
    const auto [response, ok] = co_await CallApi(
        BattleRebirthBattlePost, {.TransactionId = TransactionId, .CostType = costType, .IsSkipAd = isSkipAd});
    if (ok) {
        if (const Ref<BattleManager> battle = BattleManager::Instance()) {
            // The revivals left are taken from the server's reply and not counted down here, so
            // the local number follows the server's.
            battle->ResurrectionTimes = response.Data->ResurrectionTimes;
        }
        UpdateUser(response.Data->User);
    }
    co_return response.ResultCode;
}

// Updates the stores only. What the manager has noted as won in this stage is left untouched, for
// the caller to settle by the returned code.
Task<int> BattleModel::RequestReceiveNpcItem(int stageNumber, int waveRouletteType, int stageRouletteType) {
    const Models::ReceiveNpcItemRequest request{
        .TransactionId = TransactionId,
        .StageNumber = stageNumber,
        .WaveRouletteType = waveRouletteType,
        .StageRouletteType = stageRouletteType,
    };
    const auto [response, ok] = co_await CallApi(BattleReceiveNpcItemPost, request);
    if (ok) {
        UpdatePossessions(*response.Data);
    }
    co_return response.ResultCode;
}

Task<int> BattleModel::PurchaseNpcItem(int stageNumber, int shopPackId) {
    const auto [response, ok] =
        co_await CallApi(BattlePurchaseNpcItemPost,
                         {.TransactionId = TransactionId, .StageNumber = stageNumber, .ShopPackId = shopPackId});
    if (ok) {
        UpdatePossessions(*response.Data);
    }
    co_return response.ResultCode;
}

Task<bool> BattleModel::RequestGetShopList() {
    const auto [response, ok] = co_await CallApi(ShopGetShopListPost);
    if (ok) {
        UpdateShopList(response.Data);
    }
    co_return ok;
}

Task<bool> BattleModel::RequestGetEarnGoldInfo(int shopPackId, int count) {
    const auto [response, ok] = co_await CallApi(ShopGetEarnGoldInfoPost, {.ShopPackId = shopPackId, .Count = count});
    if (ok) {
        UpdateEarnGoldInfo(response.Data);
    }
    co_return ok;
}

Task<bool> BattleModel::PurchaseItem(Shared<Models::ShopPack> shopPack, int count, std::string receipt,
                                     std::string signature, bool isSkipAd) {
    // The currency is fixed because the price is the tier's Japanese one. The two have to be
    // changed together.
    const Models::PurchaseItemRequest request{
        .ShopPackId = shopPack->Id,
        .Count = count,
        .Receipt = receipt,
        .Signature = signature,
        .Currency = "JPY",
        .CurrencyPrice = static_cast<float>(MasterUtility::GetTier(shopPack->TierId).Japanese()),
        .IsSkipAd = isSkipAd,
    };
    const auto [response, ok] = co_await CallApi(ShopPurchaseItemPost, request);
    if (ok) {
        UpdatePossessions(*response.Data);
    }
    co_return ok;
}

Task<bool> BattleModel::DoCrystalShopPurchase(Shared<Models::ShopPack> shopPack) {
    // The order matters: the store purchase starts only after the availability check has passed,
    // and a failure in either gives false.
    const bool isBought = co_await PurchaserManager::CheckAvailablePurchase() &&
                          co_await PurchaserManager::Instance()->BuyProductID(MasterUtility::GetTier(shopPack->TierId));
    if (isBought) {
        // Not awaited, so the result reaches the caller without waiting for the player to close
        // the finish dialog.
        CrystalShopPurchase(shopPack);
    }
    co_return isBought;
}

// Takes the pack by value, so the coroutine holds its own share of it even after the caller has
// returned.
Task<> BattleModel::CrystalShopPurchase(Shared<Models::ShopPack> shopPack) {
    co_await QuorDialogUtility::ShowBuyFinishDialog(CrystalFinishMessage(*shopPack));
    co_await GameManager::CheckItemStackLimitOverDialog();
}

Task<bool> BattleModel::RequestGetAdSkipPass() {
    // Only success or failure is kept. The reply's data is not stored.
    co_return (co_await CallApi(Server::Item::ItemCheckAdSkipPassLimitPost)).Ok;
}

Task<bool> BattleModel::RequestGetEventList() {
    const auto [response, ok] = co_await CallApi(Server::Event::EventGetEventListPost);
    if (ok) {
        EventContent::StoreList(*response.Data);
    }
    co_return ok;
}

Task<int> BattleModel::EventRecoverEventChallengeCount(int eventId, bool useAd, bool useSkipAd) {
    const auto [response, ok] = co_await CallApi(Server::Event::EventRecoverEventChallengeCountPost,
                                                 {.EventQuestId = eventId, .IsUseAd = useAd, .IsSkipAd = useSkipAd});
    if (ok) {
        EventContent::StoreRecovery(*response.Data);
    }
    co_return response.ResultCode;
}

Task<bool> BattleModel::ShowRecoveryActionPointDialog() {
    using Choice = RecoveryActionPointDialogView::Choice;
    const auto dialog = co_await CustomDialog<RecoveryActionPointDialogView>::Open();
    Choice choice = co_await dialog->OnChoice();
    // Only the crystal choice can repeat. A player who cannot pay returns to the same open dialog:
    // crystals, shop declined, then back leaves the loop with `Back`, and no recovery is
    // requested.
    while (choice == Choice::Crystals && !co_await CanPayActionPointRecovery()) {
        choice = co_await dialog->OnChoice();
    }
    const bool isRecovered = choice != Choice::Back && co_await RecoverActionPoint(choice == Choice::Advertisement);
    if (isRecovered) {
        // Comes after the request, whose reply has by then updated the user's data.
        LocalPushNotification::RecoveryActionPoint();
    }
    // Reached after a failed recovery too, so the dialog closes either way and the caller learns
    // the outcome from the result.
    co_await dialog->Close();
    co_return isRecovered;
}

Task<bool> BattleModel::RecoverActionPoint(bool isUseAd) {
    if (!isUseAd) {
        // Paying with crystals sends both advertisement flags as false.
        co_return co_await RequestRecoverActionPoint(false, false) == 0;
    }
    const auto [isEarned, isSkipAd] = co_await AdsManager::Instance()->SkipOrShowAD(AdsPlace::ActionPoint);
    // Without an earned reward no request is sent. With one, the server is also told whether the
    // advertisement was skipped.
    co_return (isEarned && co_await RequestRecoverActionPoint(true, isSkipAd) == 0);
}

Task<int> BattleModel::RequestRecoverActionPoint(bool isUseAd, bool isSkipAd) {
    const auto [response, ok] =
        co_await CallApi(Server::User::UserRecoverActionPointPost, {.IsUseAd = isUseAd, .IsSkipAd = isSkipAd});
    if (ok) {
        UpdateUser(response.Data->User);
    }
    co_return response.ResultCode;
}

} // namespace Quor
