/*
 * Keeps the last copied text in the process and offers it to the desktop when SDL's video is
 * running; a failure there is only logged.
 */
#include "platform/window/clipboard.h"

#include "base/log.h"

#include <SDL.h>

namespace Quor::Clipboard {
namespace {

std::string lastCopied;

} // namespace

void SetText(const std::string& text) {
    lastCopied = text;
    if (SDL_WasInit(SDL_INIT_VIDEO) != 0 && SDL_SetClipboardText(text.c_str()) != 0) {
        Log::Warning(std::string("Cannot copy to the clipboard: ") + SDL_GetError());
    }
}

const std::string& LastCopied() {
    return lastCopied;
}

} // namespace Quor::Clipboard
