/*
 * Picks a volume for each clip of a timeline by its name: those containing the mark count as
 * effects, the others as voices.
 */
#include "framework/extensions/timeline_extensions.h"

#include "base/text.h"
#include "engine/animation/timeline_player.h"
#include "sound/sound_manager.h"

namespace Quor {
namespace {

constexpr std::string_view EffectNameMark = "quor_se";

} // namespace

void TimelineExtension::SetTimelineAudioClip(Ref<TimelinePlayer> director) {
    if (!director) {
        return;
    }
    const Ref<SoundManager> sound = SoundManager::Instance();
    // Both volumes are read once, here, so a later change needs another call.
    director->VolumeOf = [effects = sound->SeVolume, voices = sound->VoiceVolume](const AudioClip& clip) {
        return Contains(clip.Name(), EffectNameMark) ? effects : voices;
    };
}

} // namespace Quor
