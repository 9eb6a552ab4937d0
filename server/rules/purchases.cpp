/*
 * Derives a player's monthly spending limit from the birth date and a short table of age bands.
 */
#include "server/rules/purchases.h"

namespace Quor::LocalServer {
namespace {

constexpr int MonthsInYear = 12;

struct AgeBand {
    int YoungerThan;
    int MonthlyYen;
};
// Must rise by age, as the first match wins: a player of 15 gets 5,000, and from the 16th birthday
// 20,000.
constexpr AgeBand AgeBands[] = {{16, 5'000}, {20, 20'000}};

} // namespace

int AgePurchaseLimit(const Player& player) {
    if (const auto& birthDate = player.Account.BirthDate) {
        for (const AgeBand& band : AgeBands) {
            if (ToDate(player.Now) < birthDate->AddMonths(band.YoungerThan * MonthsInYear)) {
                return band.MonthlyYen;
            }
        }
    }
    return 0;
}

} // namespace Quor::LocalServer
