/*
 * Builds a stage's map from its record and answers questions about positions on it. `LoadMap` sets
 * the map's size and clones the frame that holds its pieces; the wormholes, spawn points and
 * hiding calls need that frame, and the position methods need the size. The map is centred on the
 * origin, so its edges lie half its width and depth away. Loaded assets serve as originals, and
 * only their clones enter the scene.
 */
#include "battle/map/map_manager.h"

#include "battle/flow/battle_types.h"
#include "battle/map/gimmicks/tipped_saw.h"
#include "battle/map/gimmicks/warp_floor.h"
#include "battle/map/grids/cell_grid.h"
#include "battle/map/grids/grid_loaders.h"
#include "battle/map/map_asset_loading.h"
#include "battle/map/map_parent.h"
#include "battle/units/player_unit.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"

#include <algorithm>

namespace Quor {
namespace {

constexpr float JustAboveFloor = 0.001F;
constexpr float PlayerStartFromBottom = 2.5F;
constexpr float TwinWormholeX = 2.5F;
// Serves both as the step ahead of the player and as the length of the cast that looks for
// obstacles.
constexpr float FinalWormholeDistance = 1.5F;
constexpr int MaxWormholeHits = 5;
constexpr float EdgeMargin = 0.01F;

float ClampInside(float coordinate, float radius, float mapLength) {
    // On a map 10 long, a circle of radius 0.5 has the limit 4.5: 5 becomes 4.49, -5 becomes
    // -4.49, and values from -4.5 to 4.5 stay.
    const float limit = mapLength / 2 - radius;
    if (coordinate < -limit) {
        return EdgeMargin - limit;
    }
    return coordinate > limit ? limit - EdgeMargin : coordinate;
}

/// The z at which the unit's way towards `target` ends.
float ReachableZ(const PlayerUnit& unit, Vector3 target) {
    const Vector3 from = unit.GetNode()->Position();
    const CapsuleColliderInfo& body = unit.CapsuleColliderInfo;
    const Shape capsule = Shape::Capsule(from + body.PosBase1, from + body.PosBase2, body.Radius);
    const LayerMask obstacles = Layers::Mask({BattleLayers::Wall, BattleLayers::Obstacle, BattleLayers::Water});
    // A capsule that already touches an obstacle skips the cast, and the way ends one radius ahead
    // of the unit.
    if (!Physics::Overlap(capsule, obstacles).empty()) {
        return from.z + body.Radius;
    }

    std::array<CastHit, MaxWormholeHits> hits;
    const int hitCount = Physics::CastAll(capsule, target - from, FinalWormholeDistance, obstacles, hits);
    float nearest = FinalWormholeDistance;
    float z = target.z;
    // Only the first `hitCount` entries are filled. The loop seeks the nearest hit itself, so
    // their order does not matter: from z 2, hits at 3.2 and 2.8 give 2.8. Distance counts along z
    // alone, and without a hit nearer than 1.5 the target's z stands.
    for (const CastHit& hit : std::span(hits).first(hitCount)) {
        const float distance = std::abs(hit.Point.z - from.z);
        if (distance < nearest) {
            nearest = distance;
            z = hit.Point.z;
        }
    }
    return z;
}

void PlayWormholeSound() {
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::Warphole);
}

std::string WallAddress(const std::string& name) {
    return "Maps/Walls/" + name + ".prefab";
}

std::string WormholeAddress(const std::string& name) {
    return "Maps/Wormhole/" + name + ".prefab";
}

} // namespace

REGISTER_COMPONENT(MapManager);

MapManager::MapManager() = default;

void MapManager::Initialize() {
    // The qualified name is needed because the method `WarpFloorState` hides the type of that name
    // in here.
    _warpFloorState = New<Quor::WarpFloorState>();
    _warpFloorState->Initialize();
}

Ref<WarpFloorState> MapManager::WarpFloorState() const {
    return _warpFloorState;
}

