#pragma once

#include "battle/ai/attacks/ai_unit_attack_aimed.h"

namespace Quor {

/// Breathes over a fan in front of the unit, for as long as the breath lasts.
class AIUnitAttackBless final : public AIUnitAttackAimed {
public:
    void StartAttack() override;

private:
    Vector3 GetPhantomLineOrigin() const override { return LaunchPoint(); }
    void FireVolley(const Volley& volley) override;
    Ref<UnitBulletBase> MakeBreath(const Volley& volley);
};

} // namespace Quor
