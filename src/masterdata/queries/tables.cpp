/*
 * Gives access to the loaded tables, empties the memos and parses number lists.
 */
#include "masterdata/queries/tables.h"

#include "base/text.h"
#include "masterdata/master_data_manager.h"
#include "masterdata/queries/memo.h"

namespace Quor::MasterUtility {

const MasterData::TableSet& LoadedTables() {
    return Kestrel::MasterDataManager::Tables();
}

void ClearCache() {
    MemoBase::ClearAll();
}

std::vector<int> GetDelimitedIntList(std::string_view val) {
    std::vector<int> numbers;
    for (const std::string& piece : Split(val, ';')) {
        // Skipped pieces leave no gap: "3;x;5" gives 3 and 5, so positions can shift.
        if (const std::optional<int> number = TryParseInt(piece)) {
            numbers.push_back(*number);
        }
    }
    return numbers;
}

} // namespace Quor::MasterUtility
