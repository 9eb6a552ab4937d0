#pragma once

#include "base/ordered_map.h"
#include "engine/loop/random.h"

#include <algorithm>

namespace Quor::ListExtension {

/// A new list with the elements of any sequence in random order.
template <class Sequence>
auto Shuffle(const Sequence& sequence) {
    std::vector<typename Sequence::value_type> shuffled(sequence.begin(), sequence.end());
    Random::Generator().Shuffle(shuffled);
    return shuffled;
}

/// Moves one element. An index outside the list throws `std::out_of_range`.
template <class List>
void ChangeOrder(List& list, int oldIndex, int newIndex) {
    const auto positionOf = [&](int index, const char* name) {
        if (index < 0 || index >= std::ssize(list)) {
            throw std::out_of_range(name);
        }
        return list.begin() + index;
    };
    const auto to = positionOf(newIndex, "newIndex");
    const auto from = positionOf(oldIndex, "oldIndex");
    if (from < to) {
        std::rotate(from, from + 1, to + 1);
    } else {
        std::rotate(to, from, from + 1);
    }
}

} // namespace Quor::ListExtension

namespace Quor::DictionaryExtension {

template <class Map, class Key>
typename Map::mapped_type GetOrDefault(const Map& map, const Key& key, typename Map::mapped_type defaultValue = {}) {
    const auto found = map.find(key);
    return found != map.end() ? found->second : defaultValue;
}

/// A new map with the entries in random order.
template <class Key, class Value>
OrderedMap<Key, Value> Shuffle(const OrderedMap<Key, Value>& map) {
    OrderedMap<Key, Value> shuffled;
    for (const auto& [key, value] : ListExtension::Shuffle(map)) {
        shuffled.Add(key, value);
    }
    return shuffled;
}

} // namespace Quor::DictionaryExtension

namespace Quor::CollectionExtension {

/// Removes and returns the first element; a default one when there is none.
template <class T>
T Dequeue(std::vector<T>& list) {
    if (list.empty()) {
        return T{};
    }
    T first = std::move(list.front());
    list.erase(list.begin());
    return first;
}

template <class Sequence, class Predicate>
auto FindAll(const Sequence& sequence, Predicate matches) {
    std::vector<typename Sequence::value_type> found;
    std::copy_if(sequence.begin(), sequence.end(), std::back_inserter(found), matches);
    return found;
}

} // namespace Quor::CollectionExtension
