/*
 * Turns the key texts of a clip's tracks into curves on loading, and converts between playing
 * progress and clip time. The length is checked first, because keys are spread over it and the
 * playhead divides by it. Errors in a track are thrown again with the clip and node named.
 */
#include "engine/animation/clip.h"

#include "engine/animation/animatable.h"
#include "engine/assets/content.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace Quor {
namespace {

void AddCurve(AnimationClip& clip, const AnimationTrack& track, const std::string& property, std::string_view keys) {
    if (keys.empty()) {
        return;
    }
    if (!Animatable::IsRegistered(property)) {
        throw std::invalid_argument(fmt::format("\"{}\" cannot be animated", property));
    }
    // A flag counts as on from 0.5 up, so a smooth ease would switch it partway between keys. An
    // ease written in the key itself still wins.
    const Ease ease = property == "active" ? Ease::Step : track.Ease;
    clip.Curves.push_back({track.Node, property, AnimationCurve::Parse(keys, clip.Length, ease)});
}

} // namespace

void AnimationClip::OnLoaded() {
    // Written as a negation so that NaN is refused too.
    if (!(Length > 0)) {
        throw ContentError(fmt::format("clip \"{}\" has no length", Name));
    }
    for (const AnimationTrack& track : Tracks) {
        try {
            AddCurve(*this, track, "position", track.Position);
            AddCurve(*this, track, "rotation", track.Rotation);
            AddCurve(*this, track, "scale", track.Scale);
            AddCurve(*this, track, "alpha", track.Alpha);
            AddCurve(*this, track, "color", track.Color);
            AddCurve(*this, track, "active", track.Active);
            AddCurve(*this, track, track.Property, track.Keys);
        } catch (const std::invalid_argument& error) {
            throw ContentError(fmt::format("clip \"{}\", node \"{}\": {}", Name, track.Node, error.what()));
        }
    }
    for (const AnimationEvent& event : Events) {
        if (event.Time < 0 || event.Time > Length) {
            throw ContentError(fmt::format("event \"{}\" lies outside clip \"{}\"", event.Name, Name));
        }
    }
    // Events at the same time keep their written order, and `EventTime` finds the earliest of a
    // name.
    std::ranges::stable_sort(Events, {}, &AnimationEvent::Time);
}

std::optional<float> AnimationClip::EventTime(std::string_view name) const {
    const auto event = std::ranges::find(Events, name, &AnimationEvent::Name);
    return event == Events.end() ? std::nullopt : std::optional(event->Time);
}

float AnimationClip::TimeAfter(double passes) const {
    // With length 2, 1.25 passes show second 0.5 when looping and second 2 otherwise.
    return Length * static_cast<float>(Loop ? passes - std::floor(passes) : std::min(passes, 1.0));
}

} // namespace Quor
