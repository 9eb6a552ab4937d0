#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>

struct sqlite3;

namespace Quor::LocalServer {

/// The file does not hold what was written to it. The message names it.
class DamagedDatabaseError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The disk is full, or cannot be written or read.
class StorageError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// One SQLite connection. SQL is always a literal, and values always travel as parameters. Failures throw.
class Database {
public:
    using Parameter = std::variant<std::int64_t, std::string_view>;
    using Parameters = std::initializer_list<Parameter>;

    /// Undoes everything done during its life unless it is committed.
    class Transaction {
    public:
        explicit Transaction(Database& database);
        Transaction(const Transaction&) = delete;
        Transaction& operator=(const Transaction&) = delete;
        ~Transaction();

        void Commit();

    private:
        Database& _database;
    };

    explicit Database(const std::string& path);

    /// Runs one statement and returns the first column of its first row, if it has one.
    std::optional<std::string> Run(const char* sql, Parameters parameters = {});
    std::optional<std::int64_t> Number(const char* sql, Parameters parameters = {});

    DamagedDatabaseError Damage(std::string_view finding) const;

private:
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> _connection;
};

} // namespace Quor::LocalServer
