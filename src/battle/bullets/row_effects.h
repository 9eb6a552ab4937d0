#pragma once

#include "engine/async/task.h"
#include "engine/math/quaternion.h"
#include "protocol/se_type.h"

namespace Quor {

/// Plays the cue that an effect's row names, if it names one.
void PlayEffectSound(SoundDefine::SEType cue);

/// Plays the effect of that row once, with its sound. An unknown id plays nothing.
Task<> PlayLandingEffect(int effectId, Vector3 position, Quaternion rotation, float scale);

} // namespace Quor
