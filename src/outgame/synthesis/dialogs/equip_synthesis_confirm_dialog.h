#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "base/shared_list.h"
#include "protocol/models/inventory.h"

namespace Quor {

class EquipIconView;
class ItemIconView;

struct EquipSynthesisConfirmDialogParameter : DialogParameterBase {
    SharedList<Shared<Server::Models::UserEquipment>> EquipList;
    /// Which of the two lists shows.
    bool IsEquipment = true;
    std::vector<Server::Models::ItemObject> ItemList;
};

/// Shows the pieces or materials that a synthesis will use up.
class EquipSynthesisConfirmDialogView final : public QuorDialogViewBase<EquipSynthesisConfirmDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/synthesis/equip_synthesis_confirm_dialog";

    /// Finishes when it has closed; true when the player agreed.
    static Task<bool> Ask(EquipSynthesisConfirmDialogParameter parameter);

private:
    void SetParameters(Shared<EquipSynthesisConfirmDialogParameter> param) override;

    Ref<Node> _equip;
    Ref<Node> _wearNote;
    Ref<Node> _item;
    std::vector<Ref<EquipIconView>> _equipSynthesisResource;
    std::vector<Ref<ItemIconView>> _itemSynthesisResource;
    FIELDS(_equip, _wearNote, _item, _equipSynthesisResource, _itemSynthesisResource)
};

} // namespace Quor
