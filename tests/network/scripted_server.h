#pragma once

#include <deque>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace Quor::Testing {

/// A loopback server that answers each connection with the next canned bytes, however malformed they are.
class ScriptedServer {
public:
    struct Request {
        std::string Head;
        std::string Body;
    };

    ScriptedServer();
    ~ScriptedServer();

    /// Ends in "/".
    std::string Address() const;

    /// With nothing queued, the server stays silent until the client gives up.
    void Queue(std::string rawReply);
    std::vector<Request> Requests() const;

    static std::string Reply(const std::string& body, int status = 200, const std::string& type = "application/json");

private:
    void Serve(int connection);

    int _listener;
    int _port = 0;
    mutable std::mutex _mutex;
    std::deque<std::string> _replies;
    std::vector<Request> _requests;
    std::thread _thread;
};

} // namespace Quor::Testing
