/*
 * Reads single columns straight from FlatBuffers memory, with a default when the row is empty or
 * the column absent. Nothing is bounds-checked here: the pointers must come from a TableBuffer,
 * which verifies its file on construction.
 */
#include "protocol/schema/row.h"

#include <flatbuffers/flatbuffers.h>

namespace Quor::MasterData {
namespace {

const flatbuffers::Table& AsTable(const std::uint8_t* data) {
    return *reinterpret_cast<const flatbuffers::Table*>(data);
}

flatbuffers::voffset_t FieldOf(int column) {
    // Columns count from 0 in schema order: column 0 has vtable offset 4, column 1 has 6.
    return flatbuffers::FieldIndexToOffset(static_cast<flatbuffers::voffset_t>(column));
}

template <class T>
T ReadScalar(const std::uint8_t* data, int column) {
    return data ? AsTable(data).GetField<T>(FieldOf(column), T{}) : T{};
}

} // namespace

// An empty row drops the buffer, so it does not keep a table in memory.
Row::Row(const std::shared_ptr<const TableBuffer>& buffer, const std::uint8_t* data)
    : _buffer(data ? buffer : nullptr), _data(data) {}

int Row::ReadInt(int column) const {
    return ReadScalar<std::int32_t>(_data, column);
}

std::int64_t Row::ReadLong(int column) const {
    return ReadScalar<std::int64_t>(_data, column);
}

float Row::ReadFloat(int column) const {
    return ReadScalar<float>(_data, column);
}

std::string Row::ReadString(int column) const {
    return std::string(ReadBytes(column).value_or(""));
}

std::optional<std::string_view> Row::ReadBytes(int column) const {
    const auto* text = _data ? AsTable(_data).GetPointer<const flatbuffers::String*>(FieldOf(column)) : nullptr;
    if (!text) {
        return std::nullopt;
    }
    // The view points into the table's buffer and must not outlive the last owner of it.
    return std::string_view(text->c_str(), text->size());
}

} // namespace Quor::MasterData
