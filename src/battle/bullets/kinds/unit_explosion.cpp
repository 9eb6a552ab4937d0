/*
 * Runs blasts that find their victims with one overlap query instead of waiting for contacts.
 * StartBlast shows the effect, turns the collider off and schedules the end, and OnHitExplosion
 * deals the damage as a separate call after Initialize.
 */
#include "battle/bullets/kinds/unit_explosion.h"

#include "masterdata/queries/rates.h"

namespace Quor {

REGISTER_COMPONENT(UnitExplosion);

void UnitBlastBase::StartBlast(std::string_view stopTimeKey) {
    SetShown(_attackEffectObject, true);
    // The collider only lends its size to `FindTargets`.
    SetColliderEnabled(false);
    DelayStopCollisionAndDestroy(MasterUtility::GetConstRate(stopTimeKey));
}

std::vector<Ref<Collider>> UnitBlastBase::FindTargets() const {
    // Sized first, since the query writes into it, then cut down to the count that the query
    // returns.
    std::vector<Ref<Collider>> targets(MaxCastHits());
    targets.resize(Physics::Overlap(_hitCollider->GetShape(), GetTargetLayerMask(), targets));
    return targets;
}

void UnitBlastBase::Update() {
    UnitBulletBase::Update();
    if (IsLive() && IsBattleInterrupted()) {
        Destroy();
    }
}

void UnitExplosion::Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) {
    UnitBulletBase::Initialize(unit, weapon, std::move(info));
    StartBlast("explosion_stop_time");
}

void UnitExplosion::OnHitExplosion() {
    for (const Ref<Collider>& target : FindTargets()) {
        // Asked again before each target, so the damage stops if an earlier one ended the blast.
        if (IsLive() && IsEnabled()) {
            Damage(target->GetNode(), false, false);
        }
    }
}

} // namespace Quor
