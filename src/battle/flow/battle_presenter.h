#pragma once

#include "base/shared.h"
#include "framework/core/presenter_base.h"
#include "protocol/battle_outcome.h"
#include "protocol/models/fwd.h"

namespace Quor {

class BattleModel;

/// Stands between the battle and its server calls, and leads through the shop dialogs that open in battle.
class BattlePresenter final : public Kestrel::PresenterBase {
public:
    void Initialize() override;

    Ref<BattleModel> Model() const { return _model; }
    std::string GetTransactionId() const;
    void SetTransactionId(std::string id);
    APIBattleState GetBattleState() const;

    Task<bool> StartBattle();
    /// Tells the player that the battle which the server started cannot be played.
    Task<> ShowStartError();
    Task<bool> FinishBattle(int stageNumber, Shared<Server::Models::BattleLog> battleLog);
    Task<bool> RetreatBattle(int stageNumber, Shared<Server::Models::BattleLog> battleLog);
    Task<bool> ReviveBattle(int costType, bool isSkipAd);
    Task<bool> FinishNpc(int stageNumber, int waveRouletteType, int stageRouletteType);
    Task<bool> PurchaseNpcItem(int stageNumber, int shopPackId);

    Task<bool> GetShopPackList();
    Task<bool> PurchaseGold(Shared<Server::Models::ShopPack> shopPack, bool isSkipAd);
    Task<bool> BuyGoldShop(Shared<Server::Models::ShopPack> shopPack);
    Task<bool> BuyCrystalShop(Shared<Server::Models::ShopPack> shopPack);
    /// True when the player bought something in the crystal shop.
    Task<bool> ShowBuyCrystalDialog();
    Task<> ShowBuyGoldDialog();

private:
    Task<bool> BuyConfirmCrystalShop(Shared<Server::Models::ShopPack> shopPack);
    Task<bool> ConfirmAndBuyGold(Shared<Server::Models::ShopPack> shopPack);

    Ref<BattleModel> _model;
    FIELDS(_model)
};

} // namespace Quor
