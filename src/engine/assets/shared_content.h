#pragma once

#include "base/shared_bytes.h"

/// The content's large files, without copies of their bytes.
namespace Quor::Content {

/// Throws `ContentError` when there is no such file.
SharedBytes Map(std::string_view path);

/// Adds a file that a server sent, unless one of that path came with the game: a server could put any screen in its
/// place.
void AddDownloaded(std::string path, SharedBytes bytes);

} // namespace Quor::Content
