#pragma once

#include "base/ordered_map.h"
#include "base/scope_guard.h"
#include "engine/assets/content.h"
#include "protocol/wire/formatter.h"
#include "protocol/wire/wire_time.h"

#include <algorithm>
#include <utility>

namespace Quor {

namespace JsonUtils {

/// Reads a record from a JSON file of the content.
template <class T>
T LoadFromResources(std::string_view filePath) {
    return Json::Deserialize<T>(Content::Read(filePath));
}

/// For JSON whose times read "yyyy-MM-dd HH:mm:ss".
template <class T>
T GetDataFromJson(const std::string& json) {
    const ScopeGuard restore([usual = std::exchange(Json::TimeSeparator, ' ')] { Json::TimeSeparator = usual; });
    return Json::Deserialize<T>(json);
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
