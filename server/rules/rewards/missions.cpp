/*
 * Tracks how far the account is with its missions and pays their rewards. `ProgressOf` works out
 * the present state from the kept record or, for standings such as the level, from the player;
 * lists and claim checks only read it, while `Edit` stores it before a deed is added or a reward
 * is paid. Daily points and stamps are derived from the records marked as received, so paying one
 * mission can achieve another. Ended and monthly missions go through `PayUnclaimed`, which raises
 * a flag that `SettleEndedMissions` reads and clears.
 */
#include "server/rules/rewards/missions.h"

#include "protocol/schema/achievements.h"
#include "server/rules/battle/chapters.h"
#include "server/rules/rewards/season.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using MasterData::Achievement;
using MasterData::Achievements;
using Models::UserAchievement;
using Kind = LocalAppConst::AchievementMissionType;
using State = LocalAppConst::DailyQuestConditionStateType;

Achievement RowOf(const Player& player, std::int64_t achievementId) {
    return player.Data.Get<Achievements>().Find(static_cast<int>(achievementId));
}

bool IsIn(const UserAchievement& record, State state) {
    return record.State == static_cast<int>(state);
}

// A daily record from before the account's day is treated as if there were none. That is how daily
// missions start over without anything being deleted.
bool IsOfEarlierDay(const Player& player, const UserAchievement& record) {
    const auto kind = static_cast<Kind>(record.MissionType);
    return (kind == Kind::DailyQuest || kind == Kind::CumulativeDailyPoints) &&
           ToUnix(record.LastCountAt) < player.Account.DayStart;
}

std::vector<Achievement> Received(const Player& player, Kind kind) {
    std::vector<Achievement> rows;
    for (const auto& record : player.Account.Achievements.View()) {
        if (record->MissionType == static_cast<int>(kind) && IsIn(*record, State::RewardReceived) &&
            !IsOfEarlierDay(player, *record)) {
            rows.push_back(RowOf(player, record->AchievementId));
        }
    }
    return rows;
}

// The sum of the points of today's received quests. It is not stored anywhere, and falls back to 0
// when the day turns and those records lapse.
int DailyPoints(const Player& player) {
    int points = 0;
    for (const Achievement& row : Received(player, Kind::DailyQuest)) {
        points += row.RewardItemQuantity1();
    }
    return points;
}

int Stamps(const Player& player) {
    return static_cast<int>(Received(player, Kind::Stamp).size());
}

// Only the default case uses the counted deeds. The others are standings read from the player at
// each call, so whatever count the record holds for them is replaced.
std::int64_t CountOf(const Player& player, const Achievement& row, std::int64_t deeds) {
    switch (row.TargetType()) {
    case Deed::QuestClear:
        return IsCleared(player, row.TargetValueA()) ? 1 : 0;
    case Deed::Level:
        return player.User.Level;
    case Deed::AgentsOwned:
        return player.Account.Veyras.Count();
    case Deed::DailyPoints:
        return DailyPoints(player);
    case Deed::Stamps:
        return Stamps(player);
    default:
        return deeds;
    }
}

// For a chapter to clear, `TargetValueA` is the chapter's id and not an amount, so the goal is 1,
// to match the 0 or 1 of `CountOf`.
std::int64_t GoalOf(const Achievement& row) {
    return row.TargetType() == Deed::QuestClear ? 1 : row.TargetValueA();
}

