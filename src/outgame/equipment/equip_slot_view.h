#pragma once

#include "protocol/local_app_const.h"
#include "widgets/balloon_tip_view.h"

namespace Quor {

class Button;

/// One of an agent's nine slots: the piece in it, or an empty frame, or a lock.
class EquipSlotView final : public Component {
public:
    using EquipmentType = LocalAppConst::EquipmentType;

    /// A tap on the lock is answered in that balloon.
    void Initialize(Ref<BalloonTipView> balloon, Vector2 balloonOffset);
    /// By the player's level. The special slot stays locked.
    void RefreshLock();
    Stream<> OnClickEmptySlot() const;

    EquipmentType Type = EquipmentType::Weapon;
    Ref<EquipIconView> Icon;

private:
    int _number = 1;
    Ref<Button> _emptyButton;
    Ref<Button> _slotLockButton;
    Ref<Text> _lockButtonText;
    /// Without one the lock gives no tip.
    std::optional<BalloonTipView::TailPosition> _tipTail;
    FIELDS(Type, Icon, _number, _emptyButton, _slotLockButton, _lockButtonText, _tipTail)
};

} // namespace Quor
