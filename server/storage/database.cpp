#include "server/storage/database.h"

#include "base/files.h"

#include <fmt/core.h>
#include <sqlite3.h>

#include <filesystem>
#include <system_error>

#include <unistd.h>

namespace Quor::LocalServer {
namespace {

constexpr int BusyTimeoutMilliseconds = 2000;

std::string Describe(sqlite3* connection, std::string_view finding) {
    const char* file = sqlite3_db_filename(connection, "main");
    return fmt::format("the database {}: {}", file ? file : "", finding);
}

DamagedDatabaseError DamageOf(sqlite3* connection, std::string_view finding) {
    return DamagedDatabaseError(Describe(connection, finding) +
                                ". Restore it from a copy, or move it away to begin again without its accounts");
}

/// A wrong byte in the file's head can forbid writing, too.
bool IsWritable(sqlite3* connection) {
    const char* file = sqlite3_db_filename(connection, "main");
    return file && access(file, W_OK) == 0 && access(Files::FolderOf(file).c_str(), W_OK) == 0;
}

/// Such as a full disk, where SQLite has no more to say than "disk I/O error".
std::string ReasonOf(sqlite3* connection) {
    const int error = sqlite3_system_errno(connection);
    return error == 0 ? "" : " (" + std::generic_category().message(error) + ")";
}

void Check(sqlite3* connection, int status) {
    if (status == SQLITE_READONLY && IsWritable(connection)) {
        throw DamageOf(connection, sqlite3_errmsg(connection));
    }
    switch (status) {
    case SQLITE_OK:
    case SQLITE_ROW:
    case SQLITE_DONE:
        return;
    case SQLITE_NOTADB:
    case SQLITE_CORRUPT:
    case SQLITE_ERROR: // The SQL is always the same, so it is the tables that have changed.
        throw DamageOf(connection, sqlite3_errmsg(connection));
    case SQLITE_FULL:
    case SQLITE_IOERR:
    case SQLITE_READONLY:
    case SQLITE_CANTOPEN:
        throw StorageError(Describe(connection, sqlite3_errmsg(connection)) + ReasonOf(connection));
    default:
        throw std::runtime_error(Describe(connection, sqlite3_errmsg(connection)));
    }
}

/// SQLite gives the side files that it creates the database's own mode.
void KeepPrivate(const std::string& path) {
    using std::filesystem::perms;
    for (const char* suffix : {"", "-wal", "-shm"}) {
        std::error_code absent;
        if (std::filesystem::is_symlink(path + suffix, absent)) {
            // In a folder from somebody else, it may lead to another program's files.
            throw StorageError("the database " + path + suffix + " is a link. Put the file itself in its place");
        }
        std::filesystem::permissions(path + suffix, perms::owner_read | perms::owner_write, absent);
    }
    if (!Files::Exists(path)) {
        Files::Write(path, "");
    }
    // Needless beside a write-ahead log, while one from somebody else can name any file for SQLite to delete.
    Files::Delete(path + "-journal");
}

int Bind(sqlite3_stmt* statement, int position, const Database::Parameter& parameter) {
    if (const auto* number = std::get_if<std::int64_t>(&parameter)) {
        return sqlite3_bind_int64(statement, position, *number);
    }
    const auto text = std::get<std::string_view>(parameter);
    return sqlite3_bind_text64(statement, position, text.empty() ? "" : text.data(), text.size(), SQLITE_STATIC,
                               SQLITE_UTF8);
}

} // namespace

Database::Database(const std::string& path) : _connection(nullptr, sqlite3_close) {
    KeepPrivate(path);
    sqlite3* connection = nullptr;
    const int status = sqlite3_open(path.c_str(), &connection);
    _connection.reset(connection);
    Check(connection, status);
    sqlite3_busy_timeout(connection, BusyTimeoutMilliseconds);

    // A commit must be on the disk before its reply leaves: the shop then forgets the paid order.
    Run("PRAGMA journal_mode = WAL");
    Run("PRAGMA synchronous = FULL");
    // Whoever makes a checkpoint empties the log too: its remains could hide later pages from the next start.
    Run("PRAGMA wal_autocheckpoint = 0");
    Run("PRAGMA foreign_keys = ON");
}

std::optional<std::string> Database::Run(const char* sql, Parameters parameters) {
    sqlite3* connection = _connection.get();
    sqlite3_stmt* statement = nullptr;
    Check(connection, sqlite3_prepare_v2(connection, sql, -1, &statement, nullptr));
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> finalizer(statement, sqlite3_finalize);

    int position = 0;
    for (const Parameter& parameter : parameters) {
        Check(connection, Bind(statement, ++position, parameter));
    }
    const int status = sqlite3_step(statement);
    Check(connection, status);
    if (status != SQLITE_ROW || sqlite3_column_type(statement, 0) == SQLITE_NULL) {
        return std::nullopt;
    }
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, 0));
    return std::string(text, static_cast<std::size_t>(sqlite3_column_bytes(statement, 0)));
}

std::optional<std::int64_t> Database::Number(const char* sql, Parameters parameters) {
    const auto text = Run(sql, parameters);
    return text ? std::optional<std::int64_t>(std::stoll(*text)) : std::nullopt;
}

DamagedDatabaseError Database::Damage(std::string_view finding) const {
    return DamageOf(_connection.get(), finding);
}

Database::Transaction::Transaction(Database& database) : _database(database) {
    _database.Run("BEGIN IMMEDIATE");
}

Database::Transaction::~Transaction() {
    sqlite3* connection = _database._connection.get();
    if (sqlite3_get_autocommit(connection) == 0) {
        sqlite3_exec(connection, "ROLLBACK", nullptr, nullptr, nullptr);
    }
}

void Database::Transaction::Commit() {
    _database.Run("COMMIT");
}

} // namespace Quor::LocalServer
