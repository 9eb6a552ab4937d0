#pragma once

#include "battle/ai/attacks/ai_unit_attack_sequenced.h"

namespace Quor {

/// Calls up other enemies, once an attack.
class AIUnitAttackSummon final : public AIUnitAttackSequenced {
public:
    void AttackTo(Ref<Node> target, bool isMultiAttack) override;

private:
    bool ChecksObstacles() const override { return false; }
    void Attack(Ref<Node> target, bool isMultiAttack) override { AttackTo(target, isMultiAttack); }
    Task<> Summon(Ref<Node> target);
};

} // namespace Quor
