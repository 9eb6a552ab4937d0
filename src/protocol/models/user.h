#pragma once

#include "protocol/models/api_model.h"

namespace Quor::Server::Models {

/// The account as the server holds it. A stock that refills by itself travels as the time at which it is full again.
struct User : ApiModel {
    std::int64_t Id = 0;
    NullableText ViewId;
    int PlatformId = 0;
    NullableText Language;
    NullableText Country;
    NullableText Nickname;
    NullableText Comment;
    std::int64_t Level = 0;
    std::int64_t Exp = 0;
    std::int64_t ActionPoint = 0;
    std::optional<DateTime> ActionPointRecoveredAt;
    DateTime ActionPointUpdatedAt;
    std::int64_t MaxActionPoint = 0;
    std::int64_t Crystal = 0; ///< Bought with money.
    std::int64_t FreeCrystal = 0;
    std::int64_t Gold = 0;
    std::int64_t PremiumGold = 0;
    std::optional<DateTime> LastLoginAt;
    std::int64_t LoginDays = 0;
    std::int64_t ContinuousLoginDays = 0;
    int TutorialState = 0;
    std::int64_t TutorialSequence = 0;
    DateTime RegisteredAt;
    int IsSetBirth = 0;
    std::optional<DateTime> TimeBonusReceivedAt; ///< None while the time bonus is locked.
    std::optional<DateTime> TimeBonusAdRecoveredAt;
    std::int64_t LoginBonusReceivedDays = 0;
    std::optional<DateTime> LoginBonusReceivedAt;
    std::optional<DateTime> RouletteAdRecoveredAt;
    std::optional<DateTime> ActionPointAdRecoveredAt;
    std::optional<DateTime> FreeResurrectionRecoveredAt;
    std::optional<DateTime> AdResurrectionRecoveredAt;
    std::optional<DateTime> AdPassLimitAt; ///< Advertisements are skipped until then.
    RECORD(Id, ViewId, PlatformId, Language, Country, Nickname, Comment, Level, Exp, ActionPoint,
           ActionPointRecoveredAt, ActionPointUpdatedAt, MaxActionPoint, Crystal, FreeCrystal, Gold, PremiumGold,
           LastLoginAt, LoginDays, ContinuousLoginDays, TutorialState, TutorialSequence, RegisteredAt, IsSetBirth,
           TimeBonusReceivedAt, TimeBonusAdRecoveredAt, LoginBonusReceivedDays, LoginBonusReceivedAt,
           RouletteAdRecoveredAt, ActionPointAdRecoveredAt, FreeResurrectionRecoveredAt, AdResurrectionRecoveredAt,
           AdPassLimitAt)
};

/// What other players may see of an account.
struct UserProfile : ApiModel {
    int UserId = 0;
    NullableText ViewId;
    NullableText Nickname;
    NullableText Comment;
    int Level = 0;
    DateTime LastLoginAt;
    RECORD(UserId, ViewId, Nickname, Comment, Level, LastLoginAt)
};

/// Ties an account to a device key. No endpoint carries it.
struct UserIdentity : ApiModel {
    int UserId = 0;
    NullableText Nickname;
    int PlatformId = 0;
    NullableText IdentificationKey;
    RECORD(UserId, Nickname, PlatformId, IdentificationKey)
};

} // namespace Quor::Server::Models
