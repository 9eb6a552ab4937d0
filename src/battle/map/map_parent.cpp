/*
 * Keeps the spawn points of one map in groups and hands out a group on request. `Initialize` reads
 * them from the children of the spawner container, so it has to run after the points are placed
 * and before a group is asked for. `DestroySpawner` empties both the nodes and the lists.
 */
#include "battle/map/map_parent.h"

#include "app/tutorial_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/map/map_data_const.h"
#include "framework/extensions/transform_extensions.h"

namespace Quor {

REGISTER_COMPONENT(MapParent);

void MapParent::Initialize() {
    _spawnerGroups.clear();
    for (int index = 0; index < SpawnerObjectParent->ChildCount(); ++index) {
        const std::vector<Ref<Node>> points = TransformExtension::GetChildren(SpawnerObjectParent->Child(index));
        for (const Ref<Node>& point : points) {
            point->SetActive(false);
        }
        if (index == MapDataConst::NpcSpawnerGroup) {
            _npcSpawnerGroup = points;
        } else if (!points.empty()) {
            // Skipping empty groups closes the gaps: if children 1 and 3 have no points, position
            // 1 holds the points of child 2. A draw thus cannot hit an empty group.
            _spawnerGroups.push_back(points);
        }
    }
}

std::vector<Ref<Node>> MapParent::GetSpawnerGroupList(int group, int stageNumber, int waveNumber, int waveId) const {
    const int groupCount = static_cast<int>(_spawnerGroups.size());
    // Without other groups, any number yields the field characters' points, which may be none.
    if (group == MapDataConst::NpcSpawnerGroup || groupCount == 0) {
        return _npcSpawnerGroup;
    }
    // The tutorial takes the group by its position, without a draw.
    if (TutorialManager::Instance()->IsPlayTutorial() && group < groupCount) {
        return _spawnerGroups.at(group);
    }
    LotteryRandom& lottery = BattleManager::Instance()->SeedLottery;
    lottery.SetChildSeed({group, stageNumber, waveNumber, waveId});
    const int drawn = lottery.Range(0, groupCount);
    // The lottery is shared, so the child seed is taken off again before others draw from it.
    lottery.ResetChildSeed();
    return _spawnerGroups.at(drawn);
}

void MapParent::ActiveFalseEtc() {
    for (const Ref<Node>& child : TransformExtension::GetChildren(EtcObjectParent)) {
        child->SetActive(false);
    }
}

void MapParent::DestroySpawner() {
    for (const Ref<Node> group : SpawnerObjectParent->Children()) {
        // Only the points go. The group nodes stay, and the lists are cleared so as not to refer
        // to removed points.
        TransformExtension::RemoveChildren(group);
    }
    _spawnerGroups.clear();
    _npcSpawnerGroup.clear();
}

} // namespace Quor
