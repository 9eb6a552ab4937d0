#pragma once

#include "battle/hud/encounters/npc_dialog_view.h"
#include "persistence/records/local_battle_save_data.h"
#include "protocol/schema/items.h"
#include "protocol/schema/shop_items.h"
#include "protocol/schema/shop_packs.h"

#include <functional>

namespace Quor {

class Button;
class EquipIconView;
class ItemIconView;

/// One pack of a merchant, and the way through buying it.
class NPCMerchantDialogShopListItemView final : public Component {
public:
    /// The first action runs whenever a confirmation ends, and the second after a purchase.
    void Initialize(MasterData::ShopPack shopPack, bool canBuy, std::function<void()> confirmDialogCloseAction,
                    std::function<void(int shopPackId)> finishedBuyAction);
    void UpdatePrice();

private:
    void Start() override;
    bool IsEquipment() const;
    void ShowIcon();
    void SetPossessionCountText();
    void SetEnableBuyButtons(bool isEnable);

    template <class TConfirmView>
    Task<> OpenBuyItemListDialog();
    Task<> BuyItem();

    Ref<ItemIconView> _itemIcon;
    Ref<EquipIconView> _equipIcon;
    Ref<Text> _itemNameText;
    Ref<Text> _priceText;
    Ref<Text> _possessionCountText;
    Ref<Node> _stoneImage;
    Ref<Node> _coinImage;
    Ref<Button> _buyConfrimButton;
    Ref<Node> _buyConfrimIconLock;
    FIELDS(_itemIcon, _equipIcon, _itemNameText, _priceText, _possessionCountText, _stoneImage, _coinImage,
           _buyConfrimButton, _buyConfrimIconLock)

    MasterData::ShopPack _shopPack;
    MasterData::ShopItem _shopItem;
    MasterData::Item _item;
    std::function<void()> _confirmDialogCloseAction;
    std::function<void(int)> _finishedBuyAction;
};

struct NPCMerchantDialogParameter : DialogParameterBase {
    int NpcId = 0;
    NpcAppearType AppearType = NpcAppearType::Wave;
    /// The whole stock, of which a few packs are offered.
    std::vector<MasterData::ShopPack> ShopPackList;
};

/// Sells a few packs, each once. Closing it sends the merchant away for good.
class NPCMerchantDialogView final : public NpcDialogViewBase<NPCMerchantDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/battle/encounters/merchant_dialog";

private:
    void Initialize() override;
    void SetParameters(Shared<NPCMerchantDialogParameter> param) override;
    Task<> OnClose() override;

    std::vector<int> DrawOffer() const;
    void UpdateBalanceAndPrices();
    void SaveBuyInfo(int shopPackId);
    void SaveLeaveData();

    std::vector<Ref<NPCMerchantDialogShopListItemView>> _listItemViews;
    Ref<Text> _haveStoneText;
    Ref<Text> _haveGoldText;
    FIELDS(_listItemViews, _haveStoneText, _haveGoldText)
};

} // namespace Quor
