#pragma once

#include "network/api_post.h"
#include "network/endpoints/api_task.h"

namespace Quor::Server {

/// A path of the server, with what it takes and answers. Calling it posts a request.
template <class Reply, class Request>
struct Endpoint {
    const char* Path;
    /// The server answers a repeated request with the same outcome, and pays once. So one without an answer is sent
    /// again for a while.
    bool IsRepeatable = false;

    ApiTask<Reply> operator()(Request request) const {
        request.WithFields([](auto&... members) { (SendAsArray(members), ...); });
        return Kestrel::Network::Api::Post<Reply>(Path, std::move(request));
    }

private:
    /// A list that nothing was added to is null, and the server wants `[]`.
    template <class T>
    static void SendAsArray(T& member) {
        if constexpr (requires { member.Copy(); }) {
            member = member.Copy();
        }
    }
};

template <class Reply>
struct Endpoint<Reply, void> {
    const char* Path;

    ApiTask<Reply> operator()() const { return Kestrel::Network::Api::Post<Reply>(Path); }
};

} // namespace Quor::Server
