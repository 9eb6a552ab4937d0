/*
 * Creates a pool in the battle's pool manager for each configured bullet model, and asks for an
 * asynchronous preload only where the preload count is above zero.
 */
#include "battle/units/attacks/bullet_manager.h"

#include "battle/flow/pools/battle_pool_manager.h"

namespace Quor {

REGISTER_COMPONENT(BulletManager);

void BulletManager::MakePool() {
    const Ref<BattlePoolManager> pools = BattlePoolManager::Instance();
    for (const PrefabEntity& model : _bulletModels) {
        pools->CreatePool(PoolType::BulletModel, model.Prefab);
        if (model.PreloadCount > 0) {
            pools->PreloadAsync(PoolType::BulletModel, model.Prefab->Name, model.PreloadCount);
        }
    }
}

} // namespace Quor
