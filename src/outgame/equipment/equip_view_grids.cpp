/*
 * Fills two icon grids: equipment in a windowed grid, items in a pool of clones. Equipment flows
 * one way: _equipContentList filters, sorts and reveals the pieces, ShowEquipContent copies the
 * result to _shownEquipment, and the grid's Fill callback draws cells from that copy by index.
 * Adding or removing pieces, or changing _veyraId, runs the whole chain, while a tap on an empty
 * slot narrows the list by type until the lock is lifted. InitializeEquipGrid has to run before
 * pieces arrive, since it sets Fill.
 */
#include "outgame/equipment/equip_view.h"

#include "app/scroll/windowed_grid.h"
#include "app/tutorial_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "outgame/equipment/equip_model.h"
#include "persistence/stores/inventory_stores.h"
#include "rules/agents/character_utility.h"
#include "rules/equipment_extensions.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/grid_tail.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {
namespace {

using TailPosition = BalloonTipView::TailPosition;

constexpr int MaxIconCountPerLine = 5;

/// The starting weapons of the first two agents.
bool IsTutorialPiece(const EquipContent::Piece& piece) {
    using LocalAppConst::ItemId;
    return piece->EquipmentId == ItemId::KaelisR1Weapon || piece->EquipmentId == ItemId::PellisR1Weapon;
}

// Drops stacks at 0 and ids without a valid master row; validity is tested before the category is
// read from the row.
bool IsListed(const Shared<Models::UserItem>& stack) {
    const MasterData::Item item = MasterUtility::GetItem(static_cast<int>(stack->ItemId));
    return stack->ItemCount > 0 && item.IsValid() && item.Category() != LocalAppConst::ItemCategory::SystemVoiceId;
}

std::string NameOf(EquipSortType sortType) {
    switch (sortType) {
    case EquipSortType::Kind:
        return TextManager::Get("sort_kind");
    case EquipSortType::Rarity:
        return TextManager::Get("sort_rarity");
    case EquipSortType::Level:
        return TextManager::Get("sort_level");
    }
    return {};
}

} // namespace

void EquipView::InitializeEquipGrid() {
    // Subscribed when a cell is made and not in Fill, since a cell can be filled many times and
    // would gain another handler with every fill.
    _equipContentArea->OnCellCreated.Subscribe(this, [this](Ref<Node> cell) {
        cell->GetComponent<EquipIconView>()->OnClickLockButton().value().Subscribe(this,
                                                                                   [this] { RefreshLockCategory(); });
    });
    _equipContentArea->Fill = [this](Ref<Node> cell, int index) {
        FillEquipIcon(*cell->GetComponent<EquipIconView>(), _shownEquipment.at(index));
    };
}

void EquipView::FillEquipIcon(EquipIconView& icon, const EquipContent& entry) {
    icon.GetNode()->Name = "piece" + std::to_string(entry.UserEquipment->Id);
    icon.RefreshIconWithAction(entry.UserEquipment, [this](int id) { OnClickEquipButtonAction.Send(id); }, _veyraId);
    icon.RefreshLevelUpIcon(UserEquipmentExtensions::CanLevelUp(entry.UserEquipment));
    icon.RefreshLockIcon(entry.IsLocked);
}

void EquipView::CreateEquipmentIcons(int veyraId) {
    const Ref<TutorialManager> tutorial = TutorialManager::Instance();
    const Pieces owned = GetDataStore<UserEquipmentsDataStore>()->List;
    // Set before AddEquipIcon, which goes on to draw marks and icons for this id.
    _veyraId = veyraId;
    AddEquipIcon(tutorial->IsPlayTutorial() ? owned.Where(IsTutorialPiece) : owned);
    if (tutorial->IsPlayTutorial() && !_shownEquipment.empty()) {
        const Ref<EquipIconView> first = _equipContentArea->CellAt(0)->GetComponent<EquipIconView>();
        tutorial->AddTutorialButton({TutorialManager::TutorialType::SelectEquip, first->EquipIconButton()});
    }
}

void EquipView::AddEquipIcon(const Pieces& pieces) {
    _equipContentList.Put(pieces);
    OnEquipContentChanged();
}

void EquipView::RemoveEquipIcon(const Pieces& pieces) {
    _equipContentList.Remove(pieces);
    OnEquipContentChanged();
}

void EquipView::ChangeCharaEquipIcon(int veyraId) {
    _veyraId = veyraId;
    OnEquipContentChanged();
}

// The reveal limit falls back to the default here, so icons revealed beyond it are folded away
// after an add, a removal or a change of _veyraId.
void EquipView::OnEquipContentChanged() {
    SetGradeUpIcon(_veyraId);
    SortEquipContentList(EquipModel::DefaultMaxViewIcon);
}

