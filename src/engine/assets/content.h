#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Quor {

/// A file of the content is missing or malformed.
class ContentError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The packed content, by paths such as "ui/theme.xml". A path that leads out of it names nothing. Thread-safe.
namespace Content {

/// The folder `content` beside the program's folder.
const std::string& Root();

bool Exists(std::string_view path);
/// Whether it came with the game.
bool IsShipped(std::string_view path);
std::string Read(std::string_view path);

/// The paths of the shipped files in and below a folder, sorted.
std::vector<std::string> List(std::string_view folder);

/// Begins to bring the shipped files into memory, on a thread of its own. The game reads each when it first needs it,
/// and a frame would wait long for a busy disk.
void ReadAhead();

/// Adds a file as if it had been shipped.
void Provide(std::string path, std::string bytes);
void Withdraw(std::string_view path);

} // namespace Content
} // namespace Quor
