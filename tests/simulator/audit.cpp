/*
 * Checks one account in up to three places: the text on the screen, the stores of the running game
 * and the accounts in the server's data folder. Each difference goes to Witness as a sentence, and
 * the checks after it still run. The reply itself carries only a summary. Texts are looked up by
 * object name, so the home tab has to be showing.
 */
#include "base/files.h"
#include "engine/loop/loop.h"
#include "engine/ui/inspection.h"
#include "masterdata/queries/constants.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/user_data_store.h"
#include "programs/driver/driver.h"
#include "server/rules/tables/calendar.h"
#include "server/storage/accounts.h"
#include "tests/simulator/weather.h"
#include "tests/simulator/wins.h"
#include "tests/simulator/witness.h"

#include <fmt/core.h>

#include <map>

namespace Quor {
namespace {

// An object that is not found yields a word instead of an error, so the comparison still runs and
// reports "nothing".
std::string TextOf(std::string_view name) {
    const auto found = Inspection::Find(name);
    return found ? found->Text : "nothing";
}

LocalServer::Account ReadAccount(int id) {
    LocalServer::Accounts accounts(DataFolder() + "/server");
    // Named so that it lives until the account has been loaded; a temporary would end before the
    // next line.
    const auto transaction = accounts.Begin();
    return accounts.Load(id).value();
}

void Compare(std::string_view what, const std::string& first, const std::string& second) {
    if (first != second) {
        Witness::Report(fmt::format("{}: {} and {}", what, first, second));
    }
}

void Compare(std::string_view what, std::int64_t first, std::int64_t second) {
    Compare(what, std::to_string(first), std::to_string(second));
}

// Sorted by item, so the order of the records does not matter. A count of 0 is the same as no
// record: {5: 0, 7: 3} and {7: 3} both become {7: 3}.
template <class Records>
std::map<std::int64_t, std::int64_t> CountsOf(const Records& records) {
    std::map<std::int64_t, std::int64_t> counts;
    for (const auto& record : records) {
        if (record->ItemCount != 0) {
            counts[record->ItemId] = record->ItemCount;
        }
    }
    return counts;
}

/// The game counts the energy by itself from one reply to the next, and shows it anew every second.
void CompareEnergy(const Server::Models::User& user) {
    const LocalServer::Stock stock{static_cast<int>(user.MaxActionPoint), MasterUtility::GetConstInt("ap_interval")};
    const auto textAt = [&](LocalServer::UnixTime now) {
        // Energy at or above the maximum is taken as stored, so 130 of 100 reads "130/100".
        const bool isRefilling = user.ActionPoint < user.MaxActionPoint;
        return fmt::format("{}/{}", isRefilling ? stock.CountAt(now, user.ActionPointRecoveredAt) : user.ActionPoint,
                           user.MaxActionPoint);
    };
    const LocalServer::UnixTime now = ServerClock().Now().ToUnixSeconds();
    const std::string shown = TextOf("Box/actionPointText");
    // The display may lag, so the text of two seconds ago passes too. If 41 became 42 a second
    // ago, a shown "41/100" is accepted.
    Compare("energy, shown and on the server", shown, shown == textAt(now - 2) ? shown : textAt(now));
}

/// "audit" compares what the home tab shows, what the game believes and what the server has.
const Driver::Command Audit("audit", [](const std::string&, Driver::Reply& reply) {
    const auto user = GetDataStore<UserDataStore>();
    const LocalServer::Account account = ReadAccount(user->Id.Value());
    Wins::JudgeAtHome();
    Compare("gold, shown and held", TextOf("userGoldText"), std::to_string(user->AllGold.Value()));
    Compare("crystals, shown and held", TextOf("allCrystalText"), std::to_string(user->AllCrystal.Value()));
    // The server keeps two parts where the game holds one sum: 500 and 20 there must be 520 here.
    Compare("gold, here and on the server", user->AllGold.Value(), account.User->Gold + account.User->PremiumGold);
    Compare("crystals, here and on the server", user->AllCrystal.Value(),
            account.User->FreeCrystal + account.User->Crystal);
    Compare("level, here and on the server", user->Level.Value(), account.User->Level);
    CompareEnergy(*account.User);
    if (CountsOf(GetDataStore<UserItemsDataStore>()->List.View()) != CountsOf(account.Items.View())) {
        Witness::Report("the items differ here and on the server");
    }
    if (Witness::HasReadNewsBefore() && !Weather::MayHaveSpoilt("news") && Inspection::Find("newsNoticeObject")) {
        Witness::Report("news that have been read are marked as new");
    }
    const std::string orders = DataFolder() + "/stand_in_store";
    reply.Add("undelivered", Files::FolderExists(orders) && !Files::List(orders).empty());
    reply.Add("account", account.User->Id).Add("gold", user->AllGold.Value()).Add("crystals", user->AllCrystal.Value());
});

} // namespace
} // namespace Quor
