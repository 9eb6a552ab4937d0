/*
 * Lets animations write to named properties of a node. `Bind` looks up the binders registered for
 * a name and returns an `Animatable` whose setter applies channel values, for position, rotation
 * and scale relative to the node's `RestPose`. The setters keep a plain reference to the node,
 * which must outlive them.
 */
#include "engine/animation/animatable.h"

#include "engine/scene/component.h"

#include <map>

namespace Quor {
namespace {

/// The pose that clips are played relative to. It stays with the node, so that all who animate it, and its clones,
/// agree on it.
class RestPose final : public Component {
public:
    // The first call fixes the pose, so it must come before anything has displaced the node.
    static RestPose& Of(Node& node) {
        if (const auto known = node.GetComponent<RestPose>()) {
            return *known;
        }
        RestPose& rest = *node.AddComponent<RestPose>();
        rest.Position = node.LocalPosition();
        rest.Rotation = node.LocalRotation();
        rest.Scale = node.LocalScale();
        return rest;
    }

    Vector3 Position;
    Quaternion Rotation;
    Vector3 Scale;

private:
    FIELDS(Position, Rotation, Scale)
};

Animatable BindPosition(Node& node) {
    return {.Set = [&node, rest = RestPose::Of(node).Position](const Channels& offset) {
        node.SetLocalPosition(rest + FromChannels<Vector3>(offset));
    }};
}

Animatable BindRotation(Node& node) {
    const auto set = [&node, rest = RestPose::Of(node).Rotation](const Channels& degrees) {
        node.SetLocalRotation(rest * Quaternion::Euler(FromChannels<Vector3>(degrees)));
    };
    return {.Set = set, .IsAngle = true};
}

Animatable BindScale(Node& node) {
    const auto set = [&node, rest = RestPose::Of(node).Scale](const Channels& factors) {
        node.SetLocalScale(Scale(rest, FromChannels<Vector3>(factors)));
    };
    // Starts at one, because the values are factors: zero would shrink the node to nothing.
    return {ToChannels(Vector3::One), set};
}

Animatable BindActive(Node& node) {
    return {ToChannels(node.IsActiveSelf()),
            [&node](const Channels& flag) { node.SetActive(FromChannels<bool>(flag)); }};
}

// Created on first use, so registrations during static initialization work in whatever order they
// run.
auto& Binders() {
    static std::multimap<std::string, Animatable::Binder, std::less<>> binders{
        {"position", BindPosition}, {"rotation", BindRotation}, {"scale", BindScale}, {"active", BindActive}};
    return binders;
}

} // namespace

bool Animatable::Register(std::string_view property, Binder binder) {
    Binders().emplace(property, std::move(binder));
    return true;
}

bool Animatable::IsRegistered(std::string_view property) {
    return Binders().contains(property);
}

std::optional<Animatable> Animatable::Bind(Node& node, std::string_view property) {
    // The last registered first, so that a component can give a property of all nodes its own meaning.
    const auto [first, last] = Binders().equal_range(property);
    // A binder may decline by returning nothing, and then the one registered before it is asked;
    // the built-in ones come last.
    for (auto binder = last; binder != first;) {
        if (auto bound = (--binder)->second(node)) {
            return bound;
        }
    }
    return std::nullopt;
}

} // namespace Quor
