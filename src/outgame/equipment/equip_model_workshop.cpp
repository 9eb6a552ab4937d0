/*
 * Runs the synthesis dialog from opening to disposal, lending it the model's own methods as
 * callbacks and announcing the outcome to the model's subscribers afterwards.
 */
#include "outgame/equipment/equip_model.h"

#include "app/dialogs/custom_dialog.h"
#include "outgame/shell/shell_links.h"
#include "outgame/synthesis/equip_synthesis_dialog.h"

namespace Quor {

Task<> EquipModel::OnClickSynthesize(bool isEquipSynthesis, std::function<void()> closeAction) {
    // The callbacks are bound to a plain this pointer, so the model must outlive the dialog.
    auto dialog = co_await CustomDialog<EquipSynthesisDialogView>::Open(Share(EquipSynthesisDialogParameter{
        .SortType = GetEquipSortType(),
        .OnSynthesisEquip = std::bind_front(&EquipModel::ComposeEquipment, this),
        .OnTakeOffEquipment = std::bind_front(&EquipModel::SetSelectEquipmentSlot, this),
        .OnDisassembleEquip = std::bind_front(&EquipModel::ComposeDisassemble, this),
        .SetVeyraStatus = std::bind_front(&EquipModel::SetVeyraStatus, this),
        .IsEquipSynthesis = isEquipSynthesis,
        .OnSynthesisItem = std::bind_front(&EquipModel::ComposeItem, this),
        .OnSynthesisAttribute = std::bind_front(&EquipModel::RequestComposeAttribute, this)}));
    co_await ShellLinks::OnDecisionOrScroll(*dialog.View());
    // The icons and subscribers are updated before the dialog is told to close.
    RefreshVeyraEquipIcon();
    OnChangeEquip.Send(_veyraId);
    ClosedEquipSyntesisDialogObservable.Send();
    co_await dialog->Close();
    dialog.Dispose();
    // May be empty, and calling an empty std::function would throw.
    if (closeAction) {
        closeAction();
    }
}

} // namespace Quor
