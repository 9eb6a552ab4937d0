#pragma once

#include "protocol/schema/fwd.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Quor::ChapterExtensions {

/// The number and the name, as in "1.Meadow".
std::string GetChapterName(const MasterData::Chapter& chapter);
/// The price after campaigns, in red when the player cannot pay it.
std::string GetRequireApText(const MasterData::Chapter& chapter);
int GetStageCount(const MasterData::Chapter& chapter);
bool IsClear(const MasterData::Chapter& chapter);
/// Whether a chapter that must be won first has not been.
bool IsLock(const MasterData::Chapter& chapter);
/// Whether the story chapter, or the event chapter, `otherId` still locks this one.
bool CheckLock(const MasterData::Chapter& chapter, std::int64_t otherId);
bool CheckEventIdLock(const MasterData::Chapter& chapter, std::int64_t otherId);

} // namespace Quor::ChapterExtensions

namespace Quor::StagesExtensions {

int GetFloorGroupId(const MasterData::Stages& master, int chapterId, int stageNumber);

} // namespace Quor::StagesExtensions

namespace Quor::FloorGroupsExtensions {

std::vector<int> GetFloorId(const MasterData::FloorGroups& master, int floorGroupId);

} // namespace Quor::FloorGroupsExtensions

namespace Quor::VeyraExtensions {

std::string GetName(const MasterData::Veyra& veyra);
std::string GetProfile(const MasterData::Veyra& veyra);

} // namespace Quor::VeyraExtensions
