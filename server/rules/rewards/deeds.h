#pragma once

#include "protocol/local_app_const.h"

#include <cstdint>

namespace Quor::LocalServer {

class Player;

/// Those that are counted as they happen begin with `LogIn`. A mission with a `TargetValueB` counts only the deeds of
/// that subject.
using Deed = LocalAppConst::AchievementTargetType;

/// Advances every running mission that asks for it.
void CountDeed(Player& player, Deed deed, std::int64_t times = 1, int subject = 0);

} // namespace Quor::LocalServer
