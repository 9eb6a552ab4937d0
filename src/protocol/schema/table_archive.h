#pragma once

#include "protocol/schema/table_set.h"

#include <span>

namespace Quor::MasterData {

/// What the tables of one archive may add up to, so that a forged entry size cannot exhaust memory.
constexpr std::uint64_t MaxExtractedBytes = 256 * 1024 * 1024;

/// A server may leave out a table. In an archive that was stored, it is a wrong byte that hides one.
enum class Completeness { AsSent, EveryTable };

/// Reads the tables of a decrypted archive. An entry counts by the last part of its path; entries of `localMasters`
/// and of no table are passed over. Throws `DamagedDataError` if the archive or any table in it is bad.
TableSet ExtractZip(std::span<const std::uint8_t> zip, std::span<const std::string> localMasters,
                    Completeness completeness = Completeness::AsSent);

} // namespace Quor::MasterData
