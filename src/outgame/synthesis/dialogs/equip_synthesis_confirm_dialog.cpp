/*
 * Asks the player to confirm a synthesis and shows what it consumes. Ask opens the dialog and
 * hands back the decision, while SetParameters picks the gear or the item half and fills the
 * icons. For gear it also shows a note when IsMissed finds that the party could still wear a piece
 * of that type.
 */
#include "outgame/synthesis/dialogs/equip_synthesis_confirm_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/equipment_slots.h"
#include "rules/agents/character_utility.h"
#include "rules/equipment_extensions.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"

#include <algorithm>
#include <array>

namespace Quor {

REGISTER_COMPONENT(EquipSynthesisConfirmDialogView);

namespace {

/// Whether an agent of the party has room for a piece of that type.
bool IsMissed(LocalAppConst::EquipmentType type) {
    int openSlots = 0;
    // Slots are numbered from 1. With two of three slots open, an agent wearing one piece has room
    // and an agent wearing two has not.
    for (int slot = 1; slot <= EquipmentSlots::Count(type); ++slot) {
        openSlots += EquipmentExtensions::IsSlotOpen(type, slot) ? 1 : 0;
    }
    return std::ranges::any_of(std::array{1, 2}, [&](int order) {
        const int agent = GetDataStore<UserPartyDataStore>()->GetVeyraIdByOrder(order);
        // An agent id of 0 is an empty party place, which must not count as having room.
        return agent != 0 && CharacterUtility::GetUserEquipmentList(agent, type).Count() < openSlots;
    });
}

} // namespace

Task<bool> EquipSynthesisConfirmDialogView::Ask(EquipSynthesisConfirmDialogParameter parameter) {
    return CustomDialog<EquipSynthesisConfirmDialogView>::Show(Share(std::move(parameter)),
                                                               &EquipSynthesisConfirmDialogView::OnDecision);
}

void EquipSynthesisConfirmDialogView::SetParameters(Shared<EquipSynthesisConfirmDialogParameter> param) {
    _equip->SetActive(param->IsEquipment);
    _item->SetActive(!param->IsEquipment);
    // The flag is tested first, so the first piece is read only for gear; such a request needs at
    // least one piece, and that one's type stands for the whole list.
    _wearNote->SetActive(param->IsEquipment &&
                         IsMissed(static_cast<LocalAppConst::EquipmentType>(param->EquipList[0]->EquipmentType)));
    for (std::size_t place = 0; const auto& piece : param->EquipList) {
        // The icons are a fixed set, and at() throws if the list is longer than it.
        _equipSynthesisResource.at(place++)->RefreshIcon(piece);
    }
    for (std::size_t place = 0; const Server::Models::ItemObject& material : param->ItemList) {
        _itemSynthesisResource.at(place++)->RefreshIcon(material.ItemId, material.ItemCount);
    }
}

} // namespace Quor
