/*
 * Gives the driver program commands for a live window, the screen size and the clipboard. The
 * window command fills or empties the single optional below, while resize and copy act on Screen
 * and Clipboard without looking at it.
 */
#include "engine/render/screen.h"
#include "platform/window/clipboard.h"
#include "programs/driver/driver.h"
#include "tests/support/live_window.h"

#include <optional>
#include <sstream>
#include <stdexcept>

namespace Quor {
namespace {

std::optional<LiveWindow> window;

/// "window open" and "window close". The frames stay virtual, but mouse and keyboard are real.
const Driver::Command SwitchWindow("window", [](const std::string& action, Driver::Reply&) {
    if (action == "open") {
        // Opening twice destroys the first window and builds another; closing without one does
        // nothing.
        window.emplace();
    } else if (action == "close") {
        window.reset();
    } else {
        throw std::invalid_argument("expected open or close");
    }
});

const Driver::Command Resize("resize", [](const std::string& arguments, Driver::Reply&) {
    Vector2Int size;
    // Both numbers must parse before the size is touched, and text after them is ignored.
    if (!(std::istringstream(arguments) >> size.x >> size.y)) {
        throw std::invalid_argument("expected a width and a height");
    }
    Screen::SetSize(size);
});

const Driver::Command Copy("copy", [](const std::string& text, Driver::Reply&) { Clipboard::SetText(text); });

} // namespace
} // namespace Quor
