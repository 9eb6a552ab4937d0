/*
 * Steps the enabled playbacks in two passes: one moves clocks and sends events, the later one
 * writes poses and then settles. Enabling a playback lists it, and the next advance drops those
 * that are gone or inactive. Entries leave the list nowhere else, so the loops can go by index
 * while a step adds more.
 */
#include "engine/animation/playback.h"

#include "base/log.h"
#include "engine/animation/poser.h"
#include "engine/loop/loop.h"
#include "engine/loop/time.h"

#include <cmath>

namespace Quor {

/// Steps the enabled playbacks, in the order they were enabled.
class PlaybackSystem {
public:
    static void List(Playback& playback) {
        // One switched off and on again between two advances keeps its place and is not listed
        // twice.
        if (!std::exchange(playback._isListed, true)) {
            _listed.emplace_back(&playback);
        }
    }

    static void Advance() {
        std::erase_if(_listed, [](const Ref<Playback>& playback) {
            if (playback) {
                playback->_isListed = playback->IsActiveAndEnabled();
            }
            return !playback || !playback->_isListed;
        });
        // One that an event switches on now has not lived through this frame's time.
        for (std::size_t i = 0, count = _listed.size(); i < count; ++i) {
            Run(_listed[i], [](Playback& playback) { playback.Advance(playback.Delta()); });
        }
    }

    static void Pose() {
        // The size is read anew each time, so a playback enabled during this loop is still posed
        // in it.
        for (std::size_t i = 0; i < _listed.size(); ++i) {
            Run(_listed[i], [](Playback& playback) { playback.Pose(); });
        }
        for (std::size_t i = 0; i < _listed.size(); ++i) {
            Run(_listed[i], [](Playback& playback) { playback.Settle(playback.Delta()); });
        }
    }

private:
    // Takes the reference by value, as a step may grow the list and move its entries. Exceptions
    // are logged here so that the remaining playbacks still run.
    static void Run(Ref<Playback> playback, void (*step)(Playback&)) {
        try {
            if (playback && playback->IsActiveAndEnabled()) {
                step(*playback);
            }
        } catch (...) {
            Log::CurrentException("the animation of " + playback->GetNode()->Path());
        }
    }

    static inline std::vector<Ref<Playback>> _listed;
};

namespace {

const Loop::System AdvanceSystem(Loop::Phase::Animation, PlaybackSystem::Advance);
const Loop::System PoseSystem(Loop::Phase::Late, PlaybackSystem::Pose);

} // namespace

Playback::Playback() = default;
// Defined here because destroying the `unique_ptr` needs the complete `Poser`.
Playback::~Playback() = default;

void Playback::OnEnable() {
    PlaybackSystem::List(*this);
}

float Playback::Delta() const {
    return IsUnscaled ? Time::UnscaledDelta() : Time::Delta();
}

Poser& Playback::GetPoser() {
    if (!_poser) {
        _poser = std::make_unique<Poser>();
    }
    return *_poser;
}

std::vector<std::string> Playhead::Advance(const AnimationClip& clip, float seconds) {
    const double from = Passes;
    Passes += std::max(seconds, 0.0F) / static_cast<double>(clip.Length);

    std::vector<std::string> passed;
    // A clip that does not loop has only pass 0, however far the playhead runs on.
    const double lastPass = clip.Loop ? std::floor(Passes) : 0;
    // A long step visits each pass it touches. Going from 0.9 to 1.5, an event a quarter into the
    // clip is sent at 1.25.
    for (double pass = std::max(std::floor(from), 0.0); pass <= lastPass; ++pass) {
        for (const AnimationEvent& event : clip.Events) {
            const double at = pass + event.Time / clip.Length;
            // An event at the very end belongs to the step that reaches the end.
            if (from <= at && (at < Passes || Passes == pass + 1)) {
                passed.push_back(event.Name);
            }
        }
    }
    return passed;
}

} // namespace Quor
