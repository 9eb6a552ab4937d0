#pragma once

#include "protocol/models/api_model.h"
#include "protocol/models/inventory.h"
#include "protocol/models/user.h"

namespace Quor::Server::Models {

/// A running event quest, with its challenge allowance and recovery prices.
struct EventQuest : ApiModel {
    int Id = 0;
    int Priority = 0;
    NullableText Name;
    NullableText Description;
    int BannerImageId = 0;
    int Cycle = 0;
    int TimeLimit = 0;
    int TimeLimitMax = 0;
    int TimeLimitAdMax = 0;
    int PaymentTimeLimitItemId = 0;
    int PaymentTimeLimitLower1 = 0;
    int PaymentTimeLimitItemQuantity1 = 0;
    int PaymentTimeLimitLower2 = 0;
    int PaymentTimeLimitItemQuantity2 = 0;
    int PaymentTimeLimitLower3 = 0;
    int PaymentTimeLimitItemQuantity3 = 0;
    int PaymentTimeLimitItemQuantity4 = 0;
    int AchievementId = 0;
    int ShopId = 0;
    std::optional<DateTime> StartAt;
    std::optional<DateTime> EndAt;
    int EventManagementId = 0; ///< Zero for a daily quest.
    RECORD(Id, Priority, Name, Description, BannerImageId, Cycle, TimeLimit, TimeLimitMax, TimeLimitAdMax,
           PaymentTimeLimitItemId, PaymentTimeLimitLower1, PaymentTimeLimitItemQuantity1, PaymentTimeLimitLower2,
           PaymentTimeLimitItemQuantity2, PaymentTimeLimitLower3, PaymentTimeLimitItemQuantity3,
           PaymentTimeLimitItemQuantity4, AchievementId, ShopId, StartAt, EndAt, EventManagementId)
};

/// The challenges that the player has used and recovered in an event quest.
struct UserEventQuest : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t EventQuestId = 0;
    std::int64_t Round = 0;
    std::int64_t ChallengeCount = 0;
    std::int64_t ChallengeCountRecovery = 0;
    std::int64_t ChallengeCountAdRecovery = 0;
    std::int64_t TodayChallengeCountAdRecovery = 0;
    std::optional<DateTime> LastAdRecoveryAt;
    std::int64_t TotalChallengeCount = 0;
    std::int64_t TotalChallengeCountRecovery = 0;
    std::int64_t TotalChallengeCountAdRecovery = 0;
    RECORD(Id, UserId, EventQuestId, Round, ChallengeCount, ChallengeCountRecovery, ChallengeCountAdRecovery,
           TodayChallengeCountAdRecovery, LastAdRecoveryAt, TotalChallengeCount, TotalChallengeCountRecovery,
           TotalChallengeCountAdRecovery)
};

/// The player's wins and records in one event chapter.
struct UserEventChapter : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t EventQuestId = 0;
    std::int64_t ChapterId = 0;
    std::int64_t BestStageNumber = 0;
    std::int64_t WinCount = 0;
    std::int64_t ChallengeCount = 0;
    std::optional<DateTime> LastChallengeAt;
    int IsPerfect = 0;
    int IsKillHiddenBoss = 0;
    int BestTime = 0; ///< Milliseconds.
    int BestRank = 0;
    int SRankCount = 0;
    int BestEnemyHitCount = 0;
    RECORD(Id, UserId, EventQuestId, ChapterId, BestStageNumber, WinCount, ChallengeCount, LastChallengeAt, IsPerfect,
           IsKillHiddenBoss, BestTime, BestRank, SRankCount, BestEnemyHitCount)
};

/// The days counted towards an event's login bonus.
struct UserEventLoginBonus : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t EventLoginBonusId = 0;
    std::int64_t LoginDays = 0;
    DateTime LastLoginAt;
    DateTime LastReceiveAt;
    RECORD(Id, UserId, EventLoginBonusId, LoginDays, LastLoginAt, LastReceiveAt)
};

