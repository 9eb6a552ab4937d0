#pragma once

#include "battle/ai/ai_unit_const.h"
#include "engine/math/vector.h"
#include "engine/physics/physics.h"
#include "engine/scene/object.h"

#include <optional>

namespace Quor {

class AIUnitBase;
class NavAgent;
class Node;

/// One way of getting about, with the stop tests and the choices of destination that all of them share.
/// A degree lies in the ground plane and runs from +x towards +z.
class IAIUnitMove : public Object {
public:
    /// Empty for a unit that stays.
    static Owned<IAIUnitMove> Create(AIUnitConst::MoveType moveType);

    virtual void Initialize(Ref<AIUnitBase> unit);
    /// The movers that attacks own have calls of their own instead of these two.
    virtual void StartMove() {}
    virtual void Update() {}
    virtual bool IsStopped() const { return _isStop; }
    virtual void CancelMove() { _isStop = true; }

    /// A bare body like the unit's, for trying out places. It is made once, and goes with the mover.
    Ref<Node> CreateMoveTestObject();

    /// The unit's weapon is ready.
    bool IsAttackIntervalFinish = false;

protected:
    using Motion = AIUnitConst::Motion;

    void OnDestroy() override;

    /// Farther than any map is wide.
    static constexpr float Far = 99;

    Vector3 Position() const;
    /// The way that the unit covers in this frame.
    float Step() const;
    void BeginMove();
    bool CanUpdate() const;
    void ShowMotion() const;
    void UpdateHeading() const;
    /// Takes the way to `_targetPosition` as the direction of the move.
    void HeadForTarget();

    // The agent, which a unit may lack

    void SetAgentStopped(bool isStopped) const;
    /// The next corner on the way there; nothing when there is no way.
    std::optional<Vector3> Steer(Vector3 destination) const;
    void WarpTo(Vector3 position) const;

    // Stop tests. They end the move when they hold.

    bool CanStopSetting() const;
    bool IsAbsoluteDistance();
    bool IsChangeStayState();
    /// A familiar is near enough to the player.
    bool IsChangeStayStateForFamiliar();
    /// Also true after some frames without any progress.
    bool IsArrived(Vector3 targetPos);

    // Destinations

    /// Where a jump, warp or dive goes, by the unit's pattern. It stops when the unit is there already.
    void StartPattern();
    /// Towards the target, and no farther than the weapon reaches.
    Vector3 GetTargetPosition();
    /// Beyond water and obstacles, but neither beyond a wall nor inside anything.
    Vector3 GetJumpablePosition(float deg, float distance);
    /// As far along the degree as the layers allow; 0 stands for the unit's own obstacles.
    Vector3 GetDegPosition(Vector3 from, float deg, float distance, LayerMask overrideLayerMask) const;
    /// Somewhere in the half circle that faces away from the target.
    float GetRandomOppositeDeg() const;
    /// A direction that is free for that distance, or else the freest.
    float GetRandomDeg(float moveDistance) const;
    Vector3 FindFreeDirection(Vector3 first, float stepDegrees, float distance, LayerMask blockers) const;
    void CheckUpdateSustainDistance() const;

    bool IsLimitMoveDirection() const;
    /// Keeps a destination to one axis, which is chosen anew with `isChangeDirection`.
    Vector3 GetLimitMoveDirectionPosition(bool isChangeDirection, Vector3 pos);

    Vector3 GetPlayerPosition() const;
    bool IsLeaveFamiliarDistance() const;

    static LayerMask WallLayers();
    static constexpr float ProbeStepDegrees = 10;

    Ref<AIUnitBase> _unit;
    Ref<Node> _transform;
    Ref<NavAgent> _agent;
    Ref<Node> _target;
    /// The point that the unit heads for in this frame.
    Vector3 _targetPosition;
    Vector3 _moveDirection;
    float _movedDistance = 0;
    bool _isStop = false;
    bool _isNavCompletePath = true;
    float _familiarDistance = 0;

private:
    bool IsChangeStayStateForEnemy() const;
    bool IsAtEndOfPartialPath() const;
    bool IsReadyToAttack(float targetDistance) const;
    bool RaycastWithObstacle() const;

    float GetRandomMoveDistance() const;
    float GetDegToTarget() const;
    float GetApproachDistance() const;
    Vector3 GetApporachPosition();
    Vector3 GetLeavePosition();
    Vector3 GetRandomPosition();

    Vector3 _oldPosition;
    float _stoppedSeconds = 0;
    float _randomMoveDistance = 0;
    bool _isHorizontal = false;
    Ref<Node> _moveTestObject;
};

} // namespace Quor
