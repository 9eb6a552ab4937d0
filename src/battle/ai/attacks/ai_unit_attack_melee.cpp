/*
 * Swings by replaying hit objects that are attached to the unit. AttackTo starts Swing, which
 * waits out the delay, plays a hit through Shoot and finishes when the attack motion is over. The
 * list of hits is shared: StopAttackMotion only stops them, so a later swing can reuse them, while
 * Destroy gives them up.
 */
#include "battle/ai/attacks/ai_unit_attack_melee.h"

#include "battle/ai/ai_unit_base.h"
#include "battle/bullets/kinds/unit_melee_bullet_base.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "framework/extensions/number_extensions.h"

#include <algorithm>

namespace Quor {

Task<> AIUnitAttackMelee::AttackSequence() {
    return AttackAfter(ThousandthRateToFloat(_weapon.CloseCombatWait()));
}

Task<> AIUnitAttackMelee::Swing(Ref<Node> target) {
    const auto finish = MakeFinishAction();
    co_await DelayWhileFree(_aiUnit->AttackToDelayTime, _attackLifetime.Token());
    // The unit may have died during the delay; then nothing is hit and finish is not called.
    if (_unit->IsDead()) {
        co_return;
    }
    co_await Shoot();
    co_await PlayShootEffect(target->Position(), _transform->Rotation());
    co_await _aiUnit->WaitWhileMotion(Motion::Attack, true);
    finish();
}

Task<> AIUnitAttackMelee::Shoot() {
    // Skips entries that are empty or still playing. If the only hit is still playing, a second
    // one is loaded and the list grows to two.
    const auto idle = std::ranges::find_if(_unitMeleeBulletList, [](const auto& hit) { return hit && !hit->IsPlay(); });
    const Ref<UnitMeleeBulletBase> hit = idle != _unitMeleeBulletList.end() ? *idle : co_await LoadBullet();
    hit->GetNode()->SetActive(true);
    hit->Play();
}

Task<Ref<UnitMeleeBulletBase>> AIUnitAttackMelee::LoadBullet() {
    const Ref<Node> object = co_await BattlePoolManager::Instance()->RentAsync(PoolType::BulletTemplate, "MeleeBullet");
    const auto hit = object->GetComponentInChildren<UnitMeleeBulletBase>(Inactive::Include);
    co_await hit->InitializeMelee(_unit, CopyBulletInfo(true));
    // It keeps its size in the world, so that the weapon's range holds for a unit of any scale.
    object->SetLocalScale(Vector3::One);
    // Parented before the rotation is set, so that the identity rotation means facing the way the
    // unit does.
    object->SetParent(_transform);
    object->SetPosition(_unit->GetBulletLaunchTransform()->Position());
    object->SetLocalRotation(Quaternion::Identity);
    // Listed only after its setup, so Shoot cannot pick a half-prepared hit.
    _unitMeleeBulletList.push_back(hit);
    co_return hit;
}

void AIUnitAttackMelee::StopAttackMotion() {
    for (const Ref<UnitMeleeBulletBase>& hit : _unitMeleeBulletList) {
        hit->Stop();
    }
}

void AIUnitAttackMelee::Destroy() {
    AIUnitAttackSequenced::Destroy();
    for (const Ref<UnitMeleeBulletBase>& hit : std::exchange(_unitMeleeBulletList, {})) {
        hit->Destroy();
    }
}

} // namespace Quor
