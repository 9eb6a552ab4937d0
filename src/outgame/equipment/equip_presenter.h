#pragma once

#include "base/shared_list.h"
#include "framework/core/initialization_guard.h"
#include "outgame/shell/home_ui_presenter_base.h"
#include "protocol/models/fwd.h"

namespace Quor {

class EquipModel;
class EquipView;

/// Joins the gear tab's view to its model and to the stores.
class EquipPresenter final : public HomeUIPresenterBase {
public:
    EquipPresenter();
    void Initialize() override;
    void UpdateUI() override { RebuildRootLayout(); }
    void StartMoveScroll() override;
    void FinishMoveScroll() override;

    void RebuildRootLayout();
    /// Lifts the lock of a tapped empty slot.
    void RefreshEquipIcon();
    void SetActiveCharacter(bool active);

    // For the screens that change what the tab shows.

    void UpdateUppedPlayerLevel();
    void UpdateVeyraStatus();
    /// Marks where in the party the shown agent stands.
    void ShowPartyPlace();
    void UpdateSynthesisBadge();
    void EquipDisassemble(SharedList<Shared<Server::Models::UserEquipment>> disassembleList);

    /// Looks at the owned pieces anew.
    bool CanSynthesisEquip();
    /// The action runs now, and whenever `CanSynthesisEquip` changes.
    void BindEvent(Owner owner, std::function<void()> action);

private:
    Task<> BindWhenReady();
    void BindButtons();
    void BindModel();
    void BindStores();
    void BindAgentValues();
    /// What can be raised depends on the items and the gold.
    void RefreshUpgradeMarks();
    void ApplySort();
    /// Reveals more of the grid while the player is near its end.
    void Update() override;

    Ref<EquipView> _view;
    Ref<EquipModel> _model;
    FIELDS(_view, _model)

    InitializationGuard _initializing;
};

} // namespace Quor
