/*
 * Plays one sound effect each time the component is enabled; a clip name, if set, wins over the
 * cue.
 */
#include "sound/appearance_sound.h"

#include "engine/engine.h"
#include "sound/sound_manager.h"

namespace Quor {

REGISTER_COMPONENT(AppearanceSound);

void AppearanceSound::OnEnable() {
    if (_seName.empty()) {
        SoundManager::Instance()->SE()->Play(_seType);
    } else {
        SoundManager::Instance()->SE()->Play(_seName);
    }
}

} // namespace Quor
