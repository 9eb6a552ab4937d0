/*
 * Opens the game's window through SDL and stands between the desktop and the engine. The
 * constructor sets up video, window and context in the order that SDL needs, and the destructor
 * takes them down in reverse. `PumpEvents` empties SDL's queue through `Handle`, which turns
 * events into calls of `Input` or changes of the window's state, and `Present` draws unless the
 * window is suspended. `UpdateScreenSize` sets `_pixels` and `_pixelsPerPoint`, by which pointer
 * positions are converted, so it has to run after each change of size.
 */
#include "platform/window/window.h"

#include "engine/assets/content.h"
#include "engine/input/input.h"
#include "engine/loop/loop.h"
#include "engine/render/frame.h"
#include "engine/render/pictures/bitmap.h"
#include "engine/render/screen.h"

#include <SDL.h>

#include <algorithm>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <thread>
#include <utility>

namespace Quor {
namespace {

constexpr int DepthBits = 24;
constexpr int ColorBits = 8;
/// Leaves room for the title bar on a low display.
constexpr float LargestShareOfDisplay = 0.94F;
/// Keeps texts readable on a display of very many pixels.
constexpr float LeastShareOfDisplay = 0.6F;
constexpr Vector2Int SmallestSize{225, 400};
/// The mouse is finger 0. Those of a touch screen follow, told apart by the low bits of their ids.
constexpr int FirstFinger = 1;
// Keeps 24 bits, so that the id fits an `int` with `FirstFinger` added and cannot come out as the
// mouse's 0. An id of 0x1000002 keeps 2 and becomes finger 3.
constexpr SDL_FingerID FingerMask = 0xFFFFFF;

[[noreturn]] void Fail(const std::string& what) {
    // The text is taken before the shutdown, which may replace SDL's last error. The shutdown has
    // to happen here because the destructor does not run when the constructor throws.
    const std::string message = what + ": " + SDL_GetError();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw std::runtime_error(message);
}

// SDL reads these attributes when it creates the window and its context, so they have to be set
// before both.
void AskForOpenGlEs3() {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, DepthBits);
    for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE}) {
        SDL_GL_SetAttribute(channel, ColorBits);
    }
}

/// Mesa draws in software with a thread for each core. Now and then two of them share a core for a whole frame, which
/// then takes twice its time, while one more thread is spread evenly.
void EvenOutSoftwareDrawing() {
    // The final 0 keeps a value that the environment already holds. Where the number of cores is
    // unknown, `hardware_concurrency` gives 0 and one thread is asked for.
    SDL_setenv("LP_NUM_THREADS", std::to_string(std::thread::hardware_concurrency() + 1).c_str(), 0);
}

Vector2Int InitialSize() {
    SDL_Rect display;
    if (SDL_GetDisplayUsableBounds(0, &display) != 0) {
        return Screen::DefaultSize;
    }
    const auto share = [&](float part) { return FloorToInt(static_cast<float>(display.h) * part); };
    // A display lower than the default height gets 94 percent of its own: 940 on one of 1000. Any
    // other gets the default height or 60 percent of the display, whichever is more: 1200 on one
    // of 2000, if the default is less than that. The width follows from the default shape.
    const int height = display.h < Screen::DefaultSize.y ? share(LargestShareOfDisplay)
                                                         : std::max(Screen::DefaultSize.y, share(LeastShareOfDisplay));
    return {height * Screen::DefaultSize.x / Screen::DefaultSize.y, height};
}

/// Keeps the whole window between the desktop's panels, once its title bar is there to be measured.
void PlaceOnDesktop(SDL_Window* window, Vector2Int size) {
    SDL_PumpEvents();
    SDL_Rect room;
    int top = 0;
    int bottom = 0;
    // A top border of 0 means that no title bar can be measured, so the window stays where SDL put
    // it.
    if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &room) != 0 ||
        SDL_GetWindowBordersSize(window, &top, nullptr, &bottom, nullptr) != 0 || top == 0) {
        return;
    }
    const int tallest = room.h - top - bottom;
    if (size.y > tallest) {
        size = {tallest * size.x / size.y, tallest};
        SDL_SetWindowSize(window, size.x, size.y);
    }
    // The position is that of the drawing area without its borders, which is why the title bar's
    // height is added to y. What is left of the room is shared equally between both sides.
    SDL_SetWindowPosition(window, room.x + (room.w - size.x) / 2, room.y + top + (tallest - size.y) / 2);
}

