#pragma once

#include "engine/async/task.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

/// The HTTP client. It speaks http and https only, and verifies certificates.
namespace Quor::Http {

enum class Method { Get, Post };

struct Header {
    std::string Name;
    std::string Value;

    bool operator==(const Header&) const = default;
};

/// Written by the transfer while the main thread reads it.
struct Progress {
    std::atomic<std::int64_t> ReceivedBytes = 0;
    std::atomic<std::int64_t> ExpectedBytes = 0; ///< Zero until the server announces a length.

    /// From 0 to 1, and 0 while the length is unknown.
    float GetProgress() const {
        const std::int64_t expected = ExpectedBytes;
        return expected > 0 ? static_cast<float>(ReceivedBytes) / static_cast<float>(expected) : 0;
    }
};

struct Request {
    static constexpr int DefaultTimeoutSeconds = 60;
    static constexpr int DefaultIdleTimeoutSeconds = 30;
    static constexpr std::int64_t DefaultMaxBytes = 4 << 20;

    Http::Method Method = Method::Get;
    std::string Url;
    std::vector<Header> Headers;
    std::string Body;
    bool HoldsSecrets = false;                  ///< No redirect takes it to another host then.
    int TimeoutSeconds = DefaultTimeoutSeconds; ///< For the whole exchange; zero for none.
    int IdleTimeoutSeconds = DefaultIdleTimeoutSeconds;
    std::int64_t MaxBytes = DefaultMaxBytes; ///< A longer reply fails while it arrives.
    std::shared_ptr<Http::Progress> Progress;
};

struct Response {
    std::string Url;
    std::string FinalUrl; ///< Where the reply came from, after redirects.
    int Status = 0;       ///< Zero when no complete reply came.
    std::string ContentType;
    std::string Body;
    std::string Error; ///< Set for a failed connection, a time-out, a cut body or a status of 400 and above.

    bool Failed() const { return !Error.empty(); }
};

/// Runs the exchange off the main thread. A failure is a response with an error, never an exception.
Task<Response> Send(Request request);
Task<Response> Get(std::string url);

/// `Send` for code that is already off the main thread.
Response SendBlocking(const Request& request);

} // namespace Quor::Http
