/*
 * Keeps one slot per layout, found by the layout's `Index`, which is null until `Add` or `Merge`
 * fills it. Merged sets share the immutable buffers instead of copying them.
 */
#include "protocol/schema/table_set.h"

#include "protocol/schema/table_files.h"
#include "protocol/schema/table_layout.h"

namespace Quor::MasterData {

TableSet::TableSet() : _buffers(MasterDataConstants::FileNameDictionary().size()) {}

TableSet TableSet::ReadFolder(const std::string& folder) {
    return LoadTables(ReadTableFiles(folder));
}

// The new buffer is built before the slot changes, so a file that fails verification leaves the
// earlier table in place.
void TableSet::Add(const TableLayout& layout, std::vector<std::uint8_t> file) {
    _buffers.at(layout.Index) = std::make_shared<const TableBuffer>(layout, std::move(file));
}

void TableSet::Merge(const TableSet& other) {
    for (const auto& buffer : other._buffers) {
        if (buffer) {
            _buffers.at(buffer->Layout().Index) = buffer;
        }
    }
}

const std::shared_ptr<const TableBuffer>& TableSet::Require(int index) const {
    const auto& buffer = _buffers.at(index);
    if (!buffer) {
        const std::string name(MasterDataConstants::FileNameDictionary()[index].RootName);
        throw std::logic_error("The master table " + name + " is not loaded.");
    }
    return buffer;
}

} // namespace Quor::MasterData
