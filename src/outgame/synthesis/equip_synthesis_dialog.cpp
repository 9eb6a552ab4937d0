/*
 * Switches between workspaces and routes input to the current one. A tab or the opening parameters
 * lead to Show, which leaves the old workspace before it enters the new one. Clicks on the shared
 * grid and on the tips button go to whichever is current, so Show has to run before either can
 * arrive.
 */
#include "outgame/synthesis/equip_synthesis_dialog.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/resources.h"
#include "outgame/synthesis/workshop_grid.h"
#include "outgame/synthesis/workspaces/workspace.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

REGISTER_COMPONENT(EquipSynthesisDialogView);

void EquipSynthesisDialogView::Initialize() {
    for (const Tab& tab : _tabs) {
        tab.TabToggle->OnValueChanged().Subscribe(this, [this, workspace = tab.Content](bool isOn) {
            // The tab being switched off reports a change too, and only the one switched on may
            // call Show.
            if (isOn) {
                Show(workspace);
            }
        });
    }
    _grid->OnClickEquipIcon.Subscribe(this, [this](int id) { _current->OnClickEquipIcon(id); });
    _tipsButton->OnClick().Subscribe(this, [this] {
        // The scene can be read unchecked because Show hides this button for a workspace without
        // one.
        if (const auto tips = MasterUtility::GetTriggerHelperData(_current->TipsScene().value()); !tips.empty()) {
            QuorDialogUtility::ShowTipsDialog(tips);
        }
    });
}

void EquipSynthesisDialogView::SetParameters(Shared<EquipSynthesisDialogParameter> param) {
    _equipContent->SetActive(param->IsEquipSynthesis);
    _tabs.front().TabToggle->SetOnSilently(true);
    Show(param->IsEquipSynthesis ? _tabs.front().Content : _itemContent);
}

void EquipSynthesisDialogView::Show(Ref<Workspace> workspace) {
    if (_current) {
        _current->Leave();
    }
    _current = workspace;
    _titleText->SetKey(workspace->TitleKey);
    _tipsButton->GetNode()->SetActive(workspace->TipsScene().has_value());
    workspace->Enter(_param);
}

Task<> EquipSynthesisDialogView::OnClose() {
    if (_param->SetVeyraStatus) {
        _param->SetVeyraStatus();
    }
    return QuorDialogViewBase::OnClose();
}

} // namespace Quor
