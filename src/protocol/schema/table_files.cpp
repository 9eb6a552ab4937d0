/*
 * Reads table files into a map by name, turns such a map into a verified `TableSet`, rewrites
 * numbers inside the files, and copies a zip archive with some entries replaced. `LoadTables` and
 * `RewriteNumbers` find each file's layout by its name and throw for a name that has none. What
 * `RewriteNumbers` returns can go straight to `ReviseZip` as replacements.
 */
#include "protocol/schema/table_files.h"

#include "base/files.h"
#include "base/numeric.h"
#include "protocol/schema/table_layout.h"

#include <flatbuffers/flatbuffers.h>
#include <zip.h>

#include <algorithm>
#include <ctime>

namespace Quor::MasterData {
namespace {

using FlatTable = flatbuffers::Table;
using RowVector = flatbuffers::Vector<flatbuffers::Offset<FlatTable>>;
using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using Buffer = std::unique_ptr<zip_source_t, decltype(&zip_source_free)>;
using Rewrite = std::function<std::int64_t(std::string_view, std::int64_t)>;

/// Any fixed time that a zip file can hold.
constexpr std::time_t EntryTime = 1'000'000'000;

const TableLayout& LayoutOf(std::string_view fileName) {
    const TableLayout* layout = MasterDataConstants::FindByFileName(fileName);
    return layout ? *layout : throw DamagedDataError("There is no table " + std::string(fileName) + ".");
}

// Columns stand in field order, so `index` advances for absent fields too; otherwise later columns
// would be paired with the wrong fields. An absent field has no bytes to overwrite, so `rewrite`
// never sees it. An Int is widened for `rewrite` and narrowed again by `SaturateToInt`.
void RewriteRow(FlatTable& row, const TableLayout& layout, const Rewrite& rewrite) {
    for (flatbuffers::voffset_t index = 0; const Column& column : layout.Columns) {
        const auto field = flatbuffers::FieldIndexToOffset(index++);
        if (!row.CheckField(field)) {
            continue;
        }
        if (column.Type == ColumnType::Long) {
            row.SetField(field, rewrite(column.Name, row.GetField<std::int64_t>(field, 0)));
        } else if (column.Type == ColumnType::Int) {
            row.SetField(field, SaturateToInt(rewrite(column.Name, row.GetField<std::int32_t>(field, 0))));
        }
    }
}

// Changes its own copy, and follows pointers in it only once a temporary `TableBuffer` has
// accepted the same bytes. The result is not verified again, so `rewrite` has to leave the ids
// ascending.
Bytes RewriteFile(Bytes file, const TableLayout& layout, const Rewrite& rewrite) {
    const int rowCount = TableBuffer(layout, file).RowCount(); // Verifies the file.
    auto* root = flatbuffers::GetMutableRoot<FlatTable>(file.data());
    auto* rows = root->GetPointer<RowVector*>(flatbuffers::FieldIndexToOffset(0));
    for (int index = 0; index < rowCount; ++index) {
        RewriteRow(*rows->GetMutableObject(index), layout, rewrite);
    }
    return file;
}

void Check(bool succeeded) {
    if (!succeeded) {
        throw DamagedDataError("The master data archive cannot be revised.");
    }
}

// The source neither copies nor frees the bytes, so they must outlive every read. For a replaced
// entry, that comes as late as `zip_close`.
Buffer MakeBuffer(ByteView bytes) {
    return {zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr), zip_source_free};
}

// If opening fails, `buffer` still holds the only reference. After success either side may let go
// first: the original's buffer is dropped at once, while the result's is read after its archive
// has closed.
Archive Open(const Buffer& buffer, int flags) {
    Archive archive(zip_open_from_source(buffer.get(), flags, nullptr), zip_discard);
    Check(archive != nullptr);
    // The archive would take the buffer with it when it closes.
    zip_source_keep(buffer.get());
    return archive;
}

// A successful add takes over `source`, while a failed one leaves it to be freed here. The fixed
// time keeps the clock out of the output.
void AddEntry(zip_t* archive, const char* name, zip_source_t* source) {
    const zip_int64_t index = zip_file_add(archive, name, source, 0);
    if (index < 0) {
        zip_source_free(source);
    }
    Check(index >= 0 && zip_file_set_mtime(archive, index, EntryTime, 0) == 0);
}

Bytes ReadAll(zip_source_t* source) {
    zip_stat_t status;
    Check(zip_source_stat(source, &status) == 0 && zip_source_open(source) == 0);
    Bytes bytes(status.size);
    const zip_int64_t count = zip_source_read(source, bytes.data(), bytes.size());
    zip_source_close(source);
    Check(count == std::ssize(bytes));
    return bytes;
}

} // namespace

TableFiles ReadTableFiles(const std::string& folder) {
    TableFiles files;
    for (const TableLayout& layout : MasterDataConstants::FileNameDictionary()) {
        files.emplace(layout.FileName, Files::ReadBytes(folder + "/" + std::string(layout.FileName)));
    }
    return files;
}

TableSet LoadTables(const TableFiles& files) {
    TableSet tables;
    for (const auto& [name, file] : files) {
        tables.Add(LayoutOf(name), file);
    }
    return tables;
}

TableFiles RewriteNumbers(const TableFiles& files, const Rewrite& rewrite) {
    TableFiles changed;
    for (const auto& [name, file] : files) {
        const TableLayout& layout = LayoutOf(name);
        if (std::ranges::count(layout.Columns, ColumnType::Long, &Column::Type) == 0) {
            continue;
        }
        if (Bytes rewritten = RewriteFile(file, layout, rewrite); rewritten != file) {
            changed.emplace(name, std::move(rewritten));
        }
    }
    return changed;
}

// Into a new archive, because libzip 1.7 corrupts the heap when it changes one in memory.
Bytes ReviseZip(ByteView zip, const TableFiles& replacements, std::string_view comment) {
    // Entries keep their order, and a replacement that names no entry is ignored. Copied entries
    // are read from `original` while `revised` closes, so `original` is declared first and
    // destroyed last.
    const Archive original = Open(MakeBuffer(zip), ZIP_RDONLY);
    const Buffer result = MakeBuffer({});
    Archive revised = Open(result, ZIP_TRUNCATE);
    for (zip_int64_t index = 0; index < zip_get_num_entries(original.get(), 0); ++index) {
        const char* name = zip_get_name(original.get(), index, 0);
        const auto file = replacements.find(name);
        AddEntry(revised.get(), name,
                 file != replacements.end() ? MakeBuffer(file->second).release()
                                            : zip_source_zip(revised.get(), original.get(), index, 0, 0, -1));
    }
    Check(zip_set_archive_comment(revised.get(), comment.data(), comment.size()) == 0);
    Check(zip_close(revised.get()) == 0);
    // A successful close has already freed the archive, so the deleter must not run. After a
    // failed close it still has to.
    std::ignore = revised.release();
    return ReadAll(result.get());
}

} // namespace Quor::MasterData