void EquipView::OnChangeSort(EquipSortType sortType, const EquipFilter& filter, int maxViewIcon) {
    _sortType = sortType;
    _filter = filter;
    const bool isFiltered = !filter.IsEmpty();
    _equipListSortButtonImage->SetSprite(isFiltered ? _equipListSortButtonFilterSprite : _equipListSortButtonSprite);
    _equipListSortText->GetNode()->SetActive(!isFiltered);
    _equipListSortFilterText->GetNode()->SetActive(isFiltered);
    (isFiltered ? _equipListSortFilterText : _equipListSortText)->SetText(NameOf(sortType));
    SortEquipContentList(maxViewIcon);
}

// Lifts the type lock in both _lockedType and the list, which must agree: with a stale
// _lockedType, the next tap on that slot would count as a second tap and lock nothing.
void EquipView::SortEquipContentList(int maxViewIcon) {
    _lockedType.reset();
    _equipContentList.Unlock();
    _equipContentList.Filter(_filter);
    _equipContentList.Sort(_sortType);
    SetActiveEquipContent(maxViewIcon);
}

void EquipView::SetActiveEquipContent(int maxViewIcon) {
    IsEquipIconActiveAll = _equipContentList.Reveal(CharacterUtility::GetUserVeyraId(_veyraId), maxViewIcon);
    ShowEquipContent();
}

void EquipView::ShowEquipContent() {
    // Fill reads this copy with at(), so it is replaced before the grid gets its new count; an
    // index past its end would throw.
    _shownEquipment = _equipContentList.Shown();
    _equipContentArea->SetCount(static_cast<int>(_shownEquipment.size()));
    CheckNoEquipPossessionText();
}

void EquipView::CheckNoEquipPossessionText() {
    const bool hasNoSpare = _equipContentList.AreAllWornBy(CharacterUtility::GetUserVeyraId(_veyraId));
    // At most one of the two texts shows: having no spare piece outranks a filter or lock that
    // matches nothing.
    _noEquipPossessionTextObj->SetActive(hasNoSpare);
    _noMatchTextObj->SetActive(!hasNoSpare && _shownEquipment.empty());
}

void EquipView::OnClickEmptySlot(EquipmentType type) {
    // A second tap on the same type lifts the lock. A tap on another type moves the lock there at
    // once.
    if (_lockedType == type) {
        return RefreshLockCategory();
    }
    _lockedType = type;
    _equipContentList.LockCategory(type);
    ShowEquipContent();
}

void EquipView::RefreshLockCategory() {
    // The exchange clears the lock and tells whether there was one, so a call without a lock
    // redraws nothing.
    if (std::exchange(_lockedType, std::nullopt)) {
        _equipContentList.Unlock();
        _equipContentList.Sort(_sortType);
        ShowEquipContent();
    }
}

void EquipView::CreateItemIcons() {
    const auto stacks = GetDataStore<UserItemsDataStore>()->List.Where(IsListed);
    // The pool grows and never shrinks; icons past the stack count are switched off below and
    // reused when there are more stacks.
    while (_itemIcons.size() < stacks.size()) {
        _itemIcons.push_back(Clone(_itemIconOrigin, _itemContentArea));
    }
    // With 12 stacks the last row is 11 / 5 = 2, so icons 10 and 11 count as bottom ones. With no
    // stacks no icon is filled and the value goes unused.
    const int lastRow = (stacks.Count() - 1) / MaxIconCountPerLine;
    for (int index = 0; const Ref<ItemIconView>& icon : _itemIcons) {
        icon->GetNode()->SetActive(index < stacks.Count());
        if (index < stacks.Count()) {
            icon->RefreshIconWithAction(static_cast<int>(stacks[index]->ItemId),
                                        static_cast<int>(stacks[index]->ItemCount), 0, index,
                                        TailInGrid(index, MaxIconCountPerLine), index / MaxIconCountPerLine == lastRow,
                                        std::bind_front(&EquipView::OnClickItemIcon, this));
        }
        ++index;
    }
    _noItemPossessionTextObj->SetActive(stacks.empty());
}

// Redraws the cells without a new sort or reveal, so the type lock, the order and the number of
// icons stay as they are.
void EquipView::RefreshUpgradeMarks() {
    SetGradeUpIcon(_veyraId);
    _equipContentArea->Refill();
}

void EquipView::OnClickItemIcon(int itemId, int index, TailPosition tailPosition, bool isBottom) {
    // Icons in the last row get the balloon on the opposite side: a y of 40 becomes -40, while x
    // stays.
    const Vector2 offset{_balloonRelativePosition.x, _balloonRelativePosition.y * (isBottom ? -1.0F : 1.0F)};
    _balloonTip->Show(ItemExtensions::GetDescription(itemId), _itemIcons.at(index)->GetNode()->Position(), offset,
                      tailPosition, isBottom);
}

void EquipView::ScrollToTop() {
    // Movement left from a flick could carry the list away from the top again, so it is stopped
    // first.
    ScrollRect->StopMovement();
    ScrollRect->SetOffset({});
}

} // namespace Quor
