#pragma once

#include "app/network/network_model_base.h"
#include "protocol/battle_outcome.h"

namespace Quor {

/// Every server call of a battle. An `int` result is 0, or the code of a failure that the player has been told of.
class BattleModel final : public NetworkModelBase {
public:
    using APIBattleState = Quor::APIBattleState;

    void Initialize() override;
    /// When the battle's end is refused for good, the title follows, which fetches whatever the battle has changed.
    Task<ResponseCheck> CheckResponse(ApiResult response) override;

    Task<int> RequestStartBattle();
    Task<int> RequestFinishBattle(int stageNumber, Shared<Models::BattleLog> battleLog);
    Task<int> RequestRetreatBattle(int stageNumber, Shared<Models::BattleLog> battleLog);
    Task<int> RequestReviveBattle(int costType, bool isSkipAd);
    Task<int> RequestReceiveNpcItem(int stageNumber, int waveRouletteType, int stageRouletteType);
    Task<int> PurchaseNpcItem(int stageNumber, int shopPackId);

    Task<bool> RequestGetShopList();
    Task<bool> RequestGetEarnGoldInfo(int shopPackId, int count);
    Task<bool> PurchaseItem(Shared<Models::ShopPack> shopPack, int count, std::string receipt, std::string signature,
                            bool isSkipAd);
    Task<bool> DoCrystalShopPurchase(Shared<Models::ShopPack> shopPack);
    /// Whether the player's advertisement-skip pass may be used.
    Task<bool> RequestGetAdSkipPass();

    Task<bool> RequestGetEventList();
    Task<int> EventRecoverEventChallengeCount(int eventId, bool useAd, bool useSkipAd);
    /// True when action points were restored.
    Task<bool> ShowRecoveryActionPointDialog();

    std::string TransactionId;
    /// From the latest finish or retreat. An error when the server refuses its end for good.
    APIBattleState BattleState = APIBattleState::Any;

private:
    Task<> CrystalShopPurchase(Shared<Models::ShopPack> shopPack);
    Task<bool> RecoverActionPoint(bool isUseAd);
    Task<int> RequestRecoverActionPoint(bool isUseAd, bool isSkipAd);

    bool _initializing = false;
};

} // namespace Quor
