#pragma once

namespace Quor {

/// The tables of the battle's pools.
enum class PoolType {
    BulletTemplate,
    BulletModel,
    Enemy,
    Npc,
    Ui,
    DropItem,
    MuzzleEffectModel,
    BuffEffect,
    CommonEffect,
    PhantomTemplates,
    Ougi,
    Familiar,
    Max,
};

/// Where a rented object waits. What is temporary goes back to its pool when the stage ends.
enum class CacheArea { Temporary, Permanent };

/// A component on the root of a pooled object that tears the object down itself, and normally deactivates it.
class IDisposableBattlePoolObject {
public:
    /// Also called on a preloaded object that was never used.
    virtual void Dispose() = 0;

protected:
    ~IDisposableBattlePoolObject() = default;
};

} // namespace Quor