void ShowIcon(SDL_Window* window) {
    std::optional<Bitmap> icon = Bitmap::Decode(Content::Read("pictures/title/icon.png"));
    if (!icon) {
        return;
    }
    const Vector2Int size = icon->Size();
    const int bytesPerRow = size.x * static_cast<int>(sizeof(Pixel));
    // The surface borrows the bitmap's pixels instead of copying them, so `icon` has to outlive
    // it. Being declared first, it is destroyed last. SDL makes its own copy for the window.
    const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
        SDL_CreateRGBSurfaceWithFormatFrom(&icon->At(0, 0), size.x, size.y, 32, bytesPerRow, SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    SDL_SetWindowIcon(window, surface.get());
}

// Empty for keys that the game does not take as such. Letters and digits reach it as text, through
// `SDL_TEXTINPUT`.
std::optional<Key> KeyFor(SDL_Keycode code) {
    switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
        return Key::Back;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        return Key::Enter;
    case SDLK_BACKSPACE:
        return Key::Backspace;
    case SDLK_DELETE:
        return Key::Delete;
    case SDLK_LEFT:
        return Key::Left;
    case SDLK_RIGHT:
        return Key::Right;
    case SDLK_HOME:
        return Key::Home;
    case SDLK_END:
        return Key::End;
    default:
        return std::nullopt;
    }
}

/// As if it were typed, so that a field's filter and limit apply.
void Paste() {
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    // SDL gives an empty string when the clipboard holds no text or cannot be read, so nothing is
    // injected then.
    if (text && *text != '\0') {
        Input::InjectText(text.get());
    }
}

void HandleKey(const SDL_KeyboardEvent& event) {
    if (event.keysym.sym == SDLK_v && (event.keysym.mod & KMOD_CTRL) != 0) {
        Paste();
    }
    const std::optional<Key> key = KeyFor(event.keysym.sym);
    // A held Escape would close one screen after another.
    if (key && !(key == Key::Back && event.repeat != 0)) {
        Input::InjectKey(*key);
    }
}

void HandleFinger(const SDL_TouchFingerEvent& event, Vector2 point) {
    // A touchpad reports its fingers too, but they only move the mouse.
    if (SDL_GetTouchDeviceType(event.touchId) > SDL_TOUCH_DEVICE_DIRECT) {
        return;
    }
    const int finger = FirstFinger + static_cast<int>(event.fingerId & FingerMask);
    if (event.type == SDL_FINGERDOWN) {
        Input::InjectPointerDown(point, finger);
    } else if (event.type == SDL_FINGERUP) {
        Input::InjectPointerUp(point, finger);
    } else {
        Input::InjectPointerMove(point, finger);
    }
}

} // namespace

Window::Window(const std::string& title) {
    // Lets the click that brings the window to the front reach the game as well. SDL's own mouse
    // events for touches are turned off below, or each touch would arrive twice, as the mouse and
    // as a finger.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    // Left to itself, SDL would fall back on a driver that shows nothing. Wayland needs the runtime folder.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, SDL_getenv("XDG_RUNTIME_DIR") ? "x11,wayland" : "x11");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        Fail("Cannot reach a display");
    }
    AskForOpenGlEs3();
    EvenOutSoftwareDrawing();
    const Vector2Int size = InitialSize();
    _window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                               SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    _context = _window != nullptr ? SDL_GL_CreateContext(_window) : nullptr;
    if (_context == nullptr) {
        Fail("Cannot open an OpenGL ES 3 window");
    }
    ShowIcon(_window);
    PlaceOnDesktop(_window, size);
    SDL_SetWindowMinimumSize(_window, SmallestSize.x, SmallestSize.y);
    SDL_GL_SetSwapInterval(1);
    // Comes after `PlaceOnDesktop`, which may have made the window smaller, and gives `Screen` its
    // size before the first event is handled.
    UpdateScreenSize();
}

