/*
 * Creates the pools for the two kinds of bar and hands out bars already set up for their targets.
 * MakePool has to run first, since it also finds the camera that both setup methods pass on.
 * Rented bars become children of this node, and no list of them is kept here.
 */
#include "battle/units/gauges/hp_gauge_manager.h"

#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/gauges/hp_gauge.h"
#include "engine/render/world/camera.h"

namespace Quor {
namespace {

constexpr int EnemyGaugePreloadCount = 48;

} // namespace

REGISTER_COMPONENT(HpGaugeManager);

void HpGaugeManager::MakePool() {
    _mainCamera = Camera::Main();
    const Ref<BattlePoolManager> pools = BattlePoolManager::Instance();
    pools->CreatePool(PoolType::Ui, _playerGaugePrefab);
    pools->CreatePool(PoolType::Ui, _enemyGaugePrefab);
    pools->PreloadAsync(PoolType::Ui, _enemyGaugePrefab->Name, EnemyGaugePreloadCount);
}

// The gauge type must pick a prefab that carries an HpGauge, because the component is used at
// once.
Ref<HpGauge> HpGaugeManager::SetupHpGauge(Ref<AIUnitBase> unit, GaugeType gaugeType, int hpMax, bool isElite) {
    const auto gauge = Rent(gaugeType)->GetComponent<HpGauge>();
    gauge->Setup(_mainCamera, unit, hpMax, isElite);
    return gauge;
}

Ref<PlayerHpGauge> HpGaugeManager::SetupPlayerHpGauge(Ref<Node> targetObject, GaugeType gaugeType, int hpMax) {
    const auto gauge = Rent(gaugeType)->GetComponent<PlayerHpGauge>();
    gauge->Setup(_mainCamera, targetObject, hpMax);
    return gauge;
}

Ref<Node> HpGaugeManager::Rent(GaugeType gaugeType) {
    const Ref<Node> prefab = gaugeType == GaugeType::Player ? _playerGaugePrefab : _enemyGaugePrefab;
    const Ref<Node> gauge = BattlePoolManager::Instance()->Rent(PoolType::Ui, prefab->Name, GetNode());
    // Restores the prefab's own scale, which reparenting or earlier use may have changed.
    gauge->SetLocalScale(prefab->LocalScale());
    return gauge;
}

} // namespace Quor
