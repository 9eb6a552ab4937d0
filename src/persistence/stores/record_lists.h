#pragma once

#include "base/shared.h"
#include "base/shared_list.h"

#include <algorithm>
#include <cstdint>

/// The ways in which the stores change their lists. `key` is the member by which two records count as the same.
namespace Quor::RecordLists {

template <class T>
Shared<T> FindBy(const SharedList<Shared<T>>& list, std::int64_t T::* key, std::int64_t value) {
    return list.Find([&](const Shared<T>& record) { return (*record).*key == value; });
}

/// Holds `given` itself. Whoever kept the former list sees it empty.
template <class T>
void Adopt(SharedList<T>& held, SharedList<T> given) {
    if (held != given) {
        held.clear();
        held = std::move(given);
    }
}

/// Holds a copy of `given`. Whoever kept the former list sees it empty.
template <class T>
void Replace(SharedList<T>& held, const SharedList<T>& given) {
    Adopt(held, given.Copy());
}

/// Keeps the list object, so its other holders see the new records.
template <class T>
void Refill(SharedList<T>& held, const SharedList<T>& given) {
    held.Items() = given.View();
}

/// Takes the place of the first record with the same key, or else the last place.
template <class T>
void Upsert(SharedList<Shared<T>>& held, const Shared<T>& record, std::int64_t T::* key) {
    for (Shared<T>& entry : held) {
        if ((*entry).*key == (*record).*key) {
            entry = record;
            return;
        }
    }
    held.push_back(record);
}

template <class T>
void RemoveMatching(SharedList<Shared<T>>& held, const SharedList<Shared<T>>& given, std::int64_t T::* key) {
    std::vector<std::int64_t> keys;
    for (const Shared<T>& record : given) {
        keys.push_back((*record).*key);
    }
    std::ranges::sort(keys);
    held.RemoveIf([&](const Shared<T>& entry) { return std::ranges::binary_search(keys, (*entry).*key); });
}

/// Drops the records that `given` supersedes, then appends `given`.
template <class T>
void Merge(SharedList<Shared<T>>& held, const SharedList<Shared<T>>& given, std::int64_t T::* key) {
    const auto records = given.Copy();
    RemoveMatching(held, records, key);
    held.Append(records);
}

} // namespace Quor::RecordLists
