/*
 * Writes the parts of server replies into the client's data stores through static functions, so
 * that network models share one set of writers. The class declares no data of its own: callers
 * hand over pieces of a decoded reply, and the effect lies in the stores. UpdatePossessions is the
 * one function defined here. It finds out at compile time which of the usual members a reply type
 * has and forwards each of them to its writer, so a network model can make one call for a reply
 * that changes several possessions. The remaining writers take a single part or a whole reply and
 * are called by name.
 */
#pragma once

#include "persistence/stores/data_store.h"
#include "protocol/wire/api_response.h"

namespace Quor {

/// The one way in which the parts of a reply reach the data stores. Every network model inherits these.
class StoreWriters {
public:
    /// Sets the server clock.
    static void UpdateApiAccessData(const Kestrel::Network::ApiResult& response);

    /// What a reply that grants or charges something brings, in whichever of the usual members it has.
    template <class Reply>
    static void UpdatePossessions(const Reply& reply) {
        // User is read without a test, so a reply type that lacks it does not compile. The members
        // below may be missing.
        UpdateUser(reply.User);
        // The test looks at the reply's type, not at its content. For a type without UserItems the
        // branch is discarded and the item store stays as it was; an empty list is still passed
        // on. The spelling must match exactly, since a renamed member would be skipped without a
        // compile error.
        if constexpr (requires { reply.UserItems; }) {
            UpdateSomeUserItems(reply.UserItems);
        }
        // The merging form is used here and for the other lists because a reply may carry just the
        // entries that changed, and replacing would drop the rest.
        if constexpr (requires { reply.UserEquipments; }) {
            UpdateSomeUserEquipments(reply.UserEquipments);
        }
        if constexpr (requires { reply.UserVeyras; }) {
            UpdateSomeUserVeyras(reply.UserVeyras);
        }
        // Two tests are needed: whether the type has the member, and whether this reply filled it
        // in. An amount of 0 that is present is still written, because the inner test asks for
        // presence, not for size.
        if constexpr (requires { reply.MonthlyPurchased; }) {
            if (reply.MonthlyPurchased) {
                UpdateMonthlyPurchased(*reply.MonthlyPurchased);
            }
        }
        // Passed on whatever its value, so a reply can clear the flag as well as set it.
        if constexpr (requires { reply.IsOverStackLimit; }) {
            UpdateIsOverStackLimit(reply.IsOverStackLimit);
        }
    }

    // The account.
    static void UpdateUser(const Shared<Models::User>& user);
    static void UpdateAgePurchaseLimit(int limit);
    static void UpdateMonthlyPurchased(int amount);
    static void UpdateIsOverStackLimit(int flag);
    static void UpdateIsReceiveEventAchievementReward(int flag);
    static void UpdateTriggerTutorialIds(const SharedList<int>& ids);
    // Takes a single id, despite the plural name; use UpdateTriggerTutorialIds for a list.
    static void AddTriggerTutorialIds(int id);
    static void UpdateExchangeFromItems(const RecordList<Models::ItemObject>& items);
    static void UpdateExchangeToItems(const RecordList<Models::ItemObject>& items);
    static void UpdateEventLoginBonus(const RecordList<Models::UserEventLoginBonus>& bonuses,
                                      const SharedList<int>& receivedIds);
    static void UpdateLoginBonus(const RecordList<Models::ItemObject>& items);
    static void UpdateExtAccount(const SharedList<int>& authTypes);
    static void UpdateMaintenanceDialogText(const Shared<Models::GetMaintenanceTextResponse>& reply);

