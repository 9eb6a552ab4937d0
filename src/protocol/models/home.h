#pragma once

#include "protocol/models/api_model.h"
#include "protocol/models/expedition.h"
#include "protocol/models/inventory.h"
#include "protocol/models/quest.h"
#include "protocol/models/season.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/models/user.h"

namespace Quor::Server::Models {

/// The place of the next chapter bonus.
struct ChapterBonus : ApiModel {
    int ChapterNumber = 0;
    int StageNumber = 0;
    RECORD(ChapterNumber, StageNumber)
};

/// Everyone's votes for one present.
struct ItemPresentCountInfo : ApiModel {
    int PresentId = 0;
    int Count = 0;
    RECORD(PresentId, Count)
};

/// The player's votes for one present.
struct UserItemPresentCount : ApiModel {
    int Id = 0;
    int UserId = 0;
    std::int64_t PresentId = 0;
    NullableText Country;
    std::int64_t Count = 0;
    RECORD(Id, UserId, PresentId, Country, Count)
};

/// A timed discount on action points, gold or materials.
struct Campaign : ApiModel {
    std::int64_t Id = 0;
    NullableText Name;
    std::int64_t CampaignType = 0;
    std::int64_t TargetType = 0;
    std::int64_t TargetValue = 0;
    int TransitionType = 0;
    std::int64_t TransitionValue = 0;
    std::optional<DateTime> StartAt;
    std::optional<DateTime> EndAt;
    int State = 0;
    RECORD(Id, Name, CampaignType, TargetType, TargetValue, TransitionType, TransitionValue, StartAt, EndAt, State)
};

/// How far a group of story scenes is unlocked.
struct UserScenario : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    int Attribute = 0;
    int GroupId = 0;
    int MaxOrderId = 0;
    RECORD(Id, UserId, Attribute, GroupId, MaxOrderId)
};

/// The reply of /home/get_home_info.
struct GetHomeInfoResponse : ApiModel {
    SharedList<Shared<Models::UserChapter>> UserChapters;
    Shared<Models::UserChapter> UserChapter;
    Shared<Models::UserChapter> HardUserChapter; ///< Null until the hard mode opens.
    Shared<Models::UserSeason> UserSeason;
    Shared<Models::ChapterBonus> ChapterBonus;
    Shared<Models::ChapterBonus> HardChapterBonus;
    Shared<Models::UserExpedition> UserExpedition;
    int BadgeSeasonBonus = 0;
    int BadgeTimeBonus = 0;
    int BadgeDailyPack = 0;
    int BadgeAchievement = 0;
    int BadgeLoginBonus = 0;
    int BadgeMail = 0;
    int BadgeManga = 0;
    int BadgeChapterBonus = 0;
    int BadgeHardChapterBonus = 0;
    int BadgeRuneUnlock = 0;
    SharedList<int> OfferwallNewsIds;
    SharedList<int> OfferwallMailIds;
    SharedList<Shared<ItemPresentCountInfo>> ItemPresentCountInfos;
    SharedList<Shared<UserItemPresentCount>> UserItemPresentCounts;
    SharedList<Shared<UserPurchaseBonusCampaign>> UserPurchaseBonusCampaigns;
    RECORD(UserChapters, UserChapter, HardUserChapter, UserSeason, ChapterBonus, HardChapterBonus, UserExpedition,
           BadgeSeasonBonus, BadgeTimeBonus, BadgeDailyPack, BadgeAchievement, BadgeLoginBonus, BadgeMail, BadgeManga,
           BadgeChapterBonus, BadgeHardChapterBonus, BadgeRuneUnlock, OfferwallNewsIds, OfferwallMailIds,
           ItemPresentCountInfos, UserItemPresentCounts, UserPurchaseBonusCampaigns)

    void Complete() { CreateLists(UserChapters); }
    bool IsUsable() const { return AllPresent(UserChapter); }
};

/// The reply of /home/get_campaign_list.
struct GetCampaignListResponse : ApiModel {
    SharedList<Shared<Campaign>> CampaignList;
    RECORD(CampaignList)
};

/// The reply of /home/get_scenario_list.
struct GetScenarioListResponse : ApiModel {
    SharedList<Shared<UserScenario>> UserScenarios;
    RECORD(UserScenarios)
};

/// Sent to /home/receive_time_bonus.
struct ReceiveTimeBonusRequest : ApiModel {
    int IsUseAd = 0;
    std::optional<int> IsSkipAd;
    RECORD(IsUseAd, IsSkipAd)
};

/// The reply of /item/compose_item, /home/receive_login_bonus and /home/receive_time_bonus.
struct ReceiveTimeBonusResponse : ApiModel {
    SharedList<Shared<ItemObject>> ReceiveItems;
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    int IsOverStackLimit = 0;
    RECORD(ReceiveItems, User, UserItems, UserEquipments, IsOverStackLimit)

    bool IsUsable() const { return AllPresent(User); }
};

} // namespace Quor::Server::Models
