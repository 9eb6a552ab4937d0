#pragma once

#include "battle/ai/ai_unit_base.h"

namespace Quor {

/// Decides when a unit changes its state, from the facts that the unit reports.
class IAiStatus : public Object {
public:
    using State = AIUnitBase::State;

    /// Forgets all facts but the state.
    void Initialize(Ref<AIUnitBase> unit);
    virtual void Update() = 0;

    Stream<State> ChangeStateObserble() const { return _changeStateSubject; }

    /// What the unit reports.
    struct Facts {
        /// The move or the attack is over.
        bool IsStopAction = false;
        bool IsTarget = false;
        bool IsAttackInterval = false;
        /// The shortest and the longest rest are over.
        bool IsMinInterval = false;
        bool IsMaxInterval = false;
    };

    State CurrentState = State::Defautl;
    Facts Known;

protected:
    Ref<AIUnitBase> _unit;
    bool _isMoveAI = true;
    Subject<State> _changeStateSubject;
};

/// Rests between moves, and attacks from the rest when a target is in reach.
class AIUnitAiStatus final : public IAiStatus {
public:
    void Update() override;

private:
    void StayUpdate();
};

/// Times a unit's rest.
class IInterval : public Object {
public:
    void Initialize(Ref<AIUnitBase> unit) { _unit = unit; }
    /// In milliseconds.
    void StartInterval(int minIntervalTime, int maxIntervalTime);
    virtual void Update() = 0;

    /// Sent in every frame from the shortest rest up to the longest.
    Stream<> MinIntervalObserble() const { return _minIntervalSubject; }
    Stream<> MaxIntervalObserble() const { return _maxIntervalSubject; }

protected:
    Ref<AIUnitBase> _unit;
    float _interval = 0;
    float _minInterval = 0;
    float _maxInterval = 0;
    bool _isIntervalFinish = false;
    Subject<> _minIntervalSubject;
    Subject<> _maxIntervalSubject;
};

/// Counts through a knock-back, but reports only after it.
class BattleAiInterval final : public IInterval {
public:
    void Update() override;
};

} // namespace Quor
