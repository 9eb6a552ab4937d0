#pragma once

#include "battle/ai/attacks/ai_unit_attack_aimed.h"

namespace Quor {

/// Fires a volley of bullets, straight or lobbed.
class AIUnitAttackShoot : public AIUnitAttackAimed {
protected:
    void FireVolley(const Volley& volley) override;
    /// Empty when the target is gone.
    Ref<UnitBulletBase> MakeBullet(const Volley& volley) const;

private:
    /// Nobody: it ends, unless it has fired.
    Ref<Node> FindTargetOutOfReach() override;
    void UpdateAim() override;
    bool TurnsWhileFiring() const;
    void PlaceBullet(Ref<UnitBulletBase> bullet, const Volley& volley) const;
};

/// Lobs without a warning line, and pauses only before its first attack. No attack type selects it.
class AIUnitAttackParabolaShoot final : public AIUnitAttackShoot {
public:
    void StartAttack() override;

private:
    Ref<Node> FindTargetOutOfReach() override { return AIUnitAttackAimed::FindTargetOutOfReach(); }
    void UpdateAim() override { UpdateHeading(); }
    void FireVolley(const Volley& volley) override;
};

} // namespace Quor
