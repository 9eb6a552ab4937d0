/*
 * Turns the command line into LaunchOptions. The parser writes straight into the fields of one
 * local object, so an option that is not given keeps its field's default.
 */
#include "programs/session.h"

#include <CLI/CLI.hpp>

namespace Quor {

LaunchOptions LaunchOptions::Parse(Program program, int argc, char** argv) {
    LaunchOptions options;
    CLI::App app(program == Program::Game ? "Quor, an action game. The mouse is a finger and Escape is the back key."
                                          : "Quor without a window, steered from standard input.");
    app.add_option("--data-dir", options.DataFolder, "Where saves are kept; by default $XDG_DATA_HOME/quor");
    app.add_option("--profile", options.ProfileFile, "The server to play on; by default one inside this process");
    // For the game these stay unregistered, so that giving one is a parse error.
    if (program == Program::Driver) {
        app.add_option("--seed", options.Seed, "Makes chance repeatable");
        app.add_option("--scene", options.FirstScene, "The first scene: a name, or the path of a template");
        app.add_option("--scenario", options.ScenarioFile, "A situation for the local server to stage");
        app.add_option("--size", options.ScreenSize, "The screen in pixels, such as \"750 1334\"");
        // The driver starts settled unless told otherwise; the flag's callback below undoes this
        // during parsing.
        options.IsSettled = true;
        app.add_flag_callback(
            "--new-player", [&] { options.IsSettled = false; },
            "Meet the tutorial and all else that greets a new player");
    }
    // Cuts the program's path down to its file name and keeps the message to one line.
    app.failure_message([](const CLI::App* failed, const CLI::Error& error) {
        return std::filesystem::path(failed->get_name()).filename().string() + ": " + error.what() + "\n";
    });
    try {
        app.parse(argc, argv);
    } catch (const CLI::ParseError& error) {
        // A request for help arrives here as an exception as well. `exit` prints the fitting text
        // and returns the exit code, which is 0 for help.
        std::exit(app.exit(error));
    }
    return options;
}

} // namespace Quor
