/*
 * Turns text into rows of cells, and loads such text from a remote asset by its address.
 */
#include "framework/utility/csv_utils.h"

#include "base/text.h"
#include "framework/assets/remote_asset_utility.h"

namespace Quor {

CSVUtils::CellsList CSVUtils::ParseCellsList(std::string_view text) {
    CellsList rows;
    for (const std::string& line : SplitLines(text)) {
        // Empty lines give no row either, so a row's index is not its line number.
        if (!line.empty() && !line.starts_with('#')) {
            rows.push_back(Split(line, ','));
        }
    }
    return rows;
}

std::optional<CSVUtils::CellsList> CSVUtils::LoadCellsList(const std::string& address) {
    using Kestrel::RemoteAssetUtility;
    if (!RemoteAssetUtility::Exists<TextAsset>(address)) {
        return std::nullopt;
    }
    const auto handle = RemoteAssetUtility::GetAssetHandle<TextAsset>(address);
    const Shared<TextAsset> asset = handle.WaitForCompletion();
    RemoteAssetUtility::ReleaseHandle(handle);
    // A null asset gives nothing, just as an unknown address does.
    return asset ? std::optional(ParseCellsList(asset->Text)) : std::nullopt;
}

} // namespace Quor
