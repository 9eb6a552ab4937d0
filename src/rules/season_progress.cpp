/*
 * Works out the season, its reward steps and the player's level and points from the stored season
 * record. Every function reads the record anew, so results follow the store, and a missing record
 * is replaced by a default one.
 */
#include "rules/season_progress.h"

#include "framework/utility/date_time_utility.h"
#include "masterdata/queries/shops.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/schema/season_rewards.h"
#include "protocol/schema/seasons.h"

#include <algorithm>

namespace Quor::SeasonProgress {
namespace {

Models::UserSeason Record() {
    const auto record = GetDataStore<UserSeasonDataStore>()->UserSeason;
    return record ? *record : Models::UserSeason();
}

} // namespace

MasterData::Season Season() {
    return MasterUtility::GetSeason(static_cast<int>(Record().SeasonId));
}

std::vector<MasterData::SeasonReward> Steps() {
    return MasterUtility::GetSeasonRewards(static_cast<int>(Record().SeasonId));
}

MasterData::SeasonReward Step(int step) {
    const std::vector<MasterData::SeasonReward> steps = Steps();
    // Steps are matched by their number, not by their place in the list.
    const auto found = std::ranges::find(steps, step, &MasterData::SeasonReward::Step);
    return found == steps.end() ? MasterData::SeasonReward() : *found;
}

int Level() {
    return static_cast<int>(Record().Level);
}

int Points() {
    return static_cast<int>(Record().DefeatEnemyCount.value_or(0));
}

Band Towards(int step, int points) {
    const MasterData::SeasonReward goal = Step(step);
    // Requirements are running totals. If step 1 takes 100 and step 2 takes 250, 160 points
    // towards step 2 give 60 gained of 150, a fill of 0.4. With no row for step 0, the first step
    // starts from 0.
    const int start = Step(step - 1).RequireKill();
    return goal.IsValid() ? Band{points - start, goal.RequireKill() - start} : Band();
}

std::string RemainingTime() {
    const MasterData::Season season = Season();
    if (!season.IsValid()) {
        return {};
    }
    return DateTimeUtility::GetRemainingTimeInFull(ServerClock().ToLoaclDateTime(season.EndAt()) - ServerClock().Now());
}

} // namespace Quor::SeasonProgress
