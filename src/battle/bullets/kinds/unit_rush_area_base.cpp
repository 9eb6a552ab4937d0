/*
 * Opens a hit sphere around a charging enemy after a wait, and moves it along with the enemy. Stop
 * cancels the timer as well as the collider, so it also holds back an area that is still waiting.
 * A touch hurts the player through the player's own Damage, given the enemy.
 */
#include "battle/bullets/kinds/unit_rush_area_base.h"

#include "battle/ai/enemy_unit.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "engine/reactive/streams.h"
#include "framework/extensions/number_extensions.h"

namespace Quor {

REGISTER_COMPONENT(UnitRushAreaBase);

void UnitRushAreaBase::InitializeRushArea(Ref<UnitBase> unit, Shared<BulletInfo> info) {
    Initialize(unit, unit->Weapon, std::move(info));
    Stop();
    // A rush has no fan, and keeps its radius in the column of the angle.
    SetSphereRadius(ThousandthRateToFloat(_weapon.CloseCombatAngle()));
}

void UnitRushAreaBase::Play() {
    // A new Play replaces one that is still waiting. With an angle of 0 there is no area to open.
    _opening.Dispose();
    if (_weapon.CloseCombatAngle() > 0) {
        _opening = Streams::Timer(ThousandthRateToFloat(_weapon.CloseCombatWait())).Subscribe(this, [this] { Open(); });
    }
}

void UnitRushAreaBase::Open() {
    // Moved first, so the collider does not come on where the enemy stood earlier.
    FollowUnit();
    GetNode()->SetActive(true);
    SetColliderEnabled(true);
}

void UnitRushAreaBase::Stop() {
    _opening.Dispose();
    SetColliderEnabled(false);
}

void UnitRushAreaBase::FollowUnit() {
    if (_unit) {
        GetNode()->SetPosition(_unit->GetNode()->Position());
    }
}

void UnitRushAreaBase::OnTriggerEnter(Ref<Collider> other) {
    if (IsLive() && IsEnabled() && _targetType == UnitType::Player && IsTarget(*other->GetNode())) {
        PlayerManager::Instance()->GetPlayer()->Damage(_unit.As<EnemyUnit>());
    }
}

} // namespace Quor
