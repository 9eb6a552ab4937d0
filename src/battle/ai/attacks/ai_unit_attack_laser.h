#pragma once

#include "battle/ai/attacks/ai_unit_attack_aimed.h"

namespace Quor {

/// Fires beams that reach the first obstacle at once.
class AIUnitAttackLaser final : public AIUnitAttackAimed {
private:
    /// The seconds after which the unit goes on, even if its beam does too.
    static constexpr float FnishAttackTime = 3;

    void FireVolley(const Volley& volley) override;
    void OnBulletPlaced(Ref<UnitBulletBase> bullet) override;
    Ref<UnitBulletBase> MakeLaser(const Volley& volley, Vector3 launch);
};

} // namespace Quor
