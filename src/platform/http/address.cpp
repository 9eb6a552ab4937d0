/*
 * Takes web addresses apart with libcurl and judges how near a host is. `PathOf` is the gate for
 * the origin, host and link functions: what it refuses, they refuse too. Nearness is found by
 * reading the host as an IPv6 address and comparing its leading bits with a table of private
 * blocks.
 */
#include "platform/http/address.h"

#include <arpa/inet.h>
#include <curl/curl.h>

#include <algorithm>
#include <memory>

namespace Quor::Http {
namespace {

struct FreeAddress {
    void operator()(CURLU* address) const { curl_url_cleanup(address); }
};

struct FreeText {
    void operator()(char* text) const { curl_free(text); }
};

using Address = std::unique_ptr<CURLU, FreeAddress>;

/// Empty when the address does not parse.
std::string AddressPart(const Address& address, CURLUPart part, unsigned flags) {
    char* text = nullptr;
    if (curl_url_get(address.get(), part, &text, flags) != CURLUE_OK) {
        return {};
    }
    // libcurl allocates the text and the caller must free it. The temporary owner does so after
    // the returned string has been copied from it.
    return std::unique_ptr<char, FreeText>(text).get();
}

/// An address that is already set is the base of a relative one.
bool SetAddress(const Address& address, const std::string& url) {
    return curl_url_set(address.get(), CURLUPART_URL, url.c_str(), 0) == CURLUE_OK;
}

std::string AddressPart(const std::string& url, CURLUPart part, unsigned flags = CURLU_URLENCODE) {
    const Address address(curl_url());
    return SetAddress(address, url) ? AddressPart(address, part, flags) : std::string();
}

// `FixedBits` counts from the front of the 128 bits. An IPv4 block adds the 96 bits of the
// `::ffff:` prefix, so 104 stands for a block with 8 fixed bits.
struct Network {
    const char* First;
    int FixedBits;
    Nearness Place;
};

/// The blocks of addresses that are not part of the Internet. IPv4 addresses are written inside IPv6 ones.
constexpr Network PrivateNetworks[] = {
    {"::", 127, Nearness::ThisMachine},
    {"::ffff:0.0.0.0", 104, Nearness::ThisMachine},
    {"::ffff:127.0.0.0", 104, Nearness::ThisMachine},
    {"::ffff:10.0.0.0", 104, Nearness::LocalNetwork},
    {"::ffff:100.64.0.0", 106, Nearness::LocalNetwork},
    {"::ffff:169.254.0.0", 112, Nearness::LocalNetwork},
    {"::ffff:172.16.0.0", 108, Nearness::LocalNetwork},
    {"::ffff:192.168.0.0", 112, Nearness::LocalNetwork},
    {"fc00::", 7, Nearness::LocalNetwork},
    {"fe80::", 10, Nearness::LocalNetwork},
};

// IPv4 text fails the first attempt and passes the second with the prefix, which gives it the same
// form as the table's entries.
std::optional<in6_addr> ParseIp(const std::string& text) {
    in6_addr address{};
    const bool isIp = inet_pton(AF_INET6, text.c_str(), &address) == 1 ||
                      inet_pton(AF_INET6, ("::ffff:" + text).c_str(), &address) == 1;
    return isIp ? std::optional(address) : std::nullopt;
}

// Place 0 is the highest bit of the first byte. Place 9 lies in byte 1, which is shifted right by
// 6.
bool BitAt(const in6_addr& address, int place) {
    constexpr int ByteBits = 8;
    return (address.s6_addr[place / ByteBits] >> (ByteBits - 1 - place % ByteBits) & 1) != 0;
}

bool Holds(const Network& network, const in6_addr& address) {
    const in6_addr first = ParseIp(network.First).value();
    int place = 0;
    while (place < network.FixedBits && BitAt(first, place) == BitAt(address, place)) {
        ++place;
    }
    return place == network.FixedBits;
}

} // namespace

// The scheme must be in lower case. libcurl reports a missing path as a slash, so an empty one
// means that the address did not parse.
std::optional<std::string> PathOf(const std::string& url) {
    if (!url.starts_with("http://") && !url.starts_with("https://")) {
        return std::nullopt;
    }
    std::string path = AddressPart(url, CURLUPART_PATH);
    return path.empty() ? std::nullopt : std::optional(std::move(path));
}

// The port is always written out, so an https address without one has the same origin as one that
// names 443.
std::optional<std::string> OriginOf(const std::string& url) {
    if (!PathOf(url)) {
        return std::nullopt;
    }
    return AddressPart(url, CURLUPART_SCHEME) + "://" + AddressPart(url, CURLUPART_HOST) + ":" +
           AddressPart(url, CURLUPART_PORT, CURLU_DEFAULT_PORT);
}

// libcurl leaves the brackets around an IPv6 host, but `ParseIp` cannot read them.
std::string HostOf(const std::string& url) {
    std::string host = PathOf(url) ? AddressPart(url, CURLUPART_HOST) : std::string();
    std::erase_if(host, [](char character) { return character == '[' || character == ']'; });
    return host;
}

std::string WithoutFinalSlash(const std::string& url) {
    // Removes every slash at the end. If nothing else is there, the search gives `npos`, and
    // adding 1 wraps to 0, which yields an empty string.
    return url.substr(0, url.find_last_not_of('/') + 1);
}

// The base must be set first, since the link is resolved against it. A link that leads to another
// scheme than http or https gives nothing.
std::optional<std::string> Resolve(const std::string& base, const std::string& link) {
    const Address address(curl_url());
    if (!SetAddress(address, base) || !SetAddress(address, link)) {
        return std::nullopt;
    }
    std::string url = AddressPart(address, CURLUPART_URL, 0);
    return PathOf(url) ? std::optional(std::move(url)) : std::nullopt;
}

bool IsSecure(const std::string& url) {
    return url.starts_with("https:");
}

// Names are not looked up: only the exact text `localhost` is this machine. IPv6 hosts must come
// without brackets, as `HostOf` returns them.
Nearness NearnessOf(const std::string& host) {
    const auto address = ParseIp(host);
    if (!address) {
        return host == "localhost" ? Nearness::ThisMachine : Nearness::Internet;
    }
    const auto* network =
        std::ranges::find_if(PrivateNetworks, [&](const Network& each) { return Holds(each, *address); });
    // The blocks do not overlap, so their order in the table does not affect the result.
    return network == std::end(PrivateNetworks) ? Nearness::Internet : network->Place;
}

} // namespace Quor::Http
