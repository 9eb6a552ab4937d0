/*
 * Keeps the unit in place while a timer fills and its heading turns to the goal, then moves it
 * there in a single frame and ends the move.
 */
#include "battle/ai/moves/ai_unit_move_warp.h"

#include "battle/flow/effects/effect_manager.h"

namespace Quor {

void AIUnitMoveWarp::StartMove() {
    _moveTime = 0;
    StartPattern();
}

void AIUnitMoveWarp::Update() {
    if (!CanUpdate()) {
        return;
    }
    _moveTime += Step();
    HeadForTarget();
    if (_moveTime >= 1) {
        Warp();
    }
    ShowMotion();
}

void AIUnitMoveWarp::Warp() {
    // Runs before WarpTo, since Position() would afterwards give the arrival point twice.
    for (const Vector3 end : {Position(), _targetPosition}) {
        EffectManager::Instance()->ShowEffect("eff_en_warpmove_01", EffectManager::GetEffectPos(end));
    }
    WarpTo(_targetPosition);
    _isStop = true;
}

} // namespace Quor
