/*
 * Times the game as a player meets it: scrolling tabs, opening screens, drawing items, going into
 * battle and starting up. A case is a name with two scripts, one that prepares and one that is
 * measured; AddCase registers the pair and FromHome runs it in a fresh game that has already
 * reached home. The scripts send text commands through Do, which throws when one is refused, so a
 * script depends on the screen that the one before it left open. StartToHome stands apart, since
 * there launching the game is itself measured.
 */
#include "bench/frame_meter.h"
#include "bench/played_game.h"
#include "engine/ui/inspection.h"
#include "programs/driver/driver.h"

#include <fmt/core.h>

namespace Quor {
namespace {

using Play = void (*)();

/// Goes home, does what comes `before`, and times the frames of `measured`.
void FromHome(benchmark::State& state, PlayedGame::Player player, Play before, Play measured) {
    if (!HasDisplay(state)) {
        return;
    }
    PlayedGame game(player);
    game.GoHome();
    before();
    // Built after the preparation, so those frames are not counted, and declared after the game,
    // so it reports before the game is torn down.
    const FrameMeter meter(state);
    for (auto _ : state) {
        measured();
    }
}

// Returns the registered case as a bool, so that a static array can be initialised with these
// calls.
bool AddCase(const char* name, Play before, Play measured, PlayedGame::Player player = PlayedGame::Player::Rich) {
    return benchmark::RegisterBenchmark(name, FromHome, player, before, measured)->Iterations(1)->Apply(InWindow);
}

void Nothing() {}

void OpenTab(std::string_view tab) {
    Do({fmt::format("tap footer/{}Button", tab), "frames 45"});
}

/// Down for 200 frames and up again.
void Scroll(int notches) {
    constexpr int Turns = 50;
    // Fifty turns of -notches and then fifty of +notches: with 10 that is 500 notches each way.
    for (const int direction : {-1, 1}) {
        for (int turn = 0; turn < Turns; ++turn) {
            Do({fmt::format("wheel 270 700 {}", direction * notches), "frames 3"});
        }
    }
}

void ScrollSlowly() {
    Scroll(1);
}

void OpenStory() {
    Do({"tap menuButton", "tap storyButton", "tap origin", "wait symbolImage"});
}

void ReadStory() {
    for (int line = 0; line < 8 && IsTappable("touchView"); ++line) {
        Do({"tap touchView", "frames 50"});
    }
}

void AskForTenDraw() {
    constexpr auto PlayButton = "offer/playButtonView";
    OpenTab("shop");
    // The offer may lie far down the shop, so the list moves two notches at a time until the
    // button can be tapped. The limit of 100 turns keeps a missing button from holding the loop
    // forever.
    for (int turn = 0; turn < 100 && !IsTappable(PlayButton); ++turn) {
        Do({"wheel 270 700 -2", "frames 10"});
    }
    Do({fmt::format("tap {}", PlayButton), "frames 30", "tap footer/buyButton", "wait skipButton", "frames 20"});
}

void WatchTenDraw() {
    // Presses and releases between waits until resultArea turns up, at most 100 times.
    for (int look = 0; look < 100 && !Inspection::Find("resultArea"); ++look) {
        Do({"frames 40", "press 270 300", "release"});
    }
    Do({"wait resultArea", "frames 60"});
}

void BrowseGear() {
    Scroll(10);
    Do({"tap equipListSortButton", "tap sortByRarity", "tap applyButton"});
    Do({"tap equipListSortButton", "tap filterToggle", "tap rareFilter", "tap applyButton"});
    Do({"tap equipListSortButton", "tap cancelAllButton", "tap applyButton"});
    Do({"tap ring1Slot/emptyButton", "frames 30"});
}

void OpenMails() {
    Do({"tap mailButton", "wait mailAllReceiveButton", "frames 30"});
}

void OpenGrids() {
    OpenTab("equip");
    Do({"tap synthesizeButton", "frames 45", "key back", "frames 30"});
    OpenTab("home");
    OpenMails();
}

void IntoBattleAndBack() {
    Do({"tap Row/startButton"});
    // Each look taps whichever of the five answers can be tapped, without assuming an order in
    // which they appear, and then gives the game 20 frames. It ends once the retreat button is
    // within reach.
    for (int look = 0; look < 100 && !IsTappable("retreatButton"); ++look) {
        for (const char* answer : {"okButton", "positiveButton", "skipView", "detailBackgroundButton", "pauseButton"}) {
            if (IsTappable(answer)) {
                // Execute is called directly because Do would throw if the tap were refused.
                Driver::Execute(fmt::format("tap {} 1", answer)); // It may be gone before it comes to rest.
            }
        }
        Do({"frames 20"});
    }
    Do({"tap retreatButton", "tap positiveButton", "wait homeChapterTitleText", "frames 60"});
}

void ChangeScenes() {
    IntoBattleAndBack();
    Do({"key back", "tap positiveButton"});
    PlayedGame::LogIn();
    Do({"frames 60"});
}

void Visit(std::initializer_list<const char*> taps) {
    for (const char* name : taps) {
        Do({fmt::format("tap {}", name)});
    }
    Do({"frames 20"});
    // Goes back one step at a time until the footer can be tapped, however deep the taps led.
    // Where it can be tapped already, the loop does not run.
    for (int escape = 0; escape < 100 && !IsTappable("footer/homeButton"); ++escape) {
        Do({"key back", "frames 12"});
    }
    Do({"tap footer/homeButton"});
}

void VisitEveryScreen() {
    for (const char* button :
         {"selectChapterButton", "header/actionPointButton", "dailypackButton", "achievementButton", "seasonMerit",
          "seasonButton", "seasonPassItemView", "purchaseBonusCampaignButton", "timeBonusButton", "newsButton",
          "mailButton", "footer/abilityButton"}) {
        Visit({button});
    }
    for (const char* entry :
         {"loginBonusButton", "veyrCrystalButton", "helpButton", "accountButton", "settingButton"}) {
        Visit({"menuButton", entry});
    }
    Visit({"menuButton", "comicButton", "listItem"});
    Visit({"deckButton", "agent1/charaIconButton", "positiveButton", "profileButton"});
    Visit({"footer/equipButton", "weaponSlot/icon"});
    Visit({"footer/equipButton", "synthesizeButton", "changeAttributeToggle", "disassembleToggle"});
    for (const char* tab : {"event", "shop"}) {
        OpenTab(tab);
        Scroll(2);
    }
    Visit({"footer/eventButton", "eventTypeButton"});
    // This leaves the story on screen, and the Visit after it skips the story and finds the way
    // home.
    OpenStory();
    Visit({"skipView", "positiveButton"});
    AskForTenDraw();
    WatchTenDraw();
    Visit({"negativeButton"});
    IntoBattleAndBack();
}

constexpr auto Hoarder = PlayedGame::Player::Hoarder;

// Initialising this array registers the cases, which has to happen before the benchmarks are run.
// The values themselves are not read.
[[maybe_unused]] const bool AreAdded[] = {
    AddCase(
        "window/tab/shop", [] { OpenTab("shop"); }, ScrollSlowly),
    AddCase(
        "window/tab/gear", [] { OpenTab("equip"); }, ScrollSlowly),
    AddCase("window/tab/home", Nothing, ScrollSlowly),
    AddCase(
        "window/tab/abilities", [] { OpenTab("ability"); }, ScrollSlowly),
    AddCase(
        "window/tab/events", [] { OpenTab("event"); }, ScrollSlowly),
    AddCase("window/story", OpenStory, ReadStory),
    AddCase("window/ten_draw", AskForTenDraw, WatchTenDraw),
    AddCase("window/hoard/open", Nothing, OpenGrids, Hoarder),
    AddCase(
        "window/hoard/gear", [] { OpenTab("equip"); }, BrowseGear, Hoarder),
    AddCase(
        "window/hoard/mails", OpenMails, [] { Scroll(3); }, Hoarder),
    AddCase("window/scenes", Nothing, ChangeScenes),
    AddCase("window/every_screen", Nothing, VisitEveryScreen),
};

/// From before the window opens until home is in view. Pauses and fades take only the time to draw their frames.
void StartToHome(benchmark::State& state, PlayedGame::Player player) {
    if (!HasDisplay(state)) {
        return;
    }
    PlayedGame game(player);
    // Empty until the loop body fills it, because the launch has to come first. Being declared
    // after the game, it still reports before the game is torn down.
    std::optional<FrameMeter> meter;
    for (auto _ : state) {
        game.Launch();
        // This frame is run before the meter exists, so it is missing from the frame times, though
        // the benchmark's own time includes it.
        Loop::RunFrames();
        meter.emplace(state);
        PlayedGame::LogIn();
    }
}
BENCHMARK_CAPTURE(StartToHome, rich, PlayedGame::Player::Rich)->Name("window/start")->Iterations(1)->Apply(InWindow);
BENCHMARK_CAPTURE(StartToHome, hoarder, Hoarder)->Name("window/hoard/start")->Iterations(1)->Apply(InWindow);

} // namespace
} // namespace Quor
