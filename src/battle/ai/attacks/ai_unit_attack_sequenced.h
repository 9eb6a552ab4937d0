#pragma once

#include "battle/ai/attacks/ai_unit_attack_base.h"

namespace Quor {

/// An attack whose only warning is its wind-up. The shot record is made when that is over.
class AIUnitAttackSequenced : public AIUnitAttackBase {
public:
    void StartAttack() override { BeginAttack(); }
    void Update() override;

protected:
    /// Whether an obstacle at the launch point stops it.
    virtual bool ChecksObstacles() const { return true; }
    /// Runs from the end of the wind-up to the first attack.
    virtual Task<> AttackSequence();
    /// Attacks whoever is in reach after that many seconds.
    Task<> AttackAfter(float delay);
};

} // namespace Quor
