/*
 * Prepares an account for one request and keeps the values that depend on time or level.
 * Construction bounds the stocks and then recounts the action points from the date on which they
 * will be full. After that, spending and levelling both go through SetActionPoints, which keeps
 * the count and its dates in step. GiveExp and Give call each other, since a level pays its reward
 * as an item. The remaining methods answer whether a pass or a dated row applies at the request's
 * time.
 */
#include "server/rules/player/player.h"

#include "base/text.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/player_levels.h"

#include <algorithm>

namespace Quor::LocalServer {

// Account is declared before User in the class, so it is filled by the time User binds to the
// record inside it. The order of the two members must stay.
Player::Player(const Call& call, LocalServer::Account account)
    : Call(call), Account(std::move(account)), User(*Account.User) {
    BoundStocks();
    // Runs after BoundStocks, so the count comes from a corrected date. A count at or above the
    // maximum does not refill and is left as it is.
    if (User.ActionPoint < User.MaxActionPoint) {
        User.ActionPoint = ActionPointStock().CountAt(Now, User.ActionPointRecoveredAt);
    }
}

Player Player::LoggedIn(const Call& call) {
    Require(call.Session->AccountId, Code::SessionError);
    // A ban ends the session, and the next login says why.
    Require(!call.Scenario.Banned, Code::SessionError);
    auto account = call.Accounts.Load(*call.Session->AccountId);
    Require(account, Code::UserNotFound);
    return {call, std::move(*account)};
}

void Player::BoundStocks() {
    const auto bound = [this](const char* capacity, const char* interval, UnixTime unit, auto& fullAt) {
        Stock{Data.Int(capacity), Data.Int(interval) * unit}.Bound(Now, fullAt);
    };
    ActionPointStock().Bound(Now, User.ActionPointRecoveredAt);
    bound("free_resurrection", "free_resurrection_interval", Hour, User.FreeResurrectionRecoveredAt);
    bound("ad_resurrection", "ad_resurrection_interval", Hour, User.AdResurrectionRecoveredAt);
    bound("npc_roulette_adsense_times", "npc_roulette_adsense_interval", Minute, User.RouletteAdRecoveredAt);
    bound("staminashop_ad_limittime", "staminashop_ad_interval", Hour, User.ActionPointAdRecoveredAt);
}

// The division drops a part minute: an interval of two and a half minutes counts as two.
Stock Player::ActionPointStock() const {
    // The client counts in whole minutes, and both must arrive at the same number.
    return {static_cast<int>(User.MaxActionPoint), Data.Int("ap_interval") / Minute * Minute};
}

// While a refill runs, the full date moves by one interval per point, which keeps a part-refilled
// point. With 7 of 10 points and 2.5 intervals to go, spending 2 leaves 4.5 intervals. From a full
// stock, spending 2 starts afresh with 2 intervals. The old count is needed for this, so it is
// overwritten last.
void Player::SetActionPoints(std::int64_t count) {
    const UnixTime interval = ActionPointStock().Interval;
    UnixTime fullAt = Now;
    if (count < User.MaxActionPoint) {
        const bool wasRefilling = User.ActionPoint < User.MaxActionPoint;
        fullAt = wasRefilling ? ToUnix(User.ActionPointRecoveredAt) + (User.ActionPoint - count) * interval
                              : Now + (User.MaxActionPoint - count) * interval;
    }
    User.ActionPoint = count;
    User.ActionPointRecoveredAt = ToDate(fullAt);
    User.ActionPointUpdatedAt = ToDate(Now);
}

void Player::SpendActionPoints(int count) {
    Require(User.ActionPoint >= count, Code::UserActionPointShorten);
    SetActionPoints(User.ActionPoint - count);
}

void Player::GiveExp(int amount) {
    AddCapped(User.Exp, amount, INT32_MAX);
    const auto levels = Data.Get<MasterData::PlayerLevels>();
    // Row values are totals, as Exp is never reduced: with 50 for level 2 and 120 for level 3, 130
    // points lift level 1 straight to 3. The level is raised before its reward is given, so a
    // reward of experience, which enters this method again, cannot pay the same level twice.
    while (User.Level < Data.Int("player_level_limit")) {
        const auto next = levels.Find(static_cast<int>(User.Level) + 1);
        if (!next.IsValid() || User.Exp < next.Exp()) {
            return;
        }
        User.Level = next.Id();
        User.MaxActionPoint = next.ActionPoint();
        // Refills to the new maximum, but a count that is already higher stays: 130 points remain
        // 130 when the maximum becomes 102.
        SetActionPoints(std::max(User.ActionPoint, User.MaxActionPoint));
        Give(next.RewardItemId(), next.RewardItemQuantity());
    }
}

bool Player::HasAdSkipPass() const {
    return Now < ToUnix(User.AdPassLimitAt);
}

void Player::CheckAdSkip(std::optional<int> isSkipAd) const {
    // A request that leaves the flag out passes, since an empty optional never equals On.
    Require(isSkipAd != LocalAppConst::On || HasAdSkipPass(), Code::UserItemNotFound);
}

bool Player::IsInCountriesOf(int eventManagementId) const {
    const auto event = Data.Get<MasterData::EventManagements>().Find(eventManagementId);
    const auto countries = Split(event.TargetCountries(), ',', EmptyPieces::Remove);
    // An event that lists no countries is held everywhere.
    return countries.empty() || std::ranges::count(countries, User.Country.Text()) > 0;
}

bool Player::IsOpen(UnixTime start, UnixTime end, int eventManagementId) const {
    if (eventManagementId <= 0) {
        return IsInTerm(Now, start, end);
    }
    const auto event = Data.Get<MasterData::EventManagements>().Find(eventManagementId);
    // The event's dates replace the row's own, and an unknown event counts as closed.
    return event.IsValid() && IsInCountriesOf(eventManagementId) && IsInTerm(Now, event.StartAt(), event.EndAt());
}

} // namespace Quor::LocalServer
