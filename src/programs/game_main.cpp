#include "engine/audio/audio.h"
#include "engine/loop/loop.h"
#include "engine/loop/time.h"
#include "platform/window/window.h"
#include "programs/session.h"

#include <chrono>
#include <cstdio>
#include <thread>
#include <utility>

namespace Quor {
namespace {

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

/// Holds the frame rate by deadlines, so that the error of one sleep does not add to the next.
class FramePacer {
public:
    /// Waits until the next frame is due and returns the time since the last.
    double Wait() {
        const auto period = std::chrono::duration_cast<Clock::duration>(Seconds(1.0 / Time::FrameRate()));
        _due = std::max(_due + period, Clock::now());
        std::this_thread::sleep_until(_due);
        return Seconds(_due - std::exchange(_lastFrame, _due)).count();
    }

private:
    Clock::time_point _due = Clock::now();
    Clock::time_point _lastFrame = _due;
};

void Play(LaunchOptions options) {
    Time::SetVirtual(false);
    Window window("Quor");
    Audio::OpenDevice();
    Session session(std::move(options));
    session.Begin();

    bool isSuspended = false;
    window.OnSuspendedChanged = [&](bool suspended) {
        isSuspended = suspended;
        if (suspended) {
            Audio::CloseDevice();
        } else {
            Audio::OpenDevice();
        }
    };
    FramePacer pacer;
    while (!Loop::IsQuitRequested()) {
        const double seconds = pacer.Wait();
        if (!window.PumpEvents()) {
            // A phone pauses an application before it ends it, and that is when the game saves.
            Loop::SetApplicationPaused(true);
            break;
        }
        if (!isSuspended) {
            Loop::Step(seconds);
            window.Present();
        }
    }
}

} // namespace
} // namespace Quor

int main(int argc, char** argv) {
    using Quor::LaunchOptions;
    try {
        Quor::Play(LaunchOptions::Parse(LaunchOptions::Program::Game, argc, argv));
        return EXIT_SUCCESS;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "quor: %s\n", error.what());
        return EXIT_FAILURE;
    }
}
