/*
 * Serves canned HTTP replies on loopback to the tests. The constructor listens and starts a thread
 * that takes one connection at a time, and Serve reads one request, records it and sends the front
 * of the reply queue. The test and that thread share the replies and the records under one mutex.
 * The queue is looked at once per connection, so a reply must be queued before its request has
 * been read.
 */
#include "tests/network/scripted_server.h"

#include <arpa/inet.h>
#include <fmt/core.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <stdexcept>

namespace Quor::Testing {
namespace {

bool ReceiveMore(int connection, std::string& received) {
    std::array<char, 4096> chunk;
    const ssize_t count = recv(connection, chunk.data(), chunk.size(), 0);
    if (count > 0) {
        received.append(chunk.data(), count);
    }
    return count > 0;
}

ScriptedServer::Request ReceiveRequest(int connection) {
    constexpr std::string_view EndOfHead = "\r\n\r\n";
    constexpr std::string_view LengthHeader = "Content-Length: ";
    std::string received;
    // The head may come in pieces, even split inside the blank line, so the whole text is searched
    // again after each one.
    while (received.find(EndOfHead) == std::string::npos) {
        if (!ReceiveMore(connection, received)) {
            return {};
        }
    }
    const std::size_t headSize = received.find(EndOfHead) + EndOfHead.size();
    ScriptedServer::Request request{received.substr(0, headSize), received.substr(headSize)};
    const std::size_t header = request.Head.find(LengthHeader);
    // The number ends at the first character that is no digit: "Content-Length: 12\r\n" gives 12.
    const std::size_t length =
        header == std::string::npos ? 0 : std::stoul(request.Head.substr(header + LengthHeader.size()));
    while (request.Body.size() < length && ReceiveMore(connection, request.Body)) {
    }
    return request;
}

} // namespace

ScriptedServer::ScriptedServer() : _listener(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    auto* generic = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    if (bind(_listener, generic, size) != 0 || listen(_listener, SOMAXCONN) != 0 ||
        getsockname(_listener, generic, &size) != 0) {
        throw std::runtime_error("Cannot listen on loopback");
    }
    _port = ntohs(address.sin_port);
    _thread = std::thread([this] {
        // The loop ends when accept fails, which the destructor brings about by shutting the
        // listener down.
        for (int connection; (connection = accept(_listener, nullptr, nullptr)) >= 0; close(connection)) {
            Serve(connection);
        }
    });
}

ScriptedServer::~ScriptedServer() {
    // The order matters: the shutdown wakes the thread from accept, and the descriptor is closed
    // only when the thread no longer uses it.
    shutdown(_listener, SHUT_RDWR);
    _thread.join();
    close(_listener);
}

std::string ScriptedServer::Address() const {
    return fmt::format("http://127.0.0.1:{}/", _port);
}

void ScriptedServer::Queue(std::string rawReply) {
    const std::lock_guard lock(_mutex);
    _replies.push_back(std::move(rawReply));
}

std::vector<ScriptedServer::Request> ScriptedServer::Requests() const {
    const std::lock_guard lock(_mutex);
    return _requests;
}

std::string ScriptedServer::Reply(const std::string& body, int status, const std::string& type) {
    return fmt::format("HTTP/1.1 {} X\r\nContent-Type: {}\r\nContent-Length: {}\r\n\r\n{}", status, type, body.size(),
                       body);
}

void ScriptedServer::Serve(int connection) {
    Request request = ReceiveRequest(connection);
    if (request.Head.empty()) {
        return;
    }
    std::unique_lock lock(_mutex);
    _requests.push_back(std::move(request));
    if (_replies.empty()) {
        // The wait below lasts until the client sends more or hangs up. With the lock held, Queue
        // and Requests would block as long.
        lock.unlock();
        std::string ignored;
        ReceiveMore(connection, ignored);
        return;
    }
    // Without MSG_NOSIGNAL, a client that has already hung up would end the test process with
    // SIGPIPE.
    send(connection, _replies.front().data(), _replies.front().size(), MSG_NOSIGNAL);
    _replies.pop_front();
}

} // namespace Quor::Testing
