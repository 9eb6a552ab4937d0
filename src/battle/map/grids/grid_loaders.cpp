/*
 * Turns the text grids of a map into scene nodes. Floors, special floors and obstacles share
 * Place, which clones a template for each known key and reports what it placed. Obstacles go
 * through that result again to hand saw rails their cells and to link warp floors. Spawners use a
 * digit format of their own, which is checked in full before any point is made.
 */
#include "battle/map/grids/grid_loaders.h"

#include "base/text.h"
#include "battle/map/gimmicks/tipped_saw.h"
#include "battle/map/gimmicks/warp_floor.h"
#include "battle/map/grids/cell_grid.h"
#include "battle/map/grids/map_assets.h"
#include "battle/map/map_asset_loading.h"
#include "engine/assets/content.h"

#include <map>

namespace Quor {
namespace {

constexpr float SpawnPointHeight = 0.01F;

/// The cells of one group's points, by their numbers.
using NumberedCells = std::map<int, Vector2Int>;
using SpawnerGroups = std::array<NumberedCells, MapDataConst::MaxSpawnerGroup>;

/// False when the cell is malformed or repeats a number.
bool ReadSpawnerCell(const CellGrid::Cell& cell, SpawnerGroups& groups) {
    if (cell.Text == MapDataConst::NoneObjectKey) {
        return true;
    }
    // Each group needs its own digit. Characters beyond the last group are not looked at.
    if (cell.Text.size() < groups.size()) {
        return false;
    }
    for (std::size_t group = 0; group < groups.size(); ++group) {
        // The position of a digit is the group and its value the point's number, with 0 for none.
        // "200100" makes this cell point 2 of the first group and point 1 of the fourth. Other
        // characters fall outside the range and are refused.
        const int number = cell.Text[group] - '0';
        if (number < 0 || number > MapDataConst::MaxSpawnerPoint) {
            return false;
        }
        // A number may occur once in a group, and emplace fails on the second. The same number in
        // another group is fine.
        if (number != 0 && !groups[group].emplace(number, cell.Index).second) {
            return false;
        }
    }
    return true;
}

} // namespace

REGISTER_COMPONENT(FloorData);
REGISTER_COMPONENT(SpecialFloorData);
REGISTER_COMPONENT(ObstacleData);
REGISTER_COMPONENT(SpawnerData);

std::vector<ObjectGridLoader::Placed> ObjectGridLoader::Place(const std::string& gridName, Vector2 mapSize,
                                                              Ref<Node> container) {
    std::vector<Placed> placed;
    for (const CellGrid::Cell& cell : CellGrid::Load(_gridAddress, gridName)) {
        const std::vector<std::string> parts = Split(cell.Text, MapDataConst::ConcatCode);
        const std::string& key = parts.front();
        const Ref<Node> original = key == MapDataConst::NoneObjectKey ? nullptr : Table().FindTemplate(key);
        if (!original) {
            continue;
        }
        // A missing or unreadable angle counts as 0, so the object is still placed, unturned.
        const int angle = parts.size() > 1 ? TryParseInt(parts[1]).value_or(0) : 0;
        const Ref<Node> object = Clone(original, container);
        object->SetLocalPosition(CellGrid::CenterOf(cell.Index, mapSize));
        object->SetLocalRotation(Quaternion::Euler(0, static_cast<float>(angle), 0));
        placed.push_back({object, cell.Index, angle});
    }
    return placed;
}

const MapObjectSO& ObjectGridLoader::Table() {
    // Loaded on first use and then kept, so the variant address is asked for once in the life of
    // the loader.
    if (!_table) {
        _table = LoadMapAsset<MapObjectSO>(this, _tableAddress.Current());
    }
    return *_table;
}

void ObstacleData::LoadObstacle(const std::string& name, Vector2 mapSize, Ref<Node> container) {
    TippedSawTableList.clear();
    std::vector<Ref<WarpFloor>> warpFloors;
    for (const Placed& placed : Place(name, mapSize, container)) {
        if (const auto table = placed.Object->GetComponent<TippedSawTable>()) {
            table->SetParameter(placed.Index, placed.Angle);
            TippedSawTableList.push_back(table);
        }
        if (const auto warpFloor = placed.Object->GetComponent<WarpFloor>()) {
            warpFloors.push_back(warpFloor);
        }
    }
    // The first two pads in reading order become partners. A pad left without one stays in the
    // map, but its Warp returns at once.
    if (std::ssize(warpFloors) >= MapDataConst::MaxWarpFloor) {
        warpFloors[0]->SetPairWarpFloor(warpFloors[1]);
        warpFloors[1]->SetPairWarpFloor(warpFloors[0]);
    }
}

void SpawnerData::LoadSpawner(const std::string& name, Vector2 mapSize, Ref<Node> container) {
    // All cells are read before the first node is created, so a bad grid throws without leaving
    // half of its points in the container.
    SpawnerGroups groups;
    for (const CellGrid::Cell& cell : CellGrid::Load(MapDataConst::SpawnerDataFilePath, name)) {
        if (!ReadSpawnerCell(cell, groups)) {
            throw ContentError("the spawner grid " + name + " has a bad or repeated cell \"" + cell.Text + "\"");
        }
    }
    for (int group = 0; group < std::ssize(groups); ++group) {
        for (const auto& [number, index] : groups[group]) {
            // The group's index picks the child, so the container must already have its children
            // in group order. The map is sorted by number, so point 1 is created before point 2
            // wherever they lie in the grid.
            const Ref<Node> point = Node::Create("SpawnPoint" + std::to_string(number), container->Child(group));
            point->SetLocalPosition(CellGrid::CenterOf(index, mapSize).WithY(SpawnPointHeight));
        }
    }
}

} // namespace Quor
