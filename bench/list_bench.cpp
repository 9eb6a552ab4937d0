/*
 * Measures a frame of a recycling list under steady scrolling, for a short list and a long one, to
 * show whether the cost depends on the length. The list is spawned from a layout provided in
 * memory, and its cells get an empty callback, so filling them with content is no part of the
 * figure.
 */
#include "engine/assets/content.h"
#include "engine/assets/templates.h"
#include "engine/loop/loop.h"
#include "engine/ui/controls/recycling_list.h"

#include <benchmark/benchmark.h>

namespace Quor {
namespace {

constexpr int RowsInView = 10;
constexpr int FramesPerRow = 6;

/// A frame of a list that scrolls through its first twenty rows again and again. The argument is its length.
void ScrollingList(benchmark::State& state) {
    Content::Provide("bench/list.xml", R"(
        <Canvas><Scroll component="RecyclingList" anchor="top" height="1000" gap="0" padding="0">
          <Box name="cell" height="100"/>
        </Scroll></Canvas>)");
    const Ref<Node> root = Templates::Spawn("bench/list");
    const Ref<RecyclingList> list = root->GetComponentInChildren<RecyclingList>();
    list->SetSource(root, root->FindDescendant("cell"), [](Ref<Node>, int) {});
    list->TotalCount = static_cast<int>(state.range(0));
    list->Refill();
    Loop::RunFrames(3);

    // At six frames a row, 20 rows need 60 frames to the end and 10,000 need 59,940, so both lists
    // scroll at the same speed.
    const auto framesToEnd = static_cast<float>((list->TotalCount - RowsInView) * FramesPerRow);
    int frame = 0;
    for (auto _ : state) {
        frame = (frame + 1) % (RowsInView * FramesPerRow);
        list->SetVerticalPosition(1 - static_cast<float>(frame) / framesToEnd);
        Loop::RunFrames();
    }
    Loop::Reset();
    Content::Withdraw("bench/list.xml");
}
BENCHMARK(ScrollingList)->Name("list")->Arg(20)->Arg(10'000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Quor
