#pragma once

#include <benchmark/benchmark.h>

#include <ctime>
#include <vector>

namespace Quor {

/// Times every frame that the loop runs while it lives, and reports them as the counters of a case when it ends.
class FrameMeter {
public:
    /// The thread's own time does not count what else the machine is doing, nor the threads that draw.
    enum class Clock : clockid_t {
        Wall = CLOCK_MONOTONIC,
        Thread = CLOCK_THREAD_CPUTIME_ID,
        Process = CLOCK_PROCESS_CPUTIME_ID
    };

    explicit FrameMeter(benchmark::State& state, Clock clock = Clock::Wall);
    ~FrameMeter();
    FrameMeter(const FrameMeter&) = delete;
    FrameMeter& operator=(const FrameMeter&) = delete;

    void EndFrame();

private:
    benchmark::State& _state;
    Clock _clock;
    double _frameStart;
    double _processorStart;
    std::vector<double> _milliseconds;
    bool _wasBehindFade = false;
    double _longestBehindFade = 0;
    double _longestInView = 0;
    int _mostDrawCalls = 0;
    int _mostTriangles = 0;
};

/// Skips the case when there is no display to open a window on.
bool HasDisplay(benchmark::State& state);

/// Settings for a case in a window, whose drawing is spread over threads.
void InWindow(benchmark::internal::Benchmark* benchmark);

} // namespace Quor
