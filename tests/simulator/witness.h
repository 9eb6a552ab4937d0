#pragma once

#include <string>
#include <vector>

/// Watches every frame for what a player should never see, whatever goes wrong around the game.
namespace Quor::Witness {

void Report(std::string fault);

/// Whether the news were opened before the scene that is open now.
bool HasReadNewsBefore();

/// What it has seen since the last call, and every logged error that the weather does not explain.
std::vector<std::string> TakeFaults();

} // namespace Quor::Witness
