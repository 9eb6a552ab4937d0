#pragma once

#include "engine/math/vector.h"

#include <functional>
#include <string>

struct SDL_Window;
union SDL_Event;

namespace Quor {

/// The game's portrait window. The mouse is a finger and Escape is the back key. Losing the focus or
/// being minimised sends the application's pause notice, and the end of both the return notice.
class Window {
public:
    /// Throws when there is no display, or no OpenGL ES 3 on it.
    explicit Window(const std::string& title);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    /// Passes what happened on to `Input` and `Screen`. False once the player has closed the window.
    bool PumpEvents();
    /// Draws the frame and shows it.
    void Present();

    /// Called with true when the window is minimised and with false when it comes back, as a phone suspends an app.
    std::function<void(bool suspended)> OnSuspendedChanged;

private:
    void Handle(const SDL_Event& event);
    void HandleWindowEvent(const SDL_Event& event);
    void SetSuspended(bool suspended);
    void UpdatePause();
    void UpdateScreenSize();

    SDL_Window* _window = nullptr;
    void* _context = nullptr;
    Vector2Int _pixels;
    float _pixelsPerPoint = 1;
    bool _isClosed = false;
    bool _isSuspended = false;
    bool _hasLostFocus = false;
    bool _isPaused = false;
};

} // namespace Quor
