#pragma once

#include "engine/async/task.h"

#include <functional>

namespace Quor {

/// Does the work in a copy of this process, which is all that it can break, and tells whether it came to its end there
/// within two seconds of work and half a gigabyte. For libraries that a hostile input can end, fill or keep busy for
/// ever.
Task<bool> TryInCopy(const std::function<void()>& work);

} // namespace Quor
