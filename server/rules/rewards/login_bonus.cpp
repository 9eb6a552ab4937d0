/*
 * Pays two kinds of login reward: a regular bonus that goes round in a cycle, and event bonuses
 * that end after their last day. Both compare the time of the last receipt with the start of the
 * account's day, so each pays at most once a day. The regular bonus is refused with an error when
 * it is not due, while event bonuses with nothing to give are passed over and the ids of those
 * that paid are returned.
 */
#include "protocol/reward_columns.h"
#include "protocol/schema/event_login_bonus_rewards.h"
#include "protocol/schema/event_login_bonuses.h"
#include "protocol/schema/login_bonuses.h"
#include "server/rules/rewards/bonuses.h"
#include "server/rules/rewards/deeds.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using namespace MasterData;

// The highest day in the table, or 0 when it is empty. `AwardLoginBonus` divides by this, so
// `IsLoginBonusDue` has to rule out 0 first.
int CycleLength(const GameData& data) {
    int days = 0;
    for (const LoginBonus& row : data.Get<LoginBonuses>()) {
        days = std::max(days, row.Day());
    }
    return days;
}

/// False when today's reward has been given, or when the bonus has no day left.
bool GiveNextDay(Player& player, const EventLoginBonus& bonus) {
    const auto record =
        player.FindOrAdd(player.Account.EventLoginBonuses, &Models::UserEventLoginBonus::EventLoginBonusId, bonus.Id());
    // `LoginDays` counts the rewards taken, not the days passed: after two rewards the third is
    // next, however long the player was away.
    const auto reward = player.Data.Get<EventLoginBonusRewards>().First(
        [&](const auto& row) { return row.GroupId() == bonus.RewardGroupId() && row.Days() == record->LoginDays + 1; });
    // The login is noted even when nothing is given.
    record->LastLoginAt = ToDate(player.Now);
    if (!reward.IsValid() || ToUnix(record->LastReceiveAt) >= player.Account.DayStart) {
        return false;
    }
    ++record->LoginDays;
    record->LastReceiveAt = ToDate(player.Now);
    for (const auto& item : RewardColumns(reward)) {
        player.Give(item->ItemId, item->ItemCount, item->ItemAttribute);
    }
    return true;
}

} // namespace

bool IsLoginBonusDue(const Player& player) {
    return CycleLength(player.Data) > 0 && ToUnix(player.User.LoginBonusReceivedAt) < player.Account.DayStart;
}

void AwardLoginBonus(Player& player) {
    Require(IsLoginBonusDue(player), Code::CantReceiveLoginBonus);
    // With a cycle of 7, a count of 6 pays day 7, and a count of 7 pays day 1 again.
    const auto day = player.User.LoginBonusReceivedDays++ % CycleLength(player.Data) + 1;
    player.User.LoginBonusReceivedAt = ToDate(player.Now);
    CountDeed(player, Deed::TakeLoginBonus);
    for (const LoginBonus& row : player.Data.Get<LoginBonuses>().Where(&LoginBonus::Day, day)) {
        if (row.ItemPackGroupId() != 0) {
            player.AwardPack(row.ItemPackGroupId());
        } else {
            player.Award(row.ItemId(), row.ItemQuantity());
        }
    }
}

SharedList<int> GiveEventLoginBonuses(Player& player) {
    SharedList<int> paid;
    for (const EventLoginBonus& bonus : player.Data.Get<EventLoginBonuses>()) {
        if (player.IsOpen(bonus) && GiveNextDay(player, bonus)) {
            paid.push_back(bonus.Id());
        }
    }
    return paid;
}

Records<Models::UserEventLoginBonus> RunningEventLoginBonuses(const Player& player) {
    return player.Account.EventLoginBonuses.Where([&](const auto& record) {
        return player.IsOpen(player.Data.Get<EventLoginBonuses>().Find(record->EventLoginBonusId));
    });
}

} // namespace Quor::LocalServer
