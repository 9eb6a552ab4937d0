#pragma once

#include "battle/map/grids/map_assets.h"
#include "framework/core/singleton.h"

namespace Quor {

class FloorData;
class MapParent;
class ObstacleData;
class PlayerUnit;
class SpawnerData;
class SpecialFloorData;
class TippedSawTable;
class WarpFloorState;

/// Builds the map of a stage, knows its measures and opens its wormhole. A scene includes `maps/map_manager`.
class MapManager final : public SingletonComponent<MapManager> {
public:
    MapManager();

    void Initialize();

    Shared<MapParametersSO> GetMapParametersData();
    std::optional<MapParametersSO::Data> GetMapParametersSOData(std::string_view name);

    /// Does nothing for an unknown map.
    void LoadMap(const std::string& stageName, const std::string& leftWall, const std::string& rightWall,
                 const std::string& topWall, const std::string& bottomWall);
    void DestroyMap();
    /// Leaves the map without spawn points.
    void DestroySpawner();
    /// A new copy that belongs to no map. Empty for an unknown name.
    Ref<Node> ResourceLoadWall(const std::string& name);
    Ref<Node> ResourceLoadWormhole(const std::string& name);
    /// Hides the wormholes.
    void ActiveFalseEtc();

    void OpenNextStageWormhole(int count);
    /// Opens it a step ahead of the player, short of any obstacle.
    void OpenFinalStageWormhole(Ref<PlayerUnit> playerUnit);

    std::vector<Ref<Node>> GetSpawnerGroupList(int group, int stageNumber = 0, int waveNumber = 0,
                                               int waveId = 0) const;
    Vector3 PlayerSpawnPosition() const;
    /// For a map that has no point for field characters.
    Vector3 DefaultNpcPosition() const;
    /// The middle of the cell at that column and row.
    Vector3 ConvertToPosition(Vector2Int index) const;
    /// The edge itself is outside.
    bool CheckInsideMap(Vector3 position) const;
    /// Moves a circle that crosses the edge back in.
    Vector3 ConvertInsideMap(Vector3 position, float radius) const;
    /// The map's extent on the ground; the result's y is the world's z.
    Vector3 MapSize() const { return _mapSize; }

    Ref<Quor::WarpFloorState> WarpFloorState() const;
    /// Empty when no rail lies in that cell.
    Ref<TippedSawTable> FindTippedSawTable(Vector2Int index) const;

private:
    void LoadWall(const std::string& left, const std::string& right, const std::string& top, const std::string& bottom);
    Ref<Node> CopyAsset(const std::string& address);
    bool PlaceAsset(const std::string& address, Ref<Node> container, Vector3 position);
    void PlaceWormhole(Vector3 position);
    float TopRowZ() const;

    Ref<FloorData> _floorData;
    Ref<SpecialFloorData> _specialFloorData;
    Ref<ObstacleData> _obstacleData;
    Ref<SpawnerData> _spawnerData;
    Ref<MapParent> _mapParentTemplate;
    FIELDS(_floorData, _specialFloorData, _obstacleData, _spawnerData, _mapParentTemplate)

    Shared<MapParametersSO> _mapParametersSO;
    Ref<MapParent> _activeMapParent;
    Vector3 _mapSize;
    Owned<Quor::WarpFloorState> _warpFloorState;
};

} // namespace Quor
