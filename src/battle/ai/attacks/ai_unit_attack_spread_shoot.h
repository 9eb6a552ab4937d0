#pragma once

#include "battle/ai/attacks/ai_unit_attack_aimed.h"

namespace Quor {

class UnitSpreadBullet;

/// Fires bars that widen as they fly. Only those that will bounce get a warning line.
class AIUnitAttackSpreadShoot final : public AIUnitAttackAimed {
public:
    using AIUnitAttackAimed::Initialize;
    void Initialize(Ref<AIUnitBase> unit, const Setup& setup) override;
    void Destroy() override;
    void AttackTo(Ref<Node> target, bool isMultiAttack) override;

private:
    void ProcessBeforeAttack() override;
    void RefreshPhantomLines() override;
    void FireVolley(const Volley& volley) override;

    Task<> LoadVolley(Volley volley);
    Task<> LoadBullet();
    Ref<UnitBulletBase> TakeBullet(const Volley& volley);

    /// Loaded for the volleys that are about to leave.
    std::vector<Ref<UnitSpreadBullet>> _newBulletQueue;
};

} // namespace Quor
