/*
 * Fills the confirmation that is shown before a merchant's pack is bought, and reports the
 * player's answer without buying anything. The base view sets the currency, price and holdings,
 * and the item and equipment views run it first and then add details from the same parameter. The
 * answer can be awaited again while the dialog is open, so an opener can react to a lack of funds,
 * call UpdatePrice for the new balances and ask once more.
 */
#include "battle/hud/encounters/merchant/merchant_buy_confirm_dialogs.h"

#include "app/controls/item_rows.h"
#include "app/dialogs/custom_dialog.h"
#include "base/format.h"
#include "base/ordered_map.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/weapons.h"
#include "outgame/equipment/dialogs/equip_detail_dialog.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/weapons.h"
#include "rules/agents/character_utility.h"
#include "rules/equipment_extensions.h"
#include "rules/queries/player_holdings.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/equip_skill_detail_dialog.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"
#include "widgets/icons/skill_icon_view.h"
#include "widgets/icons/weapon_category_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(MerchantBuyItemConfirmDialogView);
REGISTER_COMPONENT(MerchantBuyEquipConfirmDialogView);

namespace {

using LocalAppConst::EquipmentType;
using LocalAppConst::ItemId;

/// The level at which equipment is sold.
constexpr int FirstLevel = 1;

} // namespace

int GetPossessionCount(const MasterData::Item& item) {
    // An item of this category stands for the equipment whose id is in `Value1`. The pieces are
    // counted by that id, not by a stack of the item itself.
    if (item.Category() == LocalAppConst::ItemCategory::EquipmentId) {
        return CharacterUtility::GetEquipmentItemCount(item.Value1());
    }
    const auto stack = CharacterUtility::GetUserItemByItemId(item.Id());
    // A player without a stack of the item holds 0.
    return stack ? stack->ItemCount : 0;
}

MerchantBuyConfirmDialogView::MerchantBuyConfirmDialogView() = default;

Stream<bool> MerchantBuyConfirmDialogView::OnAnswer() const {
    return YesOrNo(_buyButton->OnClick());
}

void MerchantBuyConfirmDialogView::SetParameters(Shared<MerchantBuyConfirmDialogParameter> param) {
    // The two tests pick the icon and the balances to show. A pack paid in something else hides
    // both sets, and its price text stands alone.
    const bool isGold = Utility::IsCurrencyGold(param->ShopPack.PaymentItemId1());
    const bool isCrystal = Utility::IsCurrencyCrystal(param->ShopPack.PaymentItemId1());
    _coinImage->SetActive(isGold);
    _goldCountContent->GetNode()->SetActive(isGold);
    _stoneImage->SetActive(isCrystal);
    _useFreeCrystalContent->GetNode()->SetActive(isCrystal);
    _usePremiumCrystalContent->GetNode()->SetActive(isCrystal);

    _haveValueText->SetText(TextManager::Format("have_value_text", GetPossessionCount(param->Item)));
    UpdatePrice();
}

void MerchantBuyConfirmDialogView::UpdatePrice() {
    const int currencyId = _param->ShopPack.PaymentItemId1();
    const int price = _param->ShopPack.PaymentItemQuantity1();
    _priceText->SetText(Utility::GetItemPriceText(currencyId, price));
    // The crystal rows are hidden for other currencies and need no values then. The last argument
    // says whether the price must be met from paid crystals alone.
    if (Utility::IsCurrencyCrystal(currencyId)) {
        ShowCrystalUse(*_useFreeCrystalContent, *_usePremiumCrystalContent, price, Utility::IsPaidCrystal(currencyId));
    }
    // Filled for crystal packs too, where it stays hidden. SetParameters alone decides whether it
    // is seen.
    _goldCountContent->Initialize(MasterUtility::GetItem(ItemId::FreeGold).Icon(),
                                  TextManager::Get("have_gold_name_text"),
                                  std::to_string(MasterUtility::GetCurrency(true)));
}

void MerchantBuyItemConfirmDialogView::SetParameters(Shared<MerchantBuyConfirmDialogParameter> param) {
    MerchantBuyConfirmDialogView::SetParameters(param);
    // The name belongs to the pack, the description to the item in it, and the icon to the pack's
    // line, which knows the quantity.
    _itemNameText->SetKey(param->ShopPack.Name());
    _itemDetailText->SetKey(param->Item.Description());
    _itemIcon->RefreshIcon(param->ShopItem.ItemId(), param->ShopItem.ItemQuantity());
    // In the merchant's list a click on the icon opens this confirmation. Here the icon is for
    // display.
    _itemIcon->InteractableIconButton(false);
}

void MerchantBuyEquipConfirmDialogView::SetParameters(Shared<MerchantBuyConfirmDialogParameter> param) {
    MerchantBuyConfirmDialogView::SetParameters(param);
    const MasterData::Equipment equipment = MasterUtility::GetEquipment(param->Item.Value1());
    RefreshEquipUI(equipment);
    CreateSkillIcons(equipment);
}

void MerchantBuyEquipConfirmDialogView::RefreshEquipUI(const MasterData::Equipment& equipment) {
    _equipIconView->RefreshIcon(_param->Item, equipment, FirstLevel, true, true, false);
    _equipIconView->InteractableIconButton(false);
    _equipNameText->SetText(EquipmentExtensions::GetName(equipment));
    // A piece with a limit level of 60 reads 1/60.
    _equipLevelText->SetText(Format("{0}/{1}", FirstLevel, equipment.LimitLevel()));

    const auto type = equipment.Type();
    const bool isWeapon = type == EquipmentType::Weapon;
    _weaponCategoryIconView->GetNode()->SetActive(isWeapon);
    _longWeaponArea->SetActive(isWeapon);
    _shortWeaponArea->SetActive(isWeapon);
    // The lookup is kept to weapons, and the category shown is that of the weapon behind
    // `LongWeaponId`.
    if (isWeapon) {
        _weaponCategoryIconView->SetWeaponCategory(MasterUtility::GetWeapon(equipment.LongWeaponId()).WeaponCategory());
    }
    EquipDetailDialogView::SetStatusText(equipment, FirstLevel, false, type, _longWeaponAttackCountText,
                                         _shortWeaponAttackCountText, _equipDetailStatusText);
}

void MerchantBuyEquipConfirmDialogView::CreateSkillIcons(const MasterData::Equipment& equipment) {
    // Hiding the whole row first keeps the slots beyond the last skill out of sight.
    for (const Ref<SkillIconView>& icon : _skillIconViews) {
        icon->GetNode()->SetActive(false);
    }
    OrderedMap<int, int> unlockRarities;
    // Collects skill ids, each with the rarity that unlocks it. As a map it holds a skill once, so
    // no skill takes two slots.
    EquipDetailDialogView::AddEquipmentSkillIdRecursively(equipment, unlockRarities, 0);

    auto icon = _skillIconViews.begin();
    for (const auto& [skillId, rarity] : unlockRarities) {
        // Skills and slots are walked side by side. With 5 skills and 4 slots the fifth is left
        // out, and the iterator is never read past the end.
        if (icon == _skillIconViews.end()) {
            break;
        }
        // Binds the current slot and moves on to the next. An item of rarity 3 shows a skill with
        // unlock rarity 3 as unlocked and one with 4 as locked.
        EquipSkillDetailDialogView::BindIcon(
            **icon++, {.SkillId = skillId, .IsUnlock = _param->Item.Rarity() >= rarity, .UnlockRarity = rarity});
    }
}

} // namespace Quor
