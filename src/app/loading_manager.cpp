/*
 * Ties the indicator counts of FadeManager to guards that lower them again when disposed.
 */
#include "app/loading_manager.h"

#include "app/fade/fade_manager.h"
#include "app/return_button_controller.h"

namespace Quor {

Disposable LoadingManager::CreateConnectingTypeView() {
    const Ref<FadeManager> fade = FadeManager::Instance();
    fade->IncreaseConnecting();
    return Disposable([fade, resets = fade->ConnectingResets()] {
        // A reset since this guard was made has already dropped its share of the count, so
        // lowering it again would take away a newer guard's share.
        if (fade && fade->ConnectingResets() == resets) {
            fade->DecreaseConnecting();
        }
    });
}

Disposable LoadingManager::CreateLoadingTypeView() {
    const Ref<FadeManager> fade = FadeManager::Instance();
    fade->IncreaseLoading();
    return Disposable([fade, block = Share(ReturnButtonController::Instance()->GetBlockHandler())] {
        block->Dispose();
        if (fade) {
            fade->DecreaseLoading();
        }
    });
}

} // namespace Quor
