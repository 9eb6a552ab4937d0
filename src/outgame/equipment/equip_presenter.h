#pragma once

#include "outgame/shell/home_ui_presenter_base.h"

namespace Quor {

/// The equipment tab.
// TODO(outgame/equipment): the worn and owned equipment, and the character preview.
class EquipPresenter final : public HomeUIPresenterBase {
public:
    // TODO(outgame/equipment): refresh the slots and stats that depend on the player's level.
    void UpdateUppedPlayerLevel() {}

    void UpdateVeyraStatus();
    void UpdateSynthesisBadge() {}

    void Initialize() override;
    void UpdateUI() override {}

    bool CanSynthesisEquip() const { return false; }
    /// The action runs whenever `CanSynthesisEquip` changes.
    void BindEvent(Owner owner, std::function<void()> action) {}
    void RebuildRootLayout() {}
    void RefreshEquipIcon() {}
    /// Marks where in the party the shown agent stands.
    void ShowPartyPlace() {}
    void CheckPossibleEquipSynthesis() {}
    void SetActiveCharacter(bool active) {}
};

} // namespace Quor
