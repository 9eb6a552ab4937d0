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

namespace {

constexpr Vector2 DescriptionOffset{0, 200};

} // namespace

void RewardIconsView::SetPickUpIcon(const std::vector<int>& itemIds, int itemCount) {
    Clear();
    for (const int itemId : itemIds) {
        Add(itemId, itemCount, std::nullopt);
    }
}

void RewardIconsView::SetRewards(const SharedList<Shared<Models::ItemObject>>& rewards) {
    Clear();
    for (const auto& reward : rewards) {
        Add(reward->ItemId, reward->ItemCount, static_cast<LocalAppConst::AttributeType>(reward->ItemAttribute));
    }
}

void RewardIconsView::Clear() {
    for (const Ref<Node>& icon : std::exchange(_icons, {})) {
        icon->SetActive(false);
        icon->Destroy();
    }
}

void RewardIconsView::Add(int itemId, int count, MarkedIconView::Attribute attribute) {
    namespace Category = LocalAppConst::ItemCategory;
    const MasterData::Item item = MasterUtility::GetItem(itemId);
    if (item.Category() == Category::EquipmentId) {
        if (const auto equipment = MasterUtility::GetEquipment(item.Id()); equipment.IsValid()) {
            const auto icon = AddIcon(_equipIconOrigin);
            icon->RefreshIcon(item, equipment, /*level=*/1, /*isViewStar=*/false, /*isViewMaxLevel=*/false,
                              /*isShowLevel=*/true, /*itemCount=*/0, /*useItemIcon=*/false, attribute);
            icon->InteractableIconButton(true);
            DescribeOn(icon->OnClickEquipIconButton(), icon, item);
        }
    } else if (item.Category() == Category::VeyraId) {
        if (const auto veyra = MasterUtility::GetVeyra(item.Value1()); veyra.IsValid()) {
            const auto icon = AddIcon(_charaIconOrigin);
            icon->RefreshIcon(veyra);
            DescribeOn(icon->OnClickCharaIconButton(), icon, item);
        }
    } else if (item.IsValid()) {
        const auto icon = AddIcon(_itemIconOrigin);
        icon->RefreshIcon(item.Id(), count);
        icon->InteractableIconButton(true);
        DescribeOn(icon->OnClickItemIconButton(), icon, item);
    }
}

template <class Icon>
Ref<Icon> RewardIconsView::AddIcon(Ref<Icon> origin) {
    const Ref<Icon> icon = Clone(origin, GetNode());
    icon->GetNode()->SetActive(true);
    _icons.push_back(icon->GetNode());
    return icon;
}

void RewardIconsView::DescribeOn(Stream<> clicks, Ref<Component> icon, const MasterData::Item& item) {
    clicks.Subscribe(icon, [this, icon, id = item.Id()] {
        _balloonTip->Show(ItemExtensions::GetTip(id), icon->GetNode()->Position(), DescriptionOffset,
                          BalloonTipView::TailPosition::Right, /*isBottom=*/true);
    });
}

} // namespace Quor
