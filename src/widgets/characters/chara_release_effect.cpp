/*
 * Shows a standing effect, then on request plays a second one with its sound and hides it again,
 * while the first stays on.
 */
#include "widgets/characters/chara_release_effect.h"

#include "engine/render/world/particles.h"
#include "sound/sound_manager.h"

#include <cmath>

namespace Quor {

REGISTER_COMPONENT(CharaReleaseEffect);

void CharaReleaseEffect::Initialize() {
    _lockObject->SetActive(true);
    _unLockObject->GetNode()->SetActive(false);
}

Task<> CharaReleaseEffect::ShowUnLockEffect() {
    _unLockObject->GetNode()->SetActive(true);
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeCharaRelease);
    // Rounded down: a duration of 2.7 waits 2 seconds.
    co_await DelayUnscaled(std::floor(_unLockObject->Duration));
    _unLockObject->GetNode()->SetActive(false);
}

} // namespace Quor
