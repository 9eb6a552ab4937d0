#pragma once

#include <string>

/// The texts that several screens of agents put together.
namespace Quor::AgentTexts {

/// What a running event gives the agent. Empty when there is nothing to tell.
std::string ChapterBuff(int veyraId);

} // namespace Quor::AgentTexts
