#pragma once

#include "engine/reactive/stream.h"

namespace Quor::ReactiveExtension {

/// Keeps two properties equal, starting from the value of `first`. Both must live as long as `owner`.
template <class T>
void SyncBoth(Property<T>& first, Property<T>& second, Owner owner) {
    first.Subscribe(owner, [&second](const T& value) { second.Set(value); });
    second.Subscribe(owner, [&first](const T& value) { first.Set(value); });
}

} // namespace Quor::ReactiveExtension
