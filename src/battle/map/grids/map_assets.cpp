/*
 * Turns rows of text into map records and finds records by key in plain lists. `OnLoaded` joins
 * the rows of the listed files and passes them to `Initialize`, which has each row parsed into one
 * record. Lookups walk a list from the front and take the first match, so they work unsorted, and
 * the order decides between equal keys.
 */
#include "battle/map/grids/map_assets.h"

#include "base/text.h"
#include "battle/map/grids/cell_grid.h"

#include <algorithm>

namespace Quor {
namespace {

// The enum gives the order of the columns. A row with fewer than eight cells throws from `at`,
// while a width or depth that is no number becomes 0.
MapParametersSO::Data ReadMapRow(const std::vector<std::string>& row) {
    enum Column { Name, Floor, SpecialFloor, Obstacle, Spawner, Width, Depth, MapType };
    const Vector2Int size{TryParseInt(row.at(Width)).value_or(0), TryParseInt(row.at(Depth)).value_or(0)};
    return {
        .Name = row.at(Name),
        .FloorCSV = row.at(Floor),
        .SpecialFloorCSV = row.at(SpecialFloor),
        .ObstacleCSV = row.at(Obstacle),
        .SpawnerCSV = row.at(Spawner),
        .MapSize = ToVector2(size),
        .MapTypeKey = row.at(MapType),
    };
}

} // namespace

void MapParametersSO::OnLoaded() {
    CSVUtils::CellsList rows;
    for (const std::string& address : MapLists) {
        const CSVUtils::CellsList list = CellGrid::LoadRows(address);
        // The rows are joined first because `Initialize` clears the list: called once per file, it
        // would keep only the last file's maps.
        rows.insert(rows.end(), list.begin(), list.end());
    }
    Initialize(rows);
}

void MapParametersSO::Initialize(const CSVUtils::CellsList& rows) {
    MapParametersList.clear();
    for (const auto& row : rows) {
        MapParametersList.push_back(ReadMapRow(row));
    }
}

void MapParametersSO::AddData(Data data) {
    const auto old = std::ranges::find(MapParametersList, data.Name, &Data::Name);
    if (old != MapParametersList.end()) {
        // Erasing comes before `push_back`, which may reallocate and make `old` invalid. Only the
        // first record of that name goes.
        MapParametersList.erase(old);
    }
    MapParametersList.push_back(std::move(data));
}

void MapParametersSO::SortList() {
    std::ranges::stable_sort(MapParametersList, {}, &Data::Name);
}

Ref<Node> MapObjectSO::FindTemplate(std::string_view key) const {
    const auto found = std::ranges::find(Objects, key, &Data::Key);
    return found == Objects.end() ? nullptr : found->ObjectTemplate;
}

void MapObjectSO::SortList() {
    std::ranges::stable_sort(Objects, {}, &Data::Key);
}

void MapTypeSO::SortList() {
    // Keys compare as text, so "10" comes before "2". Equal keys keep their order.
    std::ranges::stable_sort(MapTypes, {}, &Data::Key);
}

std::optional<std::string> MapTypeSO::GetMapName(int key) const {
    // Keys are stored as text, so 7 finds "7" but not "07".
    const auto found = std::ranges::find(MapTypes, std::to_string(key), &Data::Key);
    return found == MapTypes.end() ? std::nullopt : std::optional(found->MapName);
}

std::optional<std::string> MapTypeSO::GetKey(std::string_view floorDataKey) const {
    const auto found = std::ranges::find(MapTypes, floorDataKey, &Data::FloorDataKey);
    return found == MapTypes.end() ? std::nullopt : std::optional(found->Key);
}

} // namespace Quor
