#pragma once

#include "battle/ai/attacks/ai_unit_attack_sequenced.h"

namespace Quor {

class UnitMeleeBulletBase;

/// Swings at what stands in front. Its hit objects stay on the unit from swing to swing.
class AIUnitAttackMelee final : public AIUnitAttackSequenced {
public:
    void Destroy() override;
    void AttackTo(Ref<Node> target, bool) override { Swing(target); }
    void StopAttackMotion() override;

private:
    Task<> AttackSequence() override;
    Task<> Swing(Ref<Node> target);
    Task<> Shoot();
    Task<Ref<UnitMeleeBulletBase>> LoadBullet();

    std::vector<Ref<UnitMeleeBulletBase>> _unitMeleeBulletList;
};

} // namespace Quor
