/*
 * Shows an item by its id, with frame, picture, count, element, voice mark and name. The full
 * refresh looks the item up, keeps its id and count for the getters and hands the picture to the
 * icon loader. The variant with actions rewires the button first and then runs that refresh.
 * Whether the icon takes clicks is held in two places, the button and the raycast target of the
 * frame, and InteractableIconButton keeps them in step.
 */
#include "widgets/icons/item_icon_view.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/weapons.h"
#include "network/server_utility.h"
#include "protocol/schema/equipments.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/icon_parts.h"

namespace Quor {

REGISTER_COMPONENT(ItemIconView);

namespace {

namespace Category = LocalAppConst::ItemCategory;

// Without a requirement the text manager's format gets the count, or "?" for a random one. With a
// requirement the held amount is red while it falls short: 2 of 3 gives a red 2 before "/3", and 3
// of 3 stays plain.
std::string FormatCount(int itemCount, int requireCount, bool isRandom) {
    if (requireCount < 1) {
        return TextManager::Format("item_count_format", isRandom ? "?" : std::to_string(itemCount));
    }
    return Format(itemCount < requireCount ? "<color=red>{0}</color>/{1}" : "{0}/{1}", itemCount, requireCount);
}

bool IsWeapon(const MasterData::Item& item) {
    // The category is tested first, so the equipment lookup runs only for ids of equipment.
    return item.Category() == Category::EquipmentId &&
           MasterUtility::GetEquipment(item.Id()).Type() == LocalAppConst::EquipmentType::Weapon;
}

} // namespace

void ItemIconView::Initialize() {
    // Later calls stop here, so the check, lock and synthesis marks survive a refresh and callers
    // have to reset them themselves.
    if (std::exchange(IsInitialized, true)) {
        return;
    }
    _frameView->Initialize();
    _itemIcon->SetEnabled(false);
    _countText->SetText({});
    HideMarks();
}

void ItemIconView::RefreshIcon(int itemId, int itemCount, int requireCount, const std::string& iconName, bool numDisp,
                               bool isRandromCount, Attribute attribute) {
    Initialize();
    const MasterData::Item item = MasterUtility::GetItem(itemId);
    // Returns before the fields are written, so ItemId and ItemCount go on describing the item
    // shown before.
    if (!item.IsValid()) {
        return;
    }
    _itemId = itemId;
    _itemCount = itemCount;
    _frameView->SetRarity(item.Rarity());

    const std::string picture = iconName.empty() ? item.Icon() : iconName;
    const bool isVoice = item.Category() == Category::SystemVoiceId;
    if (isVoice || item.Category() == Category::VeyraId) {
        GameManager::IconLoader().LoadCharaIcon(_itemIcon, picture);
    } else {
        GameManager::IconLoader().LoadItemIcon(_itemIcon, picture);
    }

    // An item that does not stack shows no number, whatever count was passed.
    const bool hasCount = numDisp && ServerUtility::IntToBool(item.IsStack());
    _countText->SetText(hasCount ? FormatCount(itemCount, requireCount, isRandromCount) : "");
    // Anything but a weapon passes an empty value, which also hides the element left by an earlier
    // item.
    ShowElement(IsWeapon(item) ? attribute : std::nullopt);
    SetMark(_voiceIcon, isVoice);
    ShowName(item.Name());
}

// Frame, element, name and the stored id and count stay as the last full refresh left them.
void ItemIconView::RefreshIcon(const std::string& iconName) {
    GameManager::IconLoader().LoadItemIcon(_itemIcon, iconName);
    _countText->SetText({});
}

void ItemIconView::RefreshIconWithAction(int itemId, int itemCount, int requireCount, int index,
                                         TailPosition tailPosition, bool isBottom, BalloonAction onClickIconBalloon,
                                         ClickAction onClickIcon) {
    _itemIconButton->RemoveAllListeners();
    // Captures copies, because the handler runs long after the arguments are gone. The balloon
    // action comes before the click action.
    _itemIconButton->OnClick().Subscribe(this, [=] {
        if (onClickIconBalloon) {
            onClickIconBalloon(itemId, index, tailPosition, isBottom);
        }
        if (onClickIcon) {
            onClickIcon(itemId);
        }
    });
    InteractableIconButton(onClickIconBalloon != nullptr);
    RefreshIcon(itemId, itemCount, requireCount);
}

void ItemIconView::InteractableIconButton(bool enable) {
    _itemIconButton->Interactable = enable;
    _frameView->SetRaycastTarget(enable);
}

void ItemIconView::RefreshLockIcon(bool isActive) {
    // SetMark is false without a lock mark or when its state stays the same. The button is then
    // left alone, so a repeated call does not override an InteractableIconButton made in between.
    if (SetMark(_lockIcon, isActive)) {
        InteractableIconButton(!isActive);
    }
}

void ItemIconView::SetIconFrameImageActive(bool isActive) {
    _frameView->SetTargetEnable(isActive);
}

void ItemIconView::SetIconImageActive(bool isActive) {
    _itemIcon->SetEnabled(isActive);
}

bool ItemIconView::GetIconImageEnabled() const {
    return _itemIcon->IsEnabled();
}

Stream<> ItemIconView::OnClickItemIconButton() const {
    return _itemIconButton->OnClick();
}

Stream<int> ItemIconView::OnClickItemIconButtonId() const {
    // Reads _itemId inside the lambda, so one subscription stays right when the icon is refreshed
    // with another item. The view has to outlive the stream.
    return OnClickItemIconButton().Map([this] { return _itemId; });
}

} // namespace Quor
