/*
 * Builds a row of tappable icons from a list of item ids. Each id is looked up and, by its
 * category, becomes an equipment, agent or plain item icon cloned from the matching origin. The
 * clones are remembered in _itemList so that the next call can take them away. A tap on one opens
 * the shared balloon with the item's tip.
 */
#include "outgame/gacha/panels/pick_up_icons_view.h"

#include "masterdata/queries/agents.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/veyras.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/chara_icon_view.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(PickUpIconsView);

namespace {

constexpr Vector2 BalloonOffset{0, 200};

} // namespace

void PickUpIconsView::SetPickUpIcon(const std::vector<int>& itemIds, int itemCount) {
    // Empties the list while walking the old icons, so no destroyed one stays in it. Hiding comes
    // first, to clear the row whenever Destroy takes effect.
    for (const Ref<Node>& icon : std::exchange(_itemList, {})) {
        icon->SetActive(false);
        icon->Destroy();
    }
    for (const int itemId : itemIds) {
        const MasterData::Item item = MasterUtility::GetItem(itemId);
        if (item.Category() == LocalAppConst::ItemCategory::EquipmentId) {
            AddEquipment(item);
        } else if (item.Category() == LocalAppConst::ItemCategory::VeyraId) {
            AddAgent(item);
        } else if (item.IsValid()) {
            // Reached last, as equipment and agents are checked against their own tables instead.
            // The count applies to plain items alone.
            AddItem(item, itemCount);
        }
    }
}

template <class Icon>
Ref<Icon> PickUpIconsView::Add(Ref<Icon> origin) {
    const Ref<Icon> icon = Clone(origin, GetNode());
    icon->GetNode()->SetActive(true);
    _itemList.push_back(icon->GetNode());
    return icon;
}

void PickUpIconsView::AddEquipment(const MasterData::Item& item) {
    if (const MasterData::Equipment equipment = MasterUtility::GetEquipment(item.Id()); equipment.IsValid()) {
        const Ref<EquipIconView> icon = Add(_equipIconOrigin);
        icon->RefreshIcon(item, equipment, /*level=*/1, /*isViewStar=*/false);
        icon->InteractableIconButton(true);
        DescribeOn(icon->OnClickEquipIconButton(), icon->GetNode(), item);
    }
}

void PickUpIconsView::AddAgent(const MasterData::Item& item) {
    // An agent is found through the item's Value1, whereas equipment shares the item's own id.
    if (const MasterData::Veyra veyra = MasterUtility::GetVeyra(item.Value1()); veyra.IsValid()) {
        const Ref<CharaIconView> icon = Add(_charaIconOrigin);
        icon->RefreshIcon(veyra, [] {});
        DescribeOn(icon->OnClickCharaIconButton(), icon->GetNode(), item);
    }
}

void PickUpIconsView::AddItem(const MasterData::Item& item, int itemCount) {
    const Ref<ItemIconView> icon = Add(_itemIconOrigin);
    icon->RefreshIcon(item.Id(), itemCount);
    icon->InteractableIconButton(true);
    DescribeOn(icon->OnClickItemIconButton(), icon->GetNode(), item);
}

void PickUpIconsView::DescribeOn(Stream<> clicks, Ref<Node> icon, const MasterData::Item& item) {
    // Captures the id and not the item, which is a local of the loop in SetPickUpIcon and gone by
    // the time of a tap. The position is read at the tap, so it is the icon's current one.
    clicks.Subscribe(this, [this, icon, id = item.Id()] {
        _balloonTip->Show(ItemExtensions::GetTip(id), icon->Position(), BalloonOffset,
                          BalloonTipView::TailPosition::Right,
                          /*isBottom=*/true);
    });
}

} // namespace Quor
