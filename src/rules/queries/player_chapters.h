#pragma once

#include "protocol/schema/fwd.h"

#include <cstdint>
#include <string>

namespace Quor::ChapterExtensions {

/// The price after campaigns, in red when the player cannot pay it.
std::string GetRequireApText(const MasterData::Chapter& chapter);
bool IsClear(const MasterData::Chapter& chapter);
/// Whether a chapter that must be won first has not been.
bool IsLock(const MasterData::Chapter& chapter);
/// Whether the story chapter, or the event chapter, `otherId` still locks this one.
bool CheckLock(const MasterData::Chapter& chapter, std::int64_t otherId);
bool CheckEventIdLock(const MasterData::Chapter& chapter, std::int64_t otherId);

} // namespace Quor::ChapterExtensions
