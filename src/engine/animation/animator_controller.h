#pragma once

#include "base/shared.h"
#include "engine/animation/clip.h"

namespace Quor {

/// A way from one state to another.
struct AnimatorTransition {
    std::string To;
    /// Bools and triggers that must all be set, or unset where the name starts with "!".
    std::vector<std::string> When;
    /// The normalised time it waits for. Without conditions that is 1.
    std::optional<float> At;
    std::optional<float> Fade;
    RECORD(To, When, At, Fade)
};

/// A clip with its place in the state machine.
struct AnimatorState {
    std::string Name;
    /// The name of a clip of the controller; by default the state's own.
    std::string Clip;
    std::string Tag;
    float Speed = 1;
    /// A float that multiplies the speed.
    std::string SpeedParameter;
    std::vector<AnimatorTransition> Transitions;
    RECORD(Name, Clip, Tag, Speed, SpeedParameter, Transitions)
};

/// A named number, with the value it starts from.
struct AnimatorFloat {
    std::string Name;
    float Value = 1;
    RECORD(Name, Value)
};

/// States, clips and parameters, shared by every animator that uses them. The first state is where they start, and a
/// clip that no state plays is a state of its own.
struct AnimatorController {
    std::string Name;
    /// Everything of that controller is in this one too, but for clips, states and floats given again by name.
    Shared<AnimatorController> Base;
    /// Seconds over which one state's pose blends into the next.
    std::optional<float> Fade;
    std::vector<std::string> Bools;
    std::vector<std::string> Triggers;
    std::vector<AnimatorFloat> Floats;
    std::vector<Shared<AnimationClip>> Clips;
    std::vector<AnimatorState> States;
    /// From any other state. They are tried before the state's own.
    std::vector<AnimatorTransition> Transitions;
    RECORD(Name, Base, Fade, Bools, Triggers, Floats, Clips, States, Transitions)

    void OnLoaded();
    /// Empty when there is none.
    Shared<AnimationClip> FindClip(std::string_view name) const;
    const AnimatorState* FindState(std::string_view name) const;
    bool HasParameter(std::string_view name) const;
    bool IsTrigger(std::string_view name) const;
};

/// A condition of a transition, taken apart.
struct AnimatorCondition {
    explicit AnimatorCondition(std::string_view text)
        : Expected(!text.starts_with('!')), Parameter(text.substr(Expected ? 0 : 1)) {}

    bool Expected;
    std::string_view Parameter;
};

} // namespace Quor
