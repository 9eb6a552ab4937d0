/*
 * Answers questions about chapters, stages, floors, walls, waves, NPCs and roulettes. `FindStage`
 * searches by chapter and stage number, both for `GetStageByStageNumber`, which remembers its
 * answers, and for `StagesExtensions::GetFloorGroupId`, which searches the table it is handed.
 * Chapter-wide answers, such as the highest stage and the affinities, are built by walking
 * `GetStages`. A wall is drawn at random, so repeated calls can differ.
 */
#include "masterdata/queries/stages.h"

#include "base/text.h"
#include "engine/loop/random.h"
#include "masterdata/queries/memo.h"
#include "masterdata/queries/tables.h"
#include "protocol/local_app_const.h"
#include "protocol/master_const.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/floor_groups.h"
#include "protocol/schema/floors.h"
#include "protocol/schema/npcs.h"
#include "protocol/schema/roulettes.h"
#include "protocol/schema/stages.h"
#include "protocol/schema/wall_groups.h"
#include "protocol/schema/walls.h"
#include "protocol/schema/waves.h"

#include <algorithm>

namespace Quor::MasterUtility {

using namespace MasterData;

namespace {

using Affinity = std::pair<LocalAppConst::AttributeType, bool>;

// The table is a parameter so that `GetFloorGroupId` can pass the one its caller brings.
Stage FindStage(const Stages& stages, int chapterId, int stageNumber) {
    return stages.First(
        [&](const Stage& stage) { return stage.ChapterId() == chapterId && stage.StageNumber() == stageNumber; });
}

/// A piece that is not a number counts as the neutral element.
void AddAffinities(std::vector<Affinity>& affinities, const std::string& list, bool isWeak) {
    // An empty column adds no elements. Going on could turn an empty piece into element 0.
    if (list.empty()) {
        return;
    }
    for (const std::string& piece : Split(list, ';')) {
        const Affinity affinity(static_cast<LocalAppConst::AttributeType>(TryParseInt(piece).value_or(0)), isWeak);
        // The flag is part of the comparison, so an element can be listed once as weak and once as
        // resisted.
        if (std::ranges::count(affinities, affinity) == 0) {
            affinities.push_back(affinity);
        }
    }
}

} // namespace

Chapter GetChapter(int id) {
    return GetTable<Chapters>().Find(id);
}

Stage GetStageByStageNumber(int chapterId, int stageNumber) {
    static Memo<std::pair<int, int>, Stage> memo;
    // Misses are remembered too: a stage that was not found stays empty until `ClearCache`.
    return memo.Get(std::pair(chapterId, stageNumber),
                    [&] { return FindStage(GetTable<Stages>(), chapterId, stageNumber); });
}

std::vector<Stage> GetStages(int chapterId) {
    return GetTable<Stages>().Where(&Stage::ChapterId, chapterId);
}

int GetMaxStage(int chapterId) {
    // Stays 0 for a chapter without stages. With stages 1, 2 and 5 the result is 5, while
    // `GetStageCount` gives 3.
    int highest = 0;
    for (const Stage& stage : GetStages(chapterId)) {
        highest = std::max(highest, stage.StageNumber());
    }
    return highest;
}

std::vector<Affinity> GetStageAttributeFromChapter(int chapterId) {
    std::vector<Affinity> affinities;
    for (const Stage& stage : GetStages(chapterId)) {
        AddAffinities(affinities, stage.HyperWeakAttribute(), true);
        AddAffinities(affinities, stage.WeakAttribute(), true);
        AddAffinities(affinities, stage.HyperResistAttribute(), false);
        AddAffinities(affinities, stage.ResistAttribute(), false);
    }
    // Each stage adds weak, then resisted elements. This moves the weak ones forward and keeps the
    // order inside both halves: (2, true), (1, false), (4, true) becomes (2, true), (4, true), (1,
    // false).
    std::ranges::stable_partition(affinities, &Affinity::second);
    return affinities;
}

Floor GetFloor(int id) {
    return GetTable<Floors>().Find(id);
}

Wall GetWall(int floorId, MasterConst::MapWallAttribute attribute) {
    const Floor floor = GetFloor(floorId);
    if (!floor.IsValid()) {
        return {};
    }
    std::vector<Wall> candidates;
    for (const WallGroup& member : GetTable<WallGroups>().Where(&WallGroup::GroupId, floor.WallGroupId())) {
        const Wall wall = GetTable<Walls>().Find(member.WallId());
        // A member whose wall row is missing is skipped, so it cannot be drawn as an empty wall.
        if (wall.IsValid() && wall.Attribute() == attribute) {
            candidates.push_back(wall);
        }
    }
    // `Range` has to leave out its upper bound, as 3 candidates have indices 0 to 2 and `at`
    // throws on 3.
    return candidates.empty() ? Wall() : candidates.at(Random::Range(0, static_cast<int>(candidates.size())));
}

Wave GetWave(int id) {
    return GetTable<Waves>().Find(id);
}

WaveMode GetWaveMode(const Wave& wave) {
    // Every mode other than `NPC` is treated as `Enemy`.
    return wave.Mode() == WaveMode::NPC ? WaveMode::NPC : WaveMode::Enemy;
}

Npc GetNpc(int id) {
    return GetTable<Npcs>().Find(id);
}

Npc GetNpcByStageNumber(int chapterId, int stageNumber) {
    const Stage stage = GetStageByStageNumber(chapterId, stageNumber);
    return stage.IsValid() ? GetNpc(stage.NpcId()) : Npc();
}

Roulette GetRoulette(int id) {
    return GetTable<Roulettes>().Find(id);
}

std::vector<Roulette> GetRouletteList(int groupId) {
    return GetTable<Roulettes>().Where(&Roulette::GroupId, groupId);
}

} // namespace Quor::MasterUtility

namespace Quor {

int ChapterExtensions::GetStageCount(const MasterData::Chapter& chapter) {
    return static_cast<int>(MasterUtility::GetStages(chapter.Id()).size());
}

int StagesExtensions::GetFloorGroupId(const MasterData::Stages& master, int chapterId, int stageNumber) {
    return MasterUtility::FindStage(master, chapterId, stageNumber).FloorGroupId();
}

std::vector<int> FloorGroupsExtensions::GetFloorId(const MasterData::FloorGroups& master, int floorGroupId) {
    std::vector<int> floorIds;
    for (const MasterData::FloorGroup& member : master.Where(&MasterData::FloorGroup::GroupId, floorGroupId)) {
        // Ids are copied as listed, so a floor named twice in the group appears twice.
        floorIds.push_back(member.FloorId());
    }
    return floorIds;
}

} // namespace Quor
