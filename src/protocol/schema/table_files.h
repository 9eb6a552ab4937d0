#pragma once

#include "base/bytes.h"
#include "protocol/schema/table_set.h"

#include <functional>
#include <map>

// Table files as bytes, for whoever publishes them.
namespace Quor::MasterData {

/// By file name.
using TableFiles = std::map<std::string, Bytes, std::less<>>;

/// Reads the unencrypted files that the packer leaves in `content/tables`.
TableFiles ReadTableFiles(const std::string& folder);

/// Throws `DamagedDataError`.
TableSet LoadTables(const TableFiles& files);

/// Passes every whole number of the tables with terms through `rewrite`, and returns the files that this changed.
TableFiles RewriteNumbers(const TableFiles& files,
                          const std::function<std::int64_t(std::string_view column, std::int64_t value)>& rewrite);

/// The archive with these entries replaced, and with a comment. The same arguments always give the same bytes.
Bytes ReviseZip(ByteView zip, const TableFiles& replacements, std::string_view comment);

} // namespace Quor::MasterData
