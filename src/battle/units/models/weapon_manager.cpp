/*
 * Registers the phantom line prefab with the battle pools, under the pool type for phantom
 * templates.
 */
#include "battle/units/models/weapon_manager.h"

#include "battle/flow/pools/battle_pool_manager.h"

namespace Quor {

REGISTER_COMPONENT(WeaponManager);

void WeaponManager::MakePool() {
    BattlePoolManager::Instance()->CreatePool(PoolType::PhantomTemplates, _phantomLinePrefab);
}

} // namespace Quor
