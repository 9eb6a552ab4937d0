/*
 * Converts values to JSON trees and back, choosing a branch for each type at compile time. Reading
 * starts in `JsonToObject`, which turns exceptions into a result, and goes on to `Read`, which
 * picks a reader that may recurse into members and items. Writing starts in `ObjectToJson`, which
 * handles null, and goes on to `Write` and `WriteParts`. The lenient mode is one static flag
 * shared by all types, so setting it affects every read until it is reset.
 */
#pragma once

#include "base/format.h"
#include "base/text.h"
#include "protocol/wire/json_tree.h"
#include "purchases/iap/value_kinds.h"

#include <cmath>
#include <limits>
#include <utility>

namespace Quor {
class DumpLog;
}

namespace Quor::QuorIAP {

/// Maps between values and trees of JSON. A record's keys are its members' names, exactly as they are spelled.
class JsonUtility {
public:
    using Tree = Json::Tree;

    /// Lenient mode: a read goes on past what does not fit, and a scalar that does not fit counts as read.
    static inline bool IsIgnoreParameterSuccess = false;

    /// Never throws. On failure `result` is the default of its type.
    template <class T>
    static bool JsonToObject(T& result, const Tree& data) {
        result = T{};
        // Reading into a separate value keeps a half-read one from reaching the caller.
        T value{};
        try {
            if (!Read(value, data)) {
                return false;
            }
        } catch (const std::exception&) {
            // Reading 300 into an 8-bit integer ends here: false in strict mode, true in lenient
            // mode, and `result` is 0 in both.
            return IsIgnoreParameterSuccess;
        }
        result = std::move(value);
        return true;
    }

    /// Reads one member of an object. A missing number is 0 and a missing holder null; a missing text or list fails.
    template <class T>
    static bool JsonToObject(T& result, const Tree& data, std::string_view key) {
        result = T{};
        if (!data.As<Tree::Object>()) {
            return false;
        }
        if (const Tree* member = data.Find(key)) {
            return JsonToObject(result, *member);
        }
        // Other kinds are read as if the member were null, so a holder stays empty while a record
        // fails, as it needs an object. Texts and lists are decided here because null would
        // succeed for them: a list given as null reads as empty, but a missing one fails.
        return TextKind<T> ? IsIgnoreParameterSuccess : !ListKind<T> && JsonToObject(result, Tree());
    }

    template <class T>
    static bool FromJson(std::string_view json, T& result, std::string_view key) {
        return JsonToObject(result, Tree::Decode(json), key);
    }

    template <class T>
    static Tree ObjectToJson(const T& value) {
        return IsNull(value) ? Tree() : Write(value);
    }

    /// Throws `std::invalid_argument` unless the value becomes an object or null.
    template <class T>
    static Tree ToJson(const T& value) {
        return RequireObject(ObjectToJson(value));
    }

    /// Lists a tree line by line, with what is nested indented.
    static void DumpJson(const Tree& data, const std::string& left, DumpLog& buffer);

    template <class T>
    static constexpr bool IsPrimitiveType() {
        // An optional is judged by what it can hold.
        if constexpr (OptionalKind<T>) {
            return IsPrimitiveType<typename T::value_type>();
        } else {
            return std::is_arithmetic_v<T> || std::is_enum_v<T> || TextKind<T> || IJsonConvertible<T>;
        }
    }

private:
    template <class T>
    static bool Read(T& value, const Tree& data) {
        if constexpr (std::is_enum_v<T>) {
            return ReadAs<std::underlying_type_t<T>>(value, data);
        } else if constexpr (IJsonConvertible<T>) {
            // The return type of `ConvertToJson` also serves as the type to read, so T must be
            // constructible from it.
            return ReadAs<decltype(value.ConvertToJson())>(value, data);
        } else if constexpr (std::is_arithmetic_v<T>) {
            return std::visit([&](const auto& scalar) { return ReadNumber(value, scalar); }, data.Value);
        } else if constexpr (Record<T>) {
            return ReadRecord(value, data);
        } else {
            // Null leaves a text, collection or holder at its default and counts as read.
            return data.IsNull() || ReadPresent(value, data);
        }
    }

    template <class Plain, class T>
    static bool ReadAs(T& value, const Tree& data) {
        Plain plain{};
        const bool isRead = Read(plain, data);
        // Assigned even after a failed read, in which case `JsonToObject` drops the value.
        value = T(plain);
        return isRead;
    }

    /// Null reads as 0, and a fraction is rounded. Throws for a number that is too large for its target.
    template <class T, class Scalar>
    static bool ReadNumber(T& value, const Scalar& scalar) {
        if constexpr (!std::is_arithmetic_v<Scalar>) {
            // The value keeps its initial 0 here. Null always counts as read, a text or a
            // collection only in lenient mode.
            return std::same_as<Scalar, std::monostate> || IsIgnoreParameterSuccess;
        } else if constexpr (std::same_as<T, bool> || std::floating_point<T>) {
            // For a bool, anything but zero is true, even 0.5.
            value = static_cast<T>(scalar);
            return true;
        } else {
            // In the default rounding mode a tie goes to the even number, so 2.5 becomes 2 and 3.5
            // becomes 4. The range is checked after rounding and before the cast, whose result
            // would be undefined for a value out of range: for an 8-bit integer 127.4 fits, but
            // 127.6 becomes 128 and throws.
            const long double whole = std::nearbyint(static_cast<long double>(scalar));
            if (whole < std::numeric_limits<T>::min() || whole > std::numeric_limits<T>::max()) {
                throw std::out_of_range("the number is too large");
            }
            value = static_cast<T>(whole);
            return true;
        }
    }

