/*
 * Shows the prizes of a draw as icons, in one of two layouts. SetGachaIconData stores the list and
 * picks the layout by its length: ShowIcon fills the fixed cells, while RefillCells hands the list
 * control a callback, SetIcon, that fills one row at a time. Both read the stored list, so it has
 * to be set before either runs. Neither layout turns the other off; Hide does that for both,
 * between draws.
 */
#include "outgame/gacha/draw/treasure_box_result_icons_view.h"

#include "engine/animation/timeline_player.h"
#include "engine/ui/controls/recycling_list.h"
#include "framework/extensions/timeline_extensions.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/weapons.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/equipments.h"
#include "widgets/icons/multiple_icons_view.h"
#include "widgets/icons/product_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(TreasureBoxResultIconsView);

namespace {

// Prizes in one row of the scrolling list. The row count and the slice that each row takes both
// depend on it.
constexpr int GachaIconRow = 4;

} // namespace

std::optional<LocalAppConst::AttributeType> AttributeOf(const Models::ItemObject& prize) {
    const MasterData::Equipment equipment = MasterUtility::GetEquipment(prize.ItemId);
    // The attribute is read only for a valid weapon; other prizes give an empty result instead of
    // a meaningless element.
    if (!equipment.IsValid() || equipment.Type() != LocalAppConst::EquipmentType::Weapon) {
        return std::nullopt;
    }
    return static_cast<LocalAppConst::AttributeType>(prize.ItemAttribute);
}

void TreasureBoxResultIconsView::SetGachaIconData(Prizes prizes) {
    // Prizes whose item has no master data are dropped here, so the later lookups by ItemId find a
    // valid item.
    _equipItemList = prizes.Where([](const auto& prize) { return MasterUtility::GetItem(prize->ItemId).IsValid(); });
    // The unfiltered count decides: 10 prizes use the fixed cells, 11 scroll.
    const bool scrolls = prizes.Count() > MultipleCount;
    TimelineExtension::SetTimelineAudioClip((scrolls ? _loopRoot : _resultRoot)->GetComponent<TimelinePlayer>());
    if (scrolls) {
        RefillCells();
    } else {
        ShowIcon();
    }
}

void TreasureBoxResultIconsView::Hide() {
    _resultRoot->SetActive(false);
    _loopRoot->SetActive(false);
}

void TreasureBoxResultIconsView::ShowIcon() {
    for (std::size_t index = 0; index < _cells.size(); ++index) {
        const Ref<Node> cell = _cells[index];
        // Cells beyond the last prize are switched off, which also clears what a longer draw left
        // in them.
        cell->SetActive(index < _equipItemList.size());
        if (cell->IsActiveSelf()) {
            const Models::ItemObject& prize = *_equipItemList[index];
            const MasterData::Item item = MasterUtility::GetItem(prize.ItemId);
            cell->GetComponentInChildren<MultipleIconsView>(Inactive::Include)
                ->SetIcon(item, prize.ItemCount, AttributeOf(prize));
            cell->FindDescendant("shine")->SetActive(item.Rarity() >= LocalAppConst::Rarity::Epic);
        }
    }
    _resultRoot->SetActive(true);
}

void TreasureBoxResultIconsView::RefillCells() {
    _loopRoot->SetActive(true);
    _loopScroll->SetSource(this, _rowOrigin, [this](Ref<Node> row, int index) { SetIcon(row, index); });
    // Rounds up, so that a partly filled last row is counted: 11 prizes give (11 + 3) / 4 = 3
    // rows.
    _loopScroll->TotalCount = (_equipItemList.Count() + GachaIconRow - 1) / GachaIconRow;
    _loopScroll->Refill();
}

void TreasureBoxResultIconsView::SetIcon(Ref<Node> row, int index) const {
    const int first = index * GachaIconRow;
    // The last row may be short: with 11 prizes, row 2 covers indices 8 to 10, as the end is
    // capped at 11 instead of 12.
    const int end = std::min(first + GachaIconRow, _equipItemList.Count());
    const std::vector<Shared<Models::ItemObject>> line(_equipItemList.begin() + first, _equipItemList.begin() + end);
    row->GetComponent<ProductItemLineContentView>()->SetData(line);
}

} // namespace Quor
