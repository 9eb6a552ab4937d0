#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Grids of comma-separated cells, without quoting or trimming. A line that begins with "#" is a comment.
namespace Quor::CSVUtils {

using CellsList = std::vector<std::vector<std::string>>;

CellsList ParseCellsList(std::string_view text);

/// Blocks until the asset is there. Nothing when the address names none.
std::optional<CellsList> LoadCellsList(const std::string& address);

} // namespace Quor::CSVUtils