    template <Record T>
    static bool ReadRecord(T& record, const Tree& data) {
        bool isSound = data.As<Tree::Object>() != nullptr;
        ForEachField(record, [&](std::string_view name, auto& field) {
            std::remove_reference_t<decltype(field)> value{};
            // A field is replaced only after a successful read. A missing number succeeds as 0, so
            // it overwrites even an initial value such as -1.
            if (isSound && JsonToObject(value, data, name)) {
                field = std::move(value);
            } else {
                // In strict mode the first failure makes the remaining fields be skipped. In
                // lenient mode the field keeps its initial value and reading goes on.
                isSound = isSound && IsIgnoreParameterSuccess;
            }
        });
        return isSound;
    }

    template <TextKind T>
    static bool ReadPresent(T& value, const Tree& data) {
        if (const auto* text = data.As<std::string>()) {
            value = *text;
            return true;
        }
        return IsIgnoreParameterSuccess;
    }

    template <class T>
    static bool ReadPresent(std::optional<T>& holder, const Tree& data) {
        // Null never gets here, so creating the content first cannot turn a null into a present
        // value.
        return Read(holder.emplace(), data);
    }

    template <class T>
    static bool ReadPresent(Shared<T>& holder, const Tree& data) {
        holder = MakeShared<T>();
        return Read(*holder, data);
    }

    template <ListKind T>
    static bool ReadPresent(T& list, const Tree& data) {
        const auto* items = data.As<Tree::List>();
        if (!items) {
            return false;
        }
        std::vector<typename T::value_type> values;
        for (const Tree& item : *items) {
            typename T::value_type value{};
            // One bad item fails the whole list in strict mode. In lenient mode a default takes
            // its place, so later items keep their positions: [1, "x", 3] read as integers gives
            // 1, 0, 3.
            if (!JsonToObject(value, item) && !IsIgnoreParameterSuccess) {
                return false;
            }
            values.push_back(std::move(value));
        }
        list = std::move(values);
        return true;
    }

    template <DictionaryKind T>
    static bool ReadPresent(T& dictionary, const Tree& data) {
        const auto* members = data.As<Tree::Object>();
        if (!members) {
            return false;
        }
        for (const auto& [key, value] : *members) {
            // The lookup creates the entry before its value is read, so in lenient mode a bad
            // value leaves a default under its key. If two keys convert to the same one, the later
            // value wins.
            if (!JsonToObject(dictionary[KeyFrom<typename T::key_type>(key)], value) && !IsIgnoreParameterSuccess) {
                return false;
            }
        }
        return true;
    }

    template <class Key>
    static Key KeyFrom(const std::string& text) {
        if constexpr (TextKind<Key>) {
            return text;
        } else {
            Key key{};
            // A key too large for its type throws, which gives up the whole dictionary. In lenient
            // mode that counts as read, with an empty result.
            ReadNumber(key, ParseLong(text));
            return key;
        }
    }

    template <class T>
    static Tree Write(const T& value) {
        if constexpr (HolderKind<T>) {
            // Going back through `ObjectToJson` lets the content be null in its turn.
            return ObjectToJson(*value);
        } else if constexpr (IJsonConvertible<T>) {
            // The converted value is written by its own type, which must match what `Read`
            // expects.
            return Write(value.ConvertToJson());
        } else if constexpr (std::same_as<T, bool>) {
            // Has to come before the integers, because bool is an integral type too and would be
            // written as a number.
            return {value};
        } else if constexpr (std::integral<T> || std::is_enum_v<T>) {
            return {static_cast<std::int64_t>(value)};
        } else if constexpr (std::floating_point<T>) {
            return {static_cast<double>(value)};
        } else if constexpr (TextKind<T>) {
            return {static_cast<const std::string&>(value)};
        } else {
            return {WriteParts(value)};
        }
    }

    template <ListKind T>
    static Tree::List WriteParts(const T& list) {
        Tree::List items;
        for (const auto& item : list) {
            items.push_back(ObjectToJson(item));
        }
        return items;
    }

    template <DictionaryKind T>
    static Tree::Object WriteParts(const T& dictionary) {
        Tree::Object members;
        for (const auto& [key, value] : dictionary) {
            // Keys in JSON are texts, so other keys are formatted here and parsed again by
            // `KeyFrom`.
            members.push_back({Format("{0}", key), ObjectToJson(value)});
        }
        return members;
    }

    template <Record T>
    static Tree::Object WriteParts(const T& record) {
        Tree::Object members;
        ForEachField(record, [&](std::string_view name, const auto& field) {
            // An empty holder is written as null, not left out.
            members.push_back({std::string(name), ObjectToJson(field)});
        });
        return members;
    }

    static Tree RequireObject(Tree tree);
};

} // namespace Quor::QuorIAP
