#include "server/storage/account_database.h"

#include "base/crypto.h"
#include "base/files.h"
#include "base/log.h"

namespace Quor::LocalServer {
namespace {

constexpr int CommitsPerCopy = 32;
/// Stands in the digests for the tables' own description, which a wrong byte can hide a table from.
constexpr std::int64_t SchemaId = 0;

constexpr const char* Digests = "CREATE TABLE IF NOT EXISTS digests (account_id INTEGER PRIMARY KEY, digest TEXT)";
constexpr const char* Tables[] = {
    R"(
        CREATE TABLE IF NOT EXISTS accounts (
            id INTEGER PRIMARY KEY AUTOINCREMENT,
            take_over_id TEXT NOT NULL UNIQUE,
            state TEXT NOT NULL DEFAULT '{}'))",
    R"(
        CREATE TABLE IF NOT EXISTS links (
            account_id INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
            auth_type INTEGER NOT NULL,
            token_digest TEXT NOT NULL,
            PRIMARY KEY (account_id, auth_type),
            UNIQUE (auth_type, token_digest)))",
    R"(
        CREATE TABLE IF NOT EXISTS orders (
            order_id TEXT PRIMARY KEY,
            account_id INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
            yen INTEGER NOT NULL,
            granted_at INTEGER NOT NULL))",
    R"(
        CREATE TABLE IF NOT EXISTS votes (
            account_id INTEGER REFERENCES accounts ON DELETE SET NULL,
            present_id INTEGER NOT NULL,
            count INTEGER NOT NULL,
            cast_at INTEGER NOT NULL))",
    "CREATE TABLE IF NOT EXISTS clock (id INTEGER PRIMARY KEY, reading INTEGER, time INTEGER)",
    // The integrity check compares rows with their indexes, so it takes one over all columns to notice a wrong byte.
    "CREATE INDEX IF NOT EXISTS whole_orders ON orders (account_id, granted_at, yen)",
    "CREATE INDEX IF NOT EXISTS whole_votes ON votes (present_id, cast_at, count, account_id)",
    "CREATE INDEX IF NOT EXISTS whole_clock ON clock (reading, time)",
    // An earlier version writes accounts without their digests, which then must not stand.
    R"(
        CREATE TRIGGER IF NOT EXISTS outdate_digest AFTER UPDATE OF state ON accounts BEGIN
            DELETE FROM digests WHERE account_id = new.id;
        END)",
};

std::string CopyOf(const std::string& path) {
    return path + ".copy";
}

std::string SchemaDigest(Database& database) {
    constexpr const char* Schema = "SELECT group_concat(sql) FROM (SELECT sql FROM sqlite_master ORDER BY name)";
    return DigestOf(SchemaId, database.Run(Schema).value_or(""));
}

/// Databases of earlier versions have no digests until they are written.
void RequireDigest(Database& database, std::int64_t id, const std::string& expected) {
    const auto digest = database.Run("SELECT digest FROM digests WHERE account_id = ?", {id});
    if (digest && digest != expected) {
        throw database.Damage("a wrong byte");
    }
}

void RequireSound(Database& database) {
    if (const auto finding = database.Run("PRAGMA integrity_check"); finding != "ok") {
        throw database.Damage(finding.value_or("an unreadable page"));
    }
    constexpr const char* NextId = "SELECT MIN(id) FROM accounts WHERE id > ?";
    for (auto id = database.Number(NextId, {SchemaId}); id; id = database.Number(NextId, {*id})) {
        RequireDigest(database, *id,
                      DigestOf(*id, database.Run("SELECT state FROM accounts WHERE id = ?", {*id}).value()));
    }
}

/// In one transaction, so that a start waits for the disk only once.
void PrepareTables(Database& database) {
    Database::Transaction transaction(database);
    database.Run(Digests);
    RequireDigest(database, SchemaId, SchemaDigest(database));
    for (const char* table : Tables) {
        database.Run(table);
    }
    database.Run("INSERT INTO digests VALUES (?1, ?2) ON CONFLICT DO UPDATE SET digest = ?2 WHERE digest != ?2",
                 {SchemaId, SchemaDigest(database)});
    transaction.Commit();
}

Database Open(const std::string& path) {
    Database database(path);
    PrepareTables(database);
    RequireSound(database);
    return database;
}

Database OpenOrGoBack(const std::string& path) {
    try {
        return Open(path);
    } catch (const DamagedDatabaseError& error) {
        if (!Files::Exists(CopyOf(path))) {
            throw;
        }
        Log::Warning(std::string(error.what()) + ". The server goes back to its copy.");
    }
    // Whenever this is cut short, the next start finds the damaged file or the copy in place, never an empty database.
    Files::Copy(path, path + ".damaged");
    for (const char* sideFile : {"-wal", "-shm"}) {
        Files::Delete(path + sideFile);
    }
    Files::Write(path, Files::ReadBytes(CopyOf(path)));
    return Open(path);
}

} // namespace

std::string DigestOf(std::int64_t accountId, std::string_view state) {
    return Crypto::Sha256Hex(std::to_string(accountId) + std::string(state));
}

AccountDatabase::AccountDatabase(std::string path) : _path(std::move(path)), _database(OpenOrGoBack(_path)) {}

AccountDatabase::~AccountDatabase() {
    if (_commitsSinceCopy > 0) {
        RenewCopy();
    }
}

void AccountDatabase::CountCommit() {
    const auto accounts = _database.Number("SELECT COUNT(*) FROM accounts").value();
    if (++_commitsSinceCopy > accounts * CommitsPerCopy || _isCopyDue) {
        RenewCopy();
    }
}

void AccountDatabase::RenewCopy() {
    _commitsSinceCopy = 0;
    _isCopyDue = false;
    const std::string unfinished = CopyOf(_path) + ".partial";
    try {
        // A wrong byte in the log would undo all that came after it.
        _database.Run("PRAGMA wal_checkpoint(TRUNCATE)");
        RequireSound(_database);
        Files::Write(unfinished, ""); // Which keeps it private.
        _database.Run("VACUUM INTO ?", {unfinished});
        Files::Move(unfinished, CopyOf(_path));
    } catch (const std::runtime_error& error) {
        Log::Warning(std::string("The server's copy was not renewed: ") + error.what());
    }
}

} // namespace Quor::LocalServer
