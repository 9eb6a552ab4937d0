#pragma once

#include "base/date_time.h"
#include "base/nullable_text.h"
#include "base/record.h"
#include "base/shared.h"
#include "base/shared_list.h"
#include "persistence/save/system_classes.h"

#include <map>
#include <optional>
#include <set>

/// Converts between the game's values and the payload's tree. It knows flags, integers, floats, texts, dates,
/// enumerations and `RECORD`s, optionals and shared pointers of those, lists of integers or records, sets of integers,
/// and maps from integers to records.
///
/// A record or enumeration is stored under its C++ name, so renaming one makes its old files count as absent, unless a
/// function `StoredAs(T)` beside it gives the name. A member that a file lacks keeps its default.
namespace Quor::Payload {

template <class T>
concept Primitive = std::same_as<T, bool> || std::same_as<T, int> || std::same_as<T, float>;

template <class T>
concept Text = std::same_as<T, std::string> || std::same_as<T, NullableText>;

template <class T>
concept List =
    std::same_as<T, std::vector<typename T::value_type>> || std::same_as<T, SharedList<typename T::value_type>>;

template <class T>
concept Map = std::same_as<T, std::map<int, typename T::mapped_type>>;

/// An optional value or a shared record.
template <class T>
concept Holder = requires(T holder) { holder.operator->(); };

/// "LocalUserData+LocalFailureData" for the `typeid` name of that nested class.
std::string NestedName(const char* mangledType);

struct ClassNames {
    std::string Stored;
    /// Earlier versions always wrote the C++ name.
    std::string Former;
};

template <class T>
ClassNames NamesOf() {
    static const std::string name = NestedName(typeid(T).name());
    if constexpr (requires(T value) { StoredAs(value); }) {
        return {StoredAs(T()), name};
    } else {
        return {name, name};
    }
}

template <class T>
std::string ElementClass() {
    if constexpr (Holder<T>) {
        return NamesOf<std::remove_cvref_t<decltype(*std::declval<T>())>>().Stored;
    } else {
        static_assert(Record<T>, "a saved list holds integers or records");
        return NamesOf<T>().Stored;
    }
}

Value PackDate(DateTime date);
DateTime UnpackDate(const Value& value);

bool IsInstanceOf(const ClassNames& names, const Value& value);
const Instance& InstanceOf(const ClassNames& names, const Value& value);

/// The types with a null of their own.
template <class T>
concept CanBeNull = Holder<T> || std::same_as<T, NullableText> || std::same_as<T, SharedList<typename T::value_type>>;

template <class T>
bool IsNull(const T& value) {
    if constexpr (std::same_as<T, NullableText>) {
        return value.IsNull();
    } else if constexpr (CanBeNull<T>) {
        return !value;
    } else {
        return false;
    }
}

template <class T>
Value ToTree(const T& value);

template <List T>
Value ListToTree(const T& list) {
    if constexpr (std::same_as<typename T::value_type, int>) {
        return MakeList({list.begin(), list.end()});
    } else {
        std::vector<Value> elements;
        for (const auto& element : list) {
            elements.push_back(ToTree(element));
        }
        return MakeList(ElementClass<typename T::value_type>(), std::move(elements));
    }
}

template <Map T>
Value MapToTree(const T& map) {
    std::vector<Entry> entries;
    for (const auto& [key, value] : map) {
        entries.push_back({key, ToTree(value)});
    }
    return MakeDictionary(ElementClass<typename T::mapped_type>(), std::move(entries));
}

template <Record T>
Value RecordToTree(const T& record) {
    Instance instance{.ClassName = NamesOf<T>().Stored};
    ForEachField(record, [&](std::string_view name, const auto& member) {
        instance.Names.emplace_back(name);
        instance.Members.push_back(ToTree(member));
    });
    return {std::move(instance)};
}

template <class T>
Value ToTree(const T& value) {
    if (IsNull(value)) {
        return {};
    }
    if constexpr (Primitive<T>) {
        return {value};
    } else if constexpr (std::same_as<T, DateTime>) {
        return PackDate(value);
    } else if constexpr (Text<T>) {
        return {static_cast<const std::string&>(value)};
    } else if constexpr (std::is_enum_v<T>) {
        return MakeEnumerator(NamesOf<T>().Stored, static_cast<int>(value));
    } else if constexpr (Holder<T>) {
        return ToTree(*value);
    } else if constexpr (List<T>) {
        return ListToTree(value);
    } else if constexpr (std::same_as<T, std::set<int>>) {
        return MakeSet({value.begin(), value.end()});
    } else if constexpr (Map<T>) {
        return MapToTree(value);
    } else {
        return RecordToTree(value);
    }
}

template <class T>
T FromTree(const Value& value);

template <class Element>
std::vector<Element> ListFromTree(const Value& value) {
    std::vector<Element> elements;
    for (const Value& element : ElementsOf(value)) {
        elements.push_back(FromTree<Element>(element));
    }
    return elements;
}

template <Map T>
T MapFromTree(const Value& value) {
    T map;
    for (const Entry& entry : EntriesOf(value)) {
        map.emplace(entry.Key, FromTree<typename T::mapped_type>(entry.Held));
    }
    return map;
}

template <Record T>
T RecordFromTree(const Value& value) {
    const Instance& instance = InstanceOf(NamesOf<T>(), value);
    T record;
    ForEachField(record, [&]<class Member>(std::string_view name, Member& member) {
        if (const Value* stored = FindMember(instance, name)) {
            member = FromTree<Member>(*stored);
        }
    });
    return record;
}

/// What other writers of the format may leave null. A text or a collection then reads as empty.
template <class T>
concept ReadsNull = Holder<T> || Text<T> || List<T> || Map<T> || std::same_as<T, std::set<int>>;

/// Throws `PayloadError` when the tree has another shape.
template <class T>
T FromTree(const Value& value) {
    if (ReadsNull<T> && std::holds_alternative<std::monostate>(value.Data)) {
        return T();
    }
    if constexpr (Primitive<T>) {
        return Expect<T>(value);
    } else if constexpr (std::same_as<T, DateTime>) {
        return UnpackDate(value);
    } else if constexpr (Text<T>) {
        return Expect<std::string>(value);
    } else if constexpr (std::is_enum_v<T>) {
        return static_cast<T>(EnumeratorValue(InstanceOf(NamesOf<T>(), value)));
    } else if constexpr (requires { typename T::Element; }) {
        return Share(FromTree<typename T::Element>(value));
    } else if constexpr (Holder<T>) {
        return FromTree<typename T::value_type>(value);
    } else if constexpr (List<T>) {
        return ListFromTree<typename T::value_type>(value);
    } else if constexpr (std::same_as<T, std::set<int>>) {
        const std::vector<int> members = ListFromTree<int>(value);
        return T(members.begin(), members.end());
    } else if constexpr (Map<T>) {
        return MapFromTree<T>(value);
    } else {
        return RecordFromTree<T>(value);
    }
}

template <class T>
std::vector<std::uint8_t> Encode(const T& value) {
    static_assert(!Holder<T>, "save the record, not the handle");
    if constexpr (Text<T>) {
        return ObjectGraph::Write(ToTree<std::string>(value));
    } else if constexpr (List<T>) {
        return ObjectGraph::Write(ListToTree(value));
    } else {
        return ObjectGraph::Write(Boxed(ToTree(value)));
    }
}

template <class T>
bool IsRootOfType(const Value& root) {
    if constexpr (Primitive<T>) {
        return std::holds_alternative<T>(root.Data);
    } else if constexpr (std::same_as<T, DateTime>) {
        return std::holds_alternative<ObjectGraph::PackedDate>(root.Data);
    } else if constexpr (Text<T>) {
        return std::holds_alternative<std::string>(root.Data);
    } else if constexpr (std::same_as<T, std::vector<int>>) {
        return IsIntList(root);
    } else {
        return IsInstanceOf(NamesOf<T>(), root);
    }
}

/// Nothing when the payload is sound but holds another type. Throws `PayloadError` when it is damaged.
template <class T>
std::optional<T> Decode(std::span<const std::uint8_t> bytes) {
    static_assert(!Holder<T>, "load the record, not a handle");
    const Value root = Unboxed(ObjectGraph::Read(bytes));
    if (!IsRootOfType<T>(root)) {
        return std::nullopt;
    }
    return FromTree<T>(root);
}

} // namespace Quor::Payload
