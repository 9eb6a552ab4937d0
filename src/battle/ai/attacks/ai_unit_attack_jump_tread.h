#pragma once

#include "battle/ai/attacks/ai_unit_attack_base.h"

namespace Quor {

class AIUnitMoveJumpTread;

/// Crouches and leaps. What hurts is the unit's body, and whatever the landing effect carries.
class AIUnitAttackJumpTread final : public AIUnitAttackBase {
public:
    AIUnitAttackJumpTread();
    ~AIUnitAttackJumpTread() override;

    using AIUnitAttackBase::Initialize;
    void Initialize(Ref<AIUnitBase> unit, const Setup& setup) override;
    void StartAttack() override;
    void Update() override;
    void AttackTo(Ref<Node> target, bool isMultiAttack) override;
    void AbortMove() override;

private:
    enum class Phase { Aim, Crouch, Leap };

    void Decide();
    bool IsInReach(Ref<Node> target) const;
    void TakeOff();
    void OnLanded();

    Owned<AIUnitMoveJumpTread> _moveHandler;
    Ref<Node> _currentTarget;
    Phase _phase = Phase::Aim;
};

} // namespace Quor
