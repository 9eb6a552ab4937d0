/*
 * Keeps the player's standing in the running season and pays the rewards of its steps. Points
 * gather in `DefeatEnemyCount`, and a step is reached once they meet its `RequireKill`. Each step
 * has a free lane and a pass lane, both marked in one record per step. `AddSeasonPoints` and
 * `BuyNextSeasonStep` keep points and level in line, `AwardSeasonLane` pays on request, and the
 * settling and restarting functions pay what was left.
 */
#include "server/rules/rewards/season.h"

#include "protocol/schema/season_rewards.h"
#include "protocol/schema/seasons.h"
#include "server/rules/rewards/deeds.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using MasterData::SeasonReward;

/// The values of a step's "receive_state".
enum ReceiveState { Free = 0, BattlePass = 1, All = 2 };

std::vector<SeasonReward> ReachedSteps(const GameData& data, const Models::UserSeason& record) {
    // Goes by the points and not by the level, so whatever raises the level has to see to the
    // points too.
    return data.Get<MasterData::SeasonRewards>().Where([&](const SeasonReward& step) {
        return step.SeasonId() == record.SeasonId && step.RequireKill() <= record.DefeatEnemyCount.value_or(0);
    });
}

// One field tells of both lanes, so `All` counts as taken whichever lane is asked for.
bool IsTaken(const Models::UserSeasonReward& reward, int lane) {
    return reward.ReceiveState == lane || reward.ReceiveState == All;
}

void Pay(Player& player, const SeasonReward& step, int lane, Models::UserSeasonReward& reward) {
    reward.SeasonId = step.SeasonId();
    reward.ReceiveState = reward.ReceiveState ? All : lane;
    player.AwardShopItems(lane == Free ? step.RewardShopItemGroupkeyNormal() : step.RewardShopItemGroupkeyPass());
}

Shared<Models::UserSeasonReward> RewardRecord(Player& player, int stepId) {
    return player.FindOrAdd(player.Account.SeasonRewards, &Models::UserSeasonReward::SeasonRewardId, stepId);
}

void PayUnclaimed(Player& player, const Models::UserSeason& record) {
    for (const SeasonReward& step : ReachedSteps(player.Data, record)) {
        const auto reward = RewardRecord(player, step.Id());
        for (const int lane : {Free, BattlePass}) {
            // The pass lane is paid only to a player who holds the season's pass; the free lane
            // needs nothing more than the step.
            if ((lane == Free || record.BattlePassId != 0) && !IsTaken(*reward, lane)) {
                Pay(player, step, lane, *reward);
                player.Account.HasUntoldMissionRewards = true;
            }
        }
    }
    // They are not what the request at hand has won.
    player.TakeAwards();
}

// For requests that make no sense between seasons: the null of `SeasonRecord` becomes an error
// here.
Shared<Models::UserSeason> RunningSeasonRecord(Player& player) {
    const auto record = SeasonRecord(player);
    Require(record, Code::SeasonNotOpen);
    return record;
}

} // namespace

MasterData::Season CurrentSeason(const Call& call) {
    return call.Data.Get<MasterData::Seasons>().First(
        [&](const auto& season) { return IsInTerm(call.Now, season.StartAt(), season.EndAt()); });
}

Shared<Models::UserSeason> SeasonRecord(Player& player) {
    const auto season = CurrentSeason(player);
    if (!season.IsValid()) {
        return nullptr;
    }
    auto record = player.FindOrAdd(player.Account.Seasons, &Models::UserSeason::SeasonId, season.Id());
    // The count is filled in here, which is why the callers below may dereference it without a
    // check.
    record->DefeatEnemyCount = record->DefeatEnemyCount.value_or(0);
    return record;
}

void AddSeasonPoints(Player& player, int points) {
    // Counted before the season is looked up, so missions that ask for season points advance
    // between seasons as well.
    CountDeed(player, Deed::EarnSeasonPoints, points);
    const auto record = SeasonRecord(player);
    if (!record) {
        return;
    }
    *record->DefeatEnemyCount += points;
    for (const SeasonReward& step : ReachedSteps(player.Data, *record)) {
        // The maximum keeps the level from ever falling. If steps 1, 2 and 3 need 10, 20 and 30
        // points, then 25 points give level 2.
        record->Level = std::max<std::int64_t>(record->Level, step.Step());
    }
}

Shared<Models::UserSeasonReward> AwardSeasonLane(Player& player, int stepId, int lane) {
    const auto record = RunningSeasonRecord(player);
    const auto reached = ReachedSteps(player.Data, *record);
    // Searching only the reached steps refuses an unknown id, a step of another season and one not
    // yet reached, all in the same way.
    const auto step = std::ranges::find(reached, stepId, &SeasonReward::Id);
    // A lane other than these two is refused, `All` included, although it is a valid state of the
    // record.
    const bool isLaneOpen = lane == Free || (lane == BattlePass && record->BattlePassId != 0);
    Require(step != reached.end() && isLaneOpen, Code::SeasonCannotStepUp);

    const auto reward = RewardRecord(player, stepId);
    if (IsTaken(*reward, lane)) {
        // The client may never have seen the first reply.
        player.ReportAllPossessions();
    } else {
        Pay(player, *step, lane, *reward);
    }
    return reward;
}

void BuyNextSeasonStep(Player& player) {
    const auto record = RunningSeasonRecord(player);
    const auto next = player.Data.Get<MasterData::SeasonRewards>().First([&](const SeasonReward& step) {
        return step.SeasonId() == record->SeasonId && step.Step() == record->Level + 1;
    });
    // After the last step there is no next row, and the request is refused before anything is
    // spent.
    Require(next.IsValid(), Code::SeasonCannotStepUp);
    player.Spend(LocalAppConst::ItemId::FreeCrystal, next.ForceStepupCost());
    record->Level = next.Step();
    // Lifts the points to what the step needs: 250 become 300 when it asks for 300, and 320 stay.
    // Without this the level would rise, but the step's rewards could not be taken.
    record->DefeatEnemyCount = std::max<std::int64_t>(*record->DefeatEnemyCount, next.RequireKill());
}

void SettleEndedSeasons(Player& player) {
    const int current = CurrentSeason(player).Id();
    // Old seasons stay on the account and are gone through at each call. Lanes marked as taken are
    // skipped, so nothing is paid twice.
    for (const auto& record :
         player.Account.Seasons.Where([&](const auto& each) { return each->SeasonId != current; })) {
        PayUnclaimed(player, *record);
    }
}

void RestartMonthlySeason(Player& player) {
    Account& account = player.Account;
    const auto comesRound = [&](const auto& record) {
        return player.Data.ComesRound<MasterData::Seasons>(record->SeasonId);
    };
    // Both lists must still be whole while this pays, since without the step records every reached
    // lane would look unpaid.
    for (const auto& record : account.Seasons.Where(comesRound)) {
        PayUnclaimed(player, *record);
    }
    account.Seasons.RemoveIf(comesRound);
    account.SeasonRewards.RemoveIf(comesRound);
}

bool HasSeasonReward(Player& player) {
    const auto record = SeasonRecord(player);
    // With a pass a step is done only when both lanes are taken, so buying the pass makes steps
    // with just the free lane taken count again.
    return record && std::ranges::any_of(ReachedSteps(player.Data, *record), [&](const SeasonReward& step) {
               const auto taken =
                   FindBy(player.Account.SeasonRewards, &Models::UserSeasonReward::SeasonRewardId, step.Id());
               return !taken || taken->ReceiveState != (record->BattlePassId != 0 ? All : Free);
           });
}

} // namespace Quor::LocalServer
