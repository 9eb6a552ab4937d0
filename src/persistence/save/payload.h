#pragma once

#include "base/date_time.h"
#include "base/nullable_text.h"
#include "base/record.h"
#include "base/shared.h"
#include "base/shared_list.h"
#include "persistence/save/object_graph.h"

#include <optional>

/// Converts between the game's values and the payload's tree. It knows flags, integers, floats, texts, dates,
/// enumerations and `RECORD`s, and optionals, shared pointers and lists of those.
///
/// A record or enumeration is stored under its C++ name, so renaming one makes its old files count as absent. A member
/// that a file lacks keeps its default.
namespace Quor::Payload {

using ObjectGraph::Instance;
using ObjectGraph::PayloadError;
using ObjectGraph::Value;

template <class T>
concept Primitive = std::same_as<T, bool> || std::same_as<T, int> || std::same_as<T, float>;

template <class T>
concept Text = std::same_as<T, std::string> || std::same_as<T, NullableText>;

template <class T>
concept List =
    std::same_as<T, std::vector<typename T::value_type>> || std::same_as<T, SharedList<typename T::value_type>>;

/// An optional value or a shared record.
template <class T>
concept Holder = requires(T holder) { holder.operator->(); };

/// "LocalUserData+LocalFailureData" for the `typeid` name of that nested class.
std::string StoredName(const char* mangledType);

template <class T>
const std::string& StoredName() {
    static const std::string name = StoredName(typeid(T).name());
    return name;
}

Value PackDate(DateTime date);
DateTime UnpackDate(const Value& value);

/// An instance whose only member is `value`: how enumerations, and primitives at the root, are stored.
Value Box(const std::string& className, Value value);
const Value& Unbox(const std::string& className, const Value& boxed);

bool IsInstanceOf(const std::string& className, const Value& value);
const Instance& InstanceOf(const std::string& className, const Value& value);
/// Null when the instance has no such member.
const Value* FindMember(const Instance& instance, std::string_view name);

template <class T>
const T& Expect(const Value& value) {
    if (const T* held = std::get_if<T>(&value.Data)) {
        return *held;
    }
    throw PayloadError("a stored value is not of the expected type");
}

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
        return {ObjectGraph::IntArray(list.begin(), list.end())};
    } else {
        ObjectGraph::Array elements;
        for (const auto& element : list) {
            elements.push_back(ToTree(element));
        }
        return {std::move(elements)};
    }
}

template <Record T>
Value RecordToTree(const T& record) {
    Instance instance{.ClassName = StoredName<T>()};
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
        return Box(StoredName<T>(), {static_cast<int>(value)});
    } else if constexpr (Holder<T>) {
        return ToTree(*value);
    } else if constexpr (List<T>) {
        return ListToTree(value);
    } else {
        return RecordToTree(value);
    }
}

template <class T>
T FromTree(const Value& value);

template <class Element>
std::vector<Element> ListFromTree(const Value& value) {
    if constexpr (std::same_as<Element, int>) {
        return Expect<ObjectGraph::IntArray>(value);
    } else {
        std::vector<Element> elements;
        for (const Value& element : Expect<ObjectGraph::Array>(value)) {
            elements.push_back(FromTree<Element>(element));
        }
        return elements;
    }
}

template <Record T>
T RecordFromTree(const Value& value) {
    const Instance& instance = InstanceOf(StoredName<T>(), value);
    T record;
    ForEachField(record, [&]<class Member>(std::string_view name, Member& member) {
        if (const Value* stored = FindMember(instance, name)) {
            member = FromTree<Member>(*stored);
        }
    });
    return record;
}

/// Throws `PayloadError` when the tree has another shape.
template <class T>
T FromTree(const Value& value) {
    if (CanBeNull<T> && std::holds_alternative<std::monostate>(value.Data)) {
        return T();
    }
    if constexpr (Primitive<T>) {
        return Expect<T>(value);
    } else if constexpr (std::same_as<T, DateTime>) {
        return UnpackDate(value);
    } else if constexpr (Text<T>) {
        return Expect<std::string>(value);
    } else if constexpr (std::is_enum_v<T>) {
        return static_cast<T>(Expect<int>(Unbox(StoredName<T>(), value)));
    } else if constexpr (requires { typename T::Element; }) {
        return Share(FromTree<typename T::Element>(value));
    } else if constexpr (Holder<T>) {
        return FromTree<typename T::value_type>(value);
    } else if constexpr (List<T>) {
        return ListFromTree<typename T::value_type>(value);
    } else {
        return RecordFromTree<T>(value);
    }
}

template <class T>
constexpr bool IsBoxedAtRoot = Primitive<T> || std::same_as<T, DateTime>;

template <class T>
std::vector<std::uint8_t> Encode(const T& value) {
    static_assert(!Holder<T>, "save the record, not the handle");
    if constexpr (IsBoxedAtRoot<T>) {
        return ObjectGraph::Write(Box(StoredName<T>(), ToTree(value)));
    } else if constexpr (Text<T>) {
        return ObjectGraph::Write(ToTree<std::string>(value));
    } else if constexpr (List<T>) {
        return ObjectGraph::Write(ListToTree(value));
    } else {
        return ObjectGraph::Write(ToTree(value));
    }
}

template <class T>
bool IsRootOfType(const Value& root) {
    if constexpr (Text<T>) {
        return std::holds_alternative<std::string>(root.Data);
    } else if constexpr (List<T>) {
        using Stored =
            std::conditional_t<std::same_as<typename T::value_type, int>, ObjectGraph::IntArray, ObjectGraph::Array>;
        return std::holds_alternative<Stored>(root.Data);
    } else {
        return IsInstanceOf(StoredName<T>(), root);
    }
}

/// Nothing when the payload is sound but holds another type. Throws `PayloadError` when it is damaged.
template <class T>
std::optional<T> Decode(std::span<const std::uint8_t> bytes) {
    static_assert(!Holder<T>, "load the record, not a handle");
    const Value root = ObjectGraph::Read(bytes);
    if (!IsRootOfType<T>(root)) {
        return std::nullopt;
    }
    return FromTree<T>(IsBoxedAtRoot<T> ? Unbox(StoredName<T>(), root) : root);
}

} // namespace Quor::Payload
