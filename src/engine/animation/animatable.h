#pragma once

#include "engine/animation/curve.h"
#include "engine/math/color.h"
#include "engine/scene/node.h"

#include <functional>
#include <optional>

namespace Quor {

/// One property of one node, as clips see it.
struct Animatable {
    /// The value it has while no clip keys it.
    Channels Rest{};
    std::function<void(const Channels&)> Set;
    /// Degrees, which blend the short way round.
    bool IsAngle = false;

    /// Gives nothing for a node that lacks the property.
    using Binder = std::function<std::optional<Animatable>(Node&)>;

    /// Several kinds of component may share a name. Call it at namespace scope; it returns true for that.
    static bool Register(std::string_view property, Binder binder);
    /// For a number, flag, vector or colour of a component: `Register<Image>("fill", &Image::Fill, &Image::SetFill)`.
    template <class C, class Get, class Put>
    static bool Register(std::string_view property, Get get, Put put);
    /// For a public member.
    template <class C, class T>
    static bool Register(std::string_view property, T C::* member) {
        return Register<C>(property, member, [member](C& component, T value) { component.*member = value; });
    }

    static bool IsRegistered(std::string_view property);
    static std::optional<Animatable> Bind(Node& node, std::string_view property);
};

constexpr Channels ToChannels(float value) {
    return {value};
}
constexpr Channels ToChannels(Vector2 value) {
    return {value.x, value.y};
}
constexpr Channels ToChannels(Vector3 value) {
    return {value.x, value.y, value.z};
}
constexpr Channels ToChannels(Color value) {
    return {value.r, value.g, value.b, value.a};
}

template <class T>
constexpr T FromChannels(const Channels& channels) {
    const auto [x, y, z, w] = channels;
    if constexpr (std::is_same_v<T, Color>) {
        return {x, y, z, w};
    } else if constexpr (std::is_same_v<T, Vector3>) {
        return {x, y, z};
    } else if constexpr (std::is_same_v<T, Vector2>) {
        return {x, y};
    } else if constexpr (std::is_same_v<T, bool>) {
        return 2 * x >= 1;
    } else {
        return static_cast<T>(x);
    }
}

template <class C, class Get, class Put>
bool Animatable::Register(std::string_view property, Get get, Put put) {
    using Value = std::remove_cvref_t<std::invoke_result_t<Get, C&>>;
    return Register(property, [get, put](Node& node) -> std::optional<Animatable> {
        const Ref<C> component = node.GetComponent<C>();
        if (!component) {
            return std::nullopt;
        }
        const auto set = [component, put](const Channels& channels) {
            if (component) {
                std::invoke(put, *component, FromChannels<Value>(channels));
            }
        };
        return Animatable{ToChannels(std::invoke(get, *component)), set};
    });
}

} // namespace Quor
