/*
 * Runs the HTTP server on loopback and passes its requests to the `Service`. `Host` locks the data
 * folder, binds the port, builds the `Service` and the routes, and only then starts the listening
 * thread. Each accepted socket becomes a `Connection`, which bounds bytes and time; then `Screen`
 * turns away requests of an unexpected shape, the handlers in `Route` gather body and headers, and
 * `Send` fills in the reply. `State` owns what the thread uses, so the thread is joined before
 * `State` is destroyed.
 */
#include "server/local_server.h"

#include "base/files.h"
#include "protocol/wire/envelope.h"
#include "server/secrets.h"
#include "server/service.h"

#include <httplib.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <optional>
#include <thread>

namespace Quor::LocalServer {
namespace {

namespace Wire = Kestrel::Network::Wire;

constexpr const char* Loopback = "127.0.0.1";
constexpr std::size_t MaxBodyBytes = 256 * 1024;
// The body's limit and 64 KiB more for the request line and headers: 320 KiB in all.
constexpr std::size_t MaxRequestBytes = MaxBodyBytes + 64 * 1024;
/// Enough that a game's parallel downloads and a few silent connections leave some free.
constexpr std::size_t WorkerCount = 24;
// Bounds a single wait for input. The limits on a whole request and exchange apply on top of it.
constexpr int SilenceSeconds = 2;
constexpr int SlowReaderSeconds = 5;
/// A peer that sends or takes a byte now and then is never silent.
constexpr std::chrono::seconds LongestRequest{5};
constexpr std::chrono::seconds LongestExchange{60};
constexpr int BadRequest = 400;
constexpr int PayloadTooLarge = 413;

/// The library gathers a header line of any length, so what one connection may say is bounded here.
class Connection final : public httplib::Stream {
public:
    // Takes over the socket. The destructor closes it, so `process_and_close_socket` does not do
    // so itself.
    explicit Connection(int socket) : _socket(socket) {}
    ~Connection() override {
        shutdown(_socket, SHUT_RDWR);
        close(_socket);
    }

    // Bytes already received count as readable without a poll, since the peer may have sent its
    // last while some still wait here.
    bool is_readable() const override { return _next < _received.size() || IsReady(POLLIN, SilenceSeconds); }
    bool is_writable() const override { return IsReady(POLLOUT, SlowReaderSeconds); }

    ssize_t read(char* data, std::size_t size) override {
        if (_next == _received.size() && !Receive()) {
            return -1;
        }
        // Copies from the current piece alone, so a read may return less than `size`. The socket
        // is asked again only when the piece is used up.
        const std::size_t count = _received.copy(data, size, _next);
        _next += count;
        return static_cast<ssize_t>(count);
    }

    ssize_t write(const char* data, std::size_t size) override {
        // `MSG_NOSIGNAL` keeps a peer that hung up from ending the process with SIGPIPE.
        // `MSG_DONTWAIT` makes `send` take what fits and return, so that all waiting happens in
        // `is_writable`, under its time limits.
        return is_writable() ? send(_socket, data, size, MSG_NOSIGNAL | MSG_DONTWAIT) : -1;
    }

    void get_remote_ip_and_port(std::string& ip, int&) const override { ip = Loopback; }
    void get_local_ip_and_port(std::string& ip, int&) const override { ip = Loopback; }
    socket_t socket() const override { return _socket; }

private:
    static constexpr std::size_t PieceBytes = 4096;

    bool IsReady(short event, int seconds) const {
        // Both limits count from `_begin`, which is never reset. Nothing more is received once the
        // connection is 5 seconds old, and nothing more is sent after 60.
        const auto limit = event == POLLIN ? LongestRequest : LongestExchange;
        pollfd descriptor{.fd = _socket, .events = event, .revents = 0};
        return std::chrono::steady_clock::now() - _begin < limit && poll(&descriptor, 1, seconds * 1000) > 0;
    }

