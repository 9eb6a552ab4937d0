#pragma once

#include "engine/loop/random.h"

#include <string>

namespace Quor {

/// Changes a few values of a compact JSON text, as a server would that means harm.
std::string Falsify(std::string json, RandomGenerator& chance);

} // namespace Quor
