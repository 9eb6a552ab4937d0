/*
 * Fills a balloon with icons in place of its text. Each public method turns its own kind of data
 * into entries, and ShowEntries lays them out in the grid, pads the last row and places the
 * balloon again. Show must have run before, because it stores the placement used here and clears
 * the text.
 */
#include "widgets/balloon_tip_view.h"

#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/layout_groups.h"
#include "framework/extensions/transform_extensions.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/tables.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/item_packs.h"
#include "rules/growth_utility.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(BalloonTipView);

namespace {

/// As many as fit across the screen.
constexpr int MostColumns = 5;

} // namespace

// The common form of everything that can be shown, so that the grid code does not depend on where
// an item came from.
struct BalloonTipView::Entry {
    MasterData::Item Item;
    int Count = 0;
    bool IsRandomCount = false;
    /// Drawn as a plain item even when it is equipment.
    bool IsFromPack = false;
};

BalloonTipView::BalloonTipView() = default;

void BalloonTipView::ShowItemIcon(const std::vector<MasterData::ShopItem>& itemList, int horizontalMax) {
    std::vector<Entry> entries;
    for (const MasterData::ShopItem& line : itemList) {
        // The count is what GrowthUtility makes of the line's quantity, not the quantity itself.
        entries.push_back(
            {MasterUtility::GetItem(line.ItemId()), GrowthUtility::GetShopItemValue(line, line.ItemQuantity())});
    }
    ShowEntries(entries, horizontalMax);
}

void BalloonTipView::ShowItemIcon(const std::vector<MasterData::Item>& itemList, int horizontalMax) {
    std::vector<Entry> entries;
    for (const MasterData::Item& item : itemList) {
        // A bare item carries no quantity, so the count stays 0 and the icon is told that it is
        // random.
        entries.push_back({.Item = item, .IsRandomCount = true});
    }
    ShowEntries(entries, horizontalMax);
}

void BalloonTipView::ShowAchievementItemIcon(const MasterData::Achievement& achievement, int horizontalMax) {
    // Only the first row of the pack's group is shown, with its lowest quantity.
    const MasterData::ItemPack pack = MasterUtility::GetTable<MasterData::ItemPacks>().First(
        &MasterData::ItemPack::GroupId, achievement.ItemPackGroupId());
    std::vector<Entry> entries{
        {MasterUtility::GetItem(achievement.RewardItemId1()), achievement.RewardItemQuantity1()},
        {MasterUtility::GetItem(achievement.RewardItemId2()), achievement.RewardItemQuantity2()},
        {MasterUtility::GetItem(achievement.RewardItemId3()), achievement.RewardItemQuantity3()},
        {.Item = MasterUtility::GetItem(pack.ItemId()), .Count = pack.QuantityMin(), .IsFromPack = true},
    };
    // Reward slots without a valid item are dropped, and the rest keep their order.
    std::erase_if(entries, [](const Entry& entry) { return !entry.Item.IsValid(); });
    ShowEntries(entries, horizontalMax);
}

void BalloonTipView::ShowEntries(const std::vector<Entry>& entries, int horizontalMax) {
    // Icons from an earlier call would otherwise stay in front of the new ones.
    TransformExtension::RemoveChildren(_iconGrid->GetNode());
    SetActiveText(false);
    _iconGrid->GetNode()->SetActive(true);
    // AnyNumber, 99, comes down to 5 here, and so does zero or less.
    const int columns = horizontalMax > 0 ? std::min(horizontalMax, MostColumns) : MostColumns;
    // Seven entries get 5 columns and three get 3, so a short list leaves no empty columns. An
    // empty list still gets 1.
    _iconGrid->SetColumns(std::clamp(static_cast<int>(entries.size()), 1, columns));
    for (const Entry& entry : entries) {
        AddIcon(entry);
    }
    SetSpaceIcon(static_cast<int>(entries.size()), columns);
    // The size of the area may have changed with the icons, so the side and the sideways
    // correction are worked out again.
    Place();
}

void BalloonTipView::SetSpaceIcon(int itemListCount, int horizontalMax) {
    // A single row that is not full needs no filling, as the grid is then only as wide as its
    // entries. The test for zero also protects the remainder below.
    if (!_spaceIconOrigin || horizontalMax <= 0 || itemListCount < horizontalMax) {
        return;
    }
    // Seven icons in 5 columns leave cells 7, 8 and 9 to fill, which makes three spaces. Ten icons
    // need none.
    for (int cell = itemListCount; cell % horizontalMax != 0; ++cell) {
        Clone(_spaceIconOrigin, _iconGrid->GetNode())->SetActive(true);
    }
}

void BalloonTipView::AddIcon(const Entry& entry) {
    const int itemId = entry.Item.Id();
    // The equipment icon is given no count, so equipment from a pack takes the other branch, where
    // its quantity is passed on.
    if (entry.Item.Category() == LocalAppConst::ItemCategory::EquipmentId && !entry.IsFromPack) {
        const Ref<EquipIconView> icon = Clone(_equipIconView, _iconGrid->GetNode());
        icon->GetNode()->SetActive(true);
        icon->RefreshIcon(entry.Item, MasterUtility::GetEquipment(itemId));
    } else {
        const Ref<ItemIconView> icon = Clone(_itemIconView, _iconGrid->GetNode());
        icon->GetNode()->SetActive(true);
        icon->RefreshIcon(itemId, entry.Count, /*requireCount=*/0, /*iconName=*/{}, /*numDisp=*/true,
                          entry.IsRandomCount);
    }
}

} // namespace Quor
