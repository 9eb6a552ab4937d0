#include "battle/ai/attacks/ai_unit_attack_summon.h"

#include "battle/ai/ai_unit_base.h"
#include "battle/flow/battle_manager.h"

namespace Quor {

void AIUnitAttackSummon::AttackTo(Ref<Node> target, bool isMultiAttack) {
    if (!isMultiAttack) {
        Summon(target);
    }
}

Task<> AIUnitAttackSummon::Summon(Ref<Node> target) {
    const CancellationToken attack = _attackLifetime.Token();
    PlayAttackAnimation();
    PlayShootEffect(_unit->GetBulletLaunchTransform()->Position(), _transform->Rotation());
    co_await _aiUnit->WaitWhileMotion(Motion::Attack, true);
    attack.ThrowIfCancelled();
    if (target) {
        BattleManager::Instance()->CheckDirectSummon(_aiUnit, target->Position());
    }
    // Repeats that are still to come keep the unit attacking until the last of them.
    IsAttack = false;
}

} // namespace Quor
