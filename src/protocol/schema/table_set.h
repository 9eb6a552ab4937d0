#pragma once

#include "protocol/schema/table_buffer.h"

#include <memory>
#include <string>

namespace Quor::MasterData {

/// The tables that are loaded. Any number of threads may read a set that nobody changes.
class TableSet {
public:
    TableSet();

    /// Reads every table from the unencrypted files that the packer leaves in `content/tables`.
    static TableSet ReadFolder(const std::string& folder);

    /// Verifies a table file and takes it in place of any earlier one. Throws `DamagedDataError`.
    void Add(const TableLayout& layout, std::vector<std::uint8_t> file);

    /// Takes every table that `other` has.
    void Merge(const TableSet& other);

    template <class TRoot>
    bool Has() const {
        return _buffers.at(TRoot::Index) != nullptr;
    }

    /// Throws `std::logic_error` when the table is not loaded.
    template <class TRoot>
    TRoot Get() const {
        return TRoot(Require(TRoot::Index));
    }

private:
    const std::shared_ptr<const TableBuffer>& Require(int index) const;

    std::vector<std::shared_ptr<const TableBuffer>> _buffers;
};

} // namespace Quor::MasterData
