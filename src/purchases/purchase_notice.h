#pragma once

#include "engine/async/task.h"

#include <string>

namespace Quor {

/// A small notice that only its button closes.
Task<> ShowPurchaseNotice(std::string title, std::string message);

} // namespace Quor
