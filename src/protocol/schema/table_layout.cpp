/*
 * Serves the `Layouts` array from the included fragment as a span, or searches it from the front
 * for an exact file name, without copying a layout.
 */
#include "protocol/schema/table_layout.h"

namespace Quor::MasterData {
namespace {

#include "protocol/schema/layouts.inc"

} // namespace

std::span<const TableLayout> MasterDataConstants::FileNameDictionary() {
    return Layouts;
}

const TableLayout* MasterDataConstants::FindByFileName(std::string_view fileName) {
    for (const TableLayout& layout : Layouts) {
        if (layout.FileName == fileName) {
            return &layout;
        }
    }
    return nullptr;
}

} // namespace Quor::MasterData
