#pragma once

#include "battle/map/map_data_const.h"
#include "engine/scene/component.h"

namespace Quor {

class TippedSawTable;
struct MapObjectSO;

/// The base of the loaders that turn the keys of a grid into objects.
class ObjectGridLoader : public Component {
protected:
    struct Placed {
        Ref<Node> Object;
        Vector2Int Index;
        int Angle = 0;
    };

    ObjectGridLoader(std::string_view gridAddress, MapDataConst::VariantAddress tableAddress)
        : _gridAddress(gridAddress), _tableAddress(tableAddress) {}

    /// A cell is a key, or a key and an angle. One whose key is not in the table stays empty.
    std::vector<Placed> Place(const std::string& gridName, Vector2 mapSize, Ref<Node> container);

private:
    const MapObjectSO& Table();

    std::string_view _gridAddress;
    MapDataConst::VariantAddress _tableAddress;
    Shared<MapObjectSO> _table;
};

/// Lays the floor tiles.
class FloorData final : public ObjectGridLoader {
public:
    FloorData() : ObjectGridLoader(MapDataConst::FloorDataFilePath, MapDataConst::FloorObjectSOFilePath) {}

    void LoadFloor(const std::string& name, Vector2 mapSize, Ref<Node> container) { Place(name, mapSize, container); }
};

/// Lays what lies on the floor: water, spikes and decoration.
class SpecialFloorData final : public ObjectGridLoader {
public:
    SpecialFloorData()
        : ObjectGridLoader(MapDataConst::SpecialFloorDataFilePath, MapDataConst::SpecialFloorSOFilePath) {}

    void LoadSpecialFloor(const std::string& name, Vector2 mapSize, Ref<Node> container) {
        Place(name, mapSize, container);
    }
};

/// Sets up the obstacles, among them the rails of saws and the pair of warp floors.
class ObstacleData final : public ObjectGridLoader {
public:
    ObstacleData() : ObjectGridLoader(MapDataConst::ObstacleDataFilePath, MapDataConst::ObstacleSOFilePath) {}

    void LoadObstacle(const std::string& name, Vector2 mapSize, Ref<Node> container);

    /// The rail pieces of the latest map, in reading order.
    std::vector<Ref<TippedSawTable>> TippedSawTableList;
};

/// Makes the points at which enemies and field characters appear.
class SpawnerData final : public Component {
public:
    /// Fills the container's six groups, each in the order of its numbers. Throws `ContentError` for a bad grid.
    void LoadSpawner(const std::string& name, Vector2 mapSize, Ref<Node> container);
};

} // namespace Quor
