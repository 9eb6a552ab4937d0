#pragma once

namespace Quor {

/// How much of one thing a request may ask for. It keeps the sums and the work small.
constexpr int MostAtOnce = 9'999;

} // namespace Quor
