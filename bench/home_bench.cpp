#include "base/files.h"
#include "bench/frame_meter.h"
#include "persistence/stores/data_store.h"
#include "programs/driver/driver.h"
#include "programs/session.h"
#include "tests/support/live_window.h"

namespace Quor {
namespace {

constexpr int MeasuredFrames = 600;

void Do(std::initializer_list<const char*> commands) {
    for (const char* command : commands) {
        const std::string answer = Driver::Execute(command);
        if (!answer.starts_with(R"({"ok":true)")) {
            throw std::runtime_error(answer);
        }
    }
}

/// The home tab of a settled account, reached through the title.
void HomeInWindow(benchmark::State& state) {
    if (!HasDisplay(state)) {
        return;
    }
    const TemporaryFolder folder;
    const LiveWindow window;
    Session session({.DataFolder = folder.Path(), .Seed = 1, .IsSettled = true});
    session.Begin();
    Do({"tap startButton", "tap agreeButton", "tap positiveButton"});
    Do({"tap title/startButton", "wait homeChapterTitleText", "frames 60"});

    const FrameMeter meter(state);
    for (auto _ : state) {
        Loop::RunFrames();
    }
    DataStoreManager::Instance().DeleteAllDataStore();
}
BENCHMARK(HomeInWindow)->Name("window/home")->Iterations(MeasuredFrames)->Apply(InWindow);

} // namespace
} // namespace Quor
