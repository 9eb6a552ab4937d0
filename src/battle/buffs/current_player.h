#pragma once

#include "battle/units/player.h"
#include "battle/units/player_manager.h"

namespace Quor {

/// Empty outside a battle, and before its party is made.
inline Ref<Player> CurrentPlayer() {
    const Ref<PlayerManager> manager = PlayerManager::Instance();
    return manager ? manager->GetPlayer() : nullptr;
}

} // namespace Quor