    bool Receive() {
        // Adds the piece just used up, so `_total` is what has been received so far. It is checked
        // before the next `recv`, so the sum can pass `MaxRequestBytes` by less than one piece.
        _total += _received.size();
        _received.resize(PieceBytes);
        const ssize_t count = _total < MaxRequestBytes && IsReady(POLLIN, SilenceSeconds)
                                  ? recv(_socket, _received.data(), PieceBytes, 0)
                                  : 0;
        // An error gives -1, which would become a huge size if it were not raised to 0. The buffer
        // is then empty, and `read` reports failure.
        _received.resize(static_cast<std::size_t>(std::max<ssize_t>(count, 0)));
        _next = 0;
        return count > 0;
    }

    int _socket;
    std::chrono::steady_clock::time_point _begin = std::chrono::steady_clock::now();
    std::string _received;
    std::size_t _next = 0;
    std::size_t _total = 0;
};

class HttpServer final : public httplib::Server {
    bool process_and_close_socket(socket_t socket) override {
        Connection connection(socket);
        return Answer(*this, connection);
    }

    // `auto&` makes this a template, so the branch that does not fit the installed library is
    // dropped. In an ordinary function both calls would have to compile.
    static bool Answer(auto& server, Connection& connection) {
        // One exchange per connection, so the limits in `Connection` apply to a single request.
        constexpr bool ClosesAfterwards = true;
        bool isClosed = false;
        if constexpr (requires { server.process_request(connection, ClosesAfterwards, isClosed, nullptr); }) {
            return server.process_request(connection, ClosesAfterwards, isClosed, nullptr);
        } else { // As of Debian 13, it also wants to be told both ends of the line.
            return server.process_request(connection, Loopback, 0, Loopback, 0, ClosesAfterwards, isClosed, nullptr);
        }
    }
};

void Send(Response reply, httplib::Response& out) {
    out.status = reply.Status;
    if (!reply.CutShort) {
        out.set_header("Content-Type", reply.ContentType);
        out.body = std::move(reply.Body);
        return;
    }
    // The full length is announced but only half is written, and `false` ends the transfer: of
    // 1000 bytes the client gets 500. The lambda keeps its own copy of the body because the
    // library calls it after `Send` has returned.
    const auto sendHalf = [body = reply.Body](std::size_t, std::size_t, httplib::DataSink& sink) {
        sink.write(body.data(), body.size() / 2);
        return false;
    };
    out.set_content_provider(reply.Body.size(), reply.ContentType, sendHalf);
}

/// Judged before the body is read. The library would inflate or gather a body of any size, and copy a file per range.
bool IsLikeAClients(const httplib::Request& in) {
    const auto has = [&](const char* header) { return in.has_header(header); };
    const bool isPlainGet = in.method == "GET" && !has("Content-Length");
    const bool isPlainPost = in.method == "POST" && !in.is_multipart_form_data();
    return (isPlainGet || isPlainPost) && !has("Content-Encoding") && !has("Transfer-Encoding") && !has("Range");
}

// `Unhandled` lets the library go on to the routes, while `Handled` ends the request here.
httplib::Server::HandlerResponse Screen(const httplib::Request& in, httplib::Response& out) {
    if (IsLikeAClients(in)) {
        return httplib::Server::HandlerResponse::Unhandled;
    }
    out.status = BadRequest;
    return httplib::Server::HandlerResponse::Handled;
}

/// None when it is too large, or breaks off.
std::optional<std::string> ReadBody(const httplib::Request& in, const httplib::ContentReader& read) {
    std::string body;
    const auto append = [&](const char* data, std::size_t size) {
        body.append(data, size);
        return true;
    };
    // `Screen` has already refused chunked bodies, so without a length there is nothing to read
    // and the body stays empty.
    if (in.has_header("Content-Length") && !read(append)) {
        return std::nullopt;
    }
    return body;
}

void Route(httplib::Server& http, Service& service) {
    http.set_pre_routing_handler(Screen);
    http.Get(".*", [&service](const httplib::Request& in, httplib::Response& out) { Send(service.Get(in.path), out); });
    http.Post(".*", [&service](const httplib::Request& in, httplib::Response& out, const httplib::ContentReader& read) {
        auto body = ReadBody(in, read);
        if (!body) {
            out.status = PayloadTooLarge;
            return;
        }
        const Request request{
            .Path = in.path,
            .Body = std::move(*body),
            .SessionId = in.get_header_value(Wire::SessionIdKey),
            .Hash = in.get_header_value(Wire::RequestHashKey),
            .MasterHash = in.get_header_value(Wire::MasterDataVersionHashKey),
        };
        Send(service.Post(request), out);
    });
}

/// `listener` becomes the listening socket.
void Configure(httplib::Server& http, int& listener) {
    http.new_task_queue = [] { return new httplib::ThreadPool(WorkerCount); };
    http.set_payload_max_length(MaxBodyBytes);
    http.set_tcp_nodelay(true);
    // The default would let a second server share the port unnoticed.
    http.set_socket_options([&listener](int socket) {
        const int on = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof(on));
        // Kept so that `Host` can call `listen` on the socket again with a longer queue.
        listener = socket;
    });
}

/// Returns the port.
int Bind(httplib::Server& http, int wanted) {
    const int port = wanted == 0 ? http.bind_to_any_port(Loopback) : wanted;
    if (port <= 0 || (wanted != 0 && !http.bind_to_port(Loopback, wanted))) {
        throw std::runtime_error("cannot listen on port " + std::to_string(wanted));
    }
    return port;
}

} // namespace

