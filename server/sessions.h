#pragma once

#include "server/guess_limit.h"

#include <cstdint>
#include <list>
#include <optional>
#include <string>

namespace Quor::LocalServer {

/// One client's conversation.
struct Session {
    std::string Id;
    std::string Key;
    /// Set by a login.
    std::optional<std::int64_t> AccountId;
    /// What the player has to type to delete the account, once it has been shown.
    std::string DeleteCode;
};

/// The open sessions. They are kept in memory only: after a restart clients are sent back to the title to log in.
class Sessions {
public:
    /// When there are too many, the one that has been idle for longest ends.
    const Session& Open();
    /// Null for an unknown id.
    Session* Find(std::string_view id);
    /// Ends the account's login in every session.
    void LogOut(std::int64_t accountId);

    /// Shared by all sessions, since a guesser can open any number.
    GuessLimit TakeOverGuesses;

private:
    /// The most recently used comes first.
    std::list<Session> _open;
};

} // namespace Quor::LocalServer
