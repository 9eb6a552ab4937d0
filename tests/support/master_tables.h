/*
 * Turns rows written as maps from column name to cell into FlatBuffers table files and puts them
 * into the shared master data tables. Use numbers the rows, File packs them through WriteRow with
 * the layout that belongs to the table's root type, and the result is added to the manager's
 * tables. UsePacked assigns the whole set of tables, so it has to come before Use: called later,
 * it drops the replacements.
 */
#pragma once

#include "base/bytes.h"
#include "engine/assets/content.h"
#include "masterdata/master_data_manager.h"
#include "masterdata/queries/memo.h"
#include "protocol/schema/table_layout.h"
#include "server/rules/tables/terms.h"

#include <flatbuffers/flatbuffers.h>

#include <algorithm>
#include <map>
#include <variant>

/// Master tables for tests: the packed content, with any table replaced by a few rows.
namespace Quor::TestTables {

using Cell = std::variant<std::int64_t, std::string>;
using RowCells = std::map<std::string_view, Cell>;

template <class TRoot>
const MasterData::TableLayout& LayoutOf() {
    return MasterData::MasterDataConstants::FileNameDictionary()[TRoot::Index];
}

// Columns that a row leaves out are not stored, so a reader gets the default for them. A cell for
// an unknown column throws, which catches a misspelt name.
inline flatbuffers::Offset<void> WriteRow(flatbuffers::FlatBufferBuilder& builder,
                                          const MasterData::TableLayout& layout, const RowCells& cells) {
    using MasterData::ColumnType;

    // FlatBuffers cannot create a string while a table is open, so all texts are written before
    // StartTable and only their offsets go into the row.
    std::map<std::string_view, flatbuffers::Offset<flatbuffers::String>> texts;
    for (const auto& [name, cell] : cells) {
        if (const auto* text = std::get_if<std::string>(&cell)) {
            texts[name] = builder.CreateString(*text);
        }
    }
    const flatbuffers::uoffset_t start = builder.StartTable();
    for (const auto& [name, cell] : cells) {
        const auto column = std::ranges::find(layout.Columns, name, &MasterData::Column::Name);
        if (column == layout.Columns.end()) {
            throw std::invalid_argument("there is no column " + std::string(name));
        }
        // The position of a column in the layout is its field index: the third column has index 2,
        // which FlatBuffers turns into the vtable offset 8.
        const auto field = flatbuffers::FieldIndexToOffset(column - layout.Columns.begin());
        if (column->Type == ColumnType::String) {
            // A number given for a text column has no entry here, so at() throws. In the branches
            // below, std::get throws in the same way for a text given to a number column.
            builder.AddOffset(field, texts.at(name));
        } else if (column->Type == ColumnType::Long) {
            builder.AddElement(field, std::get<std::int64_t>(cell));
        } else if (column->Type == ColumnType::Float) {
            builder.AddElement(field, static_cast<float>(std::get<std::int64_t>(cell)));
        } else {
            builder.AddElement(field, static_cast<std::int32_t>(std::get<std::int64_t>(cell)));
        }
    }
    return builder.EndTable(start);
}

/// A table file of these rows, in the order given.
template <class TRoot>
Bytes File(const std::vector<RowCells>& rows) {
    flatbuffers::FlatBufferBuilder builder;
    std::vector<flatbuffers::Offset<void>> offsets;
    for (const RowCells& row : rows) {
        offsets.push_back(WriteRow(builder, LayoutOf<TRoot>(), row));
    }
    const auto list = builder.CreateVector(offsets);
    const flatbuffers::uoffset_t start = builder.StartTable();
    // The root table has one field, number 0, which holds the vector of rows.
    builder.AddOffset(flatbuffers::FieldIndexToOffset(0), list);
    builder.Finish(flatbuffers::Offset<void>(builder.EndTable(start)));
    return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}

/// Loads every table of the game's own content, with the monthly terms in this month.
inline void UsePacked() {
    // Read once, at the first call. Later calls reuse these tables with the time of that first
    // call.
    static const auto packed = LocalServer::Terms::Load(MasterData::ReadTableFiles(Content::Root() + "/tables"),
                                                        DateTime::UtcNow().ToUnixSeconds());
    Kestrel::MasterDataManager::Release();
    Kestrel::MasterDataManager::Tables() = packed;
}

/// Replaces one table. Rows without an id are numbered from 1.
template <class TRoot>
void Use(std::vector<RowCells> rows) {
    std::int64_t id = 0;
    for (RowCells& row : rows) {
        // The counter moves on even for a row that has its own id: rows with no id, 7 and no id
        // get 1, 7 and 3.
        row.try_emplace("Id", ++id);
    }
    Kestrel::MasterDataManager::Tables().Add(LayoutOf<TRoot>(), File<TRoot>(rows));
    // Done after the new table is in place, so that no remembered answer comes from the old rows.
    MasterUtility::MemoBase::ClearAll();
}

} // namespace Quor::TestTables
