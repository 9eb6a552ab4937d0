#include "sound/appearance_sound.h"

#include "engine/engine.h"
#include "sound/sound_manager.h"

namespace Quor {

REGISTER_COMPONENT(AppearanceSound);

void AppearanceSound::OnEnable() {
    SoundManager::Instance()->SE()->Play(_seType);
}

} // namespace Quor
