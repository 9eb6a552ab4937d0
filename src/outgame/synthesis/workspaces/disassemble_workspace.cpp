/*
 * Collects pieces to break down and keeps a running sum of the items they yield. A click on the
 * grid adds or removes a piece, CountYield adjusts the sums, and RefreshSelection redraws the
 * yields, the button and the grid's marks from them. The check dialog lists the same sums, and
 * only its confirmation sends the pieces to the server. The pieces and the sums have to change
 * together, as the sums are never computed afresh from the choice.
 */
#include "app/dialogs/custom_dialog.h"
#include "engine/ui/controls/button.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "outgame/synthesis/dialogs/equip_disassemble_list_dialog.h"
#include "outgame/synthesis/workshop_grid.h"
#include "outgame/synthesis/workspaces/workspace.h"
#include "widgets/icons/item_icon_view.h"

#include <algorithm>

namespace Quor {

/// Chosen pieces are broken down into items, whose sum shows as the choice grows.
class DisassembleWorkspace final : public Workspace {
    /// A place in the row of yields. It is free while its count is 0.
    struct ItemIconContent {
        Ref<ItemIconView> IconView;
        // It keeps its last value when the count falls to 0, so it means something only while the
        // count is positive.
        int CreateItemId = 0;
        int Count = 0;
    };

    void Start() override;
    void StartOver() override;
    Task<> OnClickEquipIcon(int userEquipmentId) override;
    void SetDisassembleCheck(const Piece& piece);
    void RemoveSelectDisassembleItem(const Piece& piece);
    /// Adds what the piece yields, or with a sign of -1 takes it away.
    void CountYield(const Piece& piece, int sign);
    ItemIconContent& PlaceOf(int itemId);
    void RefreshSelection();
    bool IsLimitSelect() const;
    Task<> ShowEquipDisassembleCheckDialog();

    Ref<ItemIconView> _itemIconOrigin;
    Ref<Node> _itemIconContentArea;
    Ref<Node> _noYieldNote;
    Ref<Button> _equipDisassembleButton;
    Ref<BalloonTipView> _balloonTip;
    FIELDS(_itemIconOrigin, _itemIconContentArea, _noYieldNote, _equipDisassembleButton, _balloonTip)

