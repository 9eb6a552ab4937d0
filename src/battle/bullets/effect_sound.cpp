/*
 * Plays an effect's sound through the SE player, skipping ids that name none.
 */
#include "battle/bullets/effect_sound.h"

#include "sound/channel_players.h"
#include "sound/sound_manager.h"

namespace Quor {

void PlayEffectSound(int seId) {
    if (seId > 0) {
        SoundManager::Instance()->SE()->Play(static_cast<SoundDefine::SEType>(seId));
    }
}

} // namespace Quor
