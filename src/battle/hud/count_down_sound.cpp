/*
 * Compares both times rounded up, so 3.1 to 2.9 ticks, 2.9 to 2.5 is silent, and reaching zero
 * never ticks.
 */
#include "battle/hud/count_down_sound.h"

#include "sound/channel_players.h"
#include "sound/sound_manager.h"

#include <cmath>

namespace Quor {

void SoundCountDown(double before, double after, double lastSeconds) {
    if (after > 0 && after <= lastSeconds && std::ceil(after) < std::ceil(before)) {
        SoundManager::Instance()->SE()->Play("quor_se_bat_count-down");
    }
}

} // namespace Quor
