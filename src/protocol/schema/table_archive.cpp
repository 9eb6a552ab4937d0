/*
 * Turns a zip archive held in memory into a set of tables. ExtractZip opens the archive, matches
 * each entry to a table layout by file name and unpacks only the matches, under one size limit for
 * all of them. Every failure found here leaves through Refuse as a DamagedDataError, so no partly
 * filled set is returned.
 */
#include "protocol/schema/table_archive.h"

#include "protocol/schema/table_layout.h"

#include <fmt/core.h>
#include <zip.h>

#include <algorithm>

namespace Quor::MasterData {
namespace {

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using EntryReader = std::unique_ptr<zip_file_t, decltype(&zip_fclose)>;

[[noreturn]] void Refuse(std::string_view reason) {
    throw DamagedDataError(fmt::format("The master data archive is damaged: {}.", reason));
}

Archive OpenArchive(std::span<const std::uint8_t> zip, Origin origin) {
    // libzip would take no bytes at all for an archive without entries.
    if (zip.empty()) {
        Refuse("it is empty");
    }
    // The 0 tells libzip not to free the bytes. It reads them in place, so `zip` must outlive the
    // archive.
    zip_source_t* source = zip_source_buffer_create(zip.data(), zip.size(), 0, nullptr);
    // ZIP_CHECKCONS makes libzip compare the central directory with the local headers and refuse
    // the archive if they differ.
    const int flags = ZIP_RDONLY | (origin == Origin::Storage ? ZIP_CHECKCONS : 0);
    Archive archive(source ? zip_open_from_source(source, flags, nullptr) : nullptr, zip_discard);
    if (!archive) {
        // An opened archive owns its source, but after a failed open it still belongs to the
        // caller. Freeing null does nothing.
        zip_source_free(source);
        Refuse("it is not a sound zip file");
    }
    return archive;
}

/// A directory's path ends in a slash, so its name is empty and matches no table.
std::string_view LastPathComponent(std::string_view path) {
    const std::size_t slash = path.find_last_of('/');
    return slash == std::string_view::npos ? path : path.substr(slash + 1);
}

/// Grows with the data that is really there, not with the size that the entry claims.
std::vector<std::uint8_t> ReadEntry(zip_t* archive, const zip_stat_t& entry) {
    constexpr std::size_t ChunkSize = 4096;

    const EntryReader reader(zip_fopen_index(archive, entry.index, 0), zip_fclose);
    if (!reader) {
        Refuse(fmt::format("\"{}\" cannot be opened", entry.name));
    }
    std::vector<std::uint8_t> bytes;
    std::uint8_t chunk[ChunkSize];
    zip_int64_t count = 0;
    // With `<=` the loop asks once more after the last byte, and that read at the end is where
    // libzip reports a wrong checksum. An entry of 5,000 bytes takes reads of 4,096, 904 and 0.
    // One that holds more than it claims stops the loop within a chunk of the claimed size.
    while (bytes.size() <= entry.size && (count = zip_fread(reader.get(), chunk, ChunkSize)) > 0) {
        bytes.insert(bytes.end(), chunk, chunk + count);
    }
    // A count below zero is a read error; one above zero means that there was more data than
    // claimed.
    if (count != 0 || bytes.size() != entry.size) {
        Refuse(fmt::format("\"{}\" does not match its recorded size or checksum", entry.name));
    }
    bytes.shrink_to_fit();
    return bytes;
}

} // namespace

TableSet ExtractZip(std::span<const std::uint8_t> zip, std::span<const std::string> localMasters, Origin origin) {
    const Archive archive = OpenArchive(zip, origin);
    const zip_int64_t entryCount = zip_get_num_entries(archive.get(), 0);

    TableSet tables;
    std::uint64_t allowance = MaxExtractedBytes;
    for (zip_int64_t index = 0; index < entryCount; ++index) {
        zip_stat_t entry;
        if (zip_stat_index(archive.get(), index, 0, &entry) != 0) {
            Refuse("an entry cannot be read");
        }
        const TableLayout* layout = MasterDataConstants::FindByFileName(LastPathComponent(entry.name));
        // Skipped entries are neither unpacked nor charged to the allowance.
        if (!layout || std::ranges::count(localMasters, layout->FileName) > 0) {
            continue;
        }
        // Comparing first keeps the unsigned subtraction from wrapping. After tables of 200 MiB,
        // 56 MiB are left for the rest. ReadEntry holds each entry to its claimed size, so the
        // claims add up to the real total.
        if (entry.size > allowance) {
            Refuse(fmt::format("\"{}\" is too large", entry.name));
        }
        allowance -= entry.size;
        tables.Add(*layout, ReadEntry(archive.get(), entry));
    }
    return tables;
}

} // namespace Quor::MasterData
