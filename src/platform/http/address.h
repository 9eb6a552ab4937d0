#pragma once

#include <optional>
#include <string>

/// What an address tells by itself, without asking anybody.
namespace Quor::Http {

/// The percent-encoded path of an absolute http or https address; none for any other text.
std::optional<std::string> PathOf(const std::string& url);
/// Its scheme, host and port; none for any other text.
std::optional<std::string> OriginOf(const std::string& url);
/// Its host, of which an IPv6 address has no brackets; empty for any other text.
std::string HostOf(const std::string& url);
std::string WithoutFinalSlash(const std::string& url);
/// The http or https address that a link on the page at `base` leads to; none for any other link.
std::optional<std::string> Resolve(const std::string& base, const std::string& link);

/// Whether whoever answers there has to prove who he is.
bool IsSecure(const std::string& url);

/// How near to the player a machine is.
enum class Nearness { Internet, LocalNetwork, ThisMachine };

/// Of an IP address. A name tells nothing and counts as the Internet, but for "localhost".
Nearness NearnessOf(const std::string& host);

} // namespace Quor::Http
