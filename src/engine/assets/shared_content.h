#pragma once

#include "base/shared_bytes.h"

/// The content's large files, without copies of their bytes.
namespace Quor::Content {

/// Throws `ContentError` when there is no such file.
SharedBytes Map(std::string_view path);
void Provide(std::string path, SharedBytes bytes);

} // namespace Quor::Content
