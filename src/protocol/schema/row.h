#pragma once

#include "protocol/schema/table_buffer.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Quor::MasterData {

/// A row of a master table, read in place. Rows are cheap values that keep their table alive.
/// A default row stands for "no row": it is not valid, and its columns read as 0 or as the empty text.
class Row {
public:
    Row() = default;
    /// A null `data` makes the empty row.
    Row(const std::shared_ptr<const TableBuffer>& buffer, const std::uint8_t* data);
    Row(const Row&) = default;
    /// There is no moving: a row that was moved from would point into a table that it no longer holds.
    Row& operator=(const Row&) = default;

    bool IsValid() const { return _data != nullptr; }

    /// Whether both are the same row of the same load, or both empty.
    bool operator==(const Row& other) const { return _data == other._data; }

protected:
    int ReadInt(int column) const;
    std::int64_t ReadLong(int column) const;
    float ReadFloat(int column) const;
    std::string ReadString(int column) const;
    /// Copies nothing, and tells an absent text from an empty one.
    std::optional<std::string_view> ReadBytes(int column) const;

private:
    std::shared_ptr<const TableBuffer> _buffer;
    const std::uint8_t* _data = nullptr;
};

} // namespace Quor::MasterData
