/*
 * Collects how long each frame of the loop took while a meter is alive, and turns the list into
 * benchmark counters when the meter is destroyed. The constructor puts the meter in one shared
 * pointer, the system in the loop's Audio phase calls EndFrame through it, and the destructor
 * clears it, so one meter at a time can receive frames. Frames that touch a fade keep a maximum of
 * their own.
 */
#include "bench/frame_meter.h"

#include "app/fade/fade_manager.h"
#include "engine/loop/loop.h"
#include "engine/render/frame.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <utility>

namespace Quor {
namespace {

FrameMeter* running = nullptr;

const Loop::System MeterTicker(Loop::Phase::Audio, [] {
    if (running != nullptr) {
        running->EndFrame();
    }
});

double PeakMegabytes() {
    constexpr double KilobytesPerMegabyte = 1024;
    std::ifstream status("/proc/self/status");
    // The number wanted follows its label, so words are skipped up to it. If the file or the label
    // is missing, the stream has failed and the result stays 0.
    for (std::string word; status >> word && word != "VmHWM:";) {
    }
    double kilobytes = 0;
    status >> kilobytes;
    return kilobytes / KilobytesPerMegabyte;
}

double NowMilliseconds(FrameMeter::Clock clock) {
    timespec now{};
    clock_gettime(static_cast<clockid_t>(clock), &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

bool IsBehindFade() {
    return FadeManager::IsLive() && FadeManager::Instance()->IsFade() && !FadeManager::Instance()->IsInFade();
}

} // namespace

FrameMeter::FrameMeter(benchmark::State& state, Clock clock)
    : _state(state), _clock(clock), _frameStart(NowMilliseconds(clock)),
      _processorStart(NowMilliseconds(Clock::Process)) {
    running = this;
}

FrameMeter::~FrameMeter() {
    running = nullptr;
    if (_milliseconds.empty()) {
        return;
    }
    // Sorting loses the order of the frames. With 1200 of them the median is at index 600 and the
    // 99th percentile at 1188.
    std::ranges::sort(_milliseconds);
    _state.counters["median_ms"] = _milliseconds.at(_milliseconds.size() / 2);
    _state.counters["p99_ms"] = _milliseconds.at(_milliseconds.size() * 99 / 100);
    _state.counters["longest_ms"] = _longestInView;
    if (_longestBehindFade > 0) {
        _state.counters["behind_fade_ms"] = _longestBehindFade;
    }
    // Without draw calls nothing was rendered, and the counters below are left out.
    if (_mostDrawCalls > 0) {
        const auto frames = static_cast<double>(_milliseconds.size());
        _state.counters["frames"] = frames;
        _state.counters["processor_ms"] = (NowMilliseconds(Clock::Process) - _processorStart) / frames;
        _state.counters["draw_calls"] = _mostDrawCalls;
        _state.counters["triangles"] = _mostTriangles;
        _state.counters["peak_mb"] = PeakMegabytes();
    }
}

void FrameMeter::EndFrame() {
    const double now = NowMilliseconds(_clock);
    _milliseconds.push_back(now - _frameStart);
    _frameStart = now;
    // A frame counts as behind a fade if the fade covered its start or its end, so the frames at
    // both edges stay out of the figure for those in view.
    const bool wasBehindFade = std::exchange(_wasBehindFade, IsBehindFade());
    double& longest = wasBehindFade || _wasBehindFade ? _longestBehindFade : _longestInView;
    longest = std::max(longest, _milliseconds.back());
    _mostDrawCalls = std::max(_mostDrawCalls, LastFrameStatistics().drawCalls);
    _mostTriangles = std::max(_mostTriangles, LastFrameStatistics().triangles);
}

bool HasDisplay(benchmark::State& state) {
    if (std::getenv("DISPLAY") == nullptr) {
        state.SkipWithError("needs a display: use xvfb-run");
    }
    return !state.error_occurred();
}

void InWindow(benchmark::internal::Benchmark* benchmark) {
    benchmark->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
}

} // namespace Quor
