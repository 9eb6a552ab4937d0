#pragma once

#include "server/rules/player/player.h"

namespace Quor::LocalServer {

/// How the client says that a battle ended.
struct BattleEnd {
    int StageNumber = 0;
    Models::BattleLog Log;
    bool IsRetreat = false;
};

/// Judges a running battle, pays what it earned and writes the outcome into it.
void SettleBattle(Player& player, Battle& battle, const BattleEnd& end);

} // namespace Quor::LocalServer
