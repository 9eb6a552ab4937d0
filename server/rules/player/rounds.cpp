#include "server/rules/player/rounds.h"

#include "base/numeric.h"
#include "protocol/schema/event_login_bonuses.h"
#include "protocol/schema/event_quests.h"
#include "protocol/schema/exchange_items.h"
#include "protocol/schema/gachas.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/shops.h"
#include "server/rules/rewards/missions.h"
#include "server/rules/rewards/season.h"

namespace Quor::LocalServer {
namespace {

constexpr UnixTime HalfMonth = 15 * Day;

/// Drops the records whose `key` names a row of the table that comes round.
template <class Table, class T, class Key>
void Forget(const GameData& data, Records<T>& records, Key T::* key) {
    records = records.Where([&](const Shared<T>& record) { return !data.ComesRound<Table>((*record).*key); });
}

void RenewPackLimits(Player& player) {
    const GameData& data = player.Data;
    player.Account.ShopPacks = player.Account.ShopPacks.Where([&](const Shared<Models::UserShopPack>& record) {
        const auto pack = data.Get<MasterData::ShopPacks>().Find(static_cast<int>(record->ShopPackId));
        return !data.ComesRound<MasterData::ShopPacks>(pack.Id()) && !data.ComesRound<MasterData::Shops>(pack.ShopId());
    });
}

void RefillBoxes(Player& player) {
    Forget<MasterData::Gachas>(player.Data, player.Account.Gachas, &Models::UserGacha::GachaId);
    Forget<MasterData::Gachas>(player.Data, player.Account.BoxGachaItems, &Models::UserBoxGachaItem::GachaId);
}

void RenewEventTries(Player& player) {
    Forget<MasterData::EventQuests>(player.Data, player.Account.EventQuests, &Models::UserEventQuest::EventQuestId);
}

void RestartLoginCards(Player& player) {
    Forget<MasterData::EventLoginBonuses>(player.Data, player.Account.EventLoginBonuses,
                                          &Models::UserEventLoginBonus::EventLoginBonusId);
}

/// Left-over tokens are not lost: each is worth something else.
void ExchangeExpiredItems(Player& player) {
    const auto entry = [](int itemId, int count) {
        return Share(Models::ItemObject{.ItemId = itemId, .ItemCount = count});
    };
    for (const MasterData::ExchangeItem& rate : player.Data.Get<MasterData::ExchangeItems>()) {
        const auto held = FindBy(player.Account.Items, &Models::UserItem::ItemId, rate.FromItemId());
        if (!held || held->ItemCount == 0 || !player.IsOpen(rate)) {
            continue;
        }
        const int expired = SaturateToInt(std::exchange(held->ItemCount, 0)); // Not spent, as a mission would count it.
        const int received = SaturateToInt(std::int64_t{expired} * rate.ToRate() / rate.FromRate());
        player.Give(rate.ToItemId(), received);
        player.Account.ExpiredItems.push_back(entry(rate.FromItemId(), expired));
        player.Account.ItemsForExpired.push_back(entry(rate.ToItemId(), received));
    }
}

/// Each feature clears its share here: limits and progress, but nothing that the player owns.
void ClearLastRound(Player& player) {
    RestartMonthlyMissions(player);
    RestartMonthlySeason(player); // After the missions, which may have earned its last points.
    RenewPackLimits(player);
    RefillBoxes(player);
    RenewEventTries(player);
    RestartLoginCards(player);
    ExchangeExpiredItems(player);
}

/// Each date begins once, so neither a clock that is set back nor a journey west starts a day again.
void TurnDay(Player& player) {
    const std::int64_t date = ToDate(player.Now).Ticks() / TimeSpan::TicksPerDay;
    if (date > player.Account.Date) {
        // Earlier versions noted no date. Their accounts may have been used today.
        player.Account.DayStart = player.Account.Date == 0 ? StartOfDay(player.Now) : player.Now;
        player.Account.Date = date;
    }
}

} // namespace

void TurnRound(Player& player) {
    TurnDay(player);
    // A clock that is set back starts no round, and neither does its return. Nor does another time zone: in whichever
    // one the last month began, its middle lies in the same month.
    const UnixTime month = StartOfMonth(player.Now);
    if (month > StartOfMonth(player.Account.Round + HalfMonth)) {
        ClearLastRound(player);
        player.Account.Round = month;
    }
}

} // namespace Quor::LocalServer
