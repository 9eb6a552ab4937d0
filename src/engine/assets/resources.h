#pragma once

#include "base/shared.h"

#include <string>
#include <string_view>

/// Assets by content path, loaded once and shared.
namespace Quor::Resources {

/// The cache's entry, empty until something is put there.
std::shared_ptr<void>& Entry(const std::type_info& type, std::string_view path);

/// `load` takes the path and returns a `Shared<T>`, or throws.
template <class T, class Loader>
Shared<T> Load(std::string_view path, Loader load) {
    if (const auto& cached = Entry(typeid(T), path)) {
        return Shared<T>(std::static_pointer_cast<T>(cached));
    }
    const Shared<T> loaded = load(std::string(path));
    Entry(typeid(T), path) = loaded.Pointer();
    return loaded;
}

/// For asset classes with a `static Shared<T> Load(const std::string& path)`.
template <class T>
Shared<T> Load(std::string_view path) {
    return Load<T>(path, [](const std::string& file) { return T::Load(file); });
}

/// Forgets the assets that nobody else holds.
void ReleaseUnused();
void Reset();

} // namespace Quor::Resources
