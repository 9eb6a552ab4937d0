/*
 * Prepares and starts a game for the benchmarks, and drives it by text commands. The constructor
 * writes a scenario, plays the first run with it and resets the peak of memory, so that what is
 * measured afterwards is a returning player's game. Launch then opens the window and the session,
 * LogIn goes from the title to home, and GoHome does both. Commands go through Do, which turns an
 * answer that is not ok into an exception.
 */
#include "bench/played_game.h"

#include "app/fade/fade_manager.h"
#include "engine/assets/content.h"
#include "engine/ui/inspection.h"
#include "persistence/stores/local_user_data_store.h"
#include "programs/driver/driver.h"

#include <fmt/ranges.h>

#include <filesystem>
#include <fstream>
#include <malloc.h>

namespace Quor {
namespace {

constexpr int HoardedMails = 100;

std::string ItemJson(int id, int count) {
    return fmt::format(R"({{"item_id": {}, "item_count": {}}})", id, count);
}

std::string ScenarioOf(PlayedGame::Player player) {
    constexpr int Crystals = 100002;
    constexpr int Gold = 100003;
    constexpr int Comic = 500001;
    std::vector items{ItemJson(Crystals, 20'000), ItemJson(Gold, 2'000'000), ItemJson(Comic, 1)};
    const int copies = player == PlayedGame::Player::Hoarder ? 20 : 1;
    // Ten lines in five rarities make 50 items, such as 201001 to 201005, besides the three above.
    for (const int line : {201000, 202000, 208000, 209000, 310010, 320010, 320020, 330010, 340010, 350010}) {
        for (int rarity = 1; rarity <= 5; ++rarity) {
            items.push_back(ItemJson(line + rarity, copies));
        }
    }
    return fmt::format(R"({{"now": "2026-01-10T12:00:00Z",
                            "account": {{"level": 20, "cleared_chapters": [101, 102], "items": [{}]}}}})",
                       fmt::join(items, ","));
}

void ChooseSixtyFrames() {
    const auto store = GetDataStore<LocalUserDataStore>();
    LocalUserData::Values options = store->Newest()->ToValues();
    options.GraphicQuality = LocalUserData::GetDefaultGraphicQuality();
    options.MaxFps = LocalUserData::MaxFpsType::Fps60;
    // The save may not be done when the call returns, so frames are run until it is.
    for (const auto saving = store->Save(options); !saving.IsDone();) {
        Loop::RunFrames();
    }
}

/// A returning player's process has not been through the first run.
void ForgetPeakMemory() {
    // Free heap memory goes back to the system first, and then writing 5 resets the process's peak
    // to what it holds now. FrameMeter later reads that peak as VmHWM.
    malloc_trim(0);
    std::ofstream("/proc/self/clear_refs") << "5";
}

} // namespace

void Do(std::initializer_list<std::string> commands) {
    for (const std::string& command : commands) {
        const std::string answer = Driver::Execute(command);
        if (!answer.starts_with(R"({"ok":true)")) {
            throw std::runtime_error(answer);
        }
    }
}

bool IsTappable(std::string_view name) {
    const auto found = Inspection::Find(name);
    return found && found->TapPoint;
}

// The folder must be built before the options, as its path and StageMails are used to fill them.
PlayedGame::PlayedGame(Player player)
    : _options{.DataFolder = _folder.Path() + "/data",
               .Seed = 1,
               .ScenarioFile = _folder.Path() + "/scenario.json",
               .IsSettled = true,
               .ServerContentFolder = player == Player::Hoarder ? StageMails() : ""} {
    Files::Write(_options.ScenarioFile, ScenarioOf(player));
    PlayFirstRun();
    ForgetPeakMemory();
}

void PlayedGame::PlayFirstRun() const {
    Session firstRun(_options);
    firstRun.Begin();
    Do({"tap startButton", "tap agreeButton", "tap positiveButton", "wait title/startButton"});
    ChooseSixtyFrames();
    DataStoreManager::Instance().DeleteAllDataStore();
}

PlayedGame::~PlayedGame() {
    DataStoreManager::Instance().DeleteAllDataStore();
}

/// The server's content, but for its mails.
std::string PlayedGame::StageMails() const {
    constexpr int Gold = 100003;
    const std::string folder = _folder.Path() + "/content";
    std::vector<std::string> mails;
    // Each mail holds as much gold as its id, from 1 to 100.
    for (int id = 1; id <= HoardedMails; ++id) {
        mails.push_back(fmt::format(R"({{"id": {0}, "title": "Parcel {0}", "body": "For you.", "items": [{1}]}})", id,
                                    ItemJson(Gold, id)));
    }
    using enum std::filesystem::copy_options;
    // The copy comes first, so that the mails written after it replace those of the content.
    std::filesystem::copy(Content::Root(), folder, recursive);
    Files::Write(folder + "/server/mail.json", fmt::format(R"({{"mails": [{}]}})", fmt::join(mails, ",")));
    return folder;
}

void PlayedGame::Launch() {
    _window.emplace();
    _session.emplace(_options).Begin();
}

void PlayedGame::LogIn() {
    Do({"tap title/startButton", "wait homeChapterTitleText"});
    // The text can be found while the fade is still on, so frames run until the fade has ended.
    while (FadeManager::Instance()->IsFade()) {
        Loop::RunFrames();
    }
}

void PlayedGame::GoHome() {
    Launch();
    LogIn();
    Do({"frames 60"});
}

} // namespace Quor
