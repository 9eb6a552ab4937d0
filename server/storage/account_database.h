#pragma once

#include "server/storage/database.h"

#include <string>

namespace Quor::LocalServer {

/// The accounts' tables, beside a copy of the whole. SQLite has no checksums of its own, so a wrong byte in an account
/// would answer its every login with an error. The next start notices it, and goes back to the copy.
class AccountDatabase {
public:
    /// Throws `DamagedDatabaseError` when neither the database nor its copy is sound.
    explicit AccountDatabase(std::string path);
    ~AccountDatabase();

    Database* operator->() { return &_database; }
    Database& operator*() { return _database; }

    /// Renews the copy after a few dozen commits for each account.
    void CountCommit();
    /// Has the next commit renew it: going back past this one would harm somebody.
    void MakeCopyDue() { _isCopyDue = true; }

private:
    void RenewCopy();

    std::string _path;
    Database _database;
    int _commitsSinceCopy = 0;
    bool _isCopyDue = false;
};

/// Tells a wrong byte in an account's state.
std::string DigestOf(std::int64_t accountId, std::string_view state);

} // namespace Quor::LocalServer
