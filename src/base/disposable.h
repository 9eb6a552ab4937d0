#pragma once

#include <functional>
#include <utility>

namespace Quor {

/// A scope guard that can be returned, stored and let go early. Its action runs once, and must not throw.
class [[nodiscard]] Disposable {
public:
    Disposable() = default;
    explicit Disposable(std::function<void()> release) : _release(std::move(release)) {}
    Disposable(Disposable&& other) noexcept : _release(std::exchange(other._release, nullptr)) {}
    ~Disposable() { Dispose(); }

    Disposable& operator=(Disposable other) noexcept {
        std::swap(_release, other._release);
        return *this;
    }

    void Dispose() {
        if (const std::function<void()> release = std::exchange(_release, nullptr)) {
            release();
        }
    }

private:
    std::function<void()> _release;
};

} // namespace Quor
