#pragma once

namespace Quor {

/// Plays the cue that an effect's row names. 0 or less is none.
void PlayEffectSound(int seId);

} // namespace Quor