/// The account keeps a record only of missions that were counted or received.
UserAchievement ProgressOf(const Player& player, const Achievement& row) {
    UserAchievement progress{.UserId = player.User.Id, .AchievementId = row.Id()};
    const auto kept = FindBy(player.Account.Achievements, &UserAchievement::AchievementId, row.Id());
    if (kept && !IsOfEarlierDay(player, *kept)) {
        progress = *kept;
    }
    // These are set for a kept record too, so that the table's present row wins over what was
    // stored.
    progress.Id = row.Id();
    progress.MissionType = static_cast<int>(row.MissionType());
    // A stored count may pass the goal, since `CountDeed` adds without a limit: 9 and 3 more are
    // stored as 12, and read as 10 when the goal is 10. The cap also lets the test below ask for
    // equality.
    progress.ConditionalCount = std::min(CountOf(player, row, progress.ConditionalCount), GoalOf(row));
    // A received reward stays received, even if the standing behind it falls or the goal is raised
    // later.
    if (!IsIn(progress, State::RewardReceived)) {
        const bool isAchieved = progress.ConditionalCount == GoalOf(row);
        progress.State = static_cast<int>(isAchieved ? State::Achievement : State::InProgress);
    }
    return progress;
}

bool IsClaimable(const Player& player, const Achievement& row) {
    // The row is checked first, since a record may name a mission that the table does not have.
    return row.IsValid() && IsIn(ProgressOf(player, row), State::Achievement);
}

/// The account's record, brought up to date for a change.
Shared<UserAchievement> Edit(Player& player, const Achievement& row) {
    // Worked out before a missing record is added, so the new one is filled by the same rules as
    // an old one.
    const UserAchievement progress = ProgressOf(player, row);
    auto record = FindBy(player.Account.Achievements, &UserAchievement::AchievementId, row.Id());
    if (!record) {
        record = MakeShared<UserAchievement>();
        player.Account.Achievements.push_back(record);
    }
    *record = progress;
    // The new time makes a daily record one of today, so that the next read keeps it instead of
    // starting over.
    record->LastCountAt = ToDate(player.Now);
    return record;
}

Records<UserAchievement>& ListFor(Models::GetUserAchievementsResponse& lists, const Achievement& row) {
    switch (row.MissionType()) {
    case Kind::DailyQuest:
        return lists.DailyQuestList;
    case Kind::CumulativeDailyPoints:
        return lists.DailyPointList;
    case Kind::Stamp:
        return lists.BeginnerAchievementList;
    case Kind::StampBox:
        return lists.BeginnerPointList;
    default:
        // Missions tied to an event have a list of their own, apart from the lasting ones.
        return row.EventManagementId() > 0 ? lists.EventAchievementList : lists.AchievementList;
    }
}

// The exchange is given in place of the reward when the reward is an agent that the player already
// owns.
void AwardOrExchange(Player& player, const Models::ItemObject& reward, const Models::ItemObject& exchange) {
    const Models::ItemObject& item = player.OwnsAgentOf(reward.ItemId) ? exchange : reward;
    player.Award(item.ItemId, item.ItemCount, item.ItemAttribute);
}

Models::ItemObject Item(int id, int count, int attribute) {
    return {.ItemId = id, .ItemCount = count, .ItemAttribute = attribute};
}

void Pay(Player& player, const Achievement& row) {
    // Marked before anything is awarded. The season points below count as a deed and may edit
    // mission records, and `ProgressOf` leaves a received state as it is.
    Edit(player, row)->State = static_cast<int>(State::RewardReceived);
    // The first reward of a daily quest is its points. They go to the season here, and reach the
    // day's total through the record just marked.
    if (row.MissionType() == Kind::DailyQuest) {
        // Points are shown like an item, but never held.
        player.ListAward(row.RewardItemId1(), row.RewardItemQuantity1());
        AddSeasonPoints(player, row.RewardItemQuantity1());
    } else {
        AwardOrExchange(player, Item(row.RewardItemId1(), row.RewardItemQuantity1(), row.RewardItemAttribute1()),
                        Item(row.ExchangeItemId1(), row.ExchangeItemQuantity1(), row.ExchangeItemAttribute1()));
    }
    AwardOrExchange(player, Item(row.RewardItemId2(), row.RewardItemQuantity2(), row.RewardItemAttribute2()),
                    Item(row.ExchangeItemId2(), row.ExchangeItemQuantity2(), row.ExchangeItemAttribute2()));
    AwardOrExchange(player, Item(row.RewardItemId3(), row.RewardItemQuantity3(), row.RewardItemAttribute3()),
                    Item(row.ExchangeItemId3(), row.ExchangeItemQuantity3(), row.ExchangeItemAttribute3()));
    player.AwardPack(row.ItemPackGroupId());
}

