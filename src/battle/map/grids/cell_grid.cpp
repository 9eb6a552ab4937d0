/*
 * Reads a map grid from a CSV file into cells with their indices, and converts an index to a place
 * in the world.
 */
#include "battle/map/grids/cell_grid.h"

#include "base/format.h"
#include "battle/map/map_data_const.h"
#include "engine/assets/content.h"

namespace Quor::CellGrid {

CSVUtils::CellsList LoadRows(const std::string& address) {
    std::optional<CSVUtils::CellsList> rows = CSVUtils::LoadCellsList(address);
    if (!rows) {
        throw ContentError("there is no map file at " + address);
    }
    return std::move(*rows);
}

std::vector<Cell> Load(std::string_view addressPattern, const std::string& name) {
    const CSVUtils::CellsList rows = LoadRows(Format(addressPattern, name));
    std::vector<Cell> cells;
    for (int row = 0; row < std::ssize(rows); ++row) {
        // Each row is measured by itself, so rows of different lengths are read without error.
        for (int column = 0; column < std::ssize(rows[row]); ++column) {
            cells.push_back({{column, row}, rows[row][column]});
        }
    }
    return cells;
}

Vector3 CenterOf(Vector2Int index, Vector2 mapSize) {
    // Half a cell is added to reach the middle. On a map 10 wide, column 0 gives 0.5 - 5 = -4.5
    // chips, left of the centre.
    const Vector2 fromMiddle = (ToVector2(index) + Vector2::One / 2 - mapSize / 2) * MapDataConst::FieldChipSize;
    return {fromMiddle.x, 0, MapDataConst::CenterPositionZ - fromMiddle.y};
}

} // namespace Quor::CellGrid
