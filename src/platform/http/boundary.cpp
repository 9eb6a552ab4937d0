#include "platform/http/boundary.h"

#include "platform/http/address.h"

#include <algorithm>
#include <mutex>

namespace Quor::Http {
namespace {

struct ChosenServer {
    std::string Url;
    /// The farthest that the server has been seen. Whoever owns its name could have it stand for a private machine
    /// later.
    Nearness Place = Nearness::ThisMachine;
};

std::mutex chosenMutex;
ChosenServer chosen;

} // namespace

void Boundary::SetServer(const std::string& url) {
    const std::lock_guard lock(chosenMutex);
    chosen = {url};
}

bool Boundary::Allows(const std::string& url) {
    const std::lock_guard lock(chosenMutex);
    const bool leadsDown = IsSecure(chosen.Url) && !IsSecure(url);
    return PathOf(url) && url.find_first_of("?#@") == std::string::npos && !leadsDown &&
           NearnessOf(HostOf(url)) <= chosen.Place;
}

bool Boundary::AllowsConnection(const std::string& url, const std::string& ip) {
    const std::lock_guard lock(chosenMutex);
    const Nearness place = NearnessOf(ip);
    if (OriginOf(url) == OriginOf(chosen.Url)) {
        chosen.Place = std::min(chosen.Place, place);
        return true;
    }
    return place <= chosen.Place;
}

} // namespace Quor::Http
