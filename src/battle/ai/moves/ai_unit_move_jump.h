#pragma once

#include "battle/ai/moves/ai_unit_move.h"
#include "engine/reactive/stream.h"

#include <functional>

namespace Quor {

/// Flies an arc to `_targetPosition`. One that is cut short still ends on the ground there.
class AIUnitMoveArc : public IAIUnitMove {
public:
    void CancelMove() override;

protected:
    void TakeOff();
    /// `progress` runs from 0 to 1. The top of the arc is at three quarters of `height`.
    void Fly(float progress, float height);
    void Land();

private:
    /// Nothing while the unit is on the ground.
    std::optional<Vector3> _startPosition;
};

/// Gets about in single hops, which all take the same time.
class AIUnitMoveJump final : public AIUnitMoveArc {
public:
    void StartMove() override;
    void Update() override;

private:
    float _moveTime = 0;
};

/// Carries the leap of a jump-tread attack.
class AIUnitMoveJumpTread final : public AIUnitMoveArc {
public:
    /// The function is asked anew for each try at a landing point. False when there is nowhere to leap.
    bool StartJumpTreadAttackMove(const std::function<Vector3()>& makeMoveDirection);
    void UpdateJumpTreadAttack(float moveSpeed);
    Stream<> OnFinishedJumpTreadAttack() const { return _finishedJumpAttackSubject; }

private:
    Vector3 FindLandingPoint(const std::function<Vector3()>& makeMoveDirection);
    Vector3 GetSpecificDirectionPosition(Vector3 direction);

    float _distance = 0;
    Subject<> _finishedJumpAttackSubject;
};

} // namespace Quor
