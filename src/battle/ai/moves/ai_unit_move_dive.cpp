/*
 * Runs a dive as a cycle of digging in, travelling hidden and coming up. Update starts the two
 * animations and moves the unit while it is hidden, and the end of each clip makes the change
 * between the stages. The stage is kept in flags on the unit, which Update and the callback share.
 */
#include "battle/ai/moves/ai_unit_move_dive.h"

#include "battle/ai/ai_unit_base.h"
#include "battle/flow/battle_manager.h"
#include "engine/animation/animator.h"

namespace Quor {

namespace {

constexpr std::string_view HideClipName = "missilelauncher_enemy_in_001";
constexpr std::string_view ShowClipName = "missilelauncher_enemy_out_001";

} // namespace

void AIUnitMoveDive::Initialize(Ref<AIUnitBase> unit) {
    IAIUnitMove::Initialize(unit);
    unit->Animator->OnClipEnd().Subscribe(this, [this](const std::string& clip) { CallbackShowHideAnimation(clip); });
}

bool AIUnitMoveDive::IsStopped() const {
    return _isStop && !_unit->IsHide();
}

// Cancelled while digging in, the unit drops the pending flag, so the clip's end can no longer
// hide it. A hidden unit keeps updating and comes up through UpdateMove.
void AIUnitMoveDive::CancelMove() {
    IAIUnitMove::CancelMove();
    if (std::exchange(_unit->IsHideAnimPlay, false)) {
        _unit->SetMotion(Motion::HideEnd);
        _unit->SetMotion(Motion::Idle);
    }
}

void AIUnitMoveDive::Update() {
    if (!CanUpdate()) {
        return;
    }
    if (_unit->IsShowAnimPlay) {
        // Asked for again, here and below, because a thaw puts the animator into another state.
        _unit->SetMotion(Motion::ShowStart);
        UpdateHeading();
    } else if (_unit->IsHide()) {
        UpdateMove();
    } else if (_unit->IsHideAnimPlay || !IsChangeStayState()) {
        _unit->SetMotion(Motion::HideStart);
        _unit->IsHideAnimPlay = true;
    }
}

void AIUnitMoveDive::UpdateMove() {
    // Called for its effect on `_isStop`.
    IsChangeStayState();
    _moveDirection = (_targetPosition - Position()).Normalized();
    WarpTo(MoveTowards(Position(), _targetPosition, Step()));
    // Grows even when the goal is reached, so an enemy waiting there still gets to its maximum
    // distance and comes up.
    _movedDistance += Step();

    const bool hasStopTests = _unit->Type == UnitType::Enemy && CanStopSetting();
    // Asked in each frame, even with stop tests, since it keeps the stuck timer.
    const bool isArrived = IsArrived(_targetPosition);
    if (!hasStopTests && isArrived) {
        _isStop = true;
    }
    // Inside a rock it could neither be shot nor set off again, so it digs on towards its goal, which is free.
    if (_isStop && (isArrived || !BattleManager::IsOverlapObstacle(Position(), _unit->CapsuleColliderInfo))) {
        _unit->SetMotion(Motion::ShowStart);
        _unit->IsShowAnimPlay = true;
    }
}

void AIUnitMoveDive::CallbackShowHideAnimation(std::string_view clipName) {
    if (clipName != HideClipName && clipName != ShowClipName) {
        return;
    }
    if (std::exchange(_unit->IsHideAnimPlay, false)) {
        _unit->SetMotion(Motion::HideEnd);
        _unit->SetHide(true);
    }
    if (std::exchange(_unit->IsShowAnimPlay, false)) {
        _unit->SetMotion(Motion::ShowEnd);
        _unit->SetHide(false);
    }
}

} // namespace Quor
