#pragma once

#include "battle/ai/moves/ai_unit_move.h"

namespace Quor {

/// Stands for a while, turned to where it will go, and is there at a stroke.
class AIUnitMoveWarp final : public IAIUnitMove {
public:
    void StartMove() override;
    void Update() override;

private:
    void Warp();

    /// The share of the wait that is over.
    float _moveTime = 0;
};

} // namespace Quor
