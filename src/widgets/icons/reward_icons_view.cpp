/*
 * Fills its own node with clones of template icons and ties a balloon text to a tap on each. Both
 * setters clear the old icons and pass the rewards to Add, which looks the item up and picks the
 * kind of icon by its category. AddIcon and DescribeOn work together through _icons: the last
 * entry is the icon being described, and a tap finds its icon there by index.
 */
#include "widgets/icons/reward_icons_view.h"

#include "masterdata/queries/agents.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/weapons.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/veyras.h"
#include "rules/queries/texts.h"
#include "widgets/icons/chara_icon_view.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(RewardIconsView);

void RewardIconsView::SetPickUpIcon(const std::vector<int>& itemIds, int itemCount) {
    Clear();
    for (const int itemId : itemIds) {
        Add(itemId, itemCount, std::nullopt, /*isEquipmentCountText=*/false);
    }
}

void RewardIconsView::SetRewards(const Rewards& rewards, bool isEquipmentCountText) {
    Clear();
    for (const auto& reward : rewards) {
        Add(reward->ItemId, reward->ItemCount, static_cast<LocalAppConst::AttributeType>(reward->ItemAttribute),
            isEquipmentCountText);
    }
}

void RewardIconsView::Clear() {
    for (const Ref<Node>& icon : std::exchange(_icons, {})) {
        icon->SetActive(false);
        icon->Destroy();
    }
}

// Equipment whose own row is missing gets no icon, even if its item row exists, and the same goes
// for an agent. An agent falls through to the item icon only where the template has no agent icon.
void RewardIconsView::Add(int itemId, int count, MarkedIconView::Attribute attribute, bool isEquipmentCountText) {
    namespace Category = LocalAppConst::ItemCategory;
    const MasterData::Item item = MasterUtility::GetItem(itemId);
    const std::string description = ItemExtensions::GetDescription(itemId);
    if (item.Category() == Category::EquipmentId) {
        if (const auto equipment = MasterUtility::GetEquipment(item.Id()); equipment.IsValid()) {
            const auto icon = AddIcon(_equipIconOrigin);
            icon->RefreshIcon(item, equipment, /*level=*/1, _isViewStar, /*isViewMaxLevel=*/false,
                              /*isShowLevel=*/!isEquipmentCountText, isEquipmentCountText ? count : 0,
                              /*useItemIcon=*/false, attribute);
            icon->InteractableIconButton(true);
            DescribeOn(icon->OnClickEquipIconButton(), description);
        }
    } else if (item.Category() == Category::VeyraId && _charaIconOrigin) {
        if (const auto veyra = MasterUtility::GetVeyra(item.Value1()); veyra.IsValid()) {
            const auto icon = AddIcon(_charaIconOrigin);
            icon->RefreshIcon(veyra);
            DescribeOn(icon->OnClickCharaIconButton(), _isAgentNamed ? VeyraExtensions::GetName(veyra) : description);
        }
    } else if (item.IsValid()) {
        const auto icon = AddIcon(_itemIconOrigin);
        icon->RefreshIcon(itemId, count);
        icon->InteractableIconButton(true);
        DescribeOn(icon->OnClickItemIconButton(), description);
    }
}

template <class Icon>
Ref<Icon> RewardIconsView::AddIcon(Ref<Icon> origin) {
    const Ref<Icon> icon = Clone(origin, GetNode());
    icon->GetNode()->SetActive(true);
    _icons.push_back(icon->GetNode());
    return icon;
}

// Call it right after AddIcon, as it takes the last icon. The index is fixed now but the count is
// read at the tap, when the other icons are there too: the first of three is added at size 1,
// keeps index 0 and later asks OpeningOf(0, 3).
void RewardIconsView::DescribeOn(Stream<> clicks, std::string text) {
    clicks.Subscribe(_icons.back(), [this, text, index = static_cast<int>(_icons.size()) - 1] {
        const auto [tail, offset] = OpeningOf(index, static_cast<int>(_icons.size()));
        _balloonTip->Show(text, _icons.at(index)->Position(), {0, offset}, tail,
                          /*isBottom=*/offset > 0);
    });
}

} // namespace Quor
