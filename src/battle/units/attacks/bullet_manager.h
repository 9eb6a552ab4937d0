#pragma once

#include "framework/core/prefab_entity.h"
#include "framework/core/singleton.h"

namespace Quor {

/// Pools the bullet models that every battle needs.
class BulletManager final : public SingletonComponent<BulletManager> {
public:
    void MakePool();

private:
    std::vector<PrefabEntity> _bulletModels;
    FIELDS(_bulletModels)
};

} // namespace Quor
