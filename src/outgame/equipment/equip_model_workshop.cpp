#include "outgame/equipment/equip_model.h"

#include "outgame/shell/not_available.h"

namespace Quor {

Task<> EquipModel::OnClickSynthesize(bool isEquipSynthesis, std::function<void()> closeAction) {
    // TODO(outgame/synthesis): open the workshop, with this model's calls as its callbacks, and close it.
    co_await ShowNotAvailable();
    RefreshEquipment();
    ClosedEquipSyntesisDialogObservable.Send();
    if (closeAction) {
        closeAction();
    }
}

} // namespace Quor
