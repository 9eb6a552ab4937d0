#pragma once

#include "protocol/models/event.h"

namespace Quor {

/// How often a player may still enter an event quest, and what more tries cost. Client and server count alike.
class EventChallenges {
public:
    /// A player without a record has used nothing.
    EventChallenges(const Server::Models::EventQuest& quest, const Shared<Server::Models::UserEventQuest>& record)
        : _quest(quest), _used(record ? *record : Server::Models::UserEventQuest()) {}

    bool IsUnlimited() const { return _quest.TimeLimit == 0 && RecoveryCapacity() <= 0; }
    std::int64_t Left() const { return _quest.TimeLimit + RecoveriesUsed() - _used.ChallengeCount; }
    bool CanPlay() const { return IsUnlimited() || Left() > 0; }

    std::int64_t RecoveriesLeft() const { return RecoveryCapacity() - RecoveriesUsed(); }
    std::int64_t AdRecoveriesLeft() const { return _quest.TimeLimitAdMax - _used.TodayChallengeCountAdRecovery; }
    std::int64_t PaidRecoveriesLeft() const { return _quest.TimeLimitMax - _used.ChallengeCountRecovery; }
    bool CanRecover() const { return AdRecoveriesLeft() > 0 || PaidRecoveriesLeft() > 0; }

    /// It rises with the recoveries bought.
    int NextPrice() const {
        const std::int64_t bought = _used.ChallengeCountRecovery;
        return bought <= _quest.PaymentTimeLimitLower1   ? _quest.PaymentTimeLimitItemQuantity1
               : bought <= _quest.PaymentTimeLimitLower2 ? _quest.PaymentTimeLimitItemQuantity2
               : bought <= _quest.PaymentTimeLimitLower3 ? _quest.PaymentTimeLimitItemQuantity3
                                                         : _quest.PaymentTimeLimitItemQuantity4;
    }

private:
    int RecoveryCapacity() const { return _quest.TimeLimitMax + _quest.TimeLimitAdMax; }
    std::int64_t RecoveriesUsed() const { return _used.ChallengeCountRecovery + _used.ChallengeCountAdRecovery; }

    Server::Models::EventQuest _quest;
    Server::Models::UserEventQuest _used;
};

} // namespace Quor
