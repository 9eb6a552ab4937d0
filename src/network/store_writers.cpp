#include "network/store_writers.h"

#include "persistence/stores/achievement_list_data_store.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/home_data_store.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/mail_list_data_store.h"
#include "persistence/stores/progress_stores.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"

namespace Quor {

void StoreWriters::UpdateApiAccessData(const Kestrel::Network::ApiResult& response) {
    GetDataStore<ApiAccessDataStore>()->Apply(response);
}

void StoreWriters::UpdateUser(const Shared<Models::User>& user) {
    GetDataStore<UserDataStore>()->Set(user);
}

void StoreWriters::UpdateAgePurchaseLimit(int limit) {
    GetDataStore<UserDataStore>()->SetAgePurchaseLimit(limit);
}

void StoreWriters::UpdateMonthlyPurchased(int amount) {
    GetDataStore<UserDataStore>()->SetMonthlyPurchased(amount);
}

void StoreWriters::UpdateIsOverStackLimit(int flag) {
    GetDataStore<UserDataStore>()->SetIsOverStackLimit(flag);
}

void StoreWriters::UpdateIsReceiveEventAchievementReward(int flag) {
    GetDataStore<UserDataStore>()->SetIsReceiveEventAchievementReward(flag);
}

void StoreWriters::UpdateTriggerTutorialIds(const SharedList<int>& ids) {
    GetDataStore<UserDataStore>()->SetTriggerTutorialIds(ids);
}

void StoreWriters::AddTriggerTutorialIds(int id) {
    GetDataStore<UserDataStore>()->TriggerTutorialIds.push_back(id);
}

void StoreWriters::UpdateExchangeFromItems(const RecordList<Models::ItemObject>& items) {
    GetDataStore<UserDataStore>()->SetIsExchangeFromItems(items);
}

void StoreWriters::UpdateExchangeToItems(const RecordList<Models::ItemObject>& items) {
    GetDataStore<UserDataStore>()->SetIsExchangeToItems(items);
}

void StoreWriters::UpdateEventLoginBonus(const RecordList<Models::UserEventLoginBonus>& bonuses,
                                         const SharedList<int>& receivedIds) {
    GetDataStore<UserDataStore>()->SetEventLoginBonuces(bonuses, receivedIds);
}

void StoreWriters::UpdateLoginBonus(const RecordList<Models::ItemObject>& items) {
    GetDataStore<UserDataStore>()->SetLoginBonus(items);
}

void StoreWriters::UpdateExtAccount(const SharedList<int>& authTypes) {
    GetDataStore<ExtAccountDataStore>()->Set(authTypes);
}

void StoreWriters::UpdateMaintenanceDialogText(const Shared<Models::GetMaintenanceTextResponse>& reply) {
    GetDataStore<MaintenanceDataStore>()->Set(reply);
}

void StoreWriters::UpdateUserPaty(const Shared<Models::UserParty>& party) {
    GetDataStore<UserPartyDataStore>()->Set(party);
}

void StoreWriters::UpdateUserVeyras(const RecordList<Models::UserVeyra>& veyras) {
    GetDataStore<UserVeyrasDataStore>()->Set(veyras);
}

void StoreWriters::UpdateSomeUserVeyras(const RecordList<Models::UserVeyra>& veyras) {
    GetDataStore<UserVeyrasDataStore>()->SetSome(veyras);
}

void StoreWriters::UpdateUserVeyra(const Shared<Models::UserVeyra>& veyra) {
    GetDataStore<UserVeyrasDataStore>()->Set(veyra);
}

void StoreWriters::UpdateUserEquipments(const RecordList<Models::UserEquipment>& pieces) {
    GetDataStore<UserEquipmentsDataStore>()->Set(pieces);
}

void StoreWriters::UpdateSomeUserEquipments(const RecordList<Models::UserEquipment>& pieces) {
    GetDataStore<UserEquipmentsDataStore>()->SetSome(pieces);
}

void StoreWriters::UpdateUserEquipment(const Shared<Models::UserEquipment>& piece) {
    GetDataStore<UserEquipmentsDataStore>()->Set(piece);
}

void StoreWriters::RemoveUserEquipment(const Shared<Models::UserEquipment>& piece) {
    GetDataStore<UserEquipmentsDataStore>()->Remove(piece);
}

void StoreWriters::RemoveSomeUserEquipments(const RecordList<Models::UserEquipment>& pieces) {
    GetDataStore<UserEquipmentsDataStore>()->RemoveSome(pieces);
}

void StoreWriters::UpdateUserAbilities(const RecordList<Models::UserAbility>& abilities) {
    GetDataStore<UserAbilitiesDataStore>()->Set(abilities);
}

void StoreWriters::UpdateSomeUserAbility(const Shared<Models::UserAbility>& ability) {
    GetDataStore<UserAbilitiesDataStore>()->SetSome(ability);
}

void StoreWriters::UpdateUserItems(const RecordList<Models::UserItem>& items) {
    GetDataStore<UserItemsDataStore>()->Set(items);
}

void StoreWriters::UpdateSomeUserItems(const RecordList<Models::UserItem>& items) {
    GetDataStore<UserItemsDataStore>()->SetSome(items);
}

void StoreWriters::UpdateUserItem(const Shared<Models::UserItem>& item) {
    GetDataStore<UserItemsDataStore>()->Set(item);
}

void StoreWriters::UpdateUserChapter(const Shared<Models::UserChapter>& chapter) {
    GetDataStore<UserChapterDataStore>()->Set(chapter);
}

void StoreWriters::UpdateUserHardChapter(const Shared<Models::UserChapter>& chapter) {
    GetDataStore<UserHardChapterDataStore>()->Set(chapter);
}

void StoreWriters::UpdateUserChapters(const RecordList<Models::UserChapter>& chapters) {
    GetDataStore<UserChaptersDataStore>()->Set(chapters);
}

void StoreWriters::UpdateStageWaves(const RecordList<Models::StageWave>& waves) {
    GetDataStore<StageWavesDataStore>()->Set(waves);
}

void StoreWriters::UpdateStageDropItems(const RecordList<Models::StageDropItem>& drops) {
    GetDataStore<StageDropItemsDataStore>()->Set(drops);
}

void StoreWriters::UpdateEventList(const RecordList<Models::EventQuest>& quests) {
    GetDataStore<EventListDataStore>()->Set(quests);
}

void StoreWriters::UpdateUserEventList(const RecordList<Models::UserEventQuest>& quests) {
    GetDataStore<UserEventListDataStore>()->Set(quests);
}

void StoreWriters::UpdateUserEventList(const Shared<Models::UserEventQuest>& quest) {
    auto quests = GetDataStore<UserEventListDataStore>()->GetUserEventList().Copy();
    quests.RemoveIf([&](const auto& stored) { return stored->EventQuestId == quest->EventQuestId; });
    quests.push_back(quest);
    UpdateUserEventList(quests);
}

void StoreWriters::UpdateUserEventChapterList(const RecordList<Models::UserEventChapter>& chapters) {
    GetDataStore<UserEventListDataStore>()->Set(chapters);
}

void StoreWriters::UpdateHome(const Shared<Models::GetHomeInfoResponse>& reply) {
    GetDataStore<HomeDataStore>()->Set(reply);
}

void StoreWriters::UpdateCampaignList(const Shared<Models::GetCampaignListResponse>& reply) {
    GetDataStore<CampaignListDataStore>()->Set(reply);
}

void StoreWriters::UpdateScenarioDataList(const Shared<Models::GetScenarioListResponse>& reply) {
    GetDataStore<ScenarioDataStore>()->Set(reply);
}

void StoreWriters::UpdateLoginBonusItem(const RecordList<Models::ItemObject>& items) {
    GetDataStore<LoginBonusDataStore>()->Set(items);
}

void StoreWriters::UpdateTimeBonusItem(const RecordList<Models::ItemObject>& items) {
    GetDataStore<TimeBonusDataStore>()->Set(items);
}

void StoreWriters::UpdateUserSeason(const Shared<Models::UserSeason>& season) {
    GetDataStore<UserSeasonDataStore>()->Set(season);
}

void StoreWriters::UpdateUserSeasonReward(const RecordList<Models::UserSeasonReward>& rewards) {
    GetDataStore<UserSeasonDataStore>()->Set(rewards);
}

void StoreWriters::UpdateUserSeasonReward(const Shared<Models::UserSeasonReward>& reward) {
    GetDataStore<UserSeasonDataStore>()->Set(reward);
}

void StoreWriters::UpdateAchievementList(const Shared<Models::GetUserAchievementsResponse>& reply) {
    GetDataStore<AchievementListDataStore>()->Set(reply);
}

void StoreWriters::UpdateAchievementList(const Shared<Models::ReceiveAchievementRewardsResponse>& reply) {
    GetDataStore<AchievementListDataStore>()->Set(reply);
}

void StoreWriters::UpdateUserComicList(const RecordList<Models::UserComic>& comics) {
    GetDataStore<ComicDataStore>()->Set(comics);
}

void StoreWriters::UpdateUserComic(const Shared<Models::UserComic>& comic) {
    GetDataStore<ComicDataStore>()->Set(comic);
}

void StoreWriters::SetMailList(const Shared<Models::GetMailListResponse>& reply, bool isHistory) {
    GetDataStore<MailListDataStore>()->Set(reply, isHistory);
}

void StoreWriters::UpdateMailList(const RecordList<Models::MailObject>& mails, bool isHistory) {
    GetDataStore<MailListDataStore>()->Set(mails, isHistory);
}

void StoreWriters::UpdateStackOverUserDeliveryItemIds(const SharedList<int>& ids) {
    GetDataStore<MailListDataStore>()->SetUserDeliveryItemIds(ids);
}

void StoreWriters::UpdateSomeUserReceiveItems(const RecordList<Models::ItemObject>& items) {
    GetDataStore<MailListDataStore>()->ObtainedItemList = items;
}

void StoreWriters::UpdateShopList(const Shared<Models::GetShopListResponse>& reply) {
    GetDataStore<ShopListDataStore>()->Set(reply);
}

void StoreWriters::UpdateDailyPackList(const Shared<Models::GetDailyPackListResponse>& reply) {
    GetDataStore<DailyPackListDataStore>()->Set(reply);
}

void StoreWriters::UpdateDailyPackList(const Shared<Models::PurchaseDailyPackResponse>& reply) {
    GetDataStore<DailyPackListDataStore>()->Modify(reply);
}

void StoreWriters::UpdateEarnGoldInfo(const Shared<Models::GetEarnGoldInfoResponse>& reply) {
    GetDataStore<EarnGoldInfoDataStore>()->Set(reply);
}

void StoreWriters::UpdateGachaResultData(const Shared<Models::PlayGachaResponse>& reply) {
    GetDataStore<GachaResultDataStore>()->Set(reply);
}

void StoreWriters::UpdateUserGachaData(const RecordList<Models::UserGacha>& userGachas,
                                       const RecordList<Models::Gacha>& gachas) {
    GetDataStore<GachaResultDataStore>()->UpdateUserGachaData(userGachas, gachas);
}

void StoreWriters::UpdateUserGachaData(const RecordList<Models::UserGacha>& userGachas,
                                       const RecordList<Models::Gacha>& gachas,
                                       const RecordList<Models::UserBoxGachaItem>& boxItems) {
    GetDataStore<GachaResultDataStore>()->UpdateUserGachaData(userGachas, gachas, boxItems);
}

} // namespace Quor
