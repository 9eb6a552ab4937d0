/*
 * Checks the stores that keep the server's replies in memory and the values they derive from them.
 * GetDataStore hands out one shared store of a type until DeleteAllDataStore drops it, which the
 * fixture does after each test. Tests feed replies through calls such as Set or SetSome and then
 * look at lists, derived values and announcements. Some stores lean on others: equipment and party
 * look up the owned agents, and reading mails changes the home store's badge.
 */
#include "base/scope_guard.h"
#include "persistence/server_date_time.h"
#include "persistence/stores/achievement_list_data_store.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/home_data_store.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/mail_list_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "platform/services/local_notifications.h"
#include "protocol/schema/achievements.h"
#include "protocol/schema/game_constants.h"
#include "protocol/schema/player_levels.h"
#include "rules/local_push_notification.h"
#include "tests/persistence/persistence_test.h"

namespace Quor {
namespace {

using namespace Models;
using Stores = PersistenceTest;
using Ids = std::vector<std::int64_t>;

// Keeps the order of the records, so a comparison with the result checks the order too.
// Achievements pass another key, as they are told apart by AchievementId.
template <class T>
Ids IdsOf(const RecordList<T>& records, std::int64_t T::* key = &T::Id) {
    Ids ids;
    for (const auto& record : records) {
        ids.push_back((*record).*key);
    }
    return ids;
}

Shared<UserItem> Stack(int id, int itemId) {
    return Share(UserItem{.Id = id, .ItemId = itemId});
}

TEST_F(Stores, ADroppedStoreStaysReadableWhileAFreshOneTakesOver) {
    const auto old = GetDataStore<UserDataStore>();
    old->SetActionPoint(5);
    EXPECT_EQ(GetDataStore<UserDataStore>()->ActionPoint.Value(), 5);
    // The reference in old keeps the dropped store alive with its 5, while the next request makes
    // a new one.
    DataStoreManager::Instance().DeleteAllDataStore();
    Loop::RunFrames();
    EXPECT_EQ(GetDataStore<UserDataStore>()->ActionPoint.Value(), 0);
    EXPECT_EQ(old->ActionPoint.Value(), 5);
}

TEST_F(Stores, LevelFiguresAreReadyWhenSubscribersHearOfALevel) {
    // Rows are levels: level 2 begins at 100 and level 3 at 300, so 130 Exp is 30 into a span of
    // 200.
    TestTables::Use<MasterData::PlayerLevels>({{{"Exp", 0}}, {{"Exp", 100}}, {{"Exp", 300}}, {{"Exp", 600}}});
    TestTables::Use<MasterData::GameConstants>({{{"TextKey", "player_level_limit"}, {"Value", "3"}}});
    const auto user = GetDataStore<UserDataStore>();
    std::vector<int> nextLevelExps;
    // Reads NextLevelExp inside the Level callback, so the store has to set its figures before it
    // publishes the level, or the list would hold stale numbers.
    user->Level.Skip(1).Subscribe(user, [&] { nextLevelExps.push_back(user->NextLevelExp.Value()); });

    user->Set(Share(User{.Level = 2, .Exp = 130}));
    EXPECT_EQ(std::pair(user->GetOffsetExp(), user->GetOffsetNextExp()), std::pair(30, 200));
    user->Set(Share(User{.Level = 3, .Exp = 300}));
    EXPECT_TRUE(user->IsLevelUp());
    EXPECT_EQ(user->BeforeExp.Value(), 130);
    user->Set(Share(User{.Level = 3, .Exp = 300}));
    EXPECT_FALSE(user->IsLevelUp());
    // 300 is where level 3 begins. At the limit of 3 the figure is 0, though the table has a
    // fourth row. The last Set repeats the level and announces nothing.
    EXPECT_EQ(nextLevelExps, (std::vector{300, 0}));
    EXPECT_THROW(user->Set(nullptr), std::invalid_argument);
}

TEST_F(Stores, AnAbsentTimeKeepsThePassButLocksTheTimeBonus) {
    const auto user = GetDataStore<UserDataStore>();
    user->Set(Share(User{.TimeBonusReceivedAt = DateTime::Now(), .AdPassLimitAt = DateTime::Now().AddDays(1)}));
    EXPECT_TRUE(user->IsUnlockTimeBonus());
    // This user has neither time: without AdPassLimitAt the earlier pass stays valid, but without
    // TimeBonusReceivedAt the bonus is locked.
    user->Set(MakeShared<User>());
    EXPECT_FALSE(user->IsUnlockTimeBonus());
    EXPECT_TRUE(user->IsSkipAd());
}

TEST_F(Stores, FreeCrystalsAreSpentFirst) {
    const auto user = GetDataStore<UserDataStore>();
    user->Set(Share(User{.Crystal = 20, .FreeCrystal = 4}));
    EXPECT_EQ(user->AllCrystal.Value(), 24);
    // A price of 10 takes the 4 free crystals and 6 of the 20 paid ones. A price that cannot be
    // met, such as 21 from paid ones only or 25 in all, leaves both amounts as they were.
    const struct {
        int Price;
        bool IsPaidOnly;
        std::pair<int, int> Left;
    } cases[] = {
        {3, false, {1, 20}}, {10, false, {0, 14}}, {10, true, {4, 10}}, {21, true, {4, 20}}, {25, false, {4, 20}}};
    for (const auto& [price, isPaidOnly, left] : cases) {
        const auto plan = user->GetWillUseCrystalInfo(price, isPaidOnly);
        EXPECT_EQ(std::pair(plan.AfterFreeCrystal, plan.AfterPremiumCrystal), left) << price;
    }
}

TEST_F(Stores, TheRecoveryNoticeFollowsTheSwitchAndReplacesItself) {
    const DateTime fullAt = DateTime::Now().AddHours(1);
    GetDataStore<UserDataStore>()->Set(Share(User{.ActionPointRecoveredAt = fullAt, .MaxActionPoint = 9}));
    LocalPushNotification::RecoveryActionPoint();
    // The second call replaces the notice of the first instead of adding another.
    LocalPushNotification::RecoveryActionPoint();
    const auto& scheduled = LocalNotifications::Received().Scheduled;
    ASSERT_EQ(scheduled.size(), 1u);
    EXPECT_NEAR((scheduled.front().FireTime - fullAt).TotalSeconds(), 0, 30);

    LocalPushNotification::AllClear();
    LocalPushNotification::SetPushNotification(false);
    LocalPushNotification::RecoveryActionPoint();
    EXPECT_TRUE(scheduled.empty());
}

TEST_F(Stores, ItemsMergeByItemId) {
    const auto items = GetDataStore<UserItemsDataStore>();
    std::vector<Ids> announced;
    items->OnAddUserItem.Subscribe(items, [&](const auto& added) { announced.push_back(IdsOf(added)); });

    items->Set(RecordList<UserItem>{Stack(1, 10), Stack(2, 20)});
    // Has the ItemId of the first stack, so it takes that one's place in the list and 2 stays
    // second.
    items->Set(Stack(3, 10));
    EXPECT_EQ(IdsOf(items->List), (Ids{3, 2}));
    items->SetSome({Stack(4, 10)});
    // A null list is accepted and announces nothing.
    items->SetSome(nullptr);
    EXPECT_EQ(announced, (std::vector<Ids>{{1, 2}, {3}, {4}}));

    const auto former = items->List;
    // former shares its content with the store's list, so the store is handed its own records
    // while it replaces them. Both stacks have to survive that. The list handed in ends up empty,
    // so a caller must not use it afterwards.
    items->Set(former);
    EXPECT_EQ(IdsOf(items->List), (Ids{2, 4}));
    EXPECT_TRUE(former.empty());
}

TEST_F(Stores, OnlyAnOwnedPieceIsAnnouncedAsRemoved) {
    const auto equipments = GetDataStore<UserEquipmentsDataStore>();
    std::vector<Ids> removed;
    equipments->OnRemoveEquipData.Subscribe(equipments, [&](const auto& pieces) { removed.push_back(IdsOf(pieces)); });
    equipments->SetSome({Share(UserEquipment{.Id = 1}), Share(UserEquipment{.Id = 2})});

    // A new object with the same Id is enough, as pieces are matched by Id. The second removal
    // finds nothing and must stay silent.
    equipments->Remove(Share(UserEquipment{.Id = 2}));
    equipments->Remove(Share(UserEquipment{.Id = 2}));
    EXPECT_EQ(IdsOf(equipments->List), Ids{1});
    EXPECT_EQ(removed, std::vector<Ids>{{2}});
}

TEST_F(Stores, AnUnownedAgentWearsNothing) {
    GetDataStore<UserVeyrasDataStore>()->Set(Share(UserVeyra{.Id = 50, .VeyraId = 8}));
    const auto equipments = GetDataStore<UserEquipmentsDataStore>();
    // Equipment names the owned agent's record, 50, while the lookup takes the agent's id, 8, so
    // the store has to go through the owned agents. Piece 1 has no wearer and must not be matched
    // with agent 9, who is not owned.
    equipments->SetSome({Share(UserEquipment{.Id = 1}), Share(UserEquipment{.Id = 2, .EquipUserVeyraId = 50})});
    EXPECT_EQ(equipments->GetUserEquipment(8, LocalAppConst::EquipmentType::Weapon)->Id, 2);
    EXPECT_FALSE(equipments->GetUserEquipment(9, LocalAppConst::EquipmentType::Weapon));

    const auto party = GetDataStore<UserPartyDataStore>();
    party->Set(Share(UserParty{.UserVeyraId1 = 50}));
    EXPECT_EQ(std::pair(party->GetVeyraIdByOrder(1), party->GetVeyraIdByOrder(2)), std::pair(8, 0));
}

TEST_F(Stores, ReadingTheLastMailClearsTheBadge) {
    const auto mails = GetDataStore<MailListDataStore>();
    const auto reply = Share(GetMailListResponse{.MailList = {MakeShared<MailObject>(), MakeShared<MailObject>()}});
    mails->Set(reply, false);
    // The same mails are set twice, and the first is marked as read twice below, yet the history
    // has to end with 2 entries.
    mails->Set(reply->MailList, false);

    mails->SetAlreadyRead(reply->MailList[0]);
    mails->SetAlreadyRead(reply->MailList[0]);
    EXPECT_TRUE(GetDataStore<HomeDataStore>()->IsBadgeMail.Value());
    mails->SetAlreadyRead(reply->MailList[1]);
    EXPECT_FALSE(GetDataStore<HomeDataStore>()->IsBadgeMail.Value());
    EXPECT_TRUE(mails->MailListData->MailBoxList.empty());
    EXPECT_EQ(mails->MailListData->MailHistoryList.size(), 2u);
}

TEST_F(Stores, AnAchievementIsHiddenOnlyWhileItsPrerequisiteIsOpen) {
    // The second achievement needs the first and the third needs the second. While 1 is in state
    // 2, both others are hidden; its state 3 releases 2, but 3 still waits for 2.
    TestTables::Use<MasterData::Achievements>({{}, {{"UnlockAchievementId", 1}}, {{"UnlockAchievementId", 2}}});
    const auto inState = [](int firstState) {
        return RecordList<UserAchievement>{Share(UserAchievement{.AchievementId = 1, .State = firstState}),
                                           Share(UserAchievement{.AchievementId = 2, .State = 2}),
                                           Share(UserAchievement{.AchievementId = 3, .State = 2})};
    };
    const auto store = GetDataStore<AchievementListDataStore>();
    store->Set(Share(GetUserAchievementsResponse{.AchievementList = inState(2)}));
    const auto shown = store->GetAchievementListResponse()->AchievementList;
    EXPECT_EQ(IdsOf(shown, &UserAchievement::AchievementId), Ids{1});

    store->Set(Share(ReceiveAchievementRewardsResponse{.AchievementList = inState(3)}));
    // shown was fetched before this Set, so the store has to change the list it handed out, not
    // put a new one in its place.
    EXPECT_EQ(IdsOf(shown, &UserAchievement::AchievementId), (Ids{1, 2}));
}

TEST_F(Stores, WhatEndsInAnHourThatClocksRepeatEndsOnTime) {
    // Standard time is five hours behind UTC, and summer time ends on the first Sunday of November
    // at 2:00, which is 6:00 UTC. TZ holds for the whole process, so the guard unsets it for later
    // tests.
    setenv("TZ", "WEST5SUMMER,M3.2.0,M11.1.0", 1);
    tzset();
    const ScopeGuard restore([] {
        unsetenv("TZ");
        tzset();
    });
    const DateTime change(2026, 11, 1, 6, 0, 0, DateTimeKind::Utc);
    // Covers both passes through the repeated hour: minutes -60 and 0 both read 1:00 on a local
    // clock, so comparing bare local times would mix them up.
    for (int minute = -60; minute < 60; minute += 10) {
        const DateTime end = change.AddMinutes(minute);
        const ServerDateTime before(end.AddMinutes(-30));
        const ServerDateTime after(end.AddMinutes(30));
        EXPECT_TRUE(before.IsBefore(end) && !before.IsAfter(end)) << minute;
        EXPECT_TRUE(after.IsAfter(end.ToLocalTime()) && !after.IsBefore(end.ToLocalTime())) << minute;
    }
}

TEST_F(Stores, RewardsTakenAfterMidnightBringTheNewDaysEnd) {
    const auto store = GetDataStore<AchievementListDataStore>();
    const auto held = Share(GetUserAchievementsResponse{.DailyQuestEndAt = "2026-01-06T00:00:00"});
    store->Set(held);
    // The store keeps the reply object it was given and writes the new end into it, so held shows
    // the change. A reply without an end, as below, keeps the known one.
    store->Set(Share(ReceiveAchievementRewardsResponse{.DailyQuestEndAt = "2026-01-07T00:00:00"}));
    EXPECT_EQ(held->DailyQuestEndAt, "2026-01-07T00:00:00");
    store->Set(MakeShared<ReceiveAchievementRewardsResponse>());
    EXPECT_EQ(held->DailyQuestEndAt, "2026-01-07T00:00:00");
}

TEST_F(Stores, OnlyRunningCampaignsAreKept) {
    const DateTime now = ServerClock().Now();
    const auto campaign = [&](int id, std::optional<DateTime> start, std::optional<DateTime> end) {
        return Share(Campaign{.Id = id, .StartAt = start, .EndAt = end});
    };
    const auto store = GetDataStore<CampaignListDataStore>();
    // 1 has not begun, 3 is over and 4 has no end, which is not taken to mean that it runs for
    // ever.
    store->Set(Share(GetCampaignListResponse{
        .CampaignList = {campaign(1, now.AddDays(1), now.AddDays(2)), campaign(2, now.AddDays(-1), now.AddDays(1)),
                         campaign(3, now.AddDays(-2), now.AddDays(-1)), campaign(4, now.AddDays(-1), std::nullopt)}}));
    EXPECT_EQ(IdsOf(store->List), Ids{2});
}

TEST_F(Stores, BoxDrawsOutlastRepliesWithoutAny) {
    const auto gacha = GetDataStore<GachaResultDataStore>();
    gacha->UpdateUserGachaData(EmptyList, EmptyList, {Share(UserBoxGachaItem{.Id = 1})});
    // A reply without box items leaves the known ones, while one that has them replaces the list:
    // 2 then stands alone, not beside 1.
    gacha->Set(MakeShared<PlayGachaResponse>());
    EXPECT_EQ(IdsOf(gacha->UserBoxGachaItem), Ids{1});
    gacha->Set(Share(PlayGachaResponse{.UserBoxGachaItems = {Share(UserBoxGachaItem{.Id = 2})}}));
    EXPECT_EQ(IdsOf(gacha->UserBoxGachaItem), Ids{2});
}

} // namespace
} // namespace Quor
