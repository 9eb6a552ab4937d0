#include "platform/services/links.h"

#include "base/log.h"
#include "base/text.h"
#include "platform/services/stand_in.h"

#include <SDL.h>
#include <algorithm>

namespace Quor::Links {
namespace {

std::string lastOpened;

bool IsWebAddress(const std::string& url) {
    const std::string lower = ToLower(url);
    const auto isControl = [](unsigned char character) { return character < ' '; };
    return (lower.starts_with("http://") || lower.starts_with("https://")) && std::ranges::none_of(url, isControl);
}

} // namespace

bool Open(const std::string& url) {
    if (!IsWebAddress(url)) {
        Log::Warning("Refused to open a link that is not a web address");
        return false;
    }
    lastOpened = url;
    // SDL hands the address to the desktop's opener as one argument, with no shell in between.
    const bool hasWindow = SDL_WasInit(SDL_INIT_VIDEO) != 0;
    const bool isHandedOver = hasWindow && SDL_OpenURL(url.c_str()) == 0;
    // SDL reports success even where the desktop has no opener, so the player is always told.
    StandIn::Announce((isHandedOver ? "Sent to your browser: " : "A browser would open ") +
                      url.substr(0, url.find('?')));
    return true;
}

const std::string& LastOpened() {
    return lastOpened;
}

} // namespace Quor::Links
