#pragma once

#include "engine/scene/component.h"

namespace Quor {

/// The frame of one map: a container for each kind of piece, and the groups of spawn points.
class MapParent final : public Component {
public:
    /// Sorts the spawn points into groups, once they stand.
    void Initialize();
    /// The points of the field characters for their group. Otherwise the four numbers only key a seeded draw.
    std::vector<Ref<Node>> GetSpawnerGroupList(int group, int stageNumber, int waveNumber, int waveId) const;
    void ActiveFalseEtc();
    void DestroySpawner();

    Ref<Node> WallObjectParent;
    Ref<Node> FloorObjectParent;
    Ref<Node> SpecialFloorObjectParent;
    Ref<Node> ObstacleObjectParent;
    Ref<Node> SpawnerObjectParent;
    Ref<Node> EtcObjectParent;

private:
    FIELDS(WallObjectParent, FloorObjectParent, SpecialFloorObjectParent, ObstacleObjectParent, SpawnerObjectParent,
           EtcObjectParent)

    /// Only the groups that have points.
    std::vector<std::vector<Ref<Node>>> _spawnerGroups;
    std::vector<Ref<Node>> _npcSpawnerGroup;
};

} // namespace Quor
