#pragma once

#include "base/shared.h"
#include "engine/animation/animatable.h"
#include "engine/animation/clip.h"

#include <deque>

namespace Quor {

/// Puts the values of clips on nodes. A frame is any number of `Sample` calls, of which the later win, then a `Commit`.
class Poser {
public:
    void Sample(Node& root, const Shared<AnimationClip>& clip, float time);
    /// Writes what was sampled. What was keyed before and is no longer goes back to rest, and is then left alone.
    /// Below a `weight` of 1, it blends in from the pose at the last `BeginBlend`.
    void Commit(float weight = 1);
    void BeginBlend();
    /// Has nodes looked up anew, after some were added.
    void ForgetBindings() { _bindings.clear(); }

private:
    struct Slot {
        Ref<Node> Target;
        std::string Name;
        Animatable Property;
        Channels Shown = Property.Rest;
        Channels BlendFrom = Property.Rest;
        std::optional<Channels> Wanted;
        bool IsAtRest = true;
    };

    struct Binding {
        Ref<Node> Root;
        Shared<AnimationClip> Clip;
        /// One for each curve; null where the model lacks the node or the property.
        std::vector<Slot*> Slots;
    };

    const Binding& BindingOf(Node& root, const Shared<AnimationClip>& clip);
    Slot* SlotOf(Node& root, const AnimationClip::PropertyCurve& curve);

    std::deque<Slot> _slots;
    std::vector<Binding> _bindings;
};

} // namespace Quor
