/*
 * Turns a choice of order and filter into toggle states and back again. SetParameters shows the
 * given choice on the toggles, and Choice gathers it from those that are on, so the toggles
 * themselves hold the player's edits until the caller asks for them. Each toggle deals only with
 * the one value that its type field selects.
 */
#include "outgame/equipment/dialogs/equip_sort_dialog.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/controls/toggle.h"

namespace Quor {

REGISTER_COMPONENT(EquipSortToggleView);
REGISTER_COMPONENT(EquipSortDialogView);

void EquipSortToggleView::Show(const EquipSortDialogParamter& choice) {
    _sortFilterToggle->SetOn(IsPartOf(choice));
}

bool EquipSortToggleView::IsPartOf(const EquipSortDialogParamter& choice) const {
    switch (_sortFilterType) {
    case SortFilterType::FilterRarity:
        return choice.Filter.HasRarity(_filterRarity);
    case SortFilterType::FilterAttribute:
        return choice.Filter.HasAttribute(_filterAttributeType);
    case SortFilterType::FilterEquip:
        return choice.Filter.HasKind({_equipmentType, _weaponCategory});
    case SortFilterType::Sort:
        return choice.SortType == _equipSortType;
    }
    return false;
}

void EquipSortToggleView::AddTo(EquipSortDialogParamter& choice) const {
    if (!_sortFilterToggle->IsOn()) {
        return;
    }
    switch (_sortFilterType) {
    case SortFilterType::FilterRarity:
        choice.Filter.FilterRarities.push_back(_filterRarity);
        break;
    case SortFilterType::FilterAttribute:
        choice.Filter.FilterAttributes.push_back(_filterAttributeType);
        break;
    case SortFilterType::FilterEquip:
        choice.Filter.FilterEquips.emplace_back(_equipmentType, _weaponCategory);
        break;
    case SortFilterType::Sort:
        // The order is a single value, so if several sort toggles were on, the last one visited
        // would win.
        choice.SortType = _equipSortType;
        break;
    }
}

void EquipSortDialogView::Initialize() {
    // Shows the current order with an empty filter, which turns the filter toggles off and leaves
    // the order alone. The caller learns of it only through Choice.
    _cancelAllButton->OnClick().Subscribe(this, [this] { Show({.SortType = Choice().SortType}); });
    _filterToggle->Value().Subscribe(this, [this](bool isFilter) {
        _sortScrollRect->GetNode()->SetActive(!isFilter);
        _filsterScrollRect->GetNode()->SetActive(isFilter);
    });
}

void EquipSortDialogView::SetParameters(Shared<EquipSortDialogParamter> param) {
    Show(*param);
    ResetScroll(_sortScrollRect);
    ResetScroll(_filsterScrollRect);
}

Stream<bool> EquipSortDialogView::Answer() const {
    return YesOrNo(_applyButton->OnClick());
}

EquipSortDialogParamter EquipSortDialogView::Choice() const {
    // Starts from the order the dialog was opened with, which stands if no sort toggle is on. The
    // filter starts empty, as the toggles add what is on.
    EquipSortDialogParamter choice{.SortType = _param->SortType};
    for (const Ref<EquipSortToggleView>& toggle : Toggles()) {
        toggle->AddTo(choice);
    }
    return choice;
}

void EquipSortDialogView::Show(const EquipSortDialogParamter& choice) {
    for (const Ref<EquipSortToggleView>& toggle : Toggles()) {
        toggle->Show(choice);
    }
}

std::vector<Ref<EquipSortToggleView>> EquipSortDialogView::Toggles() const {
    // One page is inactive while the other shows. Without the inactive toggles, Choice would lose
    // the settings of the hidden page and Show would leave them stale.
    return GetComponentsInChildren<EquipSortToggleView>(Inactive::Include);
}

} // namespace Quor
