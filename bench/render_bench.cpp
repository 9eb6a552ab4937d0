#include <benchmark/benchmark.h>

#include "engine/assets/templates.h"
#include "engine/loop/loop.h"
#include "engine/render/camera.h"
#include "engine/render/frame.h"
#include "engine/render/screen.h"

namespace Quor {
namespace {

constexpr int FigureRows = 8;
constexpr int FigureColumns = 5;
constexpr float FigureSpacing = 2;

/// Forty figures on a tiled floor from a battle's distance. The time includes reading the picture back.
void DrawCrowd(benchmark::State& state) {
    Screen::SetSize(Screen::DefaultSize);
    Templates::Spawn("tests/render/meadow");
    const Ref<Node> camera = Camera::Main()->GetNode();
    camera->SetPosition({0, 22, -13});
    camera->LookAt(Vector3::Zero);
    for (int row = 0; row < FigureRows; ++row) {
        for (int column = 0; column < FigureColumns; ++column) {
            const Vector2 place = ToVector2({column - FigureColumns / 2, row - FigureRows / 2}) * FigureSpacing;
            Templates::Spawn("tests/render/figure")->SetPosition({place.x, 0, place.y});
        }
    }
    CaptureFrame();
    for (auto _ : state) {
        Loop::RunFrames();
        benchmark::DoNotOptimize(CaptureFrame());
    }
    state.counters["draw calls"] = LastFrameStatistics().drawCalls;
    state.counters["triangles"] = LastFrameStatistics().triangles;
    Loop::Reset();
}
BENCHMARK(DrawCrowd)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

} // namespace
} // namespace Quor