/// An event with a single chapter. No endpoint carries it.
struct Event : ApiModel {
    int Id = 0;
    int Priority = 0;
    NullableText Name;
    NullableText Description;
    int BannerImageId = 0;
    int Cycle = 0;
    int ChapterId = 0;
    int TimeLimit = 0;
    int TimeLimitMax = 0;
    int TimeLimitAdMax = 0;
    int PaymentTimeLimitItemId = 0;
    int PaymentTimeLimitLower1 = 0;
    int PaymentTimeLimitItemQuantity1 = 0;
    int PaymentTimeLimitLower2 = 0;
    int PaymentTimeLimitItemQuantity2 = 0;
    int PaymentTimeLimitLower3 = 0;
    int PaymentTimeLimitItemQuantity3 = 0;
    int PaymentTimeLimitItemQuantity4 = 0;
    int AchievementId = 0;
    int ShopId = 0;
    int ItemPack1 = 0;
    int ItemPack2 = 0;
    int ItemPack3 = 0;
    std::optional<DateTime> StartAt;
    std::optional<DateTime> EndAt;
    int EventManagementId = 0;
    NullableText EventItemicon1;
    NullableText EventItemicon2;
    NullableText EventItemicon3;
    RECORD(Id, Priority, Name, Description, BannerImageId, Cycle, ChapterId, TimeLimit, TimeLimitMax, TimeLimitAdMax,
           PaymentTimeLimitItemId, PaymentTimeLimitLower1, PaymentTimeLimitItemQuantity1, PaymentTimeLimitLower2,
           PaymentTimeLimitItemQuantity2, PaymentTimeLimitLower3, PaymentTimeLimitItemQuantity3,
           PaymentTimeLimitItemQuantity4, AchievementId, ShopId, ItemPack1, ItemPack2, ItemPack3, StartAt, EndAt,
           EventManagementId, EventItemicon1, EventItemicon2, EventItemicon3)
};

/// The player's progress in an `Event`. No endpoint carries it.
struct UserEvent : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t EventId = 0;
    std::int64_t Round = 0;
    std::int64_t BestStageNumber = 0;
    std::int64_t WinCount = 0;
    std::int64_t ChallengeCount = 0;
    std::int64_t ChallengeCountRecovery = 0;
    std::optional<DateTime> LastChallengeAt;
    std::int64_t ChallengeCountAdRecovery = 0;
    std::int64_t TodayChallengeCountAdRecovery = 0;
    std::optional<DateTime> LastAdRecoveryAt;
    RECORD(Id, UserId, EventId, Round, BestStageNumber, WinCount, ChallengeCount, ChallengeCountRecovery,
           LastChallengeAt, ChallengeCountAdRecovery, TodayChallengeCountAdRecovery, LastAdRecoveryAt)
};

/// The reply of /event/get_event_list.
struct GetEventListResponse : ApiModel {
    SharedList<Shared<EventQuest>> EventQuests;
    SharedList<Shared<UserEventQuest>> UserEventQuests;
    SharedList<Shared<UserEventChapter>> UserEventChapters;
    RECORD(EventQuests, UserEventQuests, UserEventChapters)

    void Complete() { CreateLists(EventQuests, UserEventQuests, UserEventChapters); }
};

/// Sent to /event/recover_event_challenge_count.
struct RecoverEventChallengeCountRequest : ApiModel {
    int EventQuestId = 0;
    std::optional<int> IsUseAd;
    std::optional<int> IsSkipAd;
    RECORD(EventQuestId, IsUseAd, IsSkipAd)
};

/// The reply of /event/recover_event_challenge_count.
struct RecoverEventChallengeCountResponse : ApiModel {
    Shared<Models::UserEventQuest> UserEventQuest;
    Shared<Models::User> User;
    Shared<Models::UserItem> UserItem;
    RECORD(UserEventQuest, User, UserItem)

    bool IsUsable() const { return AllPresent(User, UserEventQuest); }
};

} // namespace Quor::Server::Models
