#pragma once

#include "protocol/schema/fwd.h"

#include <utility>
#include <vector>

namespace Quor::LocalAppConst {
enum class AttributeType;
}

namespace Quor::MasterConst {
enum class MapWallAttribute;
enum class WaveMode;
} // namespace Quor::MasterConst

namespace Quor::MasterUtility {

using MasterConst::WaveMode;

MasterData::Chapter GetChapter(int id);
MasterData::Stage GetStageByStageNumber(int chapterId, int stageNumber);
std::vector<MasterData::Stage> GetStages(int chapterId);
int GetMaxStage(int chapterId);
/// The elements of the chapter's stages: first those they are weak to (true), then those they resist.
std::vector<std::pair<LocalAppConst::AttributeType, bool>> GetStageAttributeFromChapter(int chapterId);
MasterData::Floor GetFloor(int id);
/// One of the floor's walls for that side, at random.
MasterData::Wall GetWall(int floorId, MasterConst::MapWallAttribute attribute);
MasterData::Wave GetWave(int id);
WaveMode GetWaveMode(const MasterData::Wave& wave);
MasterData::Npc GetNpc(int id);
MasterData::Npc GetNpcByStageNumber(int chapterId, int stageNumber);
MasterData::Roulette GetRoulette(int id);
std::vector<MasterData::Roulette> GetRouletteList(int groupId);

} // namespace Quor::MasterUtility

namespace Quor::ChapterExtensions {

int GetStageCount(const MasterData::Chapter& chapter);

}

namespace Quor::StagesExtensions {

int GetFloorGroupId(const MasterData::Stages& master, int chapterId, int stageNumber);

}

namespace Quor::FloorGroupsExtensions {

std::vector<int> GetFloorId(const MasterData::FloorGroups& master, int floorGroupId);

}
