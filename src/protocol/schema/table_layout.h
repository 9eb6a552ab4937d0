#pragma once

#include <span>
#include <string_view>

namespace Quor::MasterData {

enum class ColumnType { Int, Long, Float, String };

struct Column {
    std::string_view Name;
    ColumnType Type;
};

/// What the schema says about one table.
struct TableLayout {
    /// The root type's `Index`.
    int Index;
    std::string_view RootName;
    std::string_view FileName;
    std::span<const Column> Columns;
};

namespace MasterDataConstants {

/// Every table that has a file, by index.
std::span<const TableLayout> FileNameDictionary();

/// Null when no table has exactly this file name.
const TableLayout* FindByFileName(std::string_view fileName);

} // namespace MasterDataConstants
} // namespace Quor::MasterData
