#pragma once

#include <string>

/// The texts that several screens of agents and abilities put together.
namespace Quor::AgentTexts {

std::string RedIf(bool isShort, std::string text);

/// What a running event gives the agent. Empty when there is nothing to tell.
std::string ChapterBuff(int veyraId);

} // namespace Quor::AgentTexts
