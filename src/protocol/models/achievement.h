/*
 * Carries the state of achievements to the client and the claims for their rewards back.
 * `UserAchievement` is the row that the lists are made of: a get call fills them, a claim names
 * achievements by id, and its reply brings the rewards together with renewed rows, so no second
 * get is needed. Daily, beginner, general and event achievements arrive in separate lists, those
 * of chapters in a single one. Both claim replies need a `User` to count as usable.
 */
#pragma once

#include "protocol/models/api_model.h"
#include "protocol/models/character.h"
#include "protocol/models/inventory.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/models/user.h"

namespace Quor::Server::Models {

/// The player's progress towards one achievement.
struct UserAchievement : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    // The achievement itself, where `Id` is the player's row for it. It has 64 bits, but the claim
    // requests hold `int`, so filling them narrows the value.
    std::int64_t AchievementId = 0;
    // A number of `AchievementMissionType`. Its initial 0 is `DailyQuest`, so a missing type
    // cannot be told from a daily quest.
    int MissionType = 0;
    // The initial 0 is none of these, so a row without a state is neither in progress nor
    // claimable.
    int State = 0; ///< 1 achieved, 2 in progress, 3 claimed.
    std::int64_t ConditionalCount = 0;
    std::int64_t OverCount = 0;
    // Can be absent, so test it before reading.
    std::optional<DateTime> LastCountAt;
    std::int64_t AchievedTimes = 0;
    RECORD(Id, UserId, AchievementId, MissionType, State, ConditionalCount, OverCount, LastCountAt, AchievedTimes)
};

/// The reply of /achievement/get_user_achievements.
struct GetUserAchievementsResponse : ApiModel {
    // Plain text, unlike `UserAchievement::LastCountAt`, so it has to be parsed before it can be
    // compared with a time.
    NullableText DailyQuestEndAt;
    int DailyPoint = 0;
    SharedList<Shared<UserAchievement>> DailyPointList;
    SharedList<Shared<UserAchievement>> DailyQuestList;
    int BeginnerPoint = 0;
    SharedList<Shared<UserAchievement>> BeginnerPointList;
    SharedList<Shared<UserAchievement>> BeginnerAchievementList;
    SharedList<Shared<UserAchievement>> AchievementList;
    SharedList<Shared<UserAchievement>> EventAchievementList;
    RECORD(DailyQuestEndAt, DailyPoint, DailyPointList, DailyQuestList, BeginnerPoint, BeginnerPointList,
           BeginnerAchievementList, AchievementList, EventAchievementList)
};

/// Sent to /achievement/receive_achievement_rewards.
struct ReceiveAchievementRewardsRequest : ApiModel {
    SharedList<int> AchievementIds;
    RECORD(AchievementIds)
};

/// The reply of /achievement/receive_achievement_rewards.
struct ReceiveAchievementRewardsResponse : ApiModel {
    // The rewards as such, while the `User...` lists hold the player's own rows. Adding these to a
    // store that already took the rows would count a reward twice.
    SharedList<Shared<ItemObject>> ReceiveItems;
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    SharedList<Shared<UserVeyra>> UserVeyras;
    // From here to `EventAchievementList` the fields repeat `GetUserAchievementsResponse` by name
    // and type. Keep both in step, so that a claim can refresh the same data as a get.
    NullableText DailyQuestEndAt;
    int DailyPoint = 0;
    SharedList<Shared<UserAchievement>> DailyPointList;
    SharedList<Shared<UserAchievement>> DailyQuestList;
    int BeginnerPoint = 0;
    SharedList<Shared<UserAchievement>> BeginnerPointList;
    SharedList<Shared<UserAchievement>> BeginnerAchievementList;
    SharedList<Shared<UserAchievement>> AchievementList;
    SharedList<Shared<UserAchievement>> EventAchievementList;
    int IsOverStackLimit = 0;
    SharedList<Shared<ShopPack>> ShopPacks;
    SharedList<Shared<UserShopPack>> UserShopPacks;
    RECORD(ReceiveItems, User, UserItems, UserEquipments, UserVeyras, DailyQuestEndAt, DailyPoint, DailyPointList,
           DailyQuestList, BeginnerPoint, BeginnerPointList, BeginnerAchievementList, AchievementList,
           EventAchievementList, IsOverStackLimit, ShopPacks, UserShopPacks)

    bool IsUsable() const { return AllPresent(User); }
};

/// The reply of /achievement/get_chapter_achievements.
struct GetChapterAchievementsResponse : ApiModel {
    SharedList<Shared<UserAchievement>> UserAchievements;
    RECORD(UserAchievements)
};

/// Sent to /achievement/receive_chapter_bonus.
struct ReceiveChapterBonusRequest : ApiModel {
    SharedList<int> AchievementIds;
    RECORD(AchievementIds)
};

/// The reply of /achievement/receive_chapter_bonus.
struct ReceiveChapterBonusResponse : ApiModel {
    // Holds only the chapter rows, and unlike the other claim it has no `UserVeyras` and no shop
    // packs.
    SharedList<Shared<UserAchievement>> UserAchievements;
    SharedList<Shared<ItemObject>> ReceiveItems;
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    int IsOverStackLimit = 0;
    RECORD(UserAchievements, ReceiveItems, User, UserItems, UserEquipments, IsOverStackLimit)

    bool IsUsable() const { return AllPresent(User); }
};

} // namespace Quor::Server::Models
