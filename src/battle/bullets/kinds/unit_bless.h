#pragma once

#include "battle/bullets/unit_bullet_base.h"

namespace Quor {

class CapsuleCollider;
class SpriteRenderer;

/// A breath: a fan in front of the firer that hurts at intervals whoever was on the field when it began.
class UnitBless final : public UnitBulletBase {
public:
    void Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) override;
    /// Sent when the breath is returned. Subscriptions end with that rental.
    Stream<> DestroyObserble() const { return _destroySubject; }

    /// Whether a body of that radius at `offset` from the mouth reaches into the fan.
    static bool IsInFan(Vector3 offset, float radius, Vector3 forward, float fanAngle, float range);

private:
    void Update() override;
    void OnDispose() override;
    void FitEffectToFan();
    void UpdateCheckFanArea();
    void FinishDamage();

    /// A disc on the floor, cut to the sector that hurts.
    OptionalRef<SpriteRenderer> _fan;
    FIELDS(_fan)

    float _fanAngle = 0;
    float _range = 0;
    std::vector<Ref<CapsuleCollider>> _targets;
    float _damageIntervalTimer = 0;
    bool _isDamageFinished = false;
    Subject<> _destroySubject;
};

} // namespace Quor
