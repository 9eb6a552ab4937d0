/*
 * Keeps one month's master tables in two forms: as packed, where a monthly term is still negative,
 * and with those terms turned into times. Lookups read the second form; whether a term comes round
 * is asked of the first, since the sign is gone from the other. The free functions turn column
 * values into ids and dates.
 */
#include "server/rules/tables/game_data.h"

#include "base/text.h"
#include "protocol/growth_curve.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/game_constants.h"
#include "protocol/schema/growths.h"
#include "protocol/schema/items.h"

namespace Quor::LocalServer {

GameData::GameData(const MasterData::TableFiles& packed, UnixTime now)
    : _month(StartOfMonth(now)), _packed(MasterData::LoadTables(packed)), _tables(Terms::Load(packed, now)) {
    for (const auto& row : Get<MasterData::GameConstants>()) {
        // The first row wins if a key occurs twice.
        _constants.emplace(row.TextKey(), row.Value());
    }
}

// For March this goes to 1 April 00:00:00 and back to 31 March 23:59:58, one second before monthly
// terms end.
UnixTime GameData::LastMoment() const {
    // A term ends with the month's last second, and that is not part of it.
    return ToUnix(ToDate(_month).AddMonths(1)) - 2;
}

int GameData::Int(std::string_view key) const {
    return TryParseInt(Constant(key)).value_or(0);
}

float GameData::Float(std::string_view key) const {
    return TryParseFloat(Constant(key)).value_or(0);
}

int GameData::Grown(int itemId, int quantity, int level) const {
    const int groupId = Get<MasterData::Items>().Find(itemId).QuantityGrowth();
    return GrowQuantity(quantity, FindGrowth(Get<MasterData::Growths>(), groupId, level));
}

int GameData::GrowthValue(int groupId, int level) const {
    return FindGrowth(Get<MasterData::Growths>(), groupId, level).Value();
}

std::string_view GameData::Constant(std::string_view key) const {
    const auto found = _constants.find(key);
    return found != _constants.end() ? found->second : std::string_view();
}

bool GameData::EventComesRound(int id) const {
    return ComesRound<MasterData::EventManagements>(id);
}

std::vector<int> ParseIds(std::string_view text) {
    std::vector<int> ids;
    for (const std::string& piece : Split(text, ';', EmptyPieces::Remove)) {
        // "101;;0;102" gives 101 and 102.
        if (const int id = ParseInt(piece); id != 0) {
            ids.push_back(id);
        }
    }
    return ids;
}

void ColumnCursor::Next(std::optional<DateTime>& member) {
    // The cursor moves on for a time of 0 too, so later members stay in step with their columns.
    const UnixTime time = ReadLong(_column++);
    member = time != 0 ? std::optional(ToDate(time)) : std::nullopt;
}

} // namespace Quor::LocalServer
