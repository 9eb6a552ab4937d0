/*
 * Carries sampled clips over to node properties. `Sample` notes the wanted values in slots, one
 * per node and property, and `Commit` writes them, blended from the pose saved by `BeginBlend`.
 * Bindings hold pointers to slots, so a slot must keep its address when others are added.
 */
#include "engine/animation/poser.h"

#include <utility>

namespace Quor {
namespace {

Channels Blend(Channels from, const Channels& to, float weight, bool isAngle) {
    if (isAngle) {
        for (std::size_t i = 0; i < from.size(); ++i) {
            // Going from 350 to 10 degrees starts at -10 instead, so halfway is 0 and not 180.
            from[i] = to[i] + DeltaAngle(to[i], from[i]);
        }
    }
    return Mix(from, to, weight);
}

} // namespace

void Poser::Sample(Node& root, const Shared<AnimationClip>& clip, float time) {
    const Binding& binding = BindingOf(root, clip);
    for (std::size_t i = 0; i < binding.Slots.size(); ++i) {
        if (Slot* slot = binding.Slots[i]) {
            slot->Wanted = clip->Curves[i].Curve.Sample(time);
        }
    }
}

void Poser::Commit(float weight) {
    // By index: switching a node on runs hooks, which may play something and so add slots.
    for (std::size_t i = 0; i < _slots.size(); ++i) {
        Slot& slot = _slots[i];
        // Taking the value out means a property that is not sampled again returns to rest at the
        // next commit.
        const auto wanted = std::exchange(slot.Wanted, std::nullopt);
        if (!slot.Target || (!wanted && slot.IsAtRest)) {
            continue;
        }
        const Channels goal = wanted.value_or(slot.Property.Rest);
        slot.Shown = weight < 1 ? Blend(slot.BlendFrom, goal, weight, slot.Property.IsAngle) : goal;
        // Rest is reached only when the blend is complete; after that the slot is left alone until
        // a clip wants it.
        slot.IsAtRest = !wanted && weight >= 1;
        slot.Property.Set(slot.Shown);
    }
}

void Poser::BeginBlend() {
    for (Slot& slot : _slots) {
        // This may be a half-blended pose, so an interrupted fade goes on without a jump.
        slot.BlendFrom = slot.Shown;
    }
}

const Poser::Binding& Poser::BindingOf(Node& root, const Shared<AnimationClip>& clip) {
    for (const Binding& binding : _bindings) {
        if (binding.Clip == clip && binding.Root == &root) {
            return binding;
        }
    }
    Binding binding{&root, clip};
    for (const auto& curve : clip->Curves) {
        // Nulls are kept too, since slots and curves are matched by index.
        binding.Slots.push_back(SlotOf(root, curve));
    }
    return _bindings.emplace_back(std::move(binding));
}

Poser::Slot* Poser::SlotOf(Node& root, const AnimationClip::PropertyCurve& curve) {
    const Ref<Node> node = curve.Node.empty() ? Ref<Node>(&root) : root.FindDescendant(curve.Node);
    if (!node) {
        return nullptr;
    }
    // Clips share the slot, because binding again in mid-motion would take a moved value for the
    // rest pose.
    for (Slot& slot : _slots) {
        if (slot.Target == node && slot.Name == curve.Property) {
            return &slot;
        }
    }
    auto property = Animatable::Bind(*node, curve.Property);
    return property ? &_slots.emplace_back(Slot{node, curve.Property, std::move(*property)}) : nullptr;
}

} // namespace Quor
