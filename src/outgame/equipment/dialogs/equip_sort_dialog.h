#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "outgame/equipment/equip_filter.h"

namespace Quor {

class Button;
class Toggle;

struct EquipSortDialogParamter : DialogParameterBase {
    EquipSortType SortType = EquipSortType::Kind;
    EquipFilter Filter;
};

/// A toggle of the sort dialog, and the value that it stands for.
class EquipSortToggleView final : public Component {
public:
    enum class SortFilterType { FilterRarity, FilterAttribute, FilterEquip, Sort };

    void Show(const EquipSortDialogParamter& choice);
    /// Does nothing while it is off.
    void AddTo(EquipSortDialogParamter& choice) const;

private:
    bool IsPartOf(const EquipSortDialogParamter& choice) const;

    Ref<Toggle> _sortFilterToggle;
    SortFilterType _sortFilterType = SortFilterType::Sort;
    int _filterRarity = 0;
    LocalAppConst::AttributeType _filterAttributeType{};
    LocalAppConst::EquipmentType _equipmentType{};
    LocalAppConst::WeaponCategory _weaponCategory{};
    EquipSortType _equipSortType{};
    FIELDS(_sortFilterToggle, _sortFilterType, _filterRarity, _filterAttributeType, _equipmentType, _weaponCategory,
           _equipSortType)
};

/// Chooses the order of the owned equipment on one page, and its filter on another.
class EquipSortDialogView final : public QuorDialogViewBase<EquipSortDialogParamter> {
public:
    static constexpr std::string_view PrefabPath = "ui/equipment/equip_sort_dialog";

    /// True for "apply".
    Stream<bool> Answer() const;
    /// What the toggles say now.
    EquipSortDialogParamter Choice() const;

private:
    void Initialize() override;
    void SetParameters(Shared<EquipSortDialogParamter> param) override;
    void Show(const EquipSortDialogParamter& choice);
    std::vector<Ref<EquipSortToggleView>> Toggles() const;

    Ref<Toggle> _filterToggle;
    Ref<ScrollView> _sortScrollRect;
    Ref<ScrollView> _filsterScrollRect;
    Ref<Button> _applyButton;
    Ref<Button> _cancelAllButton;
    FIELDS(_filterToggle, _sortScrollRect, _filsterScrollRect, _applyButton, _cancelAllButton)
};

} // namespace Quor
