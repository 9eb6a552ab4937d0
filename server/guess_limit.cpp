/*
 * Counts wrong guesses per account, and locks an account from the fifth until `LockTime` has
 * passed since the latest.
 */
#include "server/guess_limit.h"

namespace Quor::LocalServer {
namespace {

constexpr int MostFailures = 5;
constexpr UnixTime LockTime = 5 * Minute;

} // namespace

bool GuessLimit::IsLocked(std::int64_t accountId, UnixTime now) const {
    const auto found = _failures.find(accountId);
    return found != _failures.end() && found->second.Count >= MostFailures && now < found->second.ForgottenAt;
}

void GuessLimit::CountFailure(std::int64_t accountId, UnixTime now) {
    // Clearing expired entries first lets an old count start again from zero, and keeps the map
    // small.
    std::erase_if(_failures, [&](const auto& entry) { return entry.second.ForgottenAt <= now; });
    Failures& failures = _failures[accountId];
    ++failures.Count;
    failures.ForgottenAt = now + LockTime;
}

} // namespace Quor::LocalServer
