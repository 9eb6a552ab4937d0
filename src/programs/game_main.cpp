#include "engine/assets/content.h"
#include "engine/audio/audio.h"
#include "engine/loop/loop.h"
#include "engine/loop/time.h"
#include "platform/window/window.h"
#include "programs/session.h"

#include <chrono>
#include <cstdio>
#include <ctime>
#include <thread>
#include <utility>

namespace Quor {
namespace {

using Seconds = std::chrono::duration<double>;

/// The steady clock of the standard library, except that it runs on while the machine sleeps.
struct Clock {
    using duration = std::chrono::nanoseconds;
    using rep = duration::rep;
    using period = duration::period;
    using time_point = std::chrono::time_point<Clock>;
    static constexpr bool is_steady = true;

    static time_point now() {
        timespec time{};
        clock_gettime(CLOCK_BOOTTIME, &time);
        return time_point(std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec));
    }
};

/// Holds the frame rate by deadlines, so that the error of one sleep does not add to the next.
class FramePacer {
public:
    void WaitUntilDue() {
        const auto period = std::chrono::duration_cast<Clock::duration>(Seconds(1.0 / Time::FrameRate()));
        _due = std::max(_due + period, Clock::now());
        std::this_thread::sleep_until(_due);
    }
    /// The seconds since the last frame that was begun.
    double BeginFrame() { return Seconds(_due - std::exchange(_lastFrame, _due)).count(); }

private:
    Clock::time_point _due = Clock::now();
    Clock::time_point _lastFrame = _due;
};

void Play(LaunchOptions options) {
    Content::ReadAhead();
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
        pacer.WaitUntilDue();
        if (!window.PumpEvents()) {
            // A phone pauses an application before it ends it, and that is when the game saves.
            Loop::SetApplicationPaused(true);
            Loop::RequestQuit();
            break;
        }
        if (!isSuspended) {
            Loop::Step(pacer.BeginFrame());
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
