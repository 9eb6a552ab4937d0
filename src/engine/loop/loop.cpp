/*
 * Advances the world one frame per call to Step, in a fixed order: clocks, finished background
 * work and loads, fixed steps, then component hooks interleaved with the phases of joined systems.
 * Systems join through the System constructor, which appends to one list that Run walks for a
 * single phase at a time. That list, the unspent fixed time and the quit flag are shared by the
 * whole program. Reset clears the time and the flag but keeps the list.
 */
#include "engine/loop/loop.h"

#include "base/enum_names.h"
#include "base/log.h"
#include "engine/assets/resources.h"
#include "engine/assets/templates.h"
#include "engine/async/background.h"
#include "engine/async/scheduler.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_graph.h"
#include "engine/scene/scenes.h"

#include <algorithm>
#include <cmath>

namespace Quor {
namespace {

/// A longer frame slows the game down instead of making it leap.
constexpr double LongestFrame = 0.1;

struct JoinedSystem {
    Loop::Phase Phase;
    void (*Step)();
    void (*Reset)();
};

// A static inside the function is built on first use, so a System defined at namespace scope in
// another source file can join before this file's own globals are set up.
std::vector<JoinedSystem>& Systems() {
    static std::vector<JoinedSystem> systems;
    return systems;
}

// Scaled time that no fixed step has used yet, carried to the next frame. With steps of 0.02 and
// frames of 1/60, the first frame runs no step and the second runs one, leaving about 0.0133.
double unspentFixedTime = 0;
bool isQuitRequested = false;

// Systems of one phase run in the order they joined. A null step is passed over, so a system may
// join for its reset alone.
void Run(Loop::Phase phase) {
    for (const JoinedSystem& system : Systems()) {
        if (system.Phase != phase || !system.Step) {
            continue;
        }
        // The try block is inside the loop, so a system that throws is logged and those after it
        // still run.
        try {
            system.Step();
        } catch (...) {
            Log::CurrentException(EnumName(phase));
        }
    }
}

} // namespace

Loop::System::System(Phase phase, void (*step)(), void (*reset)()) {
    Systems().push_back({phase, step, reset});
}

void Loop::Step(double seconds) {
    // The clocks move first, so all the later work of the frame reads the new time.
    AdvanceClocks(seconds);
    Background::DeliverResults();
    Scenes::FinishLoads();
    SceneGraph::RunStarts();
    Run(Phase::Input);
    RunFixedSteps();

    SceneGraph::RunHook(SceneGraph::Hook::Update);
    Scheduler::Run();
    Run(Phase::Timers);
    Run(Phase::Tweens);
    Run(Phase::Animation);
    Run(Phase::Physics);

    SceneGraph::RunHook(SceneGraph::Hook::LateUpdate);
    Run(Phase::Late);
    Run(Phase::Layout);
    Run(Phase::Audio);
    Scheduler::LogUnobservedFailures();
    Lifetimes::Collect();
}

// A frame of 0.5 seconds at scale 2 adds 0.5 to the real time, 0.1 to the unscaled time and 0.2 to
// the scaled time.
void Loop::AdvanceClocks(double seconds) {
    ++Time::_frameCount;
    Time::_realtime += seconds;
    Time::_unscaledDelta = static_cast<float>(std::min(seconds, LongestFrame));
    Time::_delta = Time::_unscaledDelta * Time::_scale;
    Time::_unscaledNow += Time::_unscaledDelta;
    Time::_now += Time::_delta;
}

void Loop::RunFixedSteps() {
    // Delta reads as the fixed step while the hooks below run, so the frame's own value is kept
    // here and put back afterwards.
    const float frameDelta = Time::_delta;
    // The step is read again on every pass because a hook may change it. Without the test against
    // zero, a step of zero would never use up the time and the loop would not end.
    for (unspentFixedTime += frameDelta; Time::_fixedStep > 0 && unspentFixedTime >= Time::_fixedStep;) {
        unspentFixedTime -= Time::_fixedStep;
        Time::_delta = Time::_fixedStep;
        SceneGraph::RunHook(SceneGraph::Hook::FixedUpdate);
    }
    Time::_delta = frameDelta;
}

void Loop::RunFrames(int count) {
    for (int i = 0; i < count; ++i) {
        // The 1.0 keeps this a floating-point division; with integers a rate of 60 would give 0.
        Step(1.0 / Time::FrameRate());
    }
}

void Loop::RunSeconds(double seconds) {
    // The count is rounded to the nearest whole frame and fixed up front: half a second at 60
    // frames per second is 30 frames.
    RunFrames(static_cast<int>(std::lround(seconds * Time::FrameRate())));
}

void Loop::SetApplicationPaused(bool isPaused) {
    SceneGraph::SendApplicationPause(isPaused);
}

void Loop::RequestQuit() {
    // This only raises a flag. Step does not look at it, so the program that drives the loop has
    // to ask.
    isQuitRequested = true;
}

bool Loop::IsQuitRequested() {
    return isQuitRequested;
}

void Loop::Reset() {
    // Tasks end first, while their scope guards still find what they guard, and again for those that hooks began.
    Scheduler::Reset();
    Scenes::Reset();
    Lifetimes::Collect();
    Background::Reset();
    Scheduler::Reset();
    // Resets run in joining order, whatever the phase.
    for (const JoinedSystem& system : Systems()) {
        if (system.Reset) {
            system.Reset();
        }
    }
    Scenes::Reset();
    Templates::Reset();
    Lifetimes::Collect();
    Resources::Reset();

    // The joined systems and the choice of virtual time stay as they are. Systems join in a
    // constructor, so a cleared list would not fill again.
    Time::_delta = Time::_unscaledDelta = 0;
    Time::_now = Time::_unscaledNow = Time::_realtime = 0;
    Time::_frameCount = 0;
    Time::_scale = 1;
    Time::_fixedStep = Time::DefaultFixedStep;
    Time::_frameRate = Time::DefaultFrameRate;
    unspentFixedTime = 0;
    isQuitRequested = false;
}

} // namespace Quor
