/*
 * Lists the owned gear for the workshop's tabs and reveals it in batches. Each List method starts
 * over from the store, filters or sorts the entries and shows the first batch, and Update adds
 * more as the player scrolls. The cells are drawn by Fill from a copy of the revealed entries,
 * together with the current choice and lock test.
 */
#include "outgame/synthesis/workshop_grid.h"

#include "app/dialogs/quor_dialog_view.h"
#include "app/scroll/windowed_grid.h"
#include "engine/ui/controls/scroll_view.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/schema/equipments.h"
#include "protocol/workshop_rules.h"
#include "widgets/icons/equip_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(WorkshopGrid);

void WorkshopGrid::ListForSynthesis(EquipSortType sortType) {
    StartOver();
    // The whole store is counted before the filter runs, so pieces that the filter hides still add
    // to the number owned.
    for (const Piece& piece : GetDataStore<UserEquipmentsDataStore>()->List) {
        ++_ownedCounts[piece->EquipmentId];
    }
    _equipContentList.FilterBy(
        [](const EquipContent& entry) { return entry.HasNextEquipment && entry.UserEquipment->State == 0; });
    _equipContentList.Sort(sortType);
    // False sorts before true, so the negation puts the entries that can be synthesized first.
    _equipContentList.SortBy([this](const EquipContent& entry) { return !CanSynthesize(entry); });
    ShowFromTop();
}

void WorkshopGrid::ListForDisassembly() {
    StartOver();
    _equipContentList.Filter({});
    _equipContentList.SortBy([](const EquipContent& entry) {
        return std::tuple(entry.ItemRarity, entry.Type, entry.UserEquipment->EquipmentId,
                          entry.UserEquipment->Attribute);
    });
    ShowFromTop();
}

void WorkshopGrid::ListWeapons(EquipSortType sortType) {
    StartOver();
    _equipContentList.FilterBy(
        [](const EquipContent& entry) { return entry.Type == LocalAppConst::EquipmentType::Weapon; });
    _equipContentList.Sort(sortType);
    ShowFromTop();
}

void WorkshopGrid::StartOver() {
    _pieces->Fill = [this](Ref<Node> cell, int index) { Fill(*cell->GetComponent<EquipIconView>(), _shown.at(index)); };
    _equipContentList.Assign(GetDataStore<UserEquipmentsDataStore>()->List);
    // Only ListForSynthesis fills the counts again. In the other lists they stay empty, and
    // CanSynthesize is false for every entry.
    _ownedCounts.clear();
    _chosen = nullptr;
    _isLocked = nullptr;
}

void WorkshopGrid::ShowFromTop() {
    SetActiveEquipContent(DefaultMaxViewIcon);
    _noPieceNote->SetActive(_shown.empty());
    QuorDialogView::ResetScroll(_equipContentScrollRect);
}

void WorkshopGrid::Renew(const Piece& piece) {
    _equipContentList.Put({piece});
    // The number of revealed icons is kept, so the list does not shrink back to the first batch.
    SetActiveEquipContent(_maxViewIcon);
}

void WorkshopGrid::RefreshEquipIconCheck(Pieces chosen, Test isLocked) {
    _chosen = std::move(chosen);
    _isLocked = std::move(isLocked);
    _pieces->Refill();
}

void WorkshopGrid::Update() {
    // The limit grows from 50 to 80, then 110, until Reveal reports that everything is shown.
    if (!_isEquipIconActiveAll && IsRevealDue(*_equipContentScrollRect, _equipUpdateDelay, DefaultEquipUpdateDelay)) {
        SetActiveEquipContent(_maxViewIcon + AddMaxViewIcon);
    }
}

void WorkshopGrid::SetActiveEquipContent(int maxViewIcon) {
    _maxViewIcon = maxViewIcon;
    _isEquipIconActiveAll = _equipContentList.Reveal(/*userVeyraId=*/0, maxViewIcon);
    // The copy is replaced before the count is set, because Fill looks entries up in it by the
    // cell's index.
    _shown = _equipContentList.Shown();
    _pieces->SetCount(static_cast<int>(_shown.size()));
}

void WorkshopGrid::Fill(EquipIconView& icon, const EquipContent& entry) {
    const Piece& piece = entry.UserEquipment;
    const bool isChosen = _chosen.Any([&](const Piece& chosen) { return chosen->Id == piece->Id; });
    icon.GetNode()->Name = "piece" + std::to_string(piece->Id);
    icon.RefreshIconWithAction(piece, [this](int id) { OnClickEquipIcon.Send(id); });
    icon.SetEquipped(piece->EquipUserVeyraId > 0);
    icon.RefreshCanSynthesisIcon(CanSynthesize(entry));
    icon.RefreshCheckIcon(isChosen);
    // A chosen piece never shows the lock, even when the choice is full, so it still looks open to
    // being unchosen. Without a test nothing is locked.
    icon.RefreshLockIcon(!isChosen && _isLocked && _isLocked(piece));
}

bool WorkshopGrid::CanSynthesize(const EquipContent& entry) const {
    const auto owned = _ownedCounts.find(entry.UserEquipment->EquipmentId);
    return entry.HasNextEquipment && owned != _ownedCounts.end() && owned->second >= WorkshopRules::PiecesPerSynthesis;
}

} // namespace Quor
