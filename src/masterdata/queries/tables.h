#pragma once

#include "protocol/schema/table_set.h"

#include <string_view>
#include <vector>

/// The game's questions to the master tables stand in `queries` of the lowest floor that can answer them. Main thread
/// only.
///
/// A miss gives the empty row (`IsValid` is false) or an empty list. Of several matches the lowest id wins, and lists
/// are in id order. Asking about a table that is not loaded throws. To read a row, include its table's header, as in
/// "protocol/schema/items.h".
namespace Quor::MasterUtility {

/// The tables that `MasterDataManager` holds.
const MasterData::TableSet& LoadedTables();

template <class TRoot>
TRoot GetTable() {
    return LoadedTables().Get<TRoot>();
}

/// Forgets remembered answers. Call it whenever the tables are released.
void ClearCache();

/// The numbers of a column that holds a ";" list. Pieces that are not numbers are skipped.
std::vector<int> GetDelimitedIntList(std::string_view val);

} // namespace Quor::MasterUtility
