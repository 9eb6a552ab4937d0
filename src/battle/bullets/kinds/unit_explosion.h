#pragma once

#include "battle/bullets/unit_bullet_base.h"

namespace Quor {

/// A sphere that acts once on everyone in it, and then only shows its effect.
class UnitBlastBase : public UnitBulletBase {
protected:
    /// `stopTimeKey` names the constant that says how long it shows.
    void StartBlast(std::string_view stopTimeKey);
    std::vector<Ref<Collider>> FindTargets() const;

private:
    void Update() override;
};

/// A blast that deals damage.
class UnitExplosion final : public UnitBlastBase {
public:
    void Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) override;
    void OnHitExplosion();
};

} // namespace Quor