Window::~Window() {
    // Has to come while the context still exists, since graphics objects can only be deleted
    // within it.
    ReleaseGraphics();
    SDL_GL_DeleteContext(_context);
    SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::PumpEvents() {
    SDL_Event event;
    while (SDL_PollEvent(&event) != 0) {
        Handle(event);
    }
    return !_isClosed;
}

void Window::Present() {
    if (!_isSuspended) {
        DrawFrame(_pixels);
        SDL_GL_SwapWindow(_window);
    }
}

void Window::Handle(const SDL_Event& event) {
    // The game's screen stands in the middle of a wide window, so its left edge is taken off. With
    // 1600 pixels of width, a screen of 600 and two pixels to a point, a mouse at x 400 is at
    // pixel 800, and 800 - 500 gives 300.
    const Vector2 screenCorner = ToVector2({(_pixels.x - Screen::Size().x) / 2, 0});
    const auto inPixels = [&](int x, int y) { return ToVector2({x, y}) * _pixelsPerPoint - screenCorner; };
    switch (event.type) {
    case SDL_QUIT:
        _isClosed = true;
        break;
    case SDL_WINDOWEVENT:
        HandleWindowEvent(event);
        break;
    case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT) {
            Input::InjectPointerDown(inPixels(event.button.x, event.button.y));
        }
        break;
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) {
            Input::InjectPointerUp(inPixels(event.button.x, event.button.y));
        }
        break;
    case SDL_MOUSEMOTION:
        Input::InjectPointerMove(inPixels(event.motion.x, event.motion.y));
        break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        // SDL gives a finger's place as a share of the window from 0 to 1, so it is scaled by the
        // pixels and not by `_pixelsPerPoint`.
        HandleFinger(event.tfinger, Scale({event.tfinger.x, event.tfinger.y}, ToVector2(_pixels)) - screenCorner);
        break;
    case SDL_MOUSEWHEEL:
        Input::InjectWheel({event.wheel.preciseX, event.wheel.preciseY});
        break;
    case SDL_KEYDOWN:
        HandleKey(event.key);
        break;
    case SDL_TEXTINPUT:
        Input::InjectText(event.text.text);
        break;
    default:
        break;
    }
}

void Window::HandleWindowEvent(const SDL_Event& event) {
    switch (event.window.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        UpdateScreenSize();
        break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        // The release of a held button may go to another window, which would leave the pointer
        // down for ever.
        Input::InjectPointerCancel();
        _hasLostFocus = true;
        break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        _hasLostFocus = false;
        break;
    case SDL_WINDOWEVENT_MINIMIZED:
        SetSuspended(true);
        break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
        SetSuspended(false);
        break;
    default:
        break;
    }
    UpdatePause();
}

void Window::UpdatePause() {
    const bool isPaused = _isSuspended || _hasLostFocus;
    // Sends a notice only when the outcome changes. A window that loses the focus and is then
    // minimised pauses once, and it returns only when it is both restored and focused.
    if (std::exchange(_isPaused, isPaused) != isPaused) {
        Loop::SetApplicationPaused(isPaused);
    }
}

void Window::SetSuspended(bool suspended) {
    if (std::exchange(_isSuspended, suspended) != suspended && OnSuspendedChanged) {
        OnSuspendedChanged(suspended);
    }
}

void Window::UpdateScreenSize() {
    Vector2Int points;
    SDL_GetWindowSize(_window, &points.x, &points.y);
    SDL_GL_GetDrawableSize(_window, &_pixels.x, &_pixels.y);
    // The drawable can have more pixels than the window has points: 1600 over 800 gives 2. The
    // lower bound of 1 prevents a division by zero.
    _pixelsPerPoint = static_cast<float>(_pixels.y) / static_cast<float>(std::max(points.y, 1));
    // The game stays upright in a wide window.
    const int widest = CeilToInt(static_cast<double>(_pixels.y) * Screen::DefaultSize.x / Screen::DefaultSize.y);
    Screen::SetSize({std::min(_pixels.x, widest), _pixels.y});
}

} // namespace Quor
