#pragma once

#include "base/shared.h"
#include "engine/animation/clip.h"
#include "engine/audio/audio_clip.h"

#include <limits>

namespace Quor {

/// A staged sequence. A target is the name given to `TimelinePlayer::Bind`, or else that of a node below the player's
/// root; an empty one is the root.
struct Timeline {
    /// Plays a clip on the target. Its first pose is held before the start, and its last after the end.
    struct Animation {
        std::string Target;
        float Start = 0;
        Shared<AnimationClip> Clip;
        RECORD(Target, Start, Clip)
    };

    /// The target is active within its stretches and inactive outside them.
    struct Activation {
        std::string Target;
        float Start = 0;
        float End = std::numeric_limits<float>::infinity();
        RECORD(Target, Start, End)
    };

    struct Sound {
        float Time = 0;
        Shared<AudioClip> Clip;
        RECORD(Time, Clip)
    };

    /// A cue for the game's code.
    struct Signal {
        float Time = 0;
        std::string Name;
        float Value = 0;
        RECORD(Time, Name, Value)
    };

    float Length = 1;
    /// Short for an animation of the root over the whole length.
    std::vector<AnimationTrack> Tracks;
    std::vector<Animation> Animations;
    std::vector<Activation> Activations;
    std::vector<Sound> Sounds;
    std::vector<Signal> Signals;
    RECORD(Length, Tracks, Animations, Activations, Sounds, Signals)

    void OnLoaded();
};

} // namespace Quor
