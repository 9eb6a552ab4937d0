/*
 * Shows an item in one slot by switching between three nested icons. The item's category activates
 * exactly one of them and only that one is refreshed, while the other two stay hidden with their
 * old content.
 */
#include "widgets/icons/multiple_icons_view.h"

#include "masterdata/queries/agents.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/veyras.h"
#include "widgets/icons/chara_icon_view.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(MultipleIconsView);

void MultipleIconsView::SetIcon(const MasterData::Item& item, int itemCount,
                                std::optional<LocalAppConst::AttributeType> attribute) {
    const bool isEquipment = item.Category() == LocalAppConst::ItemCategory::EquipmentId;
    const bool isAgent = item.Category() == LocalAppConst::ItemCategory::VeyraId;
    _equipIconView->GetNode()->SetActive(isEquipment);
    _charaIconView->GetNode()->SetActive(isAgent);
    _itemIconView->GetNode()->SetActive(!isEquipment && !isAgent);

    if (isEquipment) {
        // With useItemIcon the item itself is shown when the equipment lookup comes back empty.
        _equipIconView->RefreshIcon(item, MasterUtility::GetEquipment(item.Id()), /*level=*/1, /*isViewStar=*/true,
                                    /*isViewMaxLevel=*/false, /*isShowLevel=*/true, itemCount, /*useItemIcon=*/true,
                                    attribute);
    } else if (isAgent) {
        // The agent's id is in Value1, not in the item's own id. Count and attribute are not used
        // for agents.
        _charaIconView->RefreshIcon(MasterUtility::GetVeyra(item.Value1()));
    } else {
        // The attribute is not passed on, since the item icon would use it only for weapons and
        // those take the first branch.
        _itemIconView->RefreshIcon(item.Id(), itemCount);
    }
}

} // namespace Quor
