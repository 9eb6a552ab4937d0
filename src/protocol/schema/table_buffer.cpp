/*
 * Verifies a FlatBuffers table file once, when a TableBuffer is built, and afterwards hands out
 * row pointers without verifying again. VerifyFile checks the root, the row list, each row against
 * its layout and the order of ids. RowAt and FindRow rely on that: the first for sound offsets,
 * the second for sorted ids.
 */
#include "protocol/schema/table_buffer.h"

#include "protocol/schema/table_layout.h"

#include <flatbuffers/flatbuffers.h>
#include <fmt/core.h>

#include <limits>

namespace Quor::MasterData {
namespace {

using flatbuffers::Verifier;
using FlatTable = flatbuffers::Table;
using RowVector = flatbuffers::Vector<flatbuffers::Offset<FlatTable>>;

/// Where the first field of a table is noted: `list` in a root, `id` in a row.
constexpr flatbuffers::voffset_t FirstField = 4;

// FlatBuffers may omit a field that equals its default, so a row without a stored id has id 0.
int IdOf(const FlatTable* row) {
    return row->GetField<std::int32_t>(FirstField, 0);
}

const RowVector& Rows(const std::uint8_t* list) {
    return *reinterpret_cast<const RowVector*>(list);
}

/// Follows the offset stored at `position`; null when it leads out of the file.
const FlatTable* FollowOffset(const Verifier& verifier, const std::uint8_t* file, std::size_t position) {
    // VerifyOffset returns 0 for an offset that it rejects, so 0 can stand for failure.
    const flatbuffers::uoffset_t offset = verifier.VerifyOffset(position);
    return offset != 0 ? reinterpret_cast<const FlatTable*>(file + position + offset) : nullptr;
}

bool VerifyField(const Verifier& verifier, const FlatTable& row, flatbuffers::voffset_t field, ColumnType type) {
    switch (type) {
    case ColumnType::Int:
        return row.VerifyField<std::int32_t>(verifier, field, sizeof(std::int32_t));
    case ColumnType::Long:
        return row.VerifyField<std::int64_t>(verifier, field, sizeof(std::int64_t));
    case ColumnType::Float:
        return row.VerifyField<float>(verifier, field, sizeof(float));
    case ColumnType::String:
        // An absent text passes: both checks accept a missing field, and reading the column later
        // yields no text. The offset has to be checked before GetPointer follows it.
        return row.VerifyOffset(verifier, field) &&
               verifier.VerifyString(row.GetPointer<const flatbuffers::String*>(field));
    }
    return false;
}

bool VerifyRow(Verifier& verifier, const FlatTable* row, const TableLayout& layout) {
    if (!row || !row->VerifyTableStart(verifier)) {
        return false;
    }
    flatbuffers::voffset_t field = FirstField;
    for (const Column& column : layout.Columns) {
        if (!VerifyField(verifier, *row, field, column.Type)) {
            return false;
        }
        // Moves on by the two bytes of a vtable entry, so the columns sit at 4, 6, 8 and so on.
        // Layout.Columns must therefore keep the schema's order, without gaps.
        field += sizeof(field);
    }
    // Closes the nesting level that VerifyTableStart opened. Without it each row would count as
    // one level deeper, and a long table would fail the verifier's depth limit.
    return verifier.EndTable();
}

/// Returns the file's rows, or null when its root has no list.
const RowVector* VerifyFile(const std::vector<std::uint8_t>& file, const TableLayout& layout) {
    const auto require = [&](bool holds, std::string_view fault) {
        if (!holds) {
            throw DamagedDataError(fmt::format("The table \"{}\" is damaged: {}.", layout.FileName, fault));
        }
    };
    require(file.size() < FLATBUFFERS_MAX_BUFFER_SIZE, "it is too large");

    Verifier::Options options;
    // Each row counts as a table, and the verifier's default limit would refuse very large files.
    options.max_tables = std::numeric_limits<flatbuffers::uoffset_t>::max();
    Verifier verifier(file.data(), file.size(), options);

    const FlatTable* root = FollowOffset(verifier, file.data(), 0);
    require(root && root->VerifyTableStart(verifier) && root->VerifyOffset(verifier, FirstField), "bad root");
    const auto* rows = root->GetPointer<const RowVector*>(FirstField);
    // A root without a list is valid and means a table without rows.
    if (!rows) {
        return nullptr;
    }
    require(verifier.VerifyVector(rows), "bad row list");

    // Offsets count from the place where they are stored, so the loop tracks file positions: an
    // element at 24 that holds 40 leads to a row at 64.
    std::size_t position = rows->Data() - file.data();
    int previousId = std::numeric_limits<int>::min();
    for (flatbuffers::uoffset_t index = 0; index < rows->size(); ++index) {
        const FlatTable* row = FollowOffset(verifier, file.data(), position);
        require(VerifyRow(verifier, row, layout), "bad row");
        // Equal ids are allowed: 1, 3, 3, 7 passes, while 1, 3, 2 is refused. The row is verified
        // first because IdOf reads from it.
        require(IdOf(row) >= previousId, "its rows are out of order");
        previousId = IdOf(row);
        position += sizeof(flatbuffers::uoffset_t);
    }
    return rows;
}

} // namespace

TableBuffer::TableBuffer(const TableLayout& layout, std::vector<std::uint8_t> bytes)
    : _layout(layout), _bytes(std::move(bytes)) {
    // Verifies the member, not the parameter, which has been moved from. The list pointer leads
    // into these bytes, so they must stay unchanged.
    if (const RowVector* rows = VerifyFile(_bytes, layout)) {
        _list = reinterpret_cast<const std::uint8_t*>(rows);
        // The cast cannot overflow: each row takes at least a four-byte offset in a file below 2
        // GiB.
        _rowCount = static_cast<int>(rows->size());
    }
}

const std::uint8_t* TableBuffer::RowAt(int index) const {
    if (index < 0 || index >= _rowCount) {
        throw std::out_of_range(fmt::format("The table \"{}\" has no row {}.", _layout.FileName, index));
    }
    return reinterpret_cast<const std::uint8_t*>(Rows(_list).Get(index));
}

// Halves down to the first row whose id is not below the wanted one. For 3 in 1, 3, 3, 7 it looks
// at rows 2, 1 and 0 and ends at row 1, the first of the two.
const std::uint8_t* TableBuffer::FindRow(int id) const {
    int low = 0;
    int high = _rowCount;
    while (low < high) {
        const int middle = low + (high - low) / 2;
        if (IdOf(Rows(_list).Get(middle)) < id) {
            low = middle + 1;
        } else {
            high = middle;
        }
    }
    // The bound comes first: `low` equals the row count when all ids are smaller or the table is
    // empty, and then there is no row to read.
    return low < _rowCount && IdOf(Rows(_list).Get(low)) == id ? RowAt(low) : nullptr;
}

} // namespace Quor::MasterData
