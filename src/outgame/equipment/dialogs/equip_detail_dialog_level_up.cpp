/*
 * Prices a level-up, pays for it and plays the result. A tap, or a repeat from a held button,
 * enters OnClickLevelUpButton, which drops it while an earlier one is processing, offers the shop
 * when gold is short, and stops at a campaign that has ended. Otherwise LevelUp runs RaiseLevel
 * for the request and the sparks, then LevelUpProduction for the new numbers. Taps count again
 * once RaiseLevel is done, so the next step can start while the last one's numbers still pulse.
 */
#include "outgame/equipment/dialogs/equip_detail_dialog.h"

#include "app/controls/level_up_button.h"
#include "base/scope_guard.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "outgame/shell/shell_links.h"
#include "protocol/models/inventory.h"
#include "rules/campaign_utility.h"
#include "rules/equipment_extensions.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"
#include "widgets/level_up/level_up_direction_content.h"

namespace Quor {
namespace {

using namespace UserEquipmentExtensions;
using CampaignUtility::CampaignType;

constexpr auto Enhancement = CampaignUtility::TargetQuestType::EquipEnhancement;

bool IsMaterialDiscounted() {
    return CampaignUtility::IsHoldCampaign(CampaignType::Material, Enhancement);
}

} // namespace

void EquipDetailDialogView::RefreshButton() {
    // A player who is short of gold may tap, and is offered the shop.
    _levelUpButton->Interactable = CanLevelUp(_userEquipment) || !HasLevelUpGold(_userEquipment);
    _levelMaxTextObject->SetActive(IsLevelLimit(_userEquipment));
    _goldCountObject->SetActive(!IsLevelLimit(_userEquipment));
    _levelUpGold.Show(GetLevelUpRequireGold(_userEquipment), *_goldCountText, *_goldCampaignText);
    RefreshRequireItemIcon();
}

void EquipDetailDialogView::RefreshRequireItemIcon() {
    const std::map<int, int> required = GetLevelUpRequireItemIdDict(_userEquipment);
    // Only the first entry is shown, which in a std::map is the one with the smallest item id. An
    // empty cost becomes {0, 0}, and id 0 hides the icon.
    const auto [itemId, quantity] = required.empty() ? std::pair<const int, int>() : *required.begin();
    // Remembers what the player was shown, so that NoticeEndedCampaign can tell when that discount
    // has ended since.
    _isCampaignMaterial = itemId != 0 && IsMaterialDiscounted();
    _reinforceCampaignText->SetActive(_isCampaignMaterial);
    _requireItemIcon->GetNode()->SetActive(itemId != 0);
    if (itemId != 0) {
        _requireItemIcon->RefreshIcon(itemId, Utility::GetItemCount(itemId),
                                      CampaignUtility::GetCalcMaterialValue(Enhancement, quantity));
        _requireItemIcon->InteractableIconButton(true);
    }
}

void EquipDetailDialogView::OnClickLevelUpButton() {
    if (_isLevelUpProcessing) {
        return;
    }
    // Tested before CanLevelUp, so a player short of gold gets the offer and not a tap without an
    // answer.
    if (!HasLevelUpGold(_userEquipment)) {
        ShellLinks::OfferGoldShop("shop_shortage_level");
        _levelUpButton->CancelPointerDown();
        _isFirstReinforce = true;
    } else if (!NoticeEndedCampaign() && CanLevelUp(_userEquipment)) {
        LevelUp();
    }
}

bool EquipDetailDialogView::NoticeEndedCampaign() {
    const bool hasGoldEnded = _levelUpGold.HasDiscountEnded();
    if (!hasGoldEnded && (!_isCampaignMaterial || IsMaterialDiscounted())) {
        return false;
    }
    // If both discounts have ended, the notice names gold.
    ShellLinks::ShowCampaignFinish(hasGoldEnded ? CampaignType::Gold : CampaignType::Material);
    // A finger that stayed down would pay the full price behind the notice.
    _levelUpButton->CancelPointerDown();
    // Also recomputes _isCampaignMaterial, so an ended material discount is announced once and
    // does not stop the next tap.
    RefreshButton();
    return true;
}

Task<> EquipDetailDialogView::LevelUp() {
    // Has to be read before this step takes its own hold, or IsHeld would be true each time. With
    // no hold left from an earlier step, this one counts as the first of a press.
    _isFirstReinforce = _isFirstReinforce || !_inputBlock.IsHeld();
    const auto input = _inputBlock.Hold(_controlGroups);
    if (co_await RaiseLevel()) {
        co_await LevelUpProduction();
        co_await NextFrame();
        RefreshButton();
    }
}

Task<bool> EquipDetailDialogView::RaiseLevel() {
    _isLevelUpProcessing = true;
    // Clears the flag on the failed return as well as the successful one; left set, it would drop
    // every later tap.
    const ScopeGuard takeTapsAgain([this] { _isLevelUpProcessing = false; });
    const Shared<EquipDetailDialogParameter> param = _param;
    if (!co_await param->OnReinforceEquipment(param->UserEquipmentId)) {
        // Ends the press, so that a held button does not go on repeating a failed request.
        _levelUpButton->CancelPointerDown();
        co_return false;
    }
    param->WasChange = true;
    // LevelUpProduction and RefreshButton read the level and the next price from this object, so
    // it is renewed before they run.
    _userEquipment = GetRenew(_userEquipment);

    const Vector3 piece = _equipIconView->GetNode()->Position();
    std::vector<Vector3> spent;
    // A hidden icon means that no item was spent, so no sparks start from it.
    if (_requireItemIcon->GetNode()->IsActiveSelf()) {
        spent.push_back(_requireItemIcon->GetNode()->Position());
    }
    // The exchange passes the mark on and clears it in one go: three overlapping steps of one
    // press pass true, false, false.
    co_await _directionContent->PlaySparks(spent, piece, std::exchange(_isFirstReinforce, false));
    _directionContent->PlayLevelUpEffect(piece);
    co_return true;
}

Task<> EquipDetailDialogView::LevelUpProduction() {
    using enum LocalAppConst::EquipmentType;
    RefreshEquipUI();
    co_await _directionContent->Pulse(_equipIconView->GetNode());
    RefreshStatus();
    // These types show their gain in the single status line. Weapons and familiars go on to pulse
    // an attack count for each weapon id that is not 0.
    if (Type() != Weapon && Type() != Familiar) {
        co_await _directionContent->Pulse(_equipDetailStatusText->GetNode());
        co_return;
    }
    if (_equipment.LongWeaponId() != 0) {
        co_await _directionContent->Pulse(_longWeaponAttackCountText->GetNode());
    }
    if (_equipment.ShortWeaponId() != 0) {
        co_await _directionContent->Pulse(_shortWeaponAttackCountText->GetNode());
    }
}

} // namespace Quor