Shared<MapParametersSO> MapManager::GetMapParametersData() {
    // The tutorial's state counts only when the record is loaded, since later calls return the one
    // that is kept. After a failed load the next call tries again.
    if (!_mapParametersSO) {
        _mapParametersSO = LoadMapAsset<MapParametersSO>(this, MapDataConst::MapSOFilePath.Current());
    }
    return _mapParametersSO;
}

std::optional<MapParametersSO::Data> MapManager::GetMapParametersSOData(std::string_view name) {
    if (!GetMapParametersData()) {
        return std::nullopt;
    }
    const auto& maps = _mapParametersSO->MapParametersList;
    const auto found = std::ranges::find(maps, name, &MapParametersSO::Data::Name);
    // Returns a copy, so a later change to the list does not affect the caller.
    return found == maps.end() ? std::nullopt : std::optional(*found);
}

void MapManager::LoadMap(const std::string& stageName, const std::string& leftWall, const std::string& rightWall,
                         const std::string& topWall, const std::string& bottomWall) {
    // The lookup precedes any change, so that an unknown name leaves the present map and size as
    // they were.
    const std::optional<MapParametersSO::Data> map = GetMapParametersSOData(stageName);
    if (!map) {
        return;
    }
    _mapSize = ToVector3(map->MapSize);
    // Overwrites the reference to an earlier map without removing its nodes, so `DestroyMap` has
    // to come first if one stands.
    _activeMapParent = Clone(_mapParentTemplate, GetNode());
    _activeMapParent->GetNode()->Name = stageName;

    const MapParent& frame = *_activeMapParent;
    _floorData->LoadFloor(map->FloorCSV, map->MapSize, frame.FloorObjectParent);
    _specialFloorData->LoadSpecialFloor(map->SpecialFloorCSV, map->MapSize, frame.SpecialFloorObjectParent);
    _obstacleData->LoadObstacle(map->ObstacleCSV, map->MapSize, frame.ObstacleObjectParent);
    _spawnerData->LoadSpawner(map->SpawnerCSV, map->MapSize, frame.SpawnerObjectParent);
    LoadWall(leftWall, rightWall, topWall, bottomWall);

    for (const Ref<TippedSawTable>& table : _obstacleData->TippedSawTableList) {
        table->Initialize();
    }
    // Must follow `LoadSpawner`, because the frame reads the spawn points here once and would miss
    // those placed later.
    _activeMapParent->Initialize();
}

void MapManager::LoadWall(const std::string& left, const std::string& right, const std::string& top,
                          const std::string& bottom) {
    // The depth is in y, though it runs along the world's z. A map of 10 by 20 gets its side walls
    // 5 from the middle and its top and bottom walls 10.
    const Vector3 half = _mapSize / 2;
    const std::pair<std::string, Vector3> walls[] = {
        {left, Vector3::Left * half.x},
        {right, Vector3::Right * half.x},
        {top, Vector3::Forward * half.y},
        {bottom, Vector3::Back * half.y},
    };
    for (const auto& [name, position] : walls) {
        // The first wall without an asset ends the loop: those before it stay, and those after it
        // are not placed.
        if (!PlaceAsset(WallAddress(name), _activeMapParent->WallObjectParent, position)) {
            return;
        }
    }
}

bool MapManager::PlaceAsset(const std::string& address, Ref<Node> container, Vector3 position) {
    const Ref<Node> original = LoadMapAsset<Node>(this, address);
    if (original) {
        Clone(original, container)->SetLocalPosition(position);
    }
    return static_cast<bool>(original);
}

void MapManager::DestroyMap() {
    // The exchange empties the member at once, so a second call does nothing. The size is kept.
    if (const Ref<MapParent> map = std::exchange(_activeMapParent, nullptr)) {
        map->GetNode()->SetActive(false);
        map->GetNode()->Destroy();
    }
}

void MapManager::DestroySpawner() {
    _activeMapParent->DestroySpawner();
}

