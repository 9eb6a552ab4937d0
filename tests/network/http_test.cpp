/*
 * Sends blocking HTTP requests to scripted servers on the loopback address and checks what the
 * client follows, unpacks or refuses. Replies are queued before the request, and the server's log
 * afterwards shows what really went out. The later tests turn to the rules behind this: NearnessOf
 * sorts hosts by how close they are, and Boundary decides which addresses may be used once a game
 * server has been set. That server is shared state, so a test that sets it must clear it again.
 */
#include "base/scope_guard.h"
#include "base/text.h"
#include "platform/http/address.h"
#include "platform/http/boundary.h"
#include "platform/http/http.h"
#include "tests/network/scripted_server.h"

#include <gtest/gtest.h>

namespace Quor::Testing {
namespace {

using Http::Nearness;

// The length of 0 tells the client that the reply ends with its headers, so it needn't wait for a
// body.
std::string Redirect(int status, const std::string& target) {
    return "HTTP/1.1 " + std::to_string(status) + " Moved\r\nContent-Length: 0\r\nLocation: " + target + "\r\n\r\n";
}

TEST(Http, FollowsRedirectsToOtherServers) {
    // A 303 turns the POST into a GET and drops the caller's X-Session header. A 302 and a 307
    // keep both the method and the header.
    for (const auto& [status, start] : {std::pair(303, "GET /moved "), {302, "POST /moved "}, {307, "POST /moved "}}) {
        ScriptedServer server;
        ScriptedServer other;
        server.Queue(Redirect(status, other.Address() + "moved"));
        other.Queue(ScriptedServer::Reply("there"));
        const Http::Request request{
            .Method = Http::Method::Post, .Url = server.Address(), .Headers = {{"X-Session", "mine"}}, .Body = "{}"};
        const auto followed = Http::SendBlocking(request);
        EXPECT_EQ(followed.Body, "there");
        EXPECT_EQ(followed.FinalUrl, other.Address() + "moved");
        const std::string head = other.Requests().at(0).Head;
        EXPECT_TRUE(head.starts_with(start)) << head;
        EXPECT_EQ(head.find("X-Session") != std::string::npos, status != 303);
    }

    ScriptedServer server;
    // A redirect may not leave the web: a target with the file scheme makes the whole request
    // fail.
    server.Queue(Redirect(302, "file:///etc/passwd"));
    EXPECT_TRUE(Http::SendBlocking({.Url = server.Address()}).Failed());
}

TEST(Http, NoRedirectTakesSecretsToAnotherHost) {
    ScriptedServer server;
    // Both names reach the same server and port. Only the text of the host differs, and that alone
    // makes localhost another host for a request that holds secrets.
    for (const std::string host : {"127.0.0.1", "localhost"}) {
        server.Queue(Redirect(301, Replace(server.Address(), "127.0.0.1", host)));
        server.Queue(ScriptedServer::Reply("there"));
        const auto reply = Http::SendBlocking(
            {.Method = Http::Method::Post, .Url = server.Address(), .Body = "secret", .HoldsSecrets = true});
        EXPECT_EQ(reply.Failed(), host == "localhost");
    }
    // The first round sends two requests, the original and the one that follows the redirect. The
    // second stops after one, which makes three, and its queued reply stays unread.
    EXPECT_EQ(server.Requests().size(), 3);
}

TEST(Http, UnpacksWhatAServerCompressesUnaskedUpToTheSameLength) {
    using namespace std::string_view_literals;
    constexpr std::int64_t Length = 100;
    // The bytes contain zeros, so the literal needs its sv suffix: a plain character pointer would
    // end at the first of them.
    constexpr auto Packed = "\x1f\x8b\x08\0\0\0\0\0\x02\x03\x4b\x4c\xa4\x3d\0\0\x64\x7a\x70\xaf\x64\0\0\0"sv;
    ScriptedServer server;
    // The limit counts unpacked bytes. The packed form has 24 and would fit either way, but its
    // 100 letters fit into 100 and not into 99.
    for (const std::int64_t room : {Length, Length - 1}) {
        // The line break inside the content type adds a second header, the one that names the
        // packing.
        server.Queue(ScriptedServer::Reply(std::string(Packed), 200, "text/plain\r\nContent-Encoding: gzip"));
        const auto reply = Http::SendBlocking({.Url = server.Address(), .MaxBytes = room});
        EXPECT_EQ(reply.Body, std::string(room == Length ? Length : 0, 'a')) << reply.Error;
        EXPECT_EQ(reply.Failed(), room < Length);
    }
    server.Queue(ScriptedServer::Reply(std::string(Packed), 200, "text/plain\r\nContent-Encoding: gzip, gzip"));
    EXPECT_EQ(Http::SendBlocking({.Url = server.Address()}).Error, "The reply is packed more than once");
}

TEST(Http, GivesUpAReplyThatIsTooLong) {
    ScriptedServer server;
    server.Queue(ScriptedServer::Reply("12345"));
    // The limit itself is still allowed: five bytes pass with MaxBytes at 5. Six fail, and the
    // caller gets an empty body, not the first five.
    server.Queue(ScriptedServer::Reply("123456"));
    EXPECT_EQ(Http::SendBlocking({.Url = server.Address(), .MaxBytes = 5}).Body, "12345");
    const auto reply = Http::SendBlocking({.Url = server.Address(), .MaxBytes = 5});
    EXPECT_TRUE(reply.Failed());
    EXPECT_EQ(reply.Body, "");
}

TEST(Http, TellsPrivateAddressesFromTheInternet) {
    // Other spellings of this machine count as well, such as the whole 127 block and an IPv4
    // address written inside an IPv6 one.
    for (const char* host : {"127.0.0.1", "127.9.9.9", "0.0.0.0", "::1", "::", "::ffff:127.0.0.1", "localhost"}) {
        EXPECT_EQ(Http::NearnessOf(host), Nearness::ThisMachine) << host;
    }
    for (const char* host : {"10.1.2.3", "172.16.0.1", "172.31.255.255", "192.168.1.1", "169.254.169.254", "100.64.0.1",
                             "fd00::1", "fe80::1"}) {
        EXPECT_EQ(Http::NearnessOf(host), Nearness::LocalNetwork) << host;
    }
    for (const char* host : {"172.32.0.1", "192.169.0.1", "203.0.113.5", "2001:db8::1", "game.example"}) {
        EXPECT_EQ(Http::NearnessOf(host), Nearness::Internet) << host;
    }
}

TEST(Http, APublicServerLeadsToNoPrivateMachineAndNoSecureOneToAPlainAddress) {
    namespace Boundary = Http::Boundary;
    // The server outlives the test, so the guard resets it on the way out. Otherwise later tests
    // would run under this boundary.
    const ScopeGuard forget([] { Boundary::SetServer(""); });
    Boundary::SetServer("https://game.example/api");
    EXPECT_TRUE(Boundary::AllowsConnection("https://game.example/api/app/get_server_info", "203.0.113.5"));

    EXPECT_TRUE(Boundary::Allows("https://elsewhere.example:8443/quor/"));
    // With a secure public server set, each of these is refused for its own reason: a plain
    // scheme, a private host (127.1 is a short form of one), a query or fragment left open at the
    // end, a scheme outside the web, or no address.
    for (const char* address :
         {"http://game.example/", "https://192.168.1.1/", "https://[::1]/", "https://127.1/",
          "https://elsewhere.example/pay?to=", "https://elsewhere.example/#", "file:///etc/", ""}) {
        EXPECT_FALSE(Boundary::Allows(address)) << address;
    }

    // The name of a host tells nothing, not even later on.
    EXPECT_TRUE(Boundary::AllowsConnection("https://game.example/", "127.0.0.1"));
    const ScriptedServer service;
    EXPECT_TRUE(Http::SendBlocking({.Url = service.Address()}).Failed());
    // The refusal comes before anything is sent, so the service has logged no request.
    EXPECT_TRUE(service.Requests().empty());

    // A server in the local network widens the boundary to its neighbours, even over plain HTTP,
    // but not to this machine.
    Boundary::SetServer("http://192.168.1.5/api");
    EXPECT_TRUE(Boundary::AllowsConnection("http://192.168.1.5/api", "192.168.1.5"));
    EXPECT_TRUE(Boundary::Allows("http://192.168.1.6/"));
    EXPECT_FALSE(Boundary::Allows("http://127.0.0.1/"));
}

} // namespace
} // namespace Quor::Testing
