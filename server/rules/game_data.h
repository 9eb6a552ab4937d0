#pragma once

#include "base/nullable_text.h"
#include "base/record.h"
#include "base/shared.h"
#include "protocol/schema/row.h"
#include "protocol/schema/table_set.h"
#include "server/rules/calendar.h"

#include <map>

namespace Quor::LocalServer {

/// The master tables, and the few queries that every rule needs.
class GameData {
public:
    explicit GameData(MasterData::TableSet tables);

    template <class Table>
    Table Get() const {
        return _tables.Get<Table>();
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
