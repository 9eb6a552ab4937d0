#pragma once

#include "engine/math/vector.h"
#include "framework/utility/csv_utils.h"

/// What the four grids of a map have in common. Row 0 is the far edge and column 0 the left one.
namespace Quor::CellGrid {

struct Cell {
    /// Column and row.
    Vector2Int Index;
    std::string Text;
};

/// Throws `ContentError` when there is no such file.
CSVUtils::CellsList LoadRows(const std::string& address);
/// The cells of the grid of that name, in reading order.
std::vector<Cell> Load(std::string_view addressPattern, const std::string& name);
/// The middle of a cell, on the floor.
Vector3 CenterOf(Vector2Int index, Vector2 mapSize);

} // namespace Quor::CellGrid
