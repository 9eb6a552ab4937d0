/*
 * Keeps sessions in a list ordered by use: opening or finding one puts it at the front, so the
 * back is the one idle for longest.
 */
#include "server/sessions.h"

#include "base/crypto.h"
#include "server/secrets.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

constexpr std::size_t MaxSessions = 1024;

} // namespace

const Session& Sessions::Open() {
    // Makes room before adding, so the list never exceeds the limit.
    if (_open.size() == MaxSessions) {
        _open.pop_back();
    }
    return _open.emplace_front(Session{.Id = NewToken(), .Key = NewCipherKey()});
}

Session* Sessions::Find(std::string_view id) {
    const auto found =
        std::ranges::find_if(_open, [&](const Session& each) { return Crypto::SecretsEqual(each.Id, id); });
    if (found == _open.end()) {
        return nullptr;
    }
    // Splicing relinks the node without copying it, so pointers to sessions stay valid.
    _open.splice(_open.begin(), _open, found);
    return &_open.front();
}

void Sessions::LogOut(std::int64_t accountId) {
    for (Session& session : _open) {
        if (session.AccountId == accountId) {
            // The session itself stays open with its id and key.
            session.AccountId.reset();
            session.DeleteCode.clear();
        }
    }
}

} // namespace Quor::LocalServer
