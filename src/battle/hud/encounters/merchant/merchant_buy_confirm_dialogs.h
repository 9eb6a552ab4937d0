#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/items.h"
#include "protocol/schema/shop_items.h"
#include "protocol/schema/shop_packs.h"

namespace Quor {

class Button;
class EquipIconView;
class ItemIconView;
class PackItemContent;
class SkillIconView;
class Text;
class UseItemCountCountentView;
class WeaponCategoryIconView;

/// The size of the player's stack of an item, or the number of pieces of an equipment.
int GetPossessionCount(const MasterData::Item& item);

struct MerchantBuyConfirmDialogParameter : DialogParameterBase {
    MasterData::ShopPack ShopPack;
    /// The pack's first line, and its item.
    MasterData::ShopItem ShopItem;
    MasterData::Item Item;
};

/// The price and balances that are shown before anything is bought from a merchant. The opener makes the purchase.
class MerchantBuyConfirmDialogView : public QuorDialogViewBase<MerchantBuyConfirmDialogParameter> {
public:
    /// True for the buy button and false for the close button.
    Stream<bool> OnAnswer() const;
    /// Follows a change of the player's balances.
    void UpdatePrice();

protected:
    MerchantBuyConfirmDialogView();

    void SetParameters(Shared<MerchantBuyConfirmDialogParameter> param) override;

private:
    Ref<Text> _haveValueText;
    Ref<Text> _priceText;
    Ref<Node> _stoneImage;
    Ref<Node> _coinImage;
    Ref<Button> _buyButton;
    Ref<UseItemCountCountentView> _useFreeCrystalContent;
    Ref<UseItemCountCountentView> _usePremiumCrystalContent;
    Ref<PackItemContent> _goldCountContent;
    FIELDS(_haveValueText, _priceText, _stoneImage, _coinImage, _buyButton, _useFreeCrystalContent,
           _usePremiumCrystalContent, _goldCountContent)
};

/// Confirms a pack of items.
class MerchantBuyItemConfirmDialogView final : public MerchantBuyConfirmDialogView {
public:
    static constexpr std::string_view PrefabPath = "ui/battle/encounters/buy_item_dialog";

private:
    void SetParameters(Shared<MerchantBuyConfirmDialogParameter> param) override;

    Ref<Text> _itemNameText;
    Ref<ItemIconView> _itemIcon;
    Ref<Text> _itemDetailText;
    FIELDS(_itemNameText, _itemIcon, _itemDetailText)
};

/// Confirms a piece of equipment, with its values and skills.
class MerchantBuyEquipConfirmDialogView final : public MerchantBuyConfirmDialogView {
public:
    static constexpr std::string_view PrefabPath = "ui/battle/encounters/buy_equip_dialog";

private:
    void SetParameters(Shared<MerchantBuyConfirmDialogParameter> param) override;
    void RefreshEquipUI(const MasterData::Equipment& equipment);
    void CreateSkillIcons(const MasterData::Equipment& equipment);

    Ref<Text> _equipNameText;
    Ref<WeaponCategoryIconView> _weaponCategoryIconView;
    Ref<EquipIconView> _equipIconView;
    Ref<Text> _equipLevelText;
    std::vector<Ref<SkillIconView>> _skillIconViews;
    Ref<Node> _longWeaponArea;
    Ref<Node> _shortWeaponArea;
    Ref<Text> _longWeaponAttackCountText;
    Ref<Text> _shortWeaponAttackCountText;
    Ref<Text> _equipDetailStatusText;
    FIELDS(_equipNameText, _weaponCategoryIconView, _equipIconView, _equipLevelText, _skillIconViews, _longWeaponArea,
           _shortWeaponArea, _longWeaponAttackCountText, _shortWeaponAttackCountText, _equipDetailStatusText)
};

} // namespace Quor
