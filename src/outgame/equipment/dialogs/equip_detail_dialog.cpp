/*
 * Shows one owned piece of equipment and lets the player take it off another agent. Initialize
 * wires the buttons; SetParameters loads the owned piece and its master row, and the refresh
 * methods each redraw one part of the dialog from those fields. After a change the owned piece is
 * fetched again and the affected parts are redrawn. The level-up half of the class, in
 * equip_detail_dialog_level_up.cpp, works on the same _userEquipment and _inputBlock.
 */
#include "outgame/equipment/dialogs/equip_detail_dialog.h"

#include "app/controls/level_up_button.h"
#include "app/tutorial_manager.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/weapons.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/veyras.h"
#include "protocol/schema/weapons.h"
#include "rules/agents/character_utility.h"
#include "rules/equipment_extensions.h"
#include "rules/queries/player_holdings.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/equip_skill_detail_dialog.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/icons/chara_icon_view.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"
#include "widgets/icons/skill_icon_view.h"
#include "widgets/icons/weapon_category_icon_view.h"
#include "widgets/level_up/level_up_direction_content.h"

namespace Quor {

REGISTER_COMPONENT(EquipDetailDialogView);

namespace {

using LocalAppConst::EquipmentType;
using LocalAppConst::TriggerHelpScene;
using TailPosition = BalloonTipView::TailPosition;

} // namespace

void EquipDetailDialogView::Initialize() {
    TutorialManager::Instance()->AddTutorialButton({TutorialManager::TutorialType::SetEquip, _equipButton});
    _takeOffEquippedButton->OnClick().Subscribe(this, [this] { TakeOffEquipped(); });
    _tipsButton->OnClick().Subscribe(this, [] { QuorDialogUtility::ShowTipsDialog(TriggerHelpScene::EquipDetail); });
    _equipLockButton->OnClick().Subscribe(this, [this] {
        // Slot 1 is also the slot whose state InitEquipLock checks, so the text explains the very
        // lock that is shown.
        _balloonTip->Show(EquipmentExtensions::GetSlotUnlockText(Type(), 1), _equipLockButton->GetNode()->Position(),
                          _lockButtonRelativePosition, TailPosition::Left, true);
    });
    _requireItemIcon->OnClickItemIconButtonId().Subscribe(this, [this](int itemId) {
        _balloonTip->Show(ItemExtensions::GetDescription(itemId), _requireItemIcon->GetNode()->Position(),
                          _requireIconRelativePosition, TailPosition::Left);
    });
    _levelUpButton->OnTapAndRepeatLongTapAsObservable().Subscribe(this, [this] { OnClickLevelUpButton(); });
    // Sets the mark that RaiseLevel hands to PlaySparks and clears after a successful request.
    _levelUpButton->OnClick().Subscribe(this, [this] { _isFirstReinforce = true; });
}

void EquipDetailDialogView::SetParameters(Shared<EquipDetailDialogParameter> param) {
    // The owned piece leads to the master row, and the calls below read both, so these two
    // assignments have to stay first and in this order. RefreshEquipUI also reads _param, which
    // must already be set by then.
    _userEquipment = CharacterUtility::GetUserEquipmentByUserEquipmentId(param->UserEquipmentId);
    _equipment = MasterUtility::GetEquipment(static_cast<int>(_userEquipment->EquipmentId));
    const bool isWornHere = UserEquipmentExtensions::GetVeyraId(_userEquipment) == param->VeyraId;
    _equipButtonText->SetText(TextManager::Get(isWornHere ? "take_off_button" : "equip_button"));
    InitEquipLock();
    RefreshTitle();
    RefreshEquipUI();
    RefreshStatus();
    RefreshButton();
    CreateSkillIcons();
}

Task<> EquipDetailDialogView::OnOpen() {
    // The first-time tips wait until the base class has finished opening the dialog.
    co_await QuorDialogViewBase::OnOpen();
    QuorDialogUtility::ShowTipsTheFirstTime(TriggerHelpScene::EquipDetail);
}

void EquipDetailDialogView::OnHide() {
    // A level-up's effects may still be playing when the dialog is hidden.
    _directionContent->ClearEffect();
}

EquipmentType EquipDetailDialogView::Type() const {
    return _equipment.Type();
}

void EquipDetailDialogView::InitEquipLock() {
    // Slot 1 alone decides. The equip button works exactly when the lock button is hidden, so a
    // player who cannot equip has something to tap for the reason.
    _equipButton->Interactable = EquipmentExtensions::IsSlotOpen(Type(), 1);
    _equipLockButton->GetNode()->SetActive(!_equipButton->Interactable);
}

void EquipDetailDialogView::RefreshTitle() {
    const bool isWeapon = Type() == EquipmentType::Weapon;
    _equipDetailEquipmentsNameText->SetText(EquipmentExtensions::GetName(_equipment));
    _weaponCategoryIconView->GetNode()->SetActive(isWeapon);
    if (isWeapon) {
        _weaponCategoryIconView->SetWeaponCategory(
            MasterUtility::GetWeapon(_equipment.LongWeaponId()).WeaponCategory());
    }
    // Every type but a weapon gets this key for both headlines, though it is seen only where
    // RefreshStatus finds a weapon id and shows the area.
    const char* familiarKey = "EquipDetailFamiliarWeaponAttackHeadlineText";
    _longWeaponAttackHeadlineText->SetKey(isWeapon ? "EquipDetailLongWeaponAttackHeadlineText" : familiarKey);
    _shortWeaponAttackHeadlineText->SetKey(isWeapon ? "EquipDetailShortWeaponAttackHeadlineText" : familiarKey);
}

void EquipDetailDialogView::RefreshEquipUI() {
    _equipIconView->RefreshIconWithAction(_userEquipment, {}, _param->VeyraId, true, true, false);
    _equipDetailLevelText->SetText(UserEquipmentExtensions::GetLevelAndMaxText(_userEquipment, false));
    RefreshEquippedUI();
}

void EquipDetailDialogView::RefreshEquippedUI() {
    // This is the id of an owned agent, not a master id like _param->VeyraId, so the icon below
    // needs a lookup for each of its two rows. 0 means no wearer and shows the blank plate.
    const int wearer = static_cast<int>(_userEquipment->EquipUserVeyraId);
    _blankCharaPlateObject->SetActive(wearer == 0);
    _equippedCharaIcon->GetNode()->SetActive(wearer != 0);
    // Narrower than having a wearer: for a piece on the tab's own agent this button stays hidden,
    // as the decision button takes that one off.
    _takeOffEquippedButton->GetNode()->SetActive(
        UserEquipmentExtensions::IsEquippedOther(_userEquipment, _param->VeyraId));
    if (wearer != 0) {
        _equippedCharaIcon->RefreshIcon(CharacterUtility::GetUserVeyraByUserVeyraId(wearer),
                                        MasterUtility::GetVeyraByUserVeyraId(wearer), {}, false, false, false, 0,
                                        false);
    }
}

void EquipDetailDialogView::RefreshStatus() {
    SetStatusText(_equipment, static_cast<int>(_userEquipment->Level),
                  UserEquipmentExtensions::IsLevelLimit(_userEquipment), Type(), _longWeaponAttackCountText,
                  _shortWeaponAttackCountText, _equipDetailStatusText);
    _longWeaponArea->SetActive(_equipment.LongWeaponId() != 0);
    _shortWeaponArea->SetActive(_equipment.ShortWeaponId() != 0);
    // Has to follow SetStatusText, since the text it leaves decides whether the line is shown.
    _equipDetailStatusText->GetNode()->SetActive(!_equipDetailStatusText->GetText().empty());
}

// Adds clones and removes none, so it is called from SetParameters and not from the refreshes that
// follow a change.
void EquipDetailDialogView::CreateSkillIcons() {
    OrderedMap<int, int> unlockRarities;
    AddEquipmentSkillIdRecursively(_equipment, unlockRarities, 0);
    const int ownRarity = MasterUtility::GetItemEquipment(_equipment.Id()).Rarity();
    for (const auto& [skillId, rarity] : unlockRarities) {
        // The piece's own rarity decides the lock: at rarity 4, skills from rarity 3 or 4 are
        // unlocked, and one from rarity 5 is listed as locked.
        EquipSkillDetailDialogView::BindIcon(
            *CloneWhileOpen(_skillIconOrigin, _skillContentArea),
            {.SkillId = skillId, .IsUnlock = ownRarity >= rarity, .UnlockRarity = rarity});
    }
    _skillArea->SetActive(!unlockRarities.empty());
}

Task<> EquipDetailDialogView::TakeOffEquipped() {
    // Its own pointer to the parameter, so that WasChange is set on the one this request was made
    // for, whatever happens to _param during the await.
    const Shared<EquipDetailDialogParameter> param = _param;
    // Held until the coroutine ends, which keeps the controls blocked through both the request and
    // the redraw.
    const auto input = _inputBlock.Hold(_controlGroups);
    // The wearer is tested first, so no request goes out for a piece that no other agent wears. A
    // request that returns false leaves the piece and the display as they were.
    if (UserEquipmentExtensions::IsEquippedOther(_userEquipment, param->VeyraId) &&
        co_await param->OnTakeOffEquipment(static_cast<int>(_userEquipment->EquipUserVeyraId))) {
        param->WasChange = true;
        // Fetched again before the redraw, because RefreshEquipUI takes the wearer from this
        // object.
        _userEquipment = UserEquipmentExtensions::GetRenew(_userEquipment);
        RefreshEquipUI();
    }
}

} // namespace Quor
