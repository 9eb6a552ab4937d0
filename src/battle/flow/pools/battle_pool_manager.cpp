/*
 * Passes each pool request on to the table of its PoolType, which is made on first use below the
 * manager's node. Tables find their pools by name, load templates through a registered function
 * and own the areas where rented objects stand. Buff effects and stage preloading go to two
 * helpers that rent and fill pools through this class again. StartPreloadIngame has to come before
 * PreloadStage, because it makes the preloader.
 */
#include "battle/flow/pools/battle_pool_manager.h"

#include "base/enum_names.h"
#include "battle/flow/pools/battle_pool_preloader.h"
#include "battle/flow/pools/battle_pool_table.h"
#include "battle/flow/pools/buff_effect_player.h"
#include "persistence/stores/progress_stores.h"

namespace Quor {

REGISTER_COMPONENT(BattlePoolManager);

void BattlePoolManager::OnCreate() {
    SingletonComponent::OnCreate();
    _buffEffects = New<BuffEffectPlayer>(this);
}

void BattlePoolManager::LateUpdate() {
    // Finished one-shot effects go back to their pool through this call; without it they would
    // stay rented until newer ones push them out.
    _buffEffects->EndFrame();
}

// Even a query such as IsPoolAlready makes the table if it is missing. A type from PoolType::Max
// up makes at() throw.
Ref<BattlePoolTable> BattlePoolManager::GetPoolTable(PoolType type) {
    Ref<BattlePoolTable>& table = _typedTables.at(static_cast<std::size_t>(type));
    if (!table) {
        table = BattlePoolTable::Create(GetNode(), std::string(EnumName(type)));
    }
    return table;
}

void BattlePoolManager::RegisterLoadFunc(PoolType type, PoolLoadFunc loadFunc) {
    GetPoolTable(type)->RegisterLoadFunc(std::move(loadFunc));
}

void BattlePoolManager::CreatePool(PoolType type, Ref<Node> original) {
    GetPoolTable(type)->CreatePool(original);
}

Task<> BattlePoolManager::LoadObject(PoolType type, std::string name) {
    return GetPoolTable(type)->CreatePool(std::move(name));
}

Task<> BattlePoolManager::PreloadAsync(PoolType type, std::string name, int count) {
    return GetPoolTable(type)->PreloadAsync(std::move(name), count);
}

bool BattlePoolManager::IsPoolAlready(PoolType type, std::string_view name) {
    return GetPoolTable(type)->IsReady(name);
}

Ref<Node> BattlePoolManager::GetTemplate(PoolType type, std::string_view name) {
    return GetPoolTable(type)->GetTemplate(name);
}

Ref<Node> BattlePoolManager::Rent(PoolType type, std::string_view name, CacheArea area) {
    return Rent(type, name, GetPoolTable(type)->Area(area));
}

Ref<Node> BattlePoolManager::Rent(PoolType type, std::string_view name, Ref<Node> parent) {
    return GetPoolTable(type)->Rent(name, parent);
}

Task<Ref<Node>> BattlePoolManager::RentAsync(PoolType type, std::string name, CacheArea area) {
    return RentAsync(type, std::move(name), GetPoolTable(type)->Area(area));
}

Task<Ref<Node>> BattlePoolManager::RentAsync(PoolType type, std::string name, Ref<Node> parent) {
    if (!IsPoolAlready(type, name)) {
        co_await LoadObject(type, name);
    }
    // Loading may have left no pool, for example when the type has no load function; the result is
    // then empty.
    co_return Rent(type, name, parent);
}

bool BattlePoolManager::Return(PoolType type, Ref<Node> object) {
    return GetPoolTable(type)->Return(object);
}

void BattlePoolManager::ReturnTemporay() {
    for (const Ref<BattlePoolTable>& table : _typedTables) {
        // A type that was never asked for has no table yet.
        if (table) {
            table->ReturnTemporay();
        }
    }
}

void BattlePoolManager::Clear() {
    // The member array is emptied before the first table is cleared, so a later request makes a
    // new table.
    for (const Ref<BattlePoolTable>& table : std::exchange(_typedTables, {})) {
        if (table) {
            table->Clear();
        }
    }
}

// Keeps the table itself, and with it the load function and both areas.
void BattlePoolManager::Clear(PoolType type) {
    GetPoolTable(type)->Clear();
}

void BattlePoolManager::Clear(PoolType type, std::string_view name) {
    GetPoolTable(type)->Clear(name);
}

Ref<Node> BattlePoolManager::GetEnemyTemporaryPool() {
    return GetPoolTable(PoolType::Enemy)->Area(CacheArea::Temporary);
}

void BattlePoolManager::StartPreloadIngame(int chapterId, Owned<StageWavesDataStore> stageWavesDataStore) {
    _preloader = New<BattlePoolPreloader>(this, chapterId, std::move(stageWavesDataStore));
    // The task is not awaited here; PreloadStage waits for the party's pools by itself.
    _preloader->PreloadInGame();
}

Task<> BattlePoolManager::PreloadStage(int stageNumber) {
    return _preloader->PreloadStage(stageNumber);
}

Task<> BattlePoolManager::PlayBuffEffect(std::string templateName, Ref<Node> target, Ref<UnitBase> unit,
                                         BuffEffectOptions options) {
    return _buffEffects->Play(std::move(templateName), target, unit, std::move(options));
}

void BattlePoolManager::RemoveRingBuffEffectList(const std::string& templateName, Ref<Node> effectObj) {
    _buffEffects->Forget(templateName, effectObj);
}

} // namespace Quor
