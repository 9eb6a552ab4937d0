#pragma once

#include "server/forward_clock.h"
#include "server/storage/account.h"
#include "server/storage/account_database.h"

namespace Quor::LocalServer {

/// The accounts on disk, and the ways to find one from another device. Use it inside a transaction.
class Accounts {
public:
    explicit Accounts(const std::string& folder);

    Database::Transaction Begin() { return Database::Transaction(*_database); }
    void Commit(Database::Transaction& transaction);

    /// A blank account with an id that has never been used.
    Account Create();
    std::optional<Account> Load(std::int64_t id);
    void Save(const Account& account);
    /// After a change of the account's device, which would be locked out by an earlier state.
    void SaveForGood(const Account& account);
    void Delete(std::int64_t id);

    std::string TakeOverIdOf(std::int64_t id);
    std::optional<std::int64_t> FindByTakeOverId(std::string_view takeOverId);

    /// A link ties an identity at a sign-in provider to one account. Only a digest of the token is kept.
    void Link(std::int64_t id, int authType, std::string_view token);
    void Unlink(std::int64_t id, int authType);
    bool IsLinked(std::int64_t id, int authType);
    std::optional<std::int64_t> FindByLink(int authType, std::string_view token);

    /// Books an order of the store as granted. No order can be booked twice, on any account.
    void AddOrder(std::int64_t id, std::string_view orderId, std::int64_t yen, std::int64_t time);
    std::optional<std::int64_t> FindByOrder(std::string_view orderId);
    std::int64_t YenSpentSince(std::int64_t id, std::int64_t time);

    /// Votes for one side, which outlast the account that cast them. `to` is not included.
    void AddVotes(std::int64_t id, int presentId, int count, std::int64_t time);
    std::int64_t OwnVotesSince(std::int64_t id, int presentId, std::int64_t time);
    std::int64_t VotesBetween(int presentId, std::int64_t from, std::int64_t to);

    ForwardClock LoadClock();
    void SaveClock(const ForwardClock& clock);

    /// Under a key that lies beside the database, not in it.
    std::string Encipher(std::string_view secret) const;
    /// Empty for what was enciphered under a key that has been lost.
    std::string Decipher(std::string_view stored) const;

private:
    std::string _key;
    AccountDatabase _database;
};

} // namespace Quor::LocalServer
