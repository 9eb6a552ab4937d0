#pragma once

#include "base/record.h"
#include "engine/animation/curve.h"

#include <optional>
#include <string>
#include <vector>

namespace Quor {

/// The keys of one node as a file gives them; see `AnimationCurve::Parse`.
struct AnimationTrack {
    /// Empty for the node that is played on.
    std::string Node;
    Quor::Ease Ease = Quor::Ease::InOutSine;
    /// Added to the rest pose.
    std::string Position;
    std::string Rotation;
    /// Multiplies the rest pose.
    std::string Scale;
    std::string Alpha;
    std::string Color;
    std::string Active;
    /// Any other registered property, and its keys.
    std::string Property;
    std::string Keys;
    RECORD(Node, Ease, Position, Rotation, Scale, Alpha, Color, Active, Property, Keys)
};

/// A named moment of a clip.
struct AnimationEvent {
    float Time = 0;
    std::string Name;
    RECORD(Time, Name)
};

/// A motion. It finds nodes by name and passes over those that are missing, so unlike models can share it.
struct AnimationClip {
    struct PropertyCurve {
        std::string Node;
        std::string Property;
        AnimationCurve Curve;
    };

    std::string Name;
    float Length = 1;
    bool Loop = false;
    std::vector<AnimationTrack> Tracks;
    std::vector<AnimationEvent> Events;
    RECORD(Name, Length, Loop, Tracks, Events)

    /// Made from the tracks.
    std::vector<PropertyCurve> Curves;

    void OnLoaded();
    /// The time of the first event of that name.
    std::optional<float> EventTime(std::string_view name) const;
    /// The moment that is shown after playing for `passes` lengths.
    float TimeAfter(double passes) const;
};

} // namespace Quor