/// Only what the account has a record of: a standing reached after the term's end earns nothing.
template <class Predicate>
void PayUnclaimed(Player& player, Predicate isOver) {
    // Goes through a copy, since paying a daily quest counts a deed, which can add records to the
    // account's list.
    for (const auto& record : player.Account.Achievements.Copy()) {
        const Achievement row = RowOf(player, record->AchievementId);
        if (IsClaimable(player, row) && isOver(row)) {
            Pay(player, row);
            player.Account.HasUntoldMissionRewards = true;
        }
    }
    // They are not what the request at hand has won.
    player.TakeAwards();
}

} // namespace

void CountDeed(Player& player, Deed deed, std::int64_t times, int subject) {
    for (const Achievement& row : player.Data.Get<Achievements>()) {
        const bool asksForIt = row.TargetType() == deed && (row.TargetValueB() == 0 || row.TargetValueB() == subject);
        // Without a positive count no record is made or touched, so calls with 0 have no effect.
        if (asksForIt && times > 0 && player.IsOpen(row)) {
            // `Edit` first drops a lapsed daily count: after 3 deeds yesterday, the first one
            // today leaves 1 and not 4.
            Edit(player, row)->ConditionalCount += times;
        }
    }
}

Models::GetUserAchievementsResponse ListMissions(const Player& player) {
    Models::GetUserAchievementsResponse lists;
    lists.DailyQuestEndAt = ToDate(EndOfDay(player.Now)).ToIso8601();
    lists.DailyPoint = DailyPoints(player);
    lists.BeginnerPoint = Stamps(player);
    for (const Achievement& row : player.Data.Get<Achievements>()) {
        if (player.IsOpen(row)) {
            // Each entry is a computed copy. Listing neither creates a record nor stores a new
            // state.
            ListFor(lists, row).push_back(Share(ProgressOf(player, row)));
        }
    }
    // The client orders the other lists itself.
    std::ranges::stable_sort(lists.DailyQuestList.Items(), {}, [](const auto& quest) { return quest->State; });
    return lists;
}

bool HasMissionReward(const Player& player) {
    return std::ranges::any_of(player.Data.Get<Achievements>(), [&](const Achievement& row) {
        // This relies on the order of the enum: `Stamp` and all kinds with a higher value are left
        // out.
        return row.MissionType() < Kind::Stamp && IsClaimable(player, row) && player.IsOpen(row);
    });
}

void ReceiveMission(Player& player, int achievementId) {
    const Achievement row = RowOf(player, achievementId);
    // The term is checked here as well, because `IsClaimable` looks only at the progress. Ended
    // missions are paid by `SettleEndedMissions` instead.
    Require(IsClaimable(player, row) && player.IsOpen(row), Code::CantReceiveAchievementReward);
    Pay(player, row);
}

bool SettleEndedMissions(Player& player) {
    PayUnclaimed(player, [&](const Achievement& row) { return !player.IsOpen(row); });
    // Reads the flag and clears it in one step, so each payment is told of once. Ended seasons
    // raise the same flag, so settling them before this call lets it tell of them at once.
    return std::exchange(player.Account.HasUntoldMissionRewards, false);
}

void RestartMonthlyMissions(Player& player) {
    const auto comesRound = [&](std::int64_t id) { return player.Data.ComesRound<Achievements>(id); };
    // Paying must come before the removal, since `PayUnclaimed` finds the missions by their
    // records.
    PayUnclaimed(player, [&](const Achievement& row) { return comesRound(row.Id()); });
    player.Account.Achievements.RemoveIf([&](const auto& record) { return comesRound(record->AchievementId); });
}

} // namespace Quor::LocalServer
