/*
 * Draws an equipment icon either from a piece the player owns or from an item row, which may stand
 * for equipment or for a plain item. Both paths run Initialize and share ShowEquipment, ShowLevel
 * and ShowElement; plain items go to ShowItem. The RefreshIconWithAction forms first replace the
 * button's listeners and then refresh. ShowEquipment stores EquipmentId, which later steps read,
 * so it has to run before them.
 */
#include "widgets/icons/equip_icon_view.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/weapons.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/veyras.h"
#include "protocol/schema/weapons.h"
#include "rules/agents/character_utility.h"
#include "rules/equipment_extensions.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/icon_parts.h"

namespace Quor {

REGISTER_COMPONENT(EquipIconView);

namespace {

using LocalAppConst::EquipmentType;

bool IsWeapon(const Server::Models::UserEquipment& piece) {
    return static_cast<EquipmentType>(piece.EquipmentType) == EquipmentType::Weapon;
}

std::string FormatCount(int itemCount) {
    return TextManager::Format("item_count_format", itemCount);
}

} // namespace

void EquipIconView::Initialize() {
    // Every refresh calls this, but the defaults are applied only once, so state set between
    // refreshes survives.
    if (std::exchange(IsInitialized, true)) {
        return;
    }
    _frameView->Initialize();
    _categoryView->Initialize();
    _starView->Initialize();
    _equipIcon->SetEnabled(false);
    _levelText->SetText({});
    SetCountText({});
    SetEquipped(false);
    RefreshLevelUpIcon(false);
    HideMarks();
    if (_nameText) {
        _nameText->GetNode()->SetActive(false);
    }
}

void EquipIconView::RefreshIcon(const Shared<Server::Models::UserEquipment>& userEquipment, int targetVeyraId,
                                bool isViewStar, bool isViewMaxLevel, bool isShowLevel) {
    Initialize();
    // The piece is dereferenced without a test, so callers must pass one that is not null.
    const Server::Models::UserEquipment& piece = *userEquipment;
    const MasterData::Equipment equipment = MasterUtility::GetEquipment(static_cast<int>(piece.EquipmentId));
    // This must precede ShowSpecialMarks, which looks up the weapon through the EquipmentId stored
    // here.
    ShowEquipment(equipment, static_cast<int>(piece.RarityRank), isViewStar);
    ShowLevel(userEquipment, isViewMaxLevel, isShowLevel);
    ShowSpecialMarks(piece, targetVeyraId);
    SetEquipped(UserEquipmentExtensions::IsEquippedOther(userEquipment, targetVeyraId));

    const Attribute attribute = static_cast<LocalAppConst::AttributeType>(piece.Attribute);
    // Only weapons show an element; for other types the empty value is passed on.
    ShowElement(IsWeapon(piece) ? attribute : std::nullopt);
}

void EquipIconView::RefreshIcon(const MasterData::Item& item, const MasterData::Equipment& equipment, int level,
                                bool isViewStar, bool isViewMaxLevel, bool isShowLevel, int itemCount, bool useItemIcon,
                                Attribute attribute) {
    Initialize();
    // An invalid item leaves the icon as it was, apart from the first setup.
    if (!item.IsValid()) {
        return;
    }
    if (_countText) {
        // The count is visible only for items that are not equipment.
        _countText->GetNode()->SetActive(!equipment.IsValid());
    }
    if (equipment.IsValid()) {
        ShowEquipment(equipment, item.Rarity(), isViewStar);
        // The level helpers expect an owned piece, so a temporary one is made with just the id and
        // level. Its id comes from the member that ShowEquipment has just set.
        ShowLevel(Share(Server::Models::UserEquipment{.EquipmentId = EquipmentId, .Level = level}), isViewMaxLevel,
                  isShowLevel);
        SetEquipped(false);
        SetCountText(itemCount < 1 ? "" : FormatCount(itemCount));
        ShowElement(equipment.Type() == EquipmentType::Weapon ? attribute : std::nullopt);
    } else if (useItemIcon) {
        ShowItem(item, itemCount);
    }
}

void EquipIconView::RefreshIconWithAction(const Shared<Server::Models::UserEquipment>& userEquipment,
                                          ClickAction onClickIcon, int targetVeyraId, bool isViewStar,
                                          bool isViewMaxLevel, bool isShowLevel) {
    _equipIconButton->RemoveAllListeners();
    _equipIconButton->Interactable = onClickIcon != nullptr;
    if (onClickIcon) {
        // The handler keeps a copy of the id rather than the piece, and reports the id of the
        // owned piece, not that of its equipment row.
        const int userEquipmentId = static_cast<int>(userEquipment->Id);
        _equipIconButton->OnClick().Subscribe(this, [=] { onClickIcon(userEquipmentId); });
    }
    RefreshIcon(userEquipment, targetVeyraId, isViewStar, isViewMaxLevel, isShowLevel);
}

void EquipIconView::RefreshIconWithAction(const MasterData::Item& item, const MasterData::Equipment& equipment,
                                          ClickAction onClickIcon, bool isViewStar, bool isViewMaxLevel,
                                          bool isShowLevel, BalloonAction onClickIconBalloon, int index,
                                          TailPosition tailPosition, bool isBottom, Attribute attribute) {
    const int itemId = item.Id();
    _equipIconButton->RemoveAllListeners();
    _equipIconButton->Interactable = onClickIcon || onClickIconBalloon;
    // The handler captures copies of both callbacks and the balloon's placement. If both are
    // given, the plain click runs before the balloon; if neither is, the button is not
    // interactable. Both receive the item's id, not the equipment's.
    _equipIconButton->OnClick().Subscribe(this, [=] {
        if (onClickIcon) {
            onClickIcon(itemId);
        }
        if (onClickIconBalloon) {
            onClickIconBalloon(itemId, index, tailPosition, isBottom);
        }
    });
    // Level 1 and count 0 are fixed here, and useItemIcon is false, so an item without valid
    // equipment does not get its own picture through this form.
    RefreshIcon(item, equipment, 1, isViewStar, isViewMaxLevel, isShowLevel, 0, false, attribute);
}

// The rarity is passed in because its source differs: an owned piece brings its own rank, while an
// item row supplies the item's rarity.
void EquipIconView::ShowEquipment(const MasterData::Equipment& equipment, int rarity, bool isViewStar) {
    EquipmentId = equipment.Id();
    _frameView->SetRarity(rarity);
    _categoryView->SetEquipmentType(equipment.Type());
    GameManager::IconLoader().LoadEquipIcon(_equipIcon, EquipmentId);
    ShowName(equipment.Name());
    if (isViewStar) {
        _starView->SetRarity(rarity);
    } else {
        _starView->HideStar();
    }
}

void EquipIconView::ShowLevel(const Shared<Server::Models::UserEquipment>& piece, bool isViewMaxLevel,
                              bool isShowLevel) {
    using namespace UserEquipmentExtensions;
    // isShowLevel decides first: when it is false the text is empty even if isViewMaxLevel is set.
    _levelText->SetText(!isShowLevel ? "" : isViewMaxLevel ? GetLevelAndMaxText(piece, true) : GetLevelText(piece));
}

void EquipIconView::ShowSpecialMarks(const Server::Models::UserEquipment& piece, int targetVeyraId) {
    // Both marks are hidden before any early return, so a reused icon doesn't show the match of an
    // earlier agent.
    _specialIconView->Hide();
    _expertFrameView->Hide();
    // An id below 1 means there is no agent to compare with, and only weapons can match.
    if (targetVeyraId < 1 || !IsWeapon(piece)) {
        return;
    }
    const MasterData::Veyra veyra = MasterUtility::GetVeyra(targetVeyraId);
    const MasterData::Weapon weapon = MasterUtility::GetWeapon(MasterUtility::GetEquipment(EquipmentId).LongWeaponId());
    if (!veyra.IsValid() || !weapon.IsValid()) {
        return;
    }
    const int rarity = static_cast<int>(piece.RarityRank);
    // At most one mark appears. Equipment special to this very agent takes the expert frame, even
    // if its category matches too; a mere match of weapon category gets the special icon.
    if (CharacterUtility::IsSpecialEquipment(targetVeyraId, EquipmentId)) {
        _expertFrameView->SetRarity(rarity);
    } else if (veyra.SpecialWeaponCategory() == weapon.WeaponCategory()) {
        _specialIconView->SetRarity(rarity);
    }
}

void EquipIconView::ShowItem(const MasterData::Item& item, int itemCount) {
    _frameView->SetRarity(item.Rarity(), true);
    _categoryView->SetTargetEnable(false);
    _levelText->SetText({});
    // Such an item stands for an agent: Value1 holds the agent's id, and the agent's portrait
    // replaces the item picture.
    if (item.Category() == LocalAppConst::ItemCategory::VeyraId) {
        const MasterData::Veyra veyra = MasterUtility::GetVeyra(item.Value1());
        if (!veyra.IsValid()) {
            return;
        }
        GameManager::IconLoader().LoadCharaIcon(_equipIcon, veyra.Icon());
    } else {
        GameManager::IconLoader().LoadItemIcon(_equipIcon, item.Id());
    }
    _starView->HideStar();
    SetCountText(FormatCount(itemCount));
    ShowElement(std::nullopt);
    ShowName(item.Name());
}

void EquipIconView::SetCountText(std::string text) {
    // The count text is optional in the template, so all writes to it go through here.
    if (_countText) {
        _countText->SetText(std::move(text));
    }
}

void EquipIconView::RefreshLockIcon(bool isActive) {
    // When SetMark returns false, the button and the other marks are left as they are.
    if (!SetMark(_lockIcon, isActive)) {
        return;
    }
    // A shown lock switches off the button, expert frame and level-up image, and hiding it
    // switches them on again. For the level-up mark only the image component changes, so whether
    // its node is active stays a separate choice.
    _equipIconButton->SetEnabled(!isActive);
    _expertFrameView->SetTargetEnable(!isActive);
    if (_canLevelUpIcon) {
        _canLevelUpIcon->GetComponent<Image>()->SetEnabled(!isActive);
    }
}

void EquipIconView::InteractableIconButton(bool enable) {
    // The frame's raycast target follows the button, so a disabled icon's frame doesn't catch
    // pointer input either.
    _equipIconButton->Interactable = enable;
    _frameView->SetRaycastTarget(enable);
}

Stream<> EquipIconView::OnClickEquipIconButton() const {
    return _equipIconButton->OnClick();
}

// The result is empty when the template has no lock button, so callers must test it before
// subscribing.
std::optional<Stream<>> EquipIconView::OnClickLockButton() const {
    return _lockButton ? std::optional(_lockButton->OnClick()) : std::nullopt;
}

} // namespace Quor
