#pragma once

#include "protocol/wire/formatter.h"
#include "server/rules/player/player.h"

#include <functional>

namespace Quor::LocalServer {

/// What a request must bring.
enum class Access {
    /// The profile's secret. Such an endpoint also answers during maintenance.
    Open,
    /// A session as well; and a login, if the handler takes a `Player`.
    Session,
    /// The same, but a battle goes on under the tables of the month in which it began.
    Battle,
};

/// A path and the function that answers it.
///
/// A handler takes a `Player&`, or a `Call&` if it needs no login; then its request record, if it has one. It returns
/// its reply record or nothing, or throws a `Refusal`. Changes to the player are saved when it returns.
class Endpoint {
public:
    template <class Reply, class Caller, class... Request>
    Endpoint(std::string path, Reply (*handler)(Caller&, const Request&...), Access access = Access::Session)
        : Path(std::move(path)), Needs(access), Answer([handler](Call& call, const std::string& body) {
              const auto respond = [&](Caller& caller) { return Respond(handler, caller, Parse<Request>(body)...); };
              if constexpr (std::same_as<Caller, Player>) {
                  return AsPlayer(call, respond);
              } else {
                  return respond(call);
              }
          }) {}

    /// Null for an unknown path.
    static const Endpoint* Find(std::string_view path);

    std::string Path;
    Access Needs;
    /// From the request's JSON to the reply's.
    std::function<std::string(Call&, const std::string&)> Answer;

private:
    static std::string AsPlayer(Call& call, const std::function<std::string(Player&)>& respond);

    template <class Request>
    static Request Parse(const std::string& body) {
        try {
            return Json::Deserialize<Request>(body);
        } catch (const Json::ParseError&) {
            throw Refusal{Code::InvalidJson};
        }
    }

    template <class Handler, class... Arguments>
    static std::string Respond(Handler handler, Arguments&&... arguments) {
        if constexpr (std::is_void_v<decltype(handler(arguments...))>) {
            handler(arguments...);
            return "{}";
        } else {
            auto reply = handler(arguments...);
            reply.WithFields([](auto&... members) { (MakePresent(members), ...); });
            return Json::Serialize(reply);
        }
    }

    /// The client takes a null list for a broken reply, so lists go out empty instead.
    template <class Member>
    static void MakePresent(Member& member) {
        if constexpr (requires { member.Items(); }) {
            member.Items();
        }
    }
};

/// Registers a file's endpoints: `const Endpoints Family{{"/family/do_this", DoThis}};`
struct Endpoints {
    Endpoints(std::initializer_list<Endpoint> endpoints);
};

} // namespace Quor::LocalServer
