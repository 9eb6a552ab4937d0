#include "outgame/synthesis/dialogs/equip_synthesis_confirm_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(EquipSynthesisConfirmDialogView);

Task<bool> EquipSynthesisConfirmDialogView::Ask(EquipSynthesisConfirmDialogParameter parameter) {
    return CustomDialog<EquipSynthesisConfirmDialogView>::Show(Share(std::move(parameter)),
                                                               &EquipSynthesisConfirmDialogView::OnDecision);
}

void EquipSynthesisConfirmDialogView::SetParameters(Shared<EquipSynthesisConfirmDialogParameter> param) {
    _equip->SetActive(param->IsEquipment);
    _item->SetActive(!param->IsEquipment);
    for (std::size_t place = 0; const auto& piece : param->EquipList) {
        _equipSynthesisResource.at(place++)->RefreshIcon(piece);
    }
    for (std::size_t place = 0; const Server::Models::ItemObject& material : param->ItemList) {
        _itemSynthesisResource.at(place++)->RefreshIcon(material.ItemId, material.ItemCount);
    }
}

} // namespace Quor
