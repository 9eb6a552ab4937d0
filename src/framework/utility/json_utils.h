#pragma once

#include "base/ordered_map.h"
#include "engine/assets/content.h"
#include "protocol/wire/formatter.h"

#include <algorithm>

namespace Quor {

namespace JsonUtils {

/// Reads a record from a JSON file of the content.
template <class T>
T LoadFromResources(std::string_view filePath) {
    return Json::Deserialize<T>(Content::Read(filePath));
}

template <class T>
std::string ToJson(const T& instance) {
    return Json::Serialize(instance);
}

} // namespace JsonUtils

/// A map in the form of two lists, as which JSON can carry it.
template <class Key, class Value>
struct Serialization {
    Serialization() = default;
    explicit Serialization(const OrderedMap<Key, Value>& target) : Keys(target.Keys()), Values(target.Values()) {}

    /// Drops what the longer list has over. A repeated key throws.
    OrderedMap<Key, Value> ToDictonary() const {
        OrderedMap<Key, Value> target;
        for (std::size_t index = 0; index < std::min(Keys.size(), Values.size()); ++index) {
            target.Add(Keys[index], Values[index]);
        }
        return target;
    }

    SharedList<Key> Keys;
    SharedList<Value> Values;
    RECORD(Keys, Values)
};

} // namespace Quor
