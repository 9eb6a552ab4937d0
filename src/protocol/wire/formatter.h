/*
 * Picks a `Write` or `Read` overload for each member by its type and so works down through nested
 * records, lists and optional values. The overloads call each other regardless of their order in
 * the header, because `Writer` and `Value` belong to this namespace and argument-dependent lookup
 * finds them all. `KeysOf` ties the two directions together: the key at a position belongs to the
 * member at that position.
 */
#pragma once

#include "protocol/models/api_model.h"
#include "protocol/wire/json.h"

#include <array>
#include <vector>

/// Reads and writes any `RECORD` as JSON. Keys are the member names in snake_case, unless the record lists its own in
/// `static constexpr std::string_view JsonKeys`. Every member is written; a key that is absent leaves the default.
namespace Quor::Json {

/// "UserVeyraId1, RarityWeightR1, SRankCount" gives user_veyra_id_1, rarity_weight_r1 and s_rank_count.
std::vector<std::string> SnakeCaseKeys(std::string_view names);
// Splits the list but keeps the case: "ResponseCode, message" gives ResponseCode and message.
std::vector<std::string> VerbatimKeys(std::string_view names);

// The list is built on first use, once per record type, and lives until the program ends, so
// callers may keep pointers into it.
template <Record R>
const std::vector<std::string>& KeysOf() {
    static const std::vector<std::string> keys = [] {
        if constexpr (requires { R::JsonKeys; }) {
            return VerbatimKeys(R::JsonKeys);
        } else {
            return SnakeCaseKeys(R::RecordFieldNames);
        }
    }();
    return keys;
}

void Write(Writer& writer, bool value);
void Write(Writer& writer, int value);
void Write(Writer& writer, std::int64_t value);
void Write(Writer& writer, float value);
void Write(Writer& writer, const std::string& text);
void Write(Writer& writer, const NullableText& text);
void Write(Writer& writer, DateTime time);

/// An optional value or a shared record.
template <class T>
concept Nullable = requires(T holder) {
    // Numbers and raw pointers also convert to bool, but have no `operator->` member, so they do
    // not match.
    holder.operator->();
    static_cast<bool>(holder);
};

template <Nullable T>
void Write(Writer& writer, const T& holder) {
    if (holder) {
        Write(writer, *holder);
    } else {
        writer.Null();
    }
}

// A null list is written as null and an empty one as [].
template <class T>
void Write(Writer& writer, const SharedList<T>& list) {
    if (!list) {
        writer.Null();
        return;
    }
    writer.BeginArray();
    for (const T& item : list.View()) {
        Write(writer, item);
    }
    writer.EndArray();
}

/// The members alone, for putting several records into one object.
template <Record R>
void WriteMembers(Writer& writer, const R& record) {
    // The fold runs from left to right, so `key` moves in step with the members. `JsonKeys` must
    // therefore name at least as many keys as the record has members.
    const std::string* key = KeysOf<R>().data();
    record.WithFields([&](const auto&... members) { ((writer.Key(*key++), Write(writer, members)), ...); });
}

template <Record R>
void Write(Writer& writer, const R& record) {
    writer.BeginObject();
    WriteMembers(writer, record);
    writer.EndObject();
}

void Read(Value json, bool& value);
void Read(Value json, int& value);
void Read(Value json, std::int64_t& value);
void Read(Value json, float& value);
void Read(Value json, std::string& text);
void Read(Value json, NullableText& text);
void Read(Value json, DateTime& time);

template <class T>
void Read(Value json, std::optional<T>& value) {
    if (json.IsNull()) {
        value.reset();
    } else {
        Read(json, value.emplace());
    }
}

// Reads into a new record, so other holders of the old one see no change.
template <class T>
void Read(Value json, Shared<T>& record) {
    if (json.IsNull()) {
        record = nullptr;
        return;
    }
    record = MakeShared<T>();
    Read(json, *record);
}

template <class T>
void Read(Value json, SharedList<T>& list) {
    if (json.IsNull()) {
        list = nullptr;
        return;
    }
    // The items are complete before `list` is assigned, so an error in one of them leaves the old
    // list.
    std::vector<T> items(json.ItemCount());
    for (std::size_t index = 0; index < items.size(); ++index) {
        Read(json.Item(index), items[index]);
    }
    list = std::move(items);
}

// An absent key is not the same as null: null still goes to `Read`, which throws if the member's
// type cannot hold it.
template <class T>
void ReadIfPresent(const std::optional<Value>& json, T& member) {
    if (json) {
        Read(*json, member);
    }
}

// Keys in the JSON that match no member are ignored.
template <Record R>
void Read(Value json, R& record) {
    record.WithFields([&](auto&... members) {
        std::array<std::optional<Value>, sizeof...(members)> found;
        json.FindMembers(KeysOf<R>(), found);
        const std::optional<Value>* next = found.data();
        (ReadIfPresent(*next++, members), ...);
    });
}

template <class T>
std::string Serialize(const T& value) {
    Writer writer;
    Write(writer, value);
    return writer.Result();
}

/// Throws `ParseError`. Ask for a `Shared<T>` to accept null.
template <class T>
T Deserialize(Value json) {
    T value{};
    Read(json, value);
    return value;
}

// The document lasts only until this statement ends, so `T` must own its data and not keep views
// of the text.
template <class T>
T Deserialize(std::string text) {
    return Deserialize<T>(Document(std::move(text)).Root());
}

} // namespace Quor::Json