    SharedList<Piece> _selectEquipList;
    // The list only grows. Places that fall to 0 are hidden and used again, which spares cloning
    // new icons.
    std::vector<ItemIconContent> _itemIconContentList;
};

REGISTER_COMPONENT(DisassembleWorkspace);

namespace {

/// For the icon of that number, counting from 1.
BalloonTipView::TailPosition TailOf(int number) {
    constexpr int Period = 6;
    constexpr int FirstOnTheRight = 4;
    return number % Period >= FirstOnTheRight ? BalloonTipView::TailPosition::Right
                                              : BalloonTipView::TailPosition::Left;
}

// Epic gear and above counts. The check dialog is told whether the choice holds at least one such
// piece.
bool IsPreciousGear(const Shared<Server::Models::UserEquipment>& piece) {
    return MasterUtility::GetItemEquipment(static_cast<int>(piece->EquipmentId)).Rarity() >=
           LocalAppConst::Rarity::Epic;
}

} // namespace

void DisassembleWorkspace::Start() {
    _equipDisassembleButton->OnClick().Subscribe(this, [this] { ShowEquipDisassembleCheckDialog(); });
}

void DisassembleWorkspace::StartOver() {
    _grid->ListForDisassembly();
    _selectEquipList = nullptr;
    // The icons stay in the list for reuse. With their counts at 0, RefreshSelection hides them.
    for (ItemIconContent& place : _itemIconContentList) {
        place.Count = 0;
    }
    RefreshSelection();
}

Task<> DisassembleWorkspace::OnClickEquipIcon(int userEquipmentId) {
    // A click on a chosen piece takes it out again. Any other piece has to pass RemoveEquipment
    // first, and null from there leaves the choice as it is.
    if (const Piece chosen = _selectEquipList.Find([&](const Piece& piece) { return piece->Id == userEquipmentId; })) {
        RemoveSelectDisassembleItem(chosen);
    } else if (const Piece piece = co_await RemoveEquipment(userEquipmentId)) {
        SetDisassembleCheck(piece);
    }
}

void DisassembleWorkspace::SetDisassembleCheck(const Piece& piece) {
    // Pieces without a yield are turned away here, which is why CountYield can read the yield
    // without a check.
    if (IsLimitSelect() || !Utility::GetDisassembleItem(*piece)) {
        return;
    }
    _selectEquipList.push_back(piece);
    CountYield(piece, 1);
    RefreshSelection();
    // The piece that fills the choice opens the dialog by itself: with a limit of 10, the tenth
    // does. If the player declines, the choice stays and the button opens the dialog again.
    if (IsLimitSelect()) {
        ShowEquipDisassembleCheckDialog();
    }
}

void DisassembleWorkspace::RemoveSelectDisassembleItem(const Piece& piece) {
    std::erase(_selectEquipList.Items(), piece);
    // The same yield that was added is taken away, so an item that only this piece gave returns to
    // 0 and frees its place.
    CountYield(piece, -1);
    RefreshSelection();
}

void DisassembleWorkspace::CountYield(const Piece& piece, int sign) {
    const OrderedMap<int, int> yield = Utility::GetDisassembleItem(*piece).value();
    for (const auto& [itemId, quantity] : yield) {
        PlaceOf(itemId).Count += sign * quantity;
    }
}

// Looks for the item's own place, then for a free one, and clones a new icon only when both fail.
// With counts of 3 for item 7 and 0 in the second place, item 7 gets the first, item 8 the second
// and item 9 a new third. A free place remains free until the caller adds to its count. The
// reference must be used at once, because a later insertion may move the list's elements.
DisassembleWorkspace::ItemIconContent& DisassembleWorkspace::PlaceOf(int itemId) {
    auto& places = _itemIconContentList;
    auto place =
        std::ranges::find_if(places, [&](const auto& used) { return used.Count > 0 && used.CreateItemId == itemId; });
    if (place == places.end()) {
        place = std::ranges::find(places, 0, &ItemIconContent::Count);
    }
    if (place == places.end()) {
        place = places.insert(place, {.IconView = Clone(_itemIconOrigin, _itemIconContentArea)});
    }
    place->CreateItemId = itemId;
    return *place;
}

void DisassembleWorkspace::RefreshSelection() {
    for (int shown = 0; const ItemIconContent& place : _itemIconContentList) {
        place.IconView->GetNode()->SetActive(place.Count > 0);
        if (place.Count > 0) {
            // The number counts visible icons only, starting from 1, so hidden places do not shift
            // the balloon's side for those after them.
            ShowYield(place.IconView, {.ItemId = place.CreateItemId, .ItemCount = place.Count}, _balloonTip,
                      TailOf(++shown));
        }
    }
    _noYieldNote->SetActive(_selectEquipList.empty());
    _equipDisassembleButton->Interactable = !_selectEquipList.empty();
    // The grid keeps this test, so it holds the answer of this moment; each change of the choice
    // passes a new one. Once the choice is full, all pieces outside it are locked.
    _grid->RefreshEquipIconCheck(_selectEquipList, [isFull = IsLimitSelect()](const Piece&) { return isFull; });
}

bool DisassembleWorkspace::IsLimitSelect() const {
    return _selectEquipList.Count() >= MasterUtility::GetConstInt("weapons_disassembly_limit");
}

Task<> DisassembleWorkspace::ShowEquipDisassembleCheckDialog() {
    const auto parameter = Share(EquipDisassembleListDialogParameter{
        .EquipCount = _selectEquipList.Count(),
        .HasPreciousGear = _selectEquipList.Any(IsPreciousGear),
    });
    for (const ItemIconContent& place : _itemIconContentList) {
        if (place.Count > 0) {
            parameter->List.push_back({.ItemId = place.CreateItemId, .ItemCount = place.Count});
        }
    }
    const auto dialog = co_await CustomDialog<EquipDisassembleListDialogView>::Open(parameter);
    // The request is made only after a yes. After a no or a failure the choice and its sums stay,
    // while a success clears them and lists the grid anew before the dialog closes.
    if (co_await dialog->OnAnswer() && co_await _param->OnDisassembleEquip(_selectEquipList)) {
        StartOver();
    }
    co_await dialog->Close();
}

} // namespace Quor
