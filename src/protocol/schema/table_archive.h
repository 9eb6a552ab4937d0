#pragma once

#include "protocol/schema/table_set.h"

#include <span>

namespace Quor::MasterData {

/// What the tables of one archive may add up to, so that a forged entry size cannot exhaust memory.
constexpr std::uint64_t MaxExtractedBytes = 256 * 1024 * 1024;

/// A server may leave out a table, and write its archive as it likes. In one that was stored, a wrong byte may have
/// hidden a table; but an archive names each entry twice.
enum class Origin { Server, Storage };

/// Reads the tables of a decrypted archive. An entry counts by the last part of its path; entries of `localMasters`
/// and of no table are passed over. Throws `DamagedDataError` if the archive or any table in it is bad.
TableSet ExtractZip(std::span<const std::uint8_t> zip, std::span<const std::string> localMasters,
                    Origin origin = Origin::Server);

} // namespace Quor::MasterData
