/*
 * Polls a condition once per frame to pause or resume a tween, which lets gauges freeze while the
 * battle manager prepares a stage.
 */
#include "battle/hud/gauges/gauge_hold.h"

#include "battle/flow/battle_manager.h"
#include "engine/async/wait.h"

namespace Quor {

bool IsStageChanging() {
    return BattleManager::IsLive() && BattleManager::Instance()->IninitializingStage;
}

Task<> HoldWhile(Tween tween, std::function<bool()> isHeld) {
    while (tween.IsActive()) {
        if (isHeld()) {
            tween.Pause();
        } else {
            tween.Play();
        }
        co_await NextFrame();
    }
}

} // namespace Quor
