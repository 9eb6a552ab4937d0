/*
 * Times frames of a scene of forty figures: it opens a window, spawns the floor and the grid, and
 * then runs frames under a meter.
 */
#include "bench/frame_meter.h"
#include "tests/support/live_window.h"

#include "engine/assets/templates.h"
#include "engine/loop/loop.h"
#include "engine/render/world/camera.h"
#include "tests/support/live_window.h"

namespace Quor {
namespace {

constexpr int FigureRows = 8;
constexpr int FigureColumns = 5;
constexpr float FigureSpacing = 2;

/// Forty figures on a tiled floor from a battle's distance.
void DrawCrowd(benchmark::State& state) {
    if (!HasDisplay(state)) {
        return;
    }
    const LiveWindow window;
    Templates::Spawn("tests/render/meadow");
    const Ref<Node> camera = Camera::Main()->GetNode();
    camera->SetPosition({0, 22, -13});
    camera->LookAt(Vector3::Zero);
    for (int row = 0; row < FigureRows; ++row) {
        for (int column = 0; column < FigureColumns; ++column) {
            // Integer halves centre the grid on whole steps: columns run from -2 to 2, so x from
            // -4 to 4, and rows from -4 to 3, so z from -8 to 6.
            const Vector2 place = ToVector2({column - FigureColumns / 2, row - FigureRows / 2}) * FigureSpacing;
            Templates::Spawn("tests/render/figure")->SetPosition({place.x, 0, place.y});
        }
    }
    // The figures' first frames run before the meter exists, which keeps them out of the measured
    // loop.
    Loop::RunFrames();
    const FrameMeter meter(state);
    for (auto _ : state) {
        Loop::RunFrames();
    }
    Loop::Reset();
}
BENCHMARK(DrawCrowd)->Name("window/figures")->Apply(InWindow);

} // namespace
} // namespace Quor
