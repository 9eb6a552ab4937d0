#pragma once

#include "battle/ai/moves/ai_unit_move.h"
#include "engine/reactive/stream.h"

namespace Quor {

/// Carries a rush attack's charge straight on, until the weapon's range is covered or something is in the way.
class AIUnitMoveRush final : public IAIUnitMove {
public:
    /// As a unit's own mover it runs straight at where the unit's pattern leads, but never away from the target.
    void StartMove() override { StartPattern(); }
    void Update() override;

    /// One that is free for the unit's shortest move, or else the freest.
    Vector3 GetRandomDirection() const;

    void StartAttackMove(Vector3 moveDirection);
    void UpdateRushAttack(float moveSpeed);
    Stream<> OnFinishedAttack() const { return _finishedAttackSubject; }

private:
    /// True when something is in the way.
    bool Advance(float step, LayerMask blockers);

    Subject<> _finishedAttackSubject;
};

} // namespace Quor
