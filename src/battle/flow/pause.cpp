/*
 * Opens the pause dialog on a click or when the app is paused, one dialog at a time. Both ways
 * lead to ChangePause, which asks IsAllowed first and keeps _isClose false until the dialog has
 * closed.
 */
#include "battle/flow/pause.h"

#include "app/dialogs/custom_dialog.h"
#include "base/scope_guard.h"
#include "battle/flow/battle_manager.h"
#include "battle/hud/dialogs/battle_pause_dialog.h"
#include "engine/ui/controls/button.h"

namespace Quor {

REGISTER_COMPONENT(Pause);

Pause::Pause() = default;

void Pause::Start() {
    ComponentBase::Start();
    _pauseButton->OnClick().Subscribe(this, [this] { ChangePause(); });
}

bool Pause::IsAllowed() const {
    const Ref<BattleManager> battle = BattleManager::Instance();
    const bool isReelSpinning = battle->IsActiveInputGuard() && battle->IsSpiningReel;
    return _isClose && battle->CanShowPauseDialog() && !isReelSpinning;
}

Task<> Pause::ChangePause() {
    if (!IsAllowed()) {
        co_return;
    }
    _isClose = false;
    // Also runs when showing the dialog throws; otherwise _isClose would stay false and block
    // pausing for good.
    const ScopeGuard allowAgain([this] { _isClose = true; });
    co_await CustomDialog<BattlePauseDialogView>::Show(MakeShared<BattlePauseDialogParameter>(),
                                                       &BattlePauseDialogView::OnClickCloseButton);
}

// The scene sees to the notifications.
void Pause::OnApplicationPause(bool isPaused) {
    // At a time scale of zero no dialog is opened.
    if (isPaused && Time::Scale() > 0) {
        ChangePause();
    }
}

} // namespace Quor
