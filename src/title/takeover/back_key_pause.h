#pragma once

#include "app/android_back_key_manager.h"
#include "app/game_manager.h"
#include "base/disposable.h"

namespace Quor {

/// Switches the back key off while it is held. If a scene change has begun by then, the key stays off.
[[nodiscard]] inline Disposable PauseBackKey() {
    AndroidBackKeyManager::SetIsEnableBackKey(false);
    return Disposable([] {
        if (GameManager::IsLive() && !GameManager::IsLeavingScene()) {
            AndroidBackKeyManager::SetIsEnableBackKey(true);
        }
    });
}

} // namespace Quor
