#pragma once

#include <optional>
#include <string>

namespace Quor {

class StageWavesDataStore;

/// What keeps the server's plan from being played through in this chapter, if anything does.
std::optional<std::string> FindPlanFault(const StageWavesDataStore& plan, int chapterId);

} // namespace Quor
