#pragma once

#include <string>

/// The desktop's clipboard. Without a window, as in tests, the text stays inside the process.
namespace Quor::Clipboard {

void SetText(const std::string& text);

/// What the game last put there.
const std::string& LastCopied();

} // namespace Quor::Clipboard
