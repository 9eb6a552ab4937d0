/*
 * Keeps a clip and a playhead for each numbered track. A step moves the playheads on and reports
 * finished passes; posing then samples the tracks in the map's ascending order, so that the
 * highest track wins a property that several of them key.
 */
#include "engine/animation/skeletal_animation.h"

#include "engine/animation/poser.h"
#include "engine/assets/content.h"

#include <fmt/format.h>

namespace Quor {

REGISTER_COMPONENT(SkeletalAnimation);

void SkeletalAnimation::Play(int track, std::string_view animation, bool loops) {
    const Shared<AnimationClip> clip = _controller->FindClip(animation);
    if (!clip) {
        throw ContentError(fmt::format("{} has no animation \"{}\"", GetNode()->Path(), animation));
    }
    _tracks[track] = {clip, loops};
}

void SkeletalAnimation::Advance(float seconds) {
    // Sent only after the loop, since a subscriber may call Play or ClearTracks and so change the
    // map that is being walked.
    std::vector<Completion> completions;
    for (auto& [index, track] : _tracks) {
        const float length = track.Clip->Length;
        const float reached = track.Seconds + seconds;
        // A track that does not loop is held at its length and completes once: with a length of 1,
        // the step from 0.9 to 1.1 counts, and the next one starts at 1.
        if (track.Seconds < length && reached >= length) {
            completions.push_back({index, track.Clip->Name});
        }
        track.Seconds = track.Loops ? Repeat(reached, length) : std::min(reached, length);
    }
    for (const Completion& completion : completions) {
        _onComplete.Send(completion);
    }
}

void SkeletalAnimation::Pose() {
    for (const auto& [index, track] : _tracks) {
        GetPoser().Sample(*GetNode(), track.Clip, track.Seconds);
    }
    GetPoser().Commit();
}

} // namespace Quor
