/*
 * Builds the effect pools and plays pooled effects that find their own way back. MakePool has to
 * run before ShowEffect, which rents by name from the common pool and leaves the rest to PlayOnce.
 * The boss warning is not pooled: it is one node, switched on here and off again by its own finish
 * callback.
 */
#include "battle/flow/effects/effect_manager.h"

#include "battle/flow/effects/effect_object.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "framework/components/animator_finish_callback.h"

namespace Quor {

namespace {

constexpr float EffectHeight = 0.5F;
/// How long after a hit effect the same object shows no other.
constexpr double HitIntervalSeconds = 0.26;

void MakePools(PoolType type, const std::vector<PrefabEntity>& effects) {
    const Ref<BattlePoolManager> pools = BattlePoolManager::Instance();
    for (const PrefabEntity& effect : effects) {
        pools->CreatePool(type, effect.Prefab);
        pools->PreloadAsync(type, effect.Prefab->Name, effect.PreloadCount);
    }
}

} // namespace

REGISTER_COMPONENT(EffectManager);

// Buff effects get a pool type of their own, so ShowEffect, which rents only common effects, does
// not find them.
void EffectManager::MakePool() {
    MakePools(PoolType::CommonEffect, _effects);
    MakePools(PoolType::BuffEffect, _buffEffects);
}

void EffectManager::BattleStartInitialize() {
    _bossWarningEffect->OnFinishCallback().Subscribe(this, [this] { _bossWarningEffect->GetNode()->SetActive(false); });
}

void EffectManager::ShowEffect(std::string_view name, Vector3 position, int objectId) {
    ShowEffect(name, position, Vector3::One, objectId);
}

void EffectManager::ShowEffect(std::string_view name, Vector3 position, Vector3 scale, int objectId) {
    // Only the enemy-hit effect with a nonzero object id is held back. Id 0 stands for no object
    // and is never limited.
    if (objectId != 0 && name == EnemyHitEffectName && !TryStartHitInterval(objectId)) {
        return;
    }
    if (const auto effect = BattlePoolManager::Instance()->Rent<EffectObject>(PoolType::CommonEffect, name)) {
        PlayOnce(effect, position, scale);
    }
}

Vector3 EffectManager::GetEffectPos(Vector3 target) {
    return target.WithY(EffectHeight);
}

void EffectManager::StartBossWarningEffect() {
    _bossWarningEffect->GetNode()->SetActive(true);
}

// A refused hit does not renew the time. With hits at 1.00, 1.20 and 1.30 seconds, the second is
// dropped, and the third plays because 0.30 seconds have passed since the first.
bool EffectManager::TryStartHitInterval(int objectId) {
    const auto lastHit = _lastHitTimes.find(objectId);
    if (lastHit != _lastHitTimes.end() && Time::Now() - lastHit->second < HitIntervalSeconds) {
        return false;
    }
    _lastHitTimes[objectId] = Time::Now();
    return true;
}

// ShowEffect does not wait for this. The object goes back only after Play has finished, so it
// cannot be rented again while it is still in use.
Task<> EffectManager::PlayOnce(Ref<EffectObject> effect, Vector3 position, Vector3 scale) {
    co_await effect->Play(position, scale);
    BattlePoolManager::Instance()->Return(PoolType::CommonEffect, effect->GetNode());
}

} // namespace Quor
