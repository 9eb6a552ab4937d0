/*
 * Switches one slot between its lock and its empty frame, and answers taps on the lock with the
 * unlock terms.
 */
#include "outgame/equipment/equip_slot_view.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "rules/equipment_extensions.h"
#include "widgets/icons/equip_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(EquipSlotView);

void EquipSlotView::Initialize(Ref<BalloonTipView> balloon, Vector2 balloonOffset) {
    const std::string terms = EquipmentExtensions::GetSlotUnlockText(Type, _number);
    if (Type != EquipmentType::Special) {
        _lockButtonText->SetText(terms);
    }
    if (_tipTail) {
        // The terms are captured by value, so the balloon shows the text worked out at Initialize.
        _slotLockButton->OnClick().Subscribe(
            this, [=, this] { balloon->Show(terms, GetNode()->Position(), balloonOffset, *_tipTail); });
    }
}

void EquipSlotView::RefreshLock() {
    // One of the two buttons is active, never both; the special type yields false without asking
    // IsSlotOpen.
    const bool isOpen = Type != EquipmentType::Special && EquipmentExtensions::IsSlotOpen(Type, _number);
    _slotLockButton->GetNode()->SetActive(!isOpen);
    _emptyButton->GetNode()->SetActive(isOpen);
}

Stream<> EquipSlotView::OnClickEmptySlot() const {
    return _emptyButton->OnClick();
}

} // namespace Quor
