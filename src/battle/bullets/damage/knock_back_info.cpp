/*
 * Spreads a knock-back over several frames. SetInfo turns a hit into a level direction, a distance
 * and a speed, and Move spends that distance by elapsed time. The interval against further pushes
 * runs on its own clock, so it can outlast the movement.
 */
#include "battle/bullets/damage/knock_back_info.h"

#include "battle/flow/battle_manager.h"
#include "battle/units/capsule_collider_info.h"
#include "masterdata/queries/rates.h"

#include <algorithm>

namespace Quor {

void KnockBackInfo::SetInfo(const CapsuleColliderInfo& capsuleColliderInfo, float distance, Vector3 attackMoveDirection,
                            bool isPlayer) {
    const Vector3 direction = attackMoveDirection.WithY(0).Normalized();
    if (direction == Vector3::Zero) {
        return;
    }
    // Must be set before the interval is read, because KnockBackInterval chooses its constant by
    // this flag.
    _isPlayer = isPlayer;
    _finishIntervalTime = Time::Now() + KnockBackInterval();
    _capsuleColliderInfo = MakeShared<CapsuleColliderInfo>(capsuleColliderInfo);
    _preMoveTime = Time::Now();
    _moveDirection = direction;

    // Without a travel time the distance would never be used up.
    const float seconds = KnockBackTime();
    _restDistance = seconds > 0 ? distance : 0;
    _distancePerSecond = seconds > 0 ? distance / seconds : 0;
}

void KnockBackInfo::Move(Ref<Node> target) {
    if (!IsInKnockBack()) {
        return;
    }
    const auto elapsed = static_cast<float>(Time::Now() - _preMoveTime);
    // A distance of 2 over 0.5 seconds gives a speed of 4, so 0.1 seconds moves 0.4. The cap makes
    // the last step end exactly at 0.
    const float step = std::min(elapsed * _distancePerSecond, _restDistance);
    const Vector3 from = target->Position();
    target->SetPosition(
        BattleManager::GetObstacleCheckedPosition(from, from + _moveDirection * step, *_capsuleColliderInfo));
    _preMoveTime = Time::Now();
    // The whole step is spent even if an obstacle shortened the move, so a blocked push still
    // ends.
    _restDistance -= step;
}

bool KnockBackInfo::InInKnockBackInterval() const {
    return _finishIntervalTime >= Time::Now();
}

float KnockBackInfo::KnockBackTime() {
    return MasterUtility::GetConstRate("knockback_time");
}

float KnockBackInfo::KnockBackInterval() const {
    return MasterUtility::GetConstRate(_isPlayer ? "veyra_knockback_time" : "knockback_interval");
}

} // namespace Quor
