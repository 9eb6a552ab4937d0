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
    return data.Get<MasterData::SeasonRewards>().Where([&](const SeasonReward& step) {
        return step.SeasonId() == record.SeasonId && step.RequireKill() <= record.DefeatEnemyCount.value_or(0);
    });
}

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
    record->DefeatEnemyCount = record->DefeatEnemyCount.value_or(0);
    return record;
}

void AddSeasonPoints(Player& player, int points) {
    CountDeed(player, Deed::EarnSeasonPoints, points);
    const auto record = SeasonRecord(player);
    if (!record) {
        return;
    }
    *record->DefeatEnemyCount += points;
    for (const SeasonReward& step : ReachedSteps(player.Data, *record)) {
        record->Level = std::max<std::int64_t>(record->Level, step.Step());
    }
}

Shared<Models::UserSeasonReward> AwardSeasonLane(Player& player, int stepId, int lane) {
    const auto record = RunningSeasonRecord(player);
    const auto reached = ReachedSteps(player.Data, *record);
    const auto step = std::ranges::find(reached, stepId, &SeasonReward::Id);
    const bool isLaneOpen = lane == Free || (lane == BattlePass && record->BattlePassId != 0);
    Require(step != reached.end() && isLaneOpen, Code::SeasonCannotStepUp);

    const auto taken =
        player.FindOrAdd(player.Account.SeasonRewards, &Models::UserSeasonReward::SeasonRewardId, stepId);
    if (taken->ReceiveState == lane || taken->ReceiveState == All) {
        // The client may never have seen the first reply.
        player.ReportAllPossessions();
        return taken;
    }
    taken->SeasonId = record->SeasonId;
    taken->ReceiveState = taken->ReceiveState ? All : lane;
    player.AwardShopItems(lane == Free ? step->RewardShopItemGroupkeyNormal() : step->RewardShopItemGroupkeyPass());
    return taken;
}

void BuyNextSeasonStep(Player& player) {
    const auto record = RunningSeasonRecord(player);
    const auto next = player.Data.Get<MasterData::SeasonRewards>().First([&](const SeasonReward& step) {
        return step.SeasonId() == record->SeasonId && step.Step() == record->Level + 1;
    });
    Require(next.IsValid(), Code::SeasonCannotStepUp);
    player.Spend(static_cast<int>(LocalAppConst::ItemId::FreeCrystal), next.ForceStepupCost());
    record->Level = next.Step();
    record->DefeatEnemyCount = std::max<std::int64_t>(*record->DefeatEnemyCount, next.RequireKill());
}

bool HasSeasonReward(Player& player) {
    const auto record = SeasonRecord(player);
    return record && std::ranges::any_of(ReachedSteps(player.Data, *record), [&](const SeasonReward& step) {
               const auto taken =
                   FindBy(player.Account.SeasonRewards, &Models::UserSeasonReward::SeasonRewardId, step.Id());
               return !taken || taken->ReceiveState != (record->BattlePassId != 0 ? All : Free);
           });
}

} // namespace Quor::LocalServer
