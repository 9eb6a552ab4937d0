#pragma once

#include "base/shared.h"
#include "engine/math/vector.h"
#include "engine/scene/object.h"

namespace Quor {

class CapsuleColliderInfo;
class Node;

/// Pushes a unit away from a hit, and keeps the next push off for a while. A unit holds one by value.
class KnockBackInfo {
public:
    /// Replaces a running knock-back. A direction straight up or down is ignored.
    void SetInfo(const CapsuleColliderInfo& capsuleColliderInfo, float distance, Vector3 attackMoveDirection,
                 bool isPlayer);
    /// One frame's worth of the push. The unit stops at walls or slides along them.
    void Move(Ref<Node> target);

    bool IsInKnockBack() const { return _restDistance > 0; }
    bool InInKnockBackInterval() const;
    static float KnockBackTime();
    float KnockBackInterval() const;
    Vector3 MoveDirection() const { return _moveDirection; }

private:
    Shared<const CapsuleColliderInfo> _capsuleColliderInfo;
    double _finishIntervalTime = -1;
    double _preMoveTime = 0;
    float _restDistance = 0;
    float _distancePerSecond = 0;
    Vector3 _moveDirection;
    bool _isPlayer = false;
};

} // namespace Quor
