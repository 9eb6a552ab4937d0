/*
 * Shows damage, recovery and maximum HP changes as popups rented from the Ui pools. MakePool
 * creates those pools, so it comes before the View methods, which rent by the name of the original
 * node. Only damage numbers are counted against a limit.
 */
#include "battle/bullets/damage/damage_manager.h"

#include "battle/bullets/damage/damage_popups.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "engine/render/world/camera.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(DamageManager);

namespace {

template <class Popup>
Ref<Popup> RentPopup(Ref<Node> original, Ref<Node> parent) {
    // A rented node may still carry a scale from earlier use or from its change of parent, so it
    // is reset before the popup plays.
    const Ref<Node> popup = BattlePoolManager::Instance()->Rent(PoolType::Ui, original->Name, parent);
    popup->SetLocalScale(Vector3::One);
    return popup->GetComponent<Popup>();
}

} // namespace

void DamageManager::MakePool() {
    const auto pools = BattlePoolManager::Instance();
    for (const Ref<Node>& original :
         {_damagePrefab, _playerDamagePrefab, _recoveryPrefab, _maxHpUpPrefab, _maxHpDownPrefab}) {
        pools->CreatePool(PoolType::Ui, original);
    }
    pools->PreloadAsync(PoolType::Ui, _damagePrefab->Name, ViewDamageMax);
}

void DamageManager::ViewDamage(Vector3 targetWorldPosition, int damageValue, bool isCritical,
                               LocalAppConst::WeakSystemType weakSystemType, bool isAvoidance, bool isPlayer) {
    if (_shownDamageCount > ViewDamageMax) {
        return;
    }
    // The popup may close after this manager is gone, so the callback tests its Ref before it
    // lowers the count.
    const auto onClosed = [manager = Ref<DamageManager>(this)] {
        if (manager) {
            --manager->_shownDamageCount;
        }
    };
    const DamageNumber number{damageValue, isCritical, weakSystemType, isAvoidance, isPlayer};
    const Ref<Node> original = isPlayer ? _playerDamagePrefab : _damagePrefab;
    RentPopup<Damage>(original, GetNode())->Play(MainCamera(), number, targetWorldPosition, onClosed);
    ++_shownDamageCount;
}

void DamageManager::ViewRecovery(Vector3 targetWorldPosition, int recoveryValue) {
    // Passes no callback and leaves _shownDamageCount alone, so recoveries take no room from
    // damage numbers.
    RentPopup<Damage>(_recoveryPrefab, GetNode())->Play(MainCamera(), {.Value = recoveryValue}, targetWorldPosition);
}

void DamageManager::ViewMaxHpUp(Vector3 targetWorldPosition, int value) {
    ViewMaxHp(_maxHpUpPrefab, targetWorldPosition, TextManager::Format("battle_hp_max_up_evaluate", value));
}

void DamageManager::ViewMaxHpDown(Vector3 targetWorldPosition, int valueAbs) {
    ViewMaxHp(_maxHpDownPrefab, targetWorldPosition, TextManager::Format("battle_hp_max_down_evaluate", valueAbs));
}

// The text is taken by value because the coroutine may outlive the caller's string. The node goes
// back to the pool only after Play has finished, since another popup could rent it from then on.
Task<> DamageManager::ViewMaxHp(Ref<Node> original, Vector3 targetWorldPosition, std::string text) {
    const Ref<MaxHpText> popup = RentPopup<MaxHpText>(original, GetNode());
    co_await popup->Play(MainCamera()->WorldToScreen(targetWorldPosition).XY(), std::move(text));
    BattlePoolManager::Instance()->Return(PoolType::Ui, popup->GetNode());
}

// Looks the camera up again whenever the kept Ref is empty.
Ref<Camera> DamageManager::MainCamera() {
    if (!_mainCamera) {
        _mainCamera = Camera::Main();
    }
    return _mainCamera;
}

} // namespace Quor
