#pragma once

#include "battle/ai/moves/ai_unit_move.h"

namespace Quor {

/// Digs in, travels where it cannot be hit, and comes up again.
class AIUnitMoveDive final : public IAIUnitMove {
public:
    void Initialize(Ref<AIUnitBase> unit) override;
    void StartMove() override { StartPattern(); }
    void Update() override;
    /// Not before it is back on the surface.
    bool IsStopped() const override;
    void CancelMove() override;

private:
    void UpdateMove();
    void CallbackShowHideAnimation(std::string_view clipName);
};

} // namespace Quor
