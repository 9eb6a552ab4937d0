/*
 * Holds the state of a charge: its phase, its target, the helper that moves the unit and the area
 * that hurts.
 */
#pragma once

#include "battle/ai/attacks/ai_unit_attack_base.h"

namespace Quor {

class AIUnitMoveRush;
class UnitRushAreaBase;

/// Winds up, charges in a straight line with an area that hurts, and recovers.
class AIUnitAttackRush final : public AIUnitAttackBase {
public:
    AIUnitAttackRush();
    ~AIUnitAttackRush() override;

    using AIUnitAttackBase::Initialize;
    void Initialize(Ref<AIUnitBase> unit, const Setup& setup) override;
    void StartAttack() override;
    void Update() override;
    void AttackTo(Ref<Node> target, bool isMultiAttack) override;
    void AbortMove() override;
    void StopAttackMotion() override { AbortMove(); }

private:
    // Launch lies between the call to SetAttack and the first movement, and lasts as long as the
    // weapon's start delay.
    enum class Phase { Aim, WindUp, Launch, Charge, Recover };

    void Attack(Ref<Node> target, bool isMultiAttack) override { AttackTo(target, isMultiAttack); }
    bool FollowTarget();
    Vector3 GetRushDirection(Vector3 direction) const;
    Task<> StartAttackMove(Vector3 direction);
    Task<> AddCollider();
    void RemoveCollider();
    Task<> AfterAttackMotion();

    // Built in Initialize, which therefore has to run before Update or AttackTo.
    Owned<AIUnitMoveRush> _moveHandler;
    // Set only while an area is out; RemoveCollider empties it.
    Ref<UnitRushAreaBase> _unitRushArea;
    Ref<Node> _currentTarget;
    Phase _phase = Phase::Aim;
};

} // namespace Quor
