#pragma once

#include "battle/flow/pools/pool_types.h"
#include "framework/core/singleton.h"

#include <array>
#include <functional>

namespace Quor {

class BattlePoolPreloader;
class BattlePoolTable;
class BuffEffectPlayer;
class Particles;
class StageWavesDataStore;
class UnitBase;

namespace Kestrel {
template <class Value>
class LoadHandle;
}

/// Starts loading the template of a name.
using PoolLoadFunc = std::function<Kestrel::LoadHandle<Ref<Node>>(const std::string& name)>;

/// How a buff's effect is shown.
struct BuffEffectOptions {
    /// Called once the effect is placed, with its particles and its root.
    std::function<void(Ref<Particles>, Ref<Node>)> PostProc;
    /// Plays once and then goes back to its pool.
    bool IsDisableLoop = false;
    bool IsRelativePositionY = true;
    bool IsFollow = false;
    /// Shown even right after the same effect in the same place.
    bool IsRevival = false;
};

/// Lends out everything that comes and goes during a battle. A pool goes by the name that it was loaded
/// under, or else by that of its template. What is rented comes inactive: the renter places it, sets it up and
/// activates it.
class BattlePoolManager final : public SingletonComponent<BattlePoolManager> {
public:
    using PoolType = Quor::PoolType;

    Ref<BattlePoolTable> GetPoolTable(PoolType type);
    void RegisterLoadFunc(PoolType type, PoolLoadFunc loadFunc);

    void CreatePool(PoolType type, Ref<Node> original);
    /// Makes the pool of that name through the type's load function, unless it exists.
    Task<> LoadObject(PoolType type, std::string name);
    /// Loads the pool and fills it, a few objects a frame.
    Task<> PreloadAsync(PoolType type, std::string name, int count);
    bool IsPoolAlready(PoolType type, std::string_view name);
    Ref<Node> GetTemplate(PoolType type, std::string_view name);

    /// Empty when there is no such pool.
    Ref<Node> Rent(PoolType type, std::string_view name, CacheArea area = CacheArea::Temporary);
    Ref<Node> Rent(PoolType type, std::string_view name, Ref<Node> parent);
    /// Loads the pool first, if need be.
    Task<Ref<Node>> RentAsync(PoolType type, std::string name, CacheArea area = CacheArea::Temporary);
    Task<Ref<Node>> RentAsync(PoolType type, std::string name, Ref<Node> parent);

    /// These give the object's `T`, which is added if it has none. `place` is an area or a parent.
    template <class T, class Place = CacheArea>
    Ref<T> Rent(PoolType type, std::string_view name, Place place = CacheArea::Temporary) {
        return ComponentOf<T>(Rent(type, name, place));
    }
    template <class T, class Place = CacheArea>
    Task<Ref<T>> RentAsync(PoolType type, std::string name, Place place = CacheArea::Temporary) {
        co_return ComponentOf<T>(co_await RentAsync(type, std::move(name), place));
    }

    /// False when no pool takes it. Returning it twice does no harm.
    bool Return(PoolType type, Ref<Node> object);
    /// Takes back everything in the temporary areas.
    void ReturnTemporay();

    void Clear();
    void Clear(PoolType type);
    void Clear(PoolType type, std::string_view name);

    /// Its children are the enemies that are out.
    Ref<Node> GetEnemyTemporaryPool();

    void StartPreloadIngame(int chapterId, Owned<StageWavesDataStore> stageWavesDataStore);
    Task<> PreloadStage(int stageNumber);

    /// `unit` may be empty. Repeats in one place are dropped, and the oldest of too many makes way.
    Task<> PlayBuffEffect(std::string templateName, Ref<Node> target, Ref<UnitBase> unit,
                          BuffEffectOptions options = {});
    /// Forgets a looping effect that the caller returns to the pool itself.
    void RemoveRingBuffEffectList(const std::string& templateName, Ref<Node> effectObj);

private:
    void OnCreate() override;
    void LateUpdate() override;

    template <class T>
    static Ref<T> ComponentOf(Ref<Node> object) {
        if (!object) {
            return nullptr;
        }
        if constexpr (std::is_abstract_v<T>) {
            return object->GetComponent<T>();
        } else {
            return object->GetOrAddComponent<T>();
        }
    }

    std::array<Ref<BattlePoolTable>, static_cast<int>(PoolType::Max)> _typedTables;
    Owned<BattlePoolPreloader> _preloader;
    Owned<BuffEffectPlayer> _buffEffects;
};

} // namespace Quor
