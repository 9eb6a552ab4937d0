#include "base/files.h"
#include "bench/frame_meter.h"
#include "persistence/stores/data_store.h"
#include "programs/driver/driver.h"
#include "programs/session.h"
#include "tests/support/live_window.h"

#include <fmt/ranges.h>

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

void SignUp() {
    Do({"tap startButton", "tap agreeButton", "tap positiveButton"});
}

void LogIn() {
    Do({"tap title/startButton", "wait homeChapterTitleText", "frames 60"});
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
    SignUp();
    LogIn();

    const FrameMeter meter(state);
    for (auto _ : state) {
        Loop::RunFrames();
    }
    DataStoreManager::Instance().DeleteAllDataStore();
}
BENCHMARK(HomeInWindow)->Name("window/home")->Iterations(MeasuredFrames)->Apply(InWindow);

/// Ten lines of five rarities, twenty times over.
std::string ThousandPieces() {
    std::vector<std::string> items;
    for (const int line : {201000, 202000, 208000, 209000, 310010, 320010, 320020, 330010, 340010, 350010}) {
        for (int rarity = 1; rarity <= 5; ++rarity) {
            items.push_back(fmt::format(R"({{"item_id": {}, "item_count": 20}})", line + rarity));
        }
    }
    return fmt::format(R"({{"account": {{"level": 10, "items": [{}]}}}})", fmt::join(items, ","));
}

void BrowseGear() {
    constexpr int Turns = 400;
    for (int turn = 0; turn < Turns; ++turn) {
        Do({"wheel 270 700 -5", "frames 2"});
    }
    Do({"tap equipListSortButton", "tap sortByRarity", "tap applyButton"});
    Do({"tap equipListSortButton", "tap filterToggle", "tap rareFilter", "tap applyButton"});
    Do({"tap equipListSortButton", "tap cancelAllButton", "tap applyButton"});
    Do({"tap ring1Slot/emptyButton", "frames 30"});
}

/// The gear tab with 1,000 pieces: the way home, on which it is built, or else scrolling, sorting and filtering it.
void Gear(benchmark::State& state, bool isBrowsing) {
    const TemporaryFolder folder;
    const std::string scenario = folder.Path() + "/scenario.json";
    Files::Write(scenario, ThousandPieces());
    Session session({.DataFolder = folder.Path(), .Seed = 1, .ScenarioFile = scenario, .IsSettled = true});
    session.Begin();
    SignUp();
    if (isBrowsing) {
        LogIn();
        Do({"tap footer/equipButton", "frames 60"});
    }
    const FrameMeter meter(state, FrameMeter::Clock::Thread);
    for (auto _ : state) {
        isBrowsing ? BrowseGear() : LogIn();
    }
    DataStoreManager::Instance().DeleteAllDataStore();
}
BENCHMARK_CAPTURE(Gear, build, false)->Name("gear/build")->Iterations(1);
BENCHMARK_CAPTURE(Gear, browse, true)->Name("gear/browse")->Iterations(1);

} // namespace
} // namespace Quor
