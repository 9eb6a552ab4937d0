#pragma once

#include "base/errors.h"

#include <memory>
#include <typeinfo>

namespace Quor {

/// A record with several holders. Like a shared pointer, but using an empty one throws `NullError`.
template <class T>
class Shared {
public:
    using Element = T;

    Shared() = default;
    Shared(std::nullptr_t) {}
    explicit Shared(std::shared_ptr<T> pointer) : _pointer(std::move(pointer)) {}

    template <class U>
        requires std::is_convertible_v<U*, T*>
    Shared(Shared<U> other) : _pointer(std::move(other._pointer)) {}

    T* operator->() const {
        if (!_pointer) [[unlikely]] {
            ThrowNullError(typeid(Shared).name());
        }
        return _pointer.get();
    }
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return _pointer != nullptr; }

    /// Null when empty.
    T* Get() const { return _pointer.get(); }

    const std::shared_ptr<T>& Pointer() const { return _pointer; }

    /// Empty unless the record is a `U`.
    template <class U>
    Shared<U> As() const {
        return Shared<U>(std::dynamic_pointer_cast<U>(_pointer));
    }

    /// Compares identity, not contents.
    friend bool operator==(const Shared& left, const Shared& right) { return left.Get() == right.Get(); }

private:
    template <class>
    friend class Shared;

    std::shared_ptr<T> _pointer;
};

template <class T, class... Args>
Shared<T> MakeShared(Args&&... args) {
    return Shared<T>(std::shared_ptr<T>(new T(std::forward<Args>(args)...)));
}

/// For designated initialisers: `Share(Reward{.Count = 3})`.
template <class T>
Shared<T> Share(T value) {
    return MakeShared<T>(std::move(value));
}

} // namespace Quor
