#pragma once

#include "base/nullable_text.h"
#include "base/record.h"
#include "base/shared.h"
#include "protocol/schema/row.h"
#include "server/rules/tables/terms.h"

#include <map>

namespace Quor::LocalServer {

/// The master tables of one month, and the few queries that every rule needs.
class GameData {
public:
    GameData(const MasterData::TableFiles& packed, UnixTime now);

    bool IsOfMonth(UnixTime now) const { return StartOfMonth(now) == _month; }
    /// The latest time at which the month's terms are still open.
    UnixTime LastMoment() const;

    template <class Table>
    Table Get() const {
        return _tables.Get<Table>();
    }

    /// Whether the row's term, which is its event's if it names one, returns every month.
    template <class Table>
    bool ComesRound(std::int64_t id) const {
        const auto row = _packed.Get<Table>().Find(static_cast<int>(id));
        if constexpr (requires { row.EventManagementId(); }) {
            if (row.EventManagementId() > 0) {
                return EventComesRound(row.EventManagementId());
            }
        }
        return Terms::IsMonthly(row.EndAt());
    }

    /// A game constant; 0 when it is missing, as on the client.
    int Int(std::string_view key) const;
    float Float(std::string_view key) const;

    /// A quantity of an item, scaled by the player's level if the item has a growth group.
    int Grown(int itemId, int quantity, int level) const;

    /// The `Value` of a growth group at a level; 0 when there is no such row.
    int GrowthValue(int groupId, int level) const;

private:
    std::string_view Constant(std::string_view key) const;
    bool EventComesRound(int id) const;

    UnixTime _month;
    MasterData::TableSet _packed;
    MasterData::TableSet _tables;
    std::map<std::string, std::string, std::less<>> _constants;
};

/// The ids of a column such as "101;102". A "0" stands for none.
std::vector<int> ParseIds(std::string_view text);

/// Reads a row's columns one after another into the members of a wire record.
class ColumnCursor : private MasterData::Row {
public:
    explicit ColumnCursor(const MasterData::Row& row) : Row(row) {}

    void Next(int& member) { member = ReadInt(_column++); }
    void Next(NullableText& member) { member = ReadString(_column++); }
    /// A time of 0 becomes null.
    void Next(std::optional<DateTime>& member);

private:
    int _column = 0;
};

/// For the wire records that repeat a master table's columns in order: shops, packs, gachas, seasons and event quests.
template <Record Model>
Shared<Model> FromRow(const MasterData::Row& row) {
    auto model = MakeShared<Model>();
    ColumnCursor cursor(row);
    model->WithFields([&](auto&... members) { (cursor.Next(members), ...); });
    return model;
}

} // namespace Quor::LocalServer
