#pragma once

#include "base/errors.h"

#include <cstdint>
#include <memory>
#include <typeinfo>
#include <vector>

namespace Quor {

/// Names one object for the whole run: its slot is used again, but never with the same generation.
struct ObjectId {
    static constexpr std::uint32_t SlotCount = 1 << 20;
    static std::uint32_t Generations[SlotCount];

    std::uint32_t Slot = 0;
    std::uint32_t Generation = 1;

    bool IsAlive() const { return Generations[Slot] == Generation; }
    bool operator==(const ObjectId&) const = default;
};

/// Something that ends when the object it is tied to is destroyed.
class Tether {
public:
    virtual ~Tether() = default;
    virtual void Cut() = 0;
};

/// The base of nodes, components and plain classes with behaviour. Made by `New`, `Node::Create` or `AddComponent`,
/// never on the stack or as a member. Main thread only.
class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    ObjectId Handle() const { return _handle; }

    /// Unique, and ascending in order of creation.
    int InstanceId() const { return _instanceId; }

    /// Only a task that outlived its object can see this true.
    bool IsDestroyed() const { return !_handle.IsAlive(); }

    void Tie(const std::shared_ptr<Tether>& tether) const;

    static int LiveCount();

    static void* operator new(std::size_t size);
    static void operator delete(void* memory);

protected:
    Object();
    virtual ~Object();

    /// Runs at the end of the frame, while every handle of the same batch is still good.
    virtual void OnDestroy() {}

private:
    friend class Lifetimes;

    ObjectId _handle;
    int _instanceId;
    int _owners = 0;
    int _pins = 0;
    bool _isManaged = false;
    bool _isDoomed = false;
    bool _skipsDestroyHook = false;
    mutable std::vector<std::weak_ptr<Tether>> _tethers;
};

/// The engine's bookkeeping of who keeps an object alive. Game code goes through `Owned` and `Destroy`.
class Lifetimes {
public:
    /// An owner keeps a plain object from being destroyed.
    static void AddOwner(Object& object) { ++object._owners; }
    static void RemoveOwner(Object& object);

    /// A pin keeps only the memory.
    static void Pin(Object& object) { ++object._pins; }
    static void Unpin(Object& object);

    /// For nodes and components, whose end the scene decides.
    static void Manage(Object& object) { object._isManaged = true; }
    static void SkipDestroyHook(Object& object) { object._skipsDestroyHook = true; }

    /// Destroys what was let go or marked for destruction. The loop calls it at the end of each frame.
    static void Collect();

private:
    static void RunDestroyHook(Object& object);
    static void Kill(Object& object);
    static void Bury(const std::vector<Object*>& batch);
};

/// A weak handle. It tests false once the object is destroyed, and using it then throws `NullError`.
/// `T` may be incomplete where the handle is only stored, and may be an interface that the object implements.
template <class T>
class Ref {
public:
    using Element = T;

    Ref() = default;
    Ref(std::nullptr_t) {}

    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(U* object) : _object(object) {
        if (object) {
            _handle = dynamic_cast<const Object&>(*object).Handle();
        }
    }

    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) : _object(other.Get()), _handle(other.Handle()) {}

    T* operator->() const {
        if (!_handle.IsAlive()) [[unlikely]] {
            ThrowNullError(typeid(Ref).name());
        }
        return _object;
    }
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return _handle.IsAlive(); }

    /// Null when empty or dead. The pointer is good until the end of the frame.
    T* Get() const { return _handle.IsAlive() ? _object : nullptr; }
    ObjectId Handle() const { return _handle; }

    /// Empty unless the object is a `U`.
    template <class U>
    Ref<U> As() const {
        return dynamic_cast<U*>(Get());
    }

    template <class U>
    bool operator==(const Ref<U>& other) const {
        return _handle == other.Handle();
    }
    bool operator==(const T* object) const { return Get() == object; }

private:
    T* _object = nullptr;
    ObjectId _handle;
};

/// A field that a template may leave unbound.
template <class T>
class OptionalRef : public Ref<T> {
public:
    using Ref<T>::Ref;
    OptionalRef(const Ref<T>& other) : Ref<T>(other) {}
};

/// A strong handle to a plain object. When the last one goes, the object is destroyed at the end of the frame.
template <class T>
class Owned : public Ref<T> {
public:
    Owned() = default;
    Owned(std::nullptr_t) {}
    explicit Owned(T* object) : Ref<T>(object), _owned(object) { Retain(); }
    Owned(const Owned& other) : Ref<T>(static_cast<const Ref<T>&>(other)), _owned(other._owned) { Retain(); }

    template <class U>
        requires std::is_convertible_v<U*, T*>
    Owned(const Owned<U>& other) : Ref<T>(static_cast<const Ref<U>&>(other)), _owned(other._owned) {
        Retain();
    }

    Owned& operator=(Owned other) {
        Ref<T>::operator=(other);
        std::swap(_owned, other._owned);
        return *this;
    }

    ~Owned() {
        if (_owned) {
            Lifetimes::RemoveOwner(*_owned);
        }
    }

private:
    template <class>
    friend class Owned;

    void Retain() {
        if (_owned) {
            Lifetimes::AddOwner(*_owned);
        }
    }

    Object* _owned = nullptr;
};

/// Makes a plain object.
template <class T, class... Args>
Owned<T> New(Args&&... args) {
    return Owned<T>(new T(std::forward<Args>(args)...));
}

/// Whom a callback belongs to: `this`, or any handle.
class Owner {
public:
    Owner(const Object* object) : _object(object) {}
    template <class T>
    Owner(const Ref<T>& object) : _object(object) {}

    explicit operator bool() const { return static_cast<bool>(_object); }
    const Object* Get() const { return _object.Get(); }
    ObjectId Handle() const { return _object.Handle(); }

private:
    Ref<const Object> _object;
};

} // namespace Quor

template <class T>
struct std::hash<Quor::Ref<T>> {
    std::size_t operator()(const Quor::Ref<T>& ref) const noexcept { return ref.Handle().Slot; }
};
