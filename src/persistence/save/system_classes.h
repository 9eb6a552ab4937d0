#pragma once

#include "persistence/save/object_graph.h"

/// The classes in which the format keeps lone numbers, enumerations and collections.
///
/// Reading also takes what earlier versions of the game wrote: a class with the one member `value` for a lone number or
/// an enumeration, and a bare array for every collection.
namespace Quor::Payload {

using ObjectGraph::Instance;
using ObjectGraph::PayloadError;
using ObjectGraph::Value;

template <class T>
const T& Expect(const Value& value) {
    if (const T* held = std::get_if<T>(&value.Data)) {
        return *held;
    }
    throw PayloadError("a stored value is not of the expected type");
}

/// Null when the instance has no such member.
const Value* FindMember(const Instance& instance, std::string_view name);

/// A flag, number or date cannot be a payload's root by itself. Both leave any other value as it is.
Value Boxed(Value value);
Value Unboxed(Value root);

Value MakeEnumerator(const std::string& className, int value);
int EnumeratorValue(const Instance& enumerator);

Value MakeList(ObjectGraph::IntArray numbers);
Value MakeList(const std::string& elementClass, std::vector<Value> elements);
bool IsIntList(const Value& value);
Value MakeSet(ObjectGraph::IntArray numbers);
/// Of a list or a set.
std::vector<Value> ElementsOf(const Value& collection);

struct Entry {
    int Key = 0;
    Value Held;
};

Value MakeDictionary(const std::string& valueClass, std::vector<Entry> entries);
/// The records of a bare array are keyed by their `Id`.
std::vector<Entry> EntriesOf(const Value& dictionary);

} // namespace Quor::Payload
