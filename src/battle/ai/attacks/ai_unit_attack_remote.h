/*
 * Turns a target into a landing point and brings down one bullet or several around it.
 */
#pragma once

#include "battle/ai/attacks/ai_unit_attack_sequenced.h"

namespace Quor {

class MultiBulletShotManager;

/// Calls down a meteor, or a rain of them.
class AIUnitAttackRemote final : public AIUnitAttackSequenced {
public:
    // Defined in the source file, where the forward-declared shot manager is a complete type.
    AIUnitAttackRemote();
    ~AIUnitAttackRemote() override;

    void AttackTo(Ref<Node> target, bool isMultiAttack) override;

private:
    Task<> AttackSequence() override;
    Task<> Shoot(Vector3 position);
    Task<> SingleShoot(Vector3 position);
    void MultiShoot(Vector3 position);

    Vector3 GetLandingPoint(Ref<Node> target, bool isMultiAttack) const;
    float GetMaxDistance(Vector3 targetPosition, Vector3 direction) const;

    // Empty until MultiShoot first needs it, then kept for later attacks.
    Owned<MultiBulletShotManager> _multiBulletShotManager;
};

} // namespace Quor
