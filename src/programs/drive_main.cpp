/*
 * Plays the game by commands from standard input: each line is executed and answered before the
 * next is read, and the end of the input ends the run. Errors are watched and the screen has its
 * size before the session exists, so its start is covered too. What escapes `Drive` goes to
 * standard error and makes the exit code a failure.
 */
#include "engine/render/frame.h"
#include "engine/render/screen.h"
#include "engine/scene/fields.h"
#include "programs/driver/driver.h"
#include "programs/session.h"

#include <cstdio>
#include <iostream>

namespace Quor {
namespace {

void SetScreenSize(const std::string& text) {
    Vector2Int size = Screen::DefaultSize;
    if (!text.empty() && (!ParseField(text, size) || size.x <= 0 || size.y <= 0)) {
        throw std::invalid_argument("--size takes a width and a height");
    }
    Screen::SetSize(size);
}

void Drive(LaunchOptions options) {
    // A game that begins anew in this process reads on where this one stops.
    std::setvbuf(stdin, nullptr, _IONBF, 0);
    Driver::WatchErrors();
    SetScreenSize(options.ScreenSize);
    Session session(std::move(options));
    Driver::StartWallClock();
    session.Begin();
    for (std::string line; std::getline(std::cin, line);) {
        const std::string answer = Driver::Execute(line);
        Driver::SaveWallClock();
        // `std::endl` also flushes, without which a program waiting at the other end of a pipe
        // might never see the answer.
        std::cout << answer << std::endl;
    }
    ReleaseGraphics();
}

} // namespace
} // namespace Quor

int main(int argc, char** argv) {
    using Quor::LaunchOptions;
    try {
        Quor::Drive(LaunchOptions::Parse(LaunchOptions::Program::Driver, argc, argv));
        return EXIT_SUCCESS;
    } catch (const std::exception& error) {
        std::cerr << "quor-drive: " << error.what() << '\n';
        return EXIT_FAILURE;
    }
}
