#pragma once

#include "engine/async/task.h"
#include "engine/math/quaternion.h"

namespace Quor {

/// Plays the cue that an effect's row names. 0 or less is none.
void PlayEffectSound(int seId);

/// Plays the effect of that row once, with its sound. An unknown id plays nothing.
Task<> PlayLandingEffect(int effectId, Vector3 position, Quaternion rotation, float scale);

} // namespace Quor
