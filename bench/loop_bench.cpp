/*
 * Measures a frame of the loop with 10,000 updating components and 1,000 sleeping tasks, with and
 * without a crowd of inactive components beside them.
 */
#include "engine/engine.h"
#include "engine/loop/loop.h"

#include <benchmark/benchmark.h>

namespace Quor {
namespace {

constexpr int UpdatingComponents = 10'000;
constexpr int WaitingTasks = 1'000;

class Ticker final : public Component {
public:
    // The delay is far longer than the run, so the task stays pending.
    Task<> Sleep() { co_await Delay(1e9); }

private:
    void Update() override { _age += Time::Delta(); }

    float _age = 0;
};

/// The argument is the number of inactive components beside the updating ones.
void Frame(benchmark::State& state) {
    for (int i = 0; i < UpdatingComponents + state.range(0); ++i) {
        const Ref<Ticker> ticker = Node::Create()->AddComponent<Ticker>();
        // The first 10,000 are active and those after them are not; the sleepers are among the
        // active ones.
        ticker->GetNode()->SetActive(i < UpdatingComponents);
        if (i < WaitingTasks) {
            ticker->Sleep();
        }
    }
    Loop::RunFrames(3);
    for (auto _ : state) {
        Loop::RunFrames();
    }
    Loop::Reset();
}
BENCHMARK(Frame)->Name("frame")->Arg(0)->Arg(100'000)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Quor
