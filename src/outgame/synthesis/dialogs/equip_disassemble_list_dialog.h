#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/models/inventory.h"
#include "widgets/balloon_tip_view.h"

namespace Quor {

class Button;
class ItemIconView;
class Text;

struct EquipDisassembleListDialogParameter : DialogParameterBase {
    std::vector<Server::Models::ItemObject> List;
    int EquipCount = 0;
    bool HasPreciousGear = false;
};

/// Lists what a disassembly will yield, and asks whether to go on.
class EquipDisassembleListDialogView final : public QuorDialogViewBase<EquipDisassembleListDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/synthesis/equip_disassemble_list_dialog";

    Stream<bool> OnAnswer() const;

private:
    void SetParameters(Shared<EquipDisassembleListDialogParameter> param) override;

    Ref<ItemIconView> _iconOrigin;
    Ref<Node> _itemIconContentArea;
    Ref<ScrollView> _equipContentScrollRect;
    Ref<Button> _disassembleButton;
    Ref<Text> _disassembleCountText;
    Ref<Node> _rarityOverTextObject;
    Ref<BalloonTipView> _balloonTip;
    FIELDS(_iconOrigin, _itemIconContentArea, _equipContentScrollRect, _disassembleButton, _disassembleCountText,
           _rarityOverTextObject, _balloonTip)
};

/// Shows the item on the icon, and has a tap describe it in the balloon.
void ShowYield(Ref<ItemIconView> icon, const Server::Models::ItemObject& yield, Ref<BalloonTipView> balloon,
               BalloonTipView::TailPosition tail);

} // namespace Quor
