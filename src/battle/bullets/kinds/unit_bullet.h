#pragma once

#include "battle/bullets/unit_bullet_base.h"

namespace Quor {

/// The ordinary flying bullet. It may wait after popping up, weave, spin, split, and fire a weapon of its own.
class UnitBullet final : public UnitBulletBase {
public:
    void Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) override;
    /// A shorter way to stop, which tells nobody.
    void PlayMistEffect();

private:
    /// A sideways swing about the line of flight.
    struct Wave {
        float Period = 0;
        /// Positive when the first swing goes to the right.
        float Amplitude = 0;
    };

    void Update() override;
    void StartChildAttack();
    void CountDownPopup();
    void Fly();
    void CheckEndOfFlight();
    Vector3 GetMoveBulletPos() const;
    Vector3 GetMoveBulletWavePos() const;
    static std::optional<Wave> WaveOf(const MasterData::Weapon& weapon);

    float _popupWait = 0;
    std::optional<Wave> _wave;
    float _spinRate = 0;
};

} // namespace Quor
