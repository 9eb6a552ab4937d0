/*
 * Makes one bullet per volley, stretched to the weapon's range, and reports the volley finished
 * only when that bullet is destroyed.
 */
#include "battle/ai/attacks/ai_unit_attack_bless.h"

#include "battle/bullets/kinds/unit_bless.h"
#include "framework/extensions/number_extensions.h"

namespace Quor {

void AIUnitAttackBless::StartAttack() {
    AIUnitAttackAimed::StartAttack();
    IsProcessBeforeAttack = true;
    ProcessBeforeAttack();
}

void AIUnitAttackBless::FireVolley(const Volley& volley) {
    ShootBullet([this, volley] { return MakeBreath(volley); }, !volley.IsMultiAttack);
}

Ref<UnitBulletBase> AIUnitAttackBless::MakeBreath(const Volley& volley) {
    const Ref<Node> object = RentBulletModel(LaunchPoint());
    const auto breath = object->GetComponentInChildren<UnitBless>(Inactive::Include);
    // A scale below 1 counts as unset and gives full breadth: 1500 becomes 1.5, while 0 becomes 1.
    const float breadth = _weapon.AmmoScale() >= 1 ? ThousandthRateToFloat(_weapon.AmmoScale()) : 1;
    breath->GetNode()->SetLocalScale({breadth, breadth, ThousandthRateToFloat(_weapon.AttackRange())});
    breath->Initialize(_unit, _weapon, CopyBulletInfo(_isBuffInherit));
    AimBullet(breath, volley);
    breath->DestroyObserble().First().Subscribe(this, volley.Finish);
    // Switched on last, so that it first appears scaled, initialized and aimed.
    object->SetActive(true);
    return breath;
}

} // namespace Quor
