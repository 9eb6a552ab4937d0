/*
 * Readies a loaded timeline for its player: its own tracks become an animation like the others,
 * bad entries are refused, and the lists are sorted by time, which the player's searches rely on.
 */
#include "engine/animation/timeline.h"

#include "engine/assets/content.h"

#include <algorithm>

namespace Quor {

void Timeline::OnLoaded() {
    const auto whole = Share(AnimationClip{.Name = "timeline", .Length = Length, .Tracks = Tracks});
    whole->OnLoaded();
    // Placed first, so that the stable sort keeps it ahead of others that start at 0, which then
    // win over it.
    Animations.insert(Animations.begin(), {.Clip = whole});
    for (const Animation& animation : Animations) {
        if (!animation.Clip) {
            throw ContentError("the animation of \"" + animation.Target + "\" has no clip");
        }
    }
    for (const Signal& signal : Signals) {
        // The player's time stops at the length, so such a signal would not be reached.
        if (signal.Time > Length) {
            throw ContentError("signal \"" + signal.Name + "\" comes after the end of its timeline");
        }
    }
    std::ranges::stable_sort(Animations, {}, &Animation::Start);
    std::ranges::stable_sort(Sounds, {}, &Sound::Time);
    std::ranges::stable_sort(Signals, {}, &Signal::Time);
}

} // namespace Quor
