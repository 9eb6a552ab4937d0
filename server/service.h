#pragma once

#include "server/call.h"
#include "server/local_server.h"

#include <mutex>

namespace Quor::LocalServer {

class Endpoint;

/// The parts of an HTTP request that matter here.
struct Request {
    std::string Path;
    std::string Body;
    std::string SessionId;
    std::string Hash;
    /// Of the archive that the client has loaded; empty when it has none.
    std::string MasterHash;
};

struct Response {
    static constexpr int Ok = 200;
    static constexpr int NotFound = 404;

    int Status = Ok;
    std::string ContentType = "text/plain";
    std::string Body;
    /// The connection breaks half-way through the body.
    bool CutShort = false;
};

/// The server without its sockets. Any thread may call it; endpoints run one at a time, each in one transaction.
class Service {
public:
    /// `origin` is the address at which clients reach it, without a final "/".
    Service(const Options& options, const std::string& origin);

    Response Post(const Request& request);
    Response Get(const std::string& path);

private:
    /// Checks the signature, and returns the request's session if it names one.
    Session* Authenticate(const Request& request);
    std::string Dispatch(const Request& request, Session* session, DateTime now);
    std::string Open(const std::string& body, const Session* session) const;
    NullableText KeyOf(const Session* session) const;
    /// Refuses a client whose tables are out of date.
    const GameData& TablesFor(const Endpoint& endpoint, const std::string& masterHash) const;
    /// What the machine's clock reads, or the one that a test has staged.
    DateTime ReadClock();
    DateTime Now();
    /// Puts the monthly terms in the month of `now`, for the rules and for clients.
    void Publish(UnixTime now);

    const Options _options;
    const MasterData::TableFiles _packedTables;
    const Bytes _packedArchive;

    struct LastMonth {
        GameData Data;
        std::string MasterKey;
    };

    std::mutex _mutex;
    std::optional<GameData> _data;
    std::optional<LastMonth> _lastMonth;
    Deployment _deployment;
    Accounts _accounts;
    ForwardClock _clock;
    Sessions _sessions;
    Dice _dice;
    ScenarioWatcher _scenario;
};

} // namespace Quor::LocalServer
