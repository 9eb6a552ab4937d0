#pragma once

#include "base/files.h"
#include "programs/session.h"
#include "tests/support/live_window.h"

#include <initializer_list>
#include <optional>
#include <string>

namespace Quor {

/// Runs commands of the driver, and throws when one fails.
void Do(std::initializer_list<std::string> commands);

/// Whether a tap would reach it.
bool IsTappable(std::string_view name);

/// The whole game on the device of a rich, returning player, who has set it to 60 frames a second.
class PlayedGame {
public:
    /// A hoarder has 1,000 pieces of equipment and 100 mails besides.
    enum class Player { Rich, Hoarder };

    /// Signs up and downloads without drawing, and ends that run.
    explicit PlayedGame(Player player = Player::Rich);
    ~PlayedGame();

    /// Opens the window and starts the game anew.
    void Launch();
    /// From the title until home is in full view.
    static void LogIn();
    void GoHome();

private:
    void PlayFirstRun() const;
    std::string StageMails() const;

    TemporaryFolder _folder;
    LaunchOptions _options;
    std::optional<LiveWindow> _window;
    std::optional<Session> _session;
};

} // namespace Quor
