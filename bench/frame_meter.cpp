#include "bench/frame_meter.h"

#include "engine/loop/loop.h"
#include "engine/render/frame.h"

#include <algorithm>
#include <cstdlib>
#include <sys/resource.h>

namespace Quor {
namespace {

FrameMeter* running = nullptr;

const Loop::System Ticker(Loop::Phase::Audio, [] {
    if (running != nullptr) {
        running->EndFrame();
    }
});

double PeakMegabytes() {
    constexpr double KilobytesPerMegabyte = 1024;
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return static_cast<double>(usage.ru_maxrss) / KilobytesPerMegabyte;
}

} // namespace

FrameMeter::FrameMeter(benchmark::State& state, Clock clock)
    : _state(state), _clock(clock), _frameStart(NowMilliseconds()) {
    running = this;
}

FrameMeter::~FrameMeter() {
    running = nullptr;
    if (_milliseconds.empty()) {
        return;
    }
    std::ranges::sort(_milliseconds);
    _state.counters["median_ms"] = _milliseconds.at(_milliseconds.size() / 2);
    _state.counters["p99_ms"] = _milliseconds.at(_milliseconds.size() * 99 / 100);
    _state.counters["longest_ms"] = _milliseconds.back();
    if (_mostDrawCalls > 0) {
        _state.counters["frames"] = static_cast<double>(_milliseconds.size());
        _state.counters["draw_calls"] = _mostDrawCalls;
        _state.counters["triangles"] = _mostTriangles;
        _state.counters["peak_mb"] = PeakMegabytes();
    }
}

void FrameMeter::EndFrame() {
    const double now = NowMilliseconds();
    _milliseconds.push_back(now - _frameStart);
    _frameStart = now;
    _mostDrawCalls = std::max(_mostDrawCalls, LastFrameStatistics().drawCalls);
    _mostTriangles = std::max(_mostTriangles, LastFrameStatistics().triangles);
}

double FrameMeter::NowMilliseconds() const {
    timespec now{};
    clock_gettime(static_cast<clockid_t>(_clock), &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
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
