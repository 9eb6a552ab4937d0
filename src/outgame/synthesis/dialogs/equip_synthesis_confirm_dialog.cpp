#include "outgame/synthesis/dialogs/equip_synthesis_confirm_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "persistence/stores/inventory_stores.h"
#include "rules/equipment_extensions.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(EquipSynthesisConfirmDialogView);

namespace {

/// Whether an agent of the party wears none of that type, and could.
bool IsMissed(LocalAppConst::EquipmentType type) {
    for (const int order : {1, 2}) {
        const int agent = GetDataStore<UserPartyDataStore>()->GetVeyraIdByOrder(order);
        if (agent != 0 && !GetDataStore<UserEquipmentsDataStore>()->GetUserEquipment(agent, type)) {
            return EquipmentExtensions::IsSlotOpen(type, 1);
        }
    }
    return false;
}

} // namespace

Task<bool> EquipSynthesisConfirmDialogView::Ask(EquipSynthesisConfirmDialogParameter parameter) {
    return CustomDialog<EquipSynthesisConfirmDialogView>::Show(Share(std::move(parameter)),
                                                               &EquipSynthesisConfirmDialogView::OnDecision);
}

void EquipSynthesisConfirmDialogView::SetParameters(Shared<EquipSynthesisConfirmDialogParameter> param) {
    _equip->SetActive(param->IsEquipment);
    _item->SetActive(!param->IsEquipment);
    _wearNote->SetActive(param->IsEquipment &&
                         IsMissed(static_cast<LocalAppConst::EquipmentType>(param->EquipList[0]->EquipmentType)));
    for (std::size_t place = 0; const auto& piece : param->EquipList) {
        _equipSynthesisResource.at(place++)->RefreshIcon(piece);
    }
    for (std::size_t place = 0; const Server::Models::ItemObject& material : param->ItemList) {
        _itemSynthesisResource.at(place++)->RefreshIcon(material.ItemId, material.ItemCount);
    }
}

} // namespace Quor
