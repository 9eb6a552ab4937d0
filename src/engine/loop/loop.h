#pragma once

namespace Quor {

/// Steps the world one frame at a time. Drawing is up to the program that calls it.
class Loop {
public:
    /// In the order they run. Component hooks, waits and destruction lie between them as noted.
    enum class Phase {
        Input,  ///< After background results, scene loads and pending starts.
        Timers, ///< After `Update` and waiting tasks.
        Tweens,
        Animation,
        Physics,
        Late,   ///< After `LateUpdate`.
        Layout, ///< Before end-of-frame waits and destruction.
        Audio,
    };

    /// Joins the loop for good. Define one at namespace scope. `reset` returns the system to how it began.
    struct System {
        System(Phase phase, void (*step)(), void (*reset)() = nullptr);
    };

    /// One frame that took this long in real time.
    static void Step(double seconds);

    /// Frames of one over the frame rate.
    static void RunFrames(int count = 1);
    static void RunSeconds(double seconds);

    /// Tells every active component that the application went to the background, or came back.
    static void SetApplicationPaused(bool isPaused);

    static void RequestQuit();
    static bool IsQuitRequested();

    /// Destroys every scene, task and timer, and sets the clocks back. Run it before the program ends.
    static void Reset();

private:
    static void AdvanceClocks(double seconds);
    static void RunFixedSteps();
};

} // namespace Quor
