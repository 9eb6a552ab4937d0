#pragma once

#include "engine/scene/object.h"

namespace Quor {

class TimelinePlayer;

namespace TimelineExtension {

/// Has the timeline's sounds play at the player's present volumes for effects and for voices.
void SetTimelineAudioClip(Ref<TimelinePlayer> director);

} // namespace TimelineExtension
} // namespace Quor
