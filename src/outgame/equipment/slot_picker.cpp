/*
 * Lets the player choose one of several equipment slots. SelectEquipSlot clones their icons above
 * a mask, merges the taps on them with the mask's tap and the back key into one stream of numbers,
 * and waits for the first. It then drops the back-key action and the clones before it closes.
 */
#include "outgame/equipment/slot_picker.h"

#include "app/android_back_key_manager.h"
#include "engine/reactive/streams.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/layout/rect_transform.h"
#include "widgets/icons/equip_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(SlotPicker);

Task<int> SlotPicker::SelectEquipSlot(std::vector<Ref<EquipIconView>> slots) {
    SetSelectSlot(true);
    // With three slots the answers are 1, 2 and 3 in the order given, and 0 cancels.
    std::vector<Stream<int>> answers{_selectMask->OnClick().Merge(_onEscape).MapTo(0)};
    for (int number = 1; const Ref<EquipIconView>& slot : slots) {
        answers.push_back(CopyAboveMask(slot)->OnClickEquipIconButton().MapTo(number++));
    }
    Subscription backKey = AndroidBackKeyManager::AddAction(this, [this] { _onEscape.Send(); });
    const int answer = co_await Streams::Merge(answers);
    backKey.Dispose();
    _slotList->DestroyChildren();
    SetSelectSlot(false);
    co_return answer;
}

void SlotPicker::SetSelectSlot(bool isActive) {
    GetNode()->SetActive(isActive);
    OnToggled.Send();
}

Ref<EquipIconView> SlotPicker::CopyAboveMask(Ref<EquipIconView> slot) {
    const Ref<Node> choice = Clone(_choiceOrigin, _slotList);
    choice->Name = slot->GetNode()->Parent()->Name + "Choice";
    choice->SetActive(true);
    choice->GetComponent<RectTransform>()->SetScreenPosition(slot->GetNode()->Position().XY());
    return Clone(slot, choice);
}

} // namespace Quor
