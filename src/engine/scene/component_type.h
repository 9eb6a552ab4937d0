#pragma once

#include "engine/scene/object.h"

#include <string_view>

namespace Quor {

class Component;

using TypeTest = bool (*)(const Object*);

using Caster = void* (*)(Object*);

/// What `cast` gives. The type information is slow to ask, so each class is mostly asked only once.
void* RememberedCast(Object* object, Caster cast);

/// The object as a `T`, or null.
template <class T>
T* CastTo(Object* object) {
    return static_cast<T*>(RememberedCast(object, [](Object* any) -> void* { return dynamic_cast<T*>(any); }));
}

template <class T>
bool IsA(const Object* object) {
    return CastTo<T>(const_cast<Object*>(object)) != nullptr;
}

template <class T>
Ref<T> Cast(Object* object) {
    return CastTo<T>(object);
}

/// Those of the objects that are a `T`.
template <class T, class From>
std::vector<Ref<T>> CastAll(const std::vector<From*>& objects) {
    std::vector<Ref<T>> matches;
    for (From* object : objects) {
        if (T* match = CastTo<T>(object)) {
            matches.emplace_back(match);
        }
    }
    return matches;
}

/// What the engine knows about one component class.
struct ComponentType {
    Component* (*Make)();
    TypeTest Test;
    const std::type_info* Class;
    const ComponentType* Required;
    int ExecutionOrder;
    bool IsPassedToChildren;

    template <class T>
    static const ComponentType& Of() {
        static const ComponentType type{[]() -> Component* { return new T; },
                                        IsA<T>,
                                        &typeid(T),
                                        RequiredBy<T>(),
                                        T::ExecutionOrder,
                                        T::IsPassedToChildren};
        return type;
    }

    bool DerivesFrom(const ComponentType& base) const;

    /// Null when no class is registered under the name.
    static const ComponentType* Find(std::string_view name);
    static bool Register(std::string_view name, const ComponentType& type);

private:
    template <class T>
    static const ComponentType* RequiredBy() {
        using Required = typename T::Requires;
        if constexpr (std::is_void_v<Required> || std::is_same_v<Required, T>) {
            return nullptr;
        } else {
            return &Of<Required>();
        }
    }
};

} // namespace Quor

#define QUOR_JOIN_EXPANDED(left, right) left##right
#define QUOR_JOIN(left, right) QUOR_JOIN_EXPANDED(left, right)

/// Lets templates use a component class under a name. Put it in the class's source file.
#define REGISTER_COMPONENT_AS(name, ...)                                                                               \
    [[maybe_unused]] static const bool QUOR_JOIN(IsRegistered, __COUNTER__) =                                          \
        ::Quor::ComponentType::Register(name, ::Quor::ComponentType::Of<__VA_ARGS__>())

#define REGISTER_COMPONENT(Type) REGISTER_COMPONENT_AS(#Type, Type)
