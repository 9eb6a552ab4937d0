#pragma once

#include "battle/ai/moves/ai_unit_move.h"
#include "engine/navigation/nav_path.h"

namespace Quor {

/// Walks along paths: towards the target, away from it, at random, or around the player.
class AIUnitMoveWalk : public IAIUnitMove {
public:
    void Initialize(Ref<AIUnitBase> unit) override;
    void StartMove() override;
    void Update() override;

protected:
    /// The direction and end of a leg that runs until something is in the way.
    struct Leg {
        float Deg = 0;
        Vector3 End;
    };

    virtual void StartWalk();
    virtual void UpdateWalk();
    /// It should be free for that distance.
    virtual Leg ChooseLeg(float freeDistance) const;
    /// Whether it heads for the end of a leg without asking for a path.
    virtual bool GoesStraight() const { return false; }

    void StartRandom();
    void TurnCornerIfDue();
    void WalkLeg();
    void SetDestinationRandom(Vector3 pos);
    void LimitTargetPosition();

    /// Where a leg or a flight ends.
    Vector3 _arrivalPosition;
    float _randomDeg = 0;
    NavPath _navMeshPath;

private:
    void StartApproach();
    void UpdateApproach();
    void UpdateShieldApproach();
    Vector3 TurnedTowardsTarget() const;
    void StartLeave();
    void UpdateLeave();
    void UpdateRandom();
    void UpdateBeside();
    void StartFamiliarBeside();
    void UpdateFamiliarBeside();
    bool IsNearPlayer() const;
    void FollowPlayer();

    void SetOutFor(Vector3 destination);
    void CheckPath();
    void UpdateDestination(Vector3 pos);
    void FollowPath(Vector3 pos);
    void WalkTowards(Vector3 point);

    bool HasRandomCornerSetting() const;
    float GetRandomCornerDistance() const;
    float GetToPlayerDistance() const;

    /// What is left to walk before the next random turn.
    float _restRandomCornerDistance = 0;
    /// For a unit that keeps to the axes: how far it has approached along this one, and where it last stood.
    float _limitMoveDistance = 0;
    Vector3 _beforePosition;
};

/// Bounces through the arena like a ball.
class AIUnitMoveReflect final : public AIUnitMoveWalk {
private:
    void StartWalk() override { StartRandom(); }
    void UpdateWalk() override;
    Leg ChooseLeg(float freeDistance) const override;
    bool GoesStraight() const override;

    bool Bounce();
    Vector3 GetCollisionNormal(Vector3 moveDirection) const;
};

} // namespace Quor
