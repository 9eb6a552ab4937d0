#pragma once

#include "engine/scene/lookup.h"

namespace Quor {
namespace Detail {

/// Empty when there is no such template.
Ref<Node> SpawnSingleton(std::string_view prefabPath);
void LogMissingPrefab(const std::type_info& type);

/// What all kinds of singleton share: the first copy to be created or found is the instance until it is destroyed.
template <class T>
class SingleInstance : public Component {
public:
    /// Whether there is an instance now. It neither searches nor creates.
    static bool IsLive() { return static_cast<bool>(_instance); }

protected:
    static Ref<T> Find() {
        if (!_instance) {
            _instance = FindComponent<T>();
        }
        return _instance;
    }

    static Ref<T> FindOrMake() {
        if (Find()) {
            return _instance;
        }
        if constexpr (requires { T::PrefabPath; }) {
            const Ref<Node> node = SpawnSingleton(T::PrefabPath);
            return node ? node->GetComponent<T>() : nullptr;
        } else {
            return Node::Create("SingletonObject")->AddComponent<T>();
        }
    }

    /// False when another copy is the instance.
    bool BecomeInstance() {
        T* self = static_cast<T*>(this);
        if (!_instance) {
            _instance = self;
        }
        return _instance == self;
    }

private:
    static inline Ref<T> _instance;
};

} // namespace Detail

/// A manager that lives for the whole run. A second copy removes itself from its node.
///
/// It is made on first use: from the template that `static constexpr std::string_view PrefabPath` names, if `T`
/// declares that, and otherwise on a node of its own.
template <class T>
class Singleton : public Detail::SingleInstance<T> {
public:
    /// Empty only when the template is missing.
    static Ref<T> Instance() { return Singleton::FindOrMake(); }

protected:
    void OnCreate() override {
        if (this->BecomeInstance()) {
            this->GetNode()->KeepAcrossScenes();
        } else {
            this->DestroyComponent();
        }
    }
};

/// A manager that belongs to a scene and ends with it. A second copy removes itself from its node.
template <class T>
class SingletonComponent : public Detail::SingleInstance<T> {
public:
    /// Empty when no scene has one.
    static Ref<T> Instance() { return SingletonComponent::Find(); }

protected:
    void OnCreate() override { CheckInstance(); }

    bool CheckInstance() {
        const bool isInstance = this->BecomeInstance();
        if (!isInstance) {
            this->DestroyComponent();
        }
        return isInstance;
    }
};

namespace Kestrel {

/// Like the game's `Singleton`, but a second copy takes its whole node with it and a missing template is logged.
template <class T>
class Singleton : public Quor::Detail::SingleInstance<T> {
public:
    static Ref<T> Instance() {
        const Ref<T> instance = Singleton::FindOrMake();
        if (!instance) {
            Quor::Detail::LogMissingPrefab(typeid(T));
        }
        return instance;
    }

protected:
    void OnCreate() override {
        if (this->BecomeInstance()) {
            this->GetNode()->KeepAcrossScenes();
        } else {
            this->GetNode()->Destroy();
        }
    }
};

} // namespace Kestrel
} // namespace Quor