// Members are destroyed in reverse order. `Http` goes before the `Service` that its handlers refer
// to, and `Lock` is released last, when nothing uses the data folder any more.
struct Host::State {
    std::optional<LockFile> Lock;
    LocalServer::Profile Profile;
    int Listener = -1;
    std::string Origin;
    std::unique_ptr<LocalServer::Service> Service;
    HttpServer Http;
    std::thread Thread;
};

Host::Host(Options options) : _state(std::make_unique<State>()) {
    if (options.ContentFolder.empty()) {
        options.ContentFolder = ExecutableFolder() + "/../content";
    }
    options.Profile.CheckKey();
    MakePrivateFolder(options.DataFolder);
    _state->Lock.emplace(options.DataFolder + "/server.lock");
    if (!_state->Lock->IsHeld()) {
        throw std::runtime_error("another server is already using " + options.DataFolder);
    }

    // Must come before `Bind`, which creates the socket and so runs the callback that sets
    // `Listener`.
    Configure(_state->Http, _state->Listener);
    _state->Profile = options.Profile;
    // Binding comes before the `Service` is built, because the origin it is given needs the real
    // port, and with port 0 that is known only now.
    _state->Origin = std::string("http://") + Loopback + ":" + std::to_string(Bind(_state->Http, options.Port));
    // The library lets only five connections wait. The next would be refused, or come a second late.
    listen(_state->Listener, SOMAXCONN);
    _state->Service = std::make_unique<Service>(options, _state->Origin);
    Route(_state->Http, *_state->Service);

    _state->Thread = std::thread([&http = _state->Http] { http.listen_after_bind(); });
    // A stop that came before the listener ran would be lost.
    while (!_state->Http.is_running()) {
        std::this_thread::yield();
    }
}

Host::~Host() {
    // `join` returns only once `listen_after_bind` has, so the stop must come first. Destroying a
    // thread that was not joined would end the process.
    _state->Http.stop();
    _state->Thread.join();
}

std::string Host::Address() const {
    return _state->Origin + "/";
}

Profile Host::ClientProfile() const {
    Profile profile = _state->Profile;
    profile.BaseUri = Address() + "api";
    return profile;
}

} // namespace Quor::LocalServer
