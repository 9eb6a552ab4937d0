#pragma once

#include <cstdint>
#include <stdexcept>
#include <vector>

namespace Quor::MasterData {

struct TableLayout;

/// A table file, or the archive around it, cannot be trusted.
class DamagedDataError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The bytes of one table file. They are verified once, here, so that rows can be read in place without checks.
class TableBuffer {
public:
    /// Throws `DamagedDataError` unless `bytes` hold rows of this layout in ascending id order.
    TableBuffer(const TableLayout& layout, std::vector<std::uint8_t> bytes);
    TableBuffer(const TableBuffer&) = delete;
    TableBuffer& operator=(const TableBuffer&) = delete;

    const TableLayout& Layout() const { return _layout; }
    int RowCount() const { return _rowCount; }

    /// Throws `std::out_of_range` for a bad index.
    const std::uint8_t* RowAt(int index) const;

    /// The first row with this id, or null.
    const std::uint8_t* FindRow(int id) const;

private:
    const TableLayout& _layout;
    std::vector<std::uint8_t> _bytes;
    const std::uint8_t* _list = nullptr;
    int _rowCount = 0;
};

} // namespace Quor::MasterData
