/*
 * Compares, clones, copies and dumps values, choosing the way at compile time from the kind of
 * each type. The record functions walk the fields a record lists and hand each one to FieldEquals
 * or FieldClone, which pass lists and dictionaries on to their own functions. The dump recurses
 * through ToDefaultString in the same manner. Around these stand checks for enumerations and
 * simple operations on lists.
 */
#pragma once

#include "base/enum_names.h"
#include "base/format.h"
#include "base/text.h"
#include "purchases/iap/value_kinds.h"

#include <algorithm>
#include <stdexcept>
#include <typeinfo>

/// The purchase code's helpers for values of any type.
namespace Quor::QuorIAP::Utility {

// Types

/// Without its namespaces.
std::string ShortTypeName(const std::type_info& type);

// For a polymorphic type this names the class of the object itself, not T.
template <class T>
std::string GetTypeName(const Shared<T>& object) {
    return object ? ShortTypeName(typeid(*object.Get())) : "null";
}

// Enumerations

/// Members named "Kind" or "LimitValue" only mark a count or a limit, and are no values.
template <class E>
bool IsEnumDefined(E value) {
    // The name is empty when the value matches no member.
    const std::string_view name = EnumName(value);
    return !name.empty() && !EqualsIgnoreCase(name, "Kind") && !EqualsIgnoreCase(name, "LimitValue");
}

// Does not move to the nearest member: any undefined value becomes the default, which is not
// checked itself.
template <class E>
E EnumClamp(E value, E defaultValue) {
    return IsEnumDefined(value) ? value : defaultValue;
}

/// The member of exactly this name, or else 0.
template <class E>
E GetEnumValue(std::string_view name) {
    // Comparing the name once more turns away any other spelling that ParseEnum may accept.
    const std::optional<E> value = ParseEnum<E>(name);
    return value && EnumName(*value) == name ? *value : E{};
}

// Lists and dictionaries

template <ListKind List>
bool ListEquals(const List& left, const List& right) {
    // A null list differs from an empty one, though both have no elements. Order counts.
    return IsNull(left) == IsNull(right) && std::ranges::equal(left, right);
}

template <DictionaryKind Dictionary>
bool DictionaryEquals(const Dictionary& left, const Dictionary& right) {
    // Keys are unique, so with equal sizes it is enough to look up the left entries in the right.
    // The order of entries does not matter.
    return left.size() == right.size() && std::ranges::all_of(left, [&](const auto& entry) {
               return right.contains(entry.first) && right.at(entry.first) == entry.second;
           });
}

/// A shared record is copied only if it has a `Clone`.
template <class T>
T CloneIfAble(const T& value) {
    // Only a type whose arrow leads to a Clone takes this branch; a null one is returned as it is.
    if constexpr (requires { value->Clone(); }) {
        return value ? value->Clone() : value;
    } else {
        return value;
    }
}

// How deep the copy goes is up to the Clone of the elements; those without one are plainly copied.
template <ListKind List>
List ListDeepClone(const List& list) {
    std::vector<typename List::value_type> items;
    for (const auto& item : list) {
        items.push_back(CloneIfAble(item));
    }
    // A list built from the empty vector would no longer be null, so a null list is handed back
    // itself.
    return IsNull(list) ? list : List(std::move(items));
}

// The parameter is already a copy, so only its values are left to replace. The keys stay as they
// are.
template <DictionaryKind Dictionary>
Dictionary DictionaryDeepClone(Dictionary dictionary) {
    for (auto& [key, value] : dictionary) {
        value = CloneIfAble(value);
    }
    return dictionary;
}

/// In the order in which they first occur.
template <std::ranges::range Range>
auto GetListExceptDuplication(const Range& values) {
    // A linear search needs nothing but equality from the elements, at a cost that grows with the
    // square of their number. 3, 1, 3, 2, 1 gives 3, 1, 2.
    std::vector<std::ranges::range_value_t<Range>> distinct;
    for (const auto& value : values) {
        if (std::ranges::find(distinct, value) == distinct.end()) {
            distinct.push_back(value);
        }
    }
    return distinct;
}

// Gives the keys or the values, each once, in the order in which the dictionary is walked. The
// const of the key type is removed so that a vector can hold it.
template <bool IsGetKey, DictionaryKind Dictionary>
auto GetListExceptDuplicationFromDic(const Dictionary& dictionary) {
    constexpr std::size_t Column = IsGetKey ? 0 : 1;
    std::vector<std::remove_const_t<std::tuple_element_t<Column, typename Dictionary::value_type>>> column;
    for (const auto& entry : dictionary) {
        column.push_back(std::get<Column>(entry));
    }
    return GetListExceptDuplication(column);
}

/// Whether `other` holds every element of `self`.
template <ListKind List>
bool IsAllContains(const List& self, const List& other) {
    // Repeats are not counted, so 1, 1 is contained in a single 1. An empty self is contained in
    // anything.
    return std::ranges::all_of(self, [&](const auto& item) { return std::ranges::count(other, item) > 0; });
}

/// The default of its type when none matches.
template <ListKind List, class Predicate>
typename List::value_type ListFind(const List& list, Predicate matches) {
    // A matching element that equals the default cannot be told from no match, such as a 0 in a
    // list of int.
    const auto found = std::ranges::find_if(list, matches);
    return found != list.end() ? *found : typename List::value_type{};
}

/// Null lists and texts read as empty ones.
template <class Sequence>
bool IsNullOrEmpty(const Sequence& sequence) {
    return sequence.empty();
}

// A stack at the front of a list. `Peek` and `Pop` throw when it is empty.

template <class T>
T Peek(const std::vector<T>& list) {
    return list.at(0);
}

// Pushing 1, 2 and 3 leaves 3, 2, 1 in the list, and the next Pop returns 3. Each Push and Pop
// shifts the other elements.
template <class T>
T Pop(std::vector<T>& list) {
    T top = Peek(list);
    list.erase(list.begin());
    return top;
}

template <class T>
void Push(std::vector<T>& list, T item) {
    list.insert(list.begin(), std::move(item));
}

// Records

template <class T>
bool FieldEquals(const T& left, const T& right) {
    if constexpr (ListKind<T>) {
        return ListEquals(left, right);
    } else if constexpr (DictionaryKind<T>) {
        return DictionaryEquals(left, right);
    } else {
        return left == right;
    }
}

// Must treat the same kinds apart as FieldEquals does, so that a list or dictionary gets its
// elements cloned and not just itself copied.
template <class T>
T FieldClone(const T& field) {
    if constexpr (ListKind<T>) {
        return ListDeepClone(field);
    } else if constexpr (DictionaryKind<T>) {
        return DictionaryDeepClone(field);
    } else {
        return CloneIfAble(field);
    }
}

template <Record T>
bool AllFieldsEquals(const Shared<T>& left, const Shared<T>& right) {
    // Without both records there are no fields to compare, so they are equal only if both are
    // null.
    if (!left || !right) {
        return left == right;
    }
    // The inner call lets both sets of fields be unpacked side by side. The comparison stops at
    // the first pair that differs; a member the record does not list has no say.
    return left->WithFields([&](const auto&... ours) {
        return right->WithFields([&](const auto&... theirs) { return (FieldEquals(ours, theirs) && ...); });
    });
}

/// Copies the members that `T` lists, so that the two records share no list. Throws for a null record.
template <Record T>
void AllFieldsCopy(const Shared<T>& dest, const Shared<T>& src) {
    if (!dest || !src) {
        // When both are null, the message names dest.
        throw std::invalid_argument(dest ? "src is null" : "dest is null");
    }
    // A record copied onto itself is left untouched.
    if (dest != src) {
        dest->WithFields(
            [&](auto&... to) { src->WithFields([&](const auto&... from) { ((to = FieldClone(from)), ...); }); });
    }
}

// A readable dump of any value

constexpr const char* NullText = "(null)";

// Declared ahead, because the functions for collections and records call it and it calls them.
template <class T>
std::string ToDefaultString(const T& value);

// The size before the push is the index of the entry, so a list of 5 and 7 shows [0]=5, [1]=7.
template <class T>
    requires ListKind<T> || DictionaryKind<T>
std::string PartsToDefaultString(const T& collection) {
    std::vector<std::string> entries;
    for (const auto& entry : collection) {
        if constexpr (ListKind<T>) {
            entries.push_back(Format("[{0}]={1}", entries.size(), ToDefaultString(entry)));
        } else {
            entries.push_back(Format("[{0}]={1}", ToDefaultString(entry.first), ToDefaultString(entry.second)));
        }
    }
    return "< " + Join(entries, ", ") + " >";
}

// The text of a nested record is put in as it is, so its lines are not indented any deeper.
template <Record T>
std::string PartsToDefaultString(const T& record) {
    std::vector<std::string> lines;
    ForEachField(record, [&](std::string_view name, const auto& field) {
        lines.push_back(Format("    {0}={1}", name, ToDefaultString(field)));
    });
    return ShortTypeName(typeid(T)) + "{\n" + Join(lines, ",\n") + "\n}";
}

// The order of the tests matters. Null comes first, as a holder is dereferenced right after. A
// type that fits none of the branches has to be a list, a dictionary or a record, or the last call
// does not compile.
template <class T>
std::string ToDefaultString(const T& value) {
    if (IsNull(value)) {
        return NullText;
    }
    if constexpr (HolderKind<T>) {
        return ToDefaultString(*value);
    } else if constexpr (TextKind<T>) {
        return Format("\"{0}\"", value);
    } else if constexpr (std::is_enum_v<T>) {
        // A value without a member is shown as its number.
        return EnumName(value).empty() ? ToText(static_cast<int>(value)) : std::string(EnumName(value));
    } else if constexpr (std::is_arithmetic_v<T>) {
        return ToText(value);
    } else if constexpr (requires { value.ToString(); }) {
        return value.ToString();
    } else {
        return PartsToDefaultString(value);
    }
}

} // namespace Quor::QuorIAP::Utility
