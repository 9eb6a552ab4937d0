#pragma once

#include <string>

namespace Quor {

/// The function that is using a handle, as in "ADialog::SetParameters". For messages about errors.
std::string CallSite();

} // namespace Quor
