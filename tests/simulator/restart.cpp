#include "base/files.h"
#include "base/text.h"
#include "programs/driver/driver.h"
#include "tests/simulator/weather.h"

#include <iostream>

#include <linux/close_range.h>
#include <unistd.h>

namespace Quor {
namespace {

/// The program begins anew in its own place, as after a kill: whatever had not reached the disk or the server is lost.
[[noreturn]] void BeginAnew() {
    Weather::Clear();
    Driver::SaveWallClock();
    std::cout << Driver::Reply().Add("ok", true).Text() << std::endl;
    std::vector<std::string> words = Split(Files::ReadText("/proc/self/cmdline"), '\0', EmptyPieces::Remove);
    std::vector<char*> arguments;
    for (std::string& word : words) {
        arguments.push_back(word.data());
    }
    arguments.push_back(nullptr);
    close_range(STDERR_FILENO + 1, ~0U, CLOSE_RANGE_CLOEXEC);
    execv("/proc/self/exe", arguments.data());
    throw std::runtime_error("cannot start anew");
}

/// The saves, the downloads and the store's orders. The server's files are not the player's.
std::vector<std::string> StoredFiles() {
    std::vector<std::string> files = Files::List(DataFolder(), Files::Depth::Recursive);
    std::erase_if(files, [](const std::string& file) {
        return Files::FolderOf(file) == DataFolder() || Contains(file, "/server/");
    });
    return files;
}

/// The number picks both the place and the new value. Every fourth time the whole file is lost.
void SpoilOneFile(std::uint64_t number) {
    const std::vector<std::string> files = StoredFiles();
    if (files.empty()) {
        return;
    }
    const std::string& file = files[number % files.size()];
    number /= files.size();
    Bytes content = Files::ReadBytes(file);
    if (number % 4 == 0) {
        Files::Delete(file);
    } else if (!content.empty()) {
        content[number % content.size()] ^= static_cast<std::uint8_t>(1 << (number / content.size() % 8));
        Files::Write(file, content);
    }
}

/// "restart [NUMBER]" kills the game and starts it on the same data. With a number, a stored file is spoilt meanwhile.
const Driver::Command Restart("restart", [](const std::string& number, Driver::Reply&) {
    // A file may be read only after a second start.
    const char* note = std::getenv(Weather::DamageNote);
    const bool isFresh = note && *note != '\0';
    isFresh ? setenv(Weather::DamageNote, "", true) : unsetenv(Weather::DamageNote);
    if (!number.empty()) {
        setenv(Weather::DamageNote, number.c_str(), true);
        SpoilOneFile(std::strtoull(number.c_str(), nullptr, 10));
    }
    BeginAnew();
});

} // namespace
} // namespace Quor
