#pragma once

#include "engine/animation/animator_controller.h"
#include "engine/animation/playback.h"

#include <map>

namespace Quor {

/// Plays named clips on a cut-out figure whose nodes are its bones. Higher tracks play over lower ones.
class SkeletalAnimation final : public Playback {
public:
    /// One pass of an animation, played to its end.
    struct Completion {
        int Track = 0;
        std::string Animation;
    };

    /// Replaces what the track played. Throws when there is no such animation.
    void Play(int track, std::string_view animation, bool loops);
    void ClearTracks() { _tracks.clear(); }
    /// A looping animation completes with every pass.
    Stream<Completion> OnComplete() const { return _onComplete; }

private:
    struct Track {
        Shared<AnimationClip> Clip;
        bool Loops = false;
        float Seconds = 0;
    };

    void Advance(float seconds) override;
    void Pose() override;

    /// Only its clips are used.
    Shared<AnimatorController> _controller;
    FIELDS(_controller)

    std::map<int, Track> _tracks;
    Subject<Completion> _onComplete;
};

} // namespace Quor
