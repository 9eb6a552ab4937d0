/*
 * Keeps accounts, links, orders, votes and the clock as SQLite rows, with the account itself as
 * JSON in its `state` column. Callers take a transaction from `Begin`, call the other methods
 * inside it and end with this class's `Commit`, which also counts towards the next copy of the
 * database. Changes that must survive a return to the copy mark it as due, and that `Commit`
 * renews it.
 */
#include "server/storage/accounts.h"

#include "base/crypto.h"
#include "protocol/wire/formatter.h"
#include "server/secrets.h"

namespace Quor::LocalServer {
namespace {

constexpr std::size_t TakeOverIdLength = 12;

} // namespace

Accounts::Accounts(const std::string& folder)
    : _key(ReadOrCreateToken(folder + "/accounts.key")), _database(folder + "/accounts.sqlite") {}

void Accounts::Commit(Database::Transaction& transaction) {
    transaction.Commit();
    // Comes after the transaction has ended, since SQLite refuses a checkpoint or `VACUUM` inside
    // one. With 3 accounts, the 97th commit since the last copy renews it, unless a mark does so
    // sooner.
    _database.CountCommit();
}

Account Accounts::Create() {
    // The row starts with the state '{}' and no digest, which the check at start lets pass. The id
    // enters the state only with a later `Save`.
    _database->Run("INSERT INTO accounts (take_over_id) VALUES (?)", {NewCode(TakeOverIdLength)});
    Account account;
    account.User->Id = _database->Number("SELECT last_insert_rowid()").value();
    return account;
}

std::optional<Account> Accounts::Load(std::int64_t id) {
    auto state = _database->Run("SELECT state FROM accounts WHERE id = ?", {id});
    return state ? std::optional(Json::Deserialize<Account>(std::move(*state))) : std::nullopt;
}

void Accounts::Save(const Account& account) {
    const std::int64_t id = account.User->Id;
    const std::string state = Json::Serialize(account);
    _database->Run("UPDATE accounts SET state = ?2 WHERE id = ?1 AND state != ?2", {id, state});
    // Must follow the update, whose trigger deletes the account's digest.
    _database->Run("INSERT INTO digests VALUES (?1, ?2) ON CONFLICT DO UPDATE SET digest = ?2 WHERE digest != ?2",
                   {id, DigestOf(id, state)});
}

void Accounts::SaveForGood(const Account& account) {
    Save(account);
    _database.MakeCopyDue();
}

void Accounts::Delete(std::int64_t id) {
    _database.MakeCopyDue();
    // Foreign keys take the links and orders along and set the votes' `account_id` to null.
    // `digests` has no such key, so it needs its own statement.
    _database->Run("DELETE FROM accounts WHERE id = ?", {id});
    _database->Run("DELETE FROM digests WHERE account_id = ?", {id});
}

std::string Accounts::TakeOverIdOf(std::int64_t id) {
    return _database->Run("SELECT take_over_id FROM accounts WHERE id = ?", {id}).value();
}

std::optional<std::int64_t> Accounts::FindByTakeOverId(std::string_view takeOverId) {
    return _database->Number("SELECT id FROM accounts WHERE take_over_id = ?", {takeOverId});
}

void Accounts::Link(std::int64_t id, int authType, std::string_view token) {
    // The primary key allows one link per account and `authType`, so the old one goes first. If
    // another account holds the token, the insert still throws.
    Unlink(id, authType);
    _database->Run("INSERT INTO links VALUES (?, ?, ?)", {id, authType, Crypto::Sha256Hex(token)});
}

void Accounts::Unlink(std::int64_t id, int authType) {
    _database->Run("DELETE FROM links WHERE account_id = ? AND auth_type = ?", {id, authType});
}

bool Accounts::IsLinked(std::int64_t id, int authType) {
    return _database->Run("SELECT 1 FROM links WHERE account_id = ? AND auth_type = ?", {id, authType}).has_value();
}

std::optional<std::int64_t> Accounts::FindByLink(int authType, std::string_view token) {
    return _database->Number("SELECT account_id FROM links WHERE auth_type = ? AND token_digest = ?",
                             {authType, Crypto::Sha256Hex(token)});
}

void Accounts::AddOrder(std::int64_t id, std::string_view orderId, std::int64_t yen, std::int64_t time) {
    _database.MakeCopyDue();
    _database->Run("INSERT INTO orders VALUES (?, ?, ?, ?)", {orderId, id, yen, time});
}

std::optional<std::int64_t> Accounts::FindByOrder(std::string_view orderId) {
    return _database->Number("SELECT account_id FROM orders WHERE order_id = ?", {orderId});
}

std::int64_t Accounts::YenSpentSince(std::int64_t id, std::int64_t time) {
    constexpr const char* Sum = "SELECT COALESCE(SUM(yen), 0) FROM orders WHERE account_id = ? AND granted_at >= ?";
    return _database->Number(Sum, {id, time}).value();
}

void Accounts::AddVotes(std::int64_t id, int presentId, int count, std::int64_t time) {
    _database->Run("INSERT INTO votes VALUES (?, ?, ?, ?)", {id, presentId, count, time});
}

std::int64_t Accounts::OwnVotesSince(std::int64_t id, int presentId, std::int64_t time) {
    constexpr const char* Sum = "SELECT SUM(count) FROM votes WHERE account_id = ? AND present_id = ? AND cast_at >= ?";
    // `SUM` over no rows is null, which `Number` returns as an empty optional.
    return _database->Number(Sum, {id, presentId, time}).value_or(0);
}

// Votes of deleted accounts count too. Of votes cast at 10 and 20, the span from 10 to 20 holds
// only the first, so adjoining spans share none.
std::int64_t Accounts::VotesBetween(int presentId, std::int64_t from, std::int64_t to) {
    constexpr const char* Sum = "SELECT SUM(count) FROM votes WHERE present_id = ? AND cast_at >= ? AND cast_at < ?";
    return _database->Number(Sum, {presentId, from, to}).value_or(0);
}

ForwardClock Accounts::LoadClock() {
    return {.LastReading = _database->Number("SELECT reading FROM clock").value_or(0),
            .LastTime = _database->Number("SELECT time FROM clock").value_or(0)};
}

void Accounts::SaveClock(const ForwardClock& clock) {
    // The fixed id keeps the table at one row, so `LoadClock` needs no condition.
    _database->Run("INSERT INTO clock VALUES (1, ?1, ?2) ON CONFLICT DO UPDATE SET reading = ?1, time = ?2",
                   {clock.LastReading, clock.LastTime});
}

std::string Accounts::Encipher(std::string_view secret) const {
    return ToBase64(Crypto::Seal(AsBytes(secret), _key));
}

std::string Accounts::Decipher(std::string_view stored) const {
    try {
        return std::string(AsText(Crypto::Unseal(FromBase64(stored), _key)));
    } catch (const CryptoError&) {
        // An empty secret deciphers to the same result, so callers cannot tell the two apart.
        return {};
    }
}

} // namespace Quor::LocalServer