    // Possessions. The plural forms replace a store's list; the "Some" forms merge into it.
    static void UpdateUserPaty(const Shared<Models::UserParty>& party);
    // Pass the complete list, since what it leaves out is gone from the store afterwards. For a
    // partial list use UpdateSomeUserVeyras.
    static void UpdateUserVeyras(const RecordList<Models::UserVeyra>& veyras);
    static void UpdateSomeUserVeyras(const RecordList<Models::UserVeyra>& veyras);
    static void UpdateUserVeyra(const Shared<Models::UserVeyra>& veyra);
    static void UpdateUserEquipments(const RecordList<Models::UserEquipment>& pieces);
    static void UpdateSomeUserEquipments(const RecordList<Models::UserEquipment>& pieces);
    static void UpdateUserEquipment(const Shared<Models::UserEquipment>& piece);
    static void RemoveUserEquipment(const Shared<Models::UserEquipment>& piece);
    static void RemoveSomeUserEquipments(const RecordList<Models::UserEquipment>& pieces);
    static void UpdateUserAbilities(const RecordList<Models::UserAbility>& abilities);
    // Takes one ability, unlike the other "Some" forms, which take lists.
    static void UpdateSomeUserAbility(const Shared<Models::UserAbility>& ability);
    static void UpdateUserItems(const RecordList<Models::UserItem>& items);
    static void UpdateSomeUserItems(const RecordList<Models::UserItem>& items);
    static void UpdateUserItem(const Shared<Models::UserItem>& item);

    // Chapters, battles and events.
    static void UpdateUserChapter(const Shared<Models::UserChapter>& chapter);
    static void UpdateUserHardChapter(const Shared<Models::UserChapter>& chapter);
    static void UpdateUserChapters(const RecordList<Models::UserChapter>& chapters);
    static void UpdateStageWaves(const RecordList<Models::StageWave>& waves);
    static void UpdateStageDropItems(const RecordList<Models::StageDropItem>& drops);
    static void UpdateEventList(const RecordList<Models::EventQuest>& quests);
    static void UpdateUserEventList(const RecordList<Models::UserEventQuest>& quests);
    // Shares its name with the list form above; the argument's type decides which one runs.
    static void UpdateUserEventList(const Shared<Models::UserEventQuest>& quest);
    static void UpdateUserEventChapterList(const RecordList<Models::UserEventChapter>& chapters);

    // The home tab and its dialogs.
    static void UpdateHome(const Shared<Models::GetHomeInfoResponse>& reply);
    static void UpdateCampaignList(const Shared<Models::GetCampaignListResponse>& reply);
    static void UpdateScenarioDataList(const Shared<Models::GetScenarioListResponse>& reply);
    static void UpdateLoginBonusItem(const RecordList<Models::ItemObject>& items);
    static void UpdateTimeBonusItem(const RecordList<Models::ItemObject>& items);
    static void UpdateUserSeason(const Shared<Models::UserSeason>& season);
    static void UpdateUserSeasonReward(const RecordList<Models::UserSeasonReward>& rewards);
    static void UpdateUserSeasonReward(const Shared<Models::UserSeasonReward>& reward);
    static void UpdateAchievementList(const Shared<Models::GetUserAchievementsResponse>& reply);
    // A claim's reply has a type of its own, so it gets its own overload beside the one for the
    // full fetch.
    static void UpdateAchievementList(const Shared<Models::ReceiveAchievementRewardsResponse>& reply);
    static void UpdateUserComicList(const RecordList<Models::UserComic>& comics);
    static void UpdateUserComic(const Shared<Models::UserComic>& comic);
    static void SetMailList(const Shared<Models::GetMailListResponse>& reply, bool isHistory);
    static void UpdateMailList(const RecordList<Models::MailObject>& mails, bool isHistory);
    static void UpdateStackOverUserDeliveryItemIds(const SharedList<int>& ids);
    static void UpdateSomeUserReceiveItems(const RecordList<Models::ItemObject>& items);

    // Shops and gacha.
    static void UpdateShopList(const Shared<Models::GetShopListResponse>& reply);
    static void UpdateDailyPackList(const Shared<Models::GetDailyPackListResponse>& reply);
    static void UpdateDailyPackList(const Shared<Models::PurchaseDailyPackResponse>& reply);
    static void UpdateEarnGoldInfo(const Shared<Models::GetEarnGoldInfoResponse>& reply);
    static void UpdateGachaResultData(const Shared<Models::PlayGachaResponse>& reply);
    static void UpdateUserGachaData(const RecordList<Models::UserGacha>& userGachas,
                                    const RecordList<Models::Gacha>& gachas);
    // Use this form when the reply also brings box items; the shorter one has no way to pass them.
    static void UpdateUserGachaData(const RecordList<Models::UserGacha>& userGachas,
                                    const RecordList<Models::Gacha>& gachas,
                                    const RecordList<Models::UserBoxGachaItem>& boxItems);
};

} // namespace Quor
