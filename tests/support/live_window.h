#pragma once

#include "engine/assets/content.h"
#include "engine/loop/loop.h"
#include "platform/window/window.h"
#include "programs/memory.h"

namespace Quor {

/// The game's real window for a program that steps the loop itself. While it is open, every frame is shown in it and
/// the next takes its events.
class LiveWindow {
public:
    LiveWindow() {
        Content::ReadAhead();
        GiveMemoryBack();
        _open = &_window;
    }
    ~LiveWindow() { _open = nullptr; }

private:
    static void EndFrame() {
        if (_open != nullptr) {
            _open->Present();
            _open->PumpEvents();
        }
    }

    static inline Window* _open = nullptr;
    static inline const Loop::System _system{Loop::Phase::Audio, EndFrame};
    Window _window{"Quor"};
};

} // namespace Quor
