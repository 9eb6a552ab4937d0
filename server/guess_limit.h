#pragma once

#include "server/rules/tables/calendar.h"

#include <map>

namespace Quor::LocalServer {

/// Locks an account's take-over for a while after a few wrong passwords. It lives in memory, since a refusal undoes
/// all else.
class GuessLimit {
public:
    bool IsLocked(std::int64_t accountId, UnixTime now) const;
    void CountFailure(std::int64_t accountId, UnixTime now);

private:
    struct Failures {
        int Count = 0;
        UnixTime ForgottenAt = 0;
    };

    std::map<std::int64_t, Failures> _failures;
};

} // namespace Quor::LocalServer