Ref<Node> MapManager::ResourceLoadWall(const std::string& name) {
    return CopyAsset(WallAddress(name));
}

Ref<Node> MapManager::ResourceLoadWormhole(const std::string& name) {
    return CopyAsset(WormholeAddress(name));
}

Ref<Node> MapManager::CopyAsset(const std::string& address) {
    const Ref<Node> original = LoadMapAsset<Node>(this, address);
    return original ? Clone(original) : nullptr;
}

void MapManager::ActiveFalseEtc() {
    _activeMapParent->ActiveFalseEtc();
}

void MapManager::OpenNextStageWormhole(int count) {
    const Vector3 middle{0, JustAboveFloor, TopRowZ()};
    if (count == 1) {
        PlaceWormhole(middle);
    } else {
        // Any count other than 1 opens two, at x -2.5 and 2.5.
        PlaceWormhole(middle.WithX(-TwinWormholeX));
        PlaceWormhole(middle.WithX(TwinWormholeX));
    }
    PlayWormholeSound();
}

void MapManager::OpenFinalStageWormhole(Ref<PlayerUnit> playerUnit) {
    const Vector3 player = playerUnit->GetNode()->Position();
    const Vector3 ahead{player.x, JustAboveFloor, std::min(player.z + FinalWormholeDistance, TopRowZ())};
    // The top row caps z twice: first for the target of the cast, then for its result, because a
    // unit that touches an obstacle yields its own z plus its radius, which may lie beyond the
    // row.
    PlaceWormhole(ahead.WithZ(std::min(ReachableZ(*playerUnit, ahead), TopRowZ())));
    PlayWormholeSound();
}

void MapManager::PlaceWormhole(Vector3 position) {
    // The container is the one that `ActiveFalseEtc` hides, so wormholes have to go in there.
    PlaceAsset(WormholeAddress("Wormhole_0001"), _activeMapParent->EtcObjectParent, position);
}

std::vector<Ref<Node>> MapManager::GetSpawnerGroupList(int group, int stageNumber, int waveNumber, int waveId) const {
    return _activeMapParent->GetSpawnerGroupList(group, stageNumber, waveNumber, waveId);
}

Vector3 MapManager::PlayerSpawnPosition() const {
    // Measured from the bottom edge: with a depth of 20, z is 2.5 - 10 = -7.5.
    return {0, JustAboveFloor, PlayerStartFromBottom - _mapSize.y / 2};
}

Vector3 MapManager::DefaultNpcPosition() const {
    return {0, JustAboveFloor, TopRowZ() - MapDataConst::NpcSpawnOffsetChip * MapDataConst::FieldChipSize};
}

float MapManager::TopRowZ() const {
    // The empty index is column 0, row 0, and row 0 is the top one. Its z does not depend on the
    // column.
    return ConvertToPosition({}).z;
}

Vector3 MapManager::ConvertToPosition(Vector2Int index) const {
    return CellGrid::CenterOf(index, _mapSize.XY());
}

bool MapManager::CheckInsideMap(Vector3 position) const {
    // Height is ignored. With a width of 10, an x of 4.99 is inside and 5 is not.
    return std::abs(position.x) < _mapSize.x / 2 && std::abs(position.z) < _mapSize.y / 2;
}

Vector3 MapManager::ConvertInsideMap(Vector3 position, float radius) const {
    // Each axis is clamped on its own, so a circle over a corner moves along both. Height stays.
    return {ClampInside(position.x, radius, _mapSize.x), position.y, ClampInside(position.z, radius, _mapSize.y)};
}

Ref<TippedSawTable> MapManager::FindTippedSawTable(Vector2Int index) const {
    const auto& tables = _obstacleData->TippedSawTableList;
    // Compares whole cells, column and row. The first match wins.
    const auto found = std::ranges::find(tables, index, &TippedSawTable::Index);
    return found == tables.end() ? nullptr : *found;
}

} // namespace Quor
