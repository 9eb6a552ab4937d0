#pragma once

#include "engine/engine.h"

#include <vector>

namespace Quor {

class Button;
class EquipIconView;

/// Dims the screen but for some filled slots, and asks which of them a new piece should take.
class SlotPicker final : public Component {
public:
    /// The number of the slot, from 1, or 0 for a tap elsewhere or the back key.
    Task<int> SelectEquipSlot(std::vector<Ref<EquipIconView>> slots);

    /// As it opens, and as it closes.
    Subject<> OnToggled;

private:
    void SetSelectSlot(bool isActive);
    Ref<EquipIconView> CopyAboveMask(Ref<EquipIconView> slot);

    Ref<Button> _selectMask;
    Ref<Node> _slotList;
    /// Stands where a slot does, and holds the copy of its icon.
    Ref<Node> _choiceOrigin;
    FIELDS(_selectMask, _slotList, _choiceOrigin)

    Subject<> _onEscape;
};

} // namespace Quor
