#include "outgame/synthesis/equip_synthesis_dialog.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/resources.h"
#include "outgame/synthesis/workshop_grid.h"
#include "outgame/synthesis/workspaces/workspace.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/models/equipment.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

REGISTER_COMPONENT(EquipSynthesisDialogView);

Task<> EquipSynthesisDialogParameter::PutOn(const Piece& piece, Place place) const {
    const auto isThere = [&](const Piece& other) {
        return other->EquipUserVeyraId == place.Wearer && other->EquipmentType == piece->EquipmentType &&
               other->SlotNumber == place.Slot;
    };
    if (GetDataStore<UserEquipmentsDataStore>()->List.Find(isThere)) {
        return {};
    }
    return OnPutOnEquipment(static_cast<int>(place.Wearer), static_cast<int>(piece->Id), static_cast<int>(place.Slot));
}

void EquipSynthesisDialogView::Initialize() {
    for (const Tab& tab : _tabs) {
        tab.TabToggle->OnValueChanged().Subscribe(this, [this, workspace = tab.Content](bool isOn) {
            if (isOn) {
                Show(workspace);
            }
        });
    }
    _grid->OnClickEquipIcon.Subscribe(this, [this](int id) { _current->OnClickEquipIcon(id); });
    _tipsButton->OnClick().Subscribe(this, [this] {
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

Task<> EquipSynthesisDialogView::PutBackUnused() {
    for (const auto& [id, place] : std::exchange(_param->PlacesLeft, {})) {
        const auto piece = GetDataStore<UserEquipmentsDataStore>()->GetUserEquipment(static_cast<int>(id));
        if (piece && piece->EquipUserVeyraId < 1) {
            co_await _param->PutOn(piece, place);
        }
    }
}

Task<> EquipSynthesisDialogView::OnClose() {
    if (_param->SetVeyraStatus) {
        _param->SetVeyraStatus();
    }
    return QuorDialogViewBase::OnClose();
}

} // namespace Quor
