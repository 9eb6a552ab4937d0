/*
 * Picks a unit's next state from the reported facts, and times its rest. A status sends the wanted
 * state without setting `CurrentState` itself. `Initialize` must come before `Update`, which reads
 * `_unit`.
 */
#include "battle/ai/ai_status.h"

#include "engine/loop/time.h"
#include "framework/extensions/number_extensions.h"

namespace Quor {

void IAiStatus::Initialize(Ref<AIUnitBase> unit) {
    _unit = unit;
    _isMoveAI = unit->IsMoveAIUnit();
    Known = {};
}

void AIUnitAiStatus::Update() {
    if (_unit->IsInKnockBack()) {
        return;
    }
    const bool isActing = CurrentState == State::Move || CurrentState == State::Attack;
    if (CurrentState == State::Stay) {
        StayUpdate();
    } else if (isActing && Known.IsStopAction) {
        _changeStateSubject.Send(State::Stay);
    }
}

void AIUnitAiStatus::StayUpdate() {
    // A target holds a unit back from moving after the shortest rest, but not after the longest.
    const bool isRestOver = Known.IsMaxInterval || (Known.IsMinInterval && !Known.IsTarget);
    if (_isMoveAI && isRestOver) {
        _changeStateSubject.Send(State::Move);
    } else if (Known.IsTarget && Known.IsAttackInterval) {
        _changeStateSubject.Send(State::Attack);
    }
}

void IInterval::StartInterval(int minIntervalTime, int maxIntervalTime) {
    _interval = 0;
    _isIntervalFinish = false;
    _minInterval = ThousandthRateToFloat(minIntervalTime);
    _maxInterval = ThousandthRateToFloat(maxIntervalTime);
}

void BattleAiInterval::Update() {
    if (_isIntervalFinish) {
        return;
    }
    // Added before the knock-back check, so a rest can run out meanwhile and is reported in the
    // first frame after it.
    _interval += Time::Delta();
    if (_unit->IsInKnockBack()) {
        return;
    }
    if (_interval >= _minInterval) {
        _minIntervalSubject.Send();
    }
    if (_interval >= _maxInterval) {
        _isIntervalFinish = true;
        _maxIntervalSubject.Send();
    }
}

} // namespace Quor
