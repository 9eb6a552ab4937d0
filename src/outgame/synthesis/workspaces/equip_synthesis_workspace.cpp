/*
 * Runs the choice of three like pieces and their fusion. A tap on the grid either adds a piece,
 * once `RemoveEquipment` has it off its wearer, or takes a chosen one back. `_selectEquipList` is
 * the one state behind it, and `RefreshSynthesisIcon` redraws slots and grid from it after each
 * change. The tap that fills the list leads through `OnClickConfirm` to `Synthesis`, and the
 * choice is emptied afterwards whatever came of it.
 */
#include "outgame/synthesis/dialogs/equip_synthesis_confirm_dialog.h"
#include "outgame/synthesis/dialogs/equip_synthesis_result_dialog.h"
#include "outgame/synthesis/workshop_grid.h"
#include "outgame/synthesis/workspaces/workspace.h"
#include "protocol/models/equipment.h"
#include "protocol/workshop_rules.h"
#include "widgets/icons/equip_icon_view.h"

#include <algorithm>

namespace Quor {

/// Three like pieces become one of the next rarity.
class EquipSynthesisWorkspace final : public Workspace {
    void StartOver() override;
    Task<> OnClickEquipIcon(int userEquipmentId) override;
    /// False when that piece is not chosen.
    bool RemoveSelect(int userEquipmentId);
    void InitializeSelect();
    void RefreshSynthesisIcon();
    Task<> OnClickConfirm();
    Task<> Synthesis();

    // Slots in the order of choice: icon n shows entry n of `_selectEquipList`.
    std::vector<Ref<EquipIconView>> _pieceIcons;
    FIELDS(_pieceIcons)

    SharedList<Piece> _selectEquipList;
};

REGISTER_COMPONENT(EquipSynthesisWorkspace);

void EquipSynthesisWorkspace::StartOver() {
    // Listed first, so that the refresh of the checks in `InitializeSelect` meets the new grid.
    _grid->ListForSynthesis(_param->SortType);
    InitializeSelect();
}

void EquipSynthesisWorkspace::InitializeSelect() {
    _selectEquipList = nullptr;
    RefreshSynthesisIcon();
}

Task<> EquipSynthesisWorkspace::OnClickEquipIcon(int userEquipmentId) {
    // Has to come before the piece is fetched, or a second tap would add the same piece twice.
    if (RemoveSelect(userEquipmentId)) {
        co_return;
    }
    if (const Piece piece = co_await RemoveEquipment(userEquipmentId)) {
        _selectEquipList.push_back(piece);
        RefreshSynthesisIcon();
        if (_selectEquipList.Count() == WorkshopRules::PiecesPerSynthesis) {
            co_await OnClickConfirm();
        }
    }
}

// With pieces 7 and 9 chosen, 7 empties the list, while 9 leaves 7 in place.
bool EquipSynthesisWorkspace::RemoveSelect(int userEquipmentId) {
    std::vector<Piece>& chosen = _selectEquipList.Items();
    const auto found = std::ranges::find(chosen, userEquipmentId, [](const Piece& piece) { return piece->Id; });
    if (found == chosen.end()) {
        return false;
    }
    // The later ones were chosen to match it.
    chosen.erase(found, chosen.end());
    RefreshSynthesisIcon();
    return true;
}

void EquipSynthesisWorkspace::RefreshSynthesisIcon() {
    for (int slot = 0; const Ref<EquipIconView>& icon : _pieceIcons) {
        const bool isFilled = slot < _selectEquipList.Count();
        icon->GetNode()->SetActive(isFilled);
        if (isFilled) {
            icon->RefreshIconWithAction(_selectEquipList[slot], [this](int id) { RemoveSelect(id); });
        }
        ++slot;
    }
    // The predicate holds for pieces that differ in `EquipmentId` from the first chosen one. With
    // nothing chosen it holds for none.
    _grid->RefreshEquipIconCheck(_selectEquipList, [chosen = _selectEquipList](const Piece& piece) {
        return !chosen.empty() && piece->EquipmentId != chosen.front()->EquipmentId;
    });
}

Task<> EquipSynthesisWorkspace::OnClickConfirm() {
    if (co_await EquipSynthesisConfirmDialogView::Ask({.EquipList = _selectEquipList})) {
        co_await Synthesis();
    }
    InitializeSelect();
}

Task<> EquipSynthesisWorkspace::Synthesis() {
    // Taken before the wait, so that request and result name the same pieces even if the member is
    // set to null meanwhile.
    const SharedList<Piece> pieces = _selectEquipList;
    const auto reply = co_await _param->OnSynthesisEquip(pieces[0], pieces[1], pieces[2]);
    // Without a new piece no result is shown and the grid is not listed again; `OnClickConfirm`
    // still empties the choice.
    if (reply && reply->UserEquipment) {
        co_await ShowResult(
            Share(EquipSynthesisResultDialogParameter{.SynthesizedEquip = reply->UserEquipment,
                                                      .UsedSynthesisEquip = WorkshopRules::UsedPiece(pieces),
                                                      .MaterialEquipDataList = pieces,
                                                      .ReturnItemList = reply->ReceiveItems}),
            [this] { StartOver(); });
    }
}

} // namespace Quor
