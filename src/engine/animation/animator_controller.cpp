/*
 * Completes a controller after loading and finds its parts by name. The base is merged first, then
 * states and clips are paired, and the checks come last, so they cover inherited and generated
 * entries as well. A name that leads nowhere throws `ContentError`, which is why the animator can
 * use the states and clips it looks up without testing them for null.
 */
#include "engine/animation/animator_controller.h"

#include "engine/assets/content.h"

#include <fmt/format.h>

#include <algorithm>

namespace Quor {
namespace {

// These overloads let one search serve plain names, clips and structs. The view lasts only as long
// as the item.
std::string_view NameOf(const std::string& name) {
    return name;
}
std::string_view NameOf(const Shared<AnimationClip>& clip) {
    return clip->Name;
}
std::string_view NameOf(const AnimatorState& state) {
    return state.Name;
}
std::string_view NameOf(const AnimatorFloat& parameter) {
    return parameter.Name;
}

template <class List>
auto* FindNamed(List& list, std::string_view name) {
    // The first match wins. The result points into the list, so growing the list may invalidate
    // it.
    const auto found = std::ranges::find_if(list, [name](const auto& item) { return NameOf(item) == name; });
    return found == list.end() ? nullptr : &*found;
}

/// The inherited ones keep their order, so the first state stays the first.
template <class T>
void Inherit(std::vector<T>& own, std::vector<T> inherited) {
    // A base of idle, run with own run, jump gives idle, own run, jump. The base's list came by
    // value, so the shared base stays unchanged.
    for (T& item : own) {
        if (T* replaced = FindNamed(inherited, NameOf(item))) {
            *replaced = std::move(item);
        } else {
            inherited.push_back(std::move(item));
        }
    }
    own = std::move(inherited);
}

void InheritBase(AnimatorController& controller, const AnimatorController& base) {
    Inherit(controller.Bools, base.Bools);
    Inherit(controller.Triggers, base.Triggers);
    Inherit(controller.Floats, base.Floats);
    Inherit(controller.Clips, base.Clips);
    Inherit(controller.States, base.States);
    // Own transitions stay in front, and the first one due is taken, so they win over the base's.
    controller.Transitions.insert(controller.Transitions.end(), base.Transitions.begin(), base.Transitions.end());
    // A fade of 0 given here counts as given; only an absent one falls back to the base.
    controller.Fade = controller.Fade ? controller.Fade : base.Fade;
}

void PairStatesAndClips(AnimatorController& controller) {
    // Must come before the loop over clips, which would otherwise take a clip for unplayed when a
    // state uses it by default.
    for (AnimatorState& state : controller.States) {
        if (state.Clip.empty()) {
            state.Clip = state.Name;
        }
    }
    for (const auto& clip : controller.Clips) {
        const bool isPlayed = std::ranges::count(controller.States, clip->Name, &AnimatorState::Clip) > 0;
        // If state "run" plays "sprint", a clip named "run" that no state plays gets no state,
        // because the name is taken.
        if (!isPlayed && !controller.FindState(clip->Name)) {
            controller.States.push_back({.Name = clip->Name, .Clip = clip->Name});
        }
    }
}

void Require(const AnimatorController& controller, bool exists, std::string_view kind, std::string_view name) {
    if (!exists) {
        throw ContentError(fmt::format("controller \"{}\" has no {} \"{}\"", controller.Name, kind, name));
    }
}

void CheckTransitions(const AnimatorController& controller, const std::vector<AnimatorTransition>& transitions) {
    for (const AnimatorTransition& transition : transitions) {
        Require(controller, controller.FindState(transition.To), "state", transition.To);
        for (const std::string& text : transition.When) {
            // Strips the "!", so "!grounded" is looked up as "grounded".
            const AnimatorCondition condition(text);
            Require(controller, controller.HasParameter(condition.Parameter), "parameter", condition.Parameter);
        }
    }
}

} // namespace

void AnimatorController::OnLoaded() {
    if (Base) {
        InheritBase(*this, *Base);
    }
    PairStatesAndClips(*this);
    CheckTransitions(*this, Transitions);
    for (const AnimatorState& state : States) {
        // A state that names no clip has its own name in `Clip` by now, so it needs a clip called
        // the same.
        Require(*this, FindNamed(Clips, state.Clip), "clip", state.Clip);
        Require(*this, state.SpeedParameter.empty() || HasParameter(state.SpeedParameter), "float",
                state.SpeedParameter);
        CheckTransitions(*this, state.Transitions);
    }
}

Shared<AnimationClip> AnimatorController::FindClip(std::string_view name) const {
    const auto* clip = FindNamed(Clips, name);
    return clip ? *clip : nullptr;
}

// Animators keep this pointer while they are in the state, so `States` must not change after
// loading.
const AnimatorState* AnimatorController::FindState(std::string_view name) const {
    return FindNamed(States, name);
}

bool AnimatorController::HasParameter(std::string_view name) const {
    return FindNamed(Bools, name) || IsTrigger(name) || FindNamed(Floats, name);
}

// Tells a transition which of its conditions to reset once it is taken.
bool AnimatorController::IsTrigger(std::string_view name) const {
    return FindNamed(Triggers, name);
}

} // namespace Quor
