#pragma once

#include <cstdint>

namespace Quor::Http {

/// What becomes of every exchange, for tests. As long as nobody sets it, nothing does.
struct Weather {
    /// Seconds by which replies come late. Those that come after the request's time-out are lost.
    float LeastDelay = 0;
    float MostDelay = 0;
};

void SetWeather(Weather now, std::uint64_t seed);

} // namespace Quor::Http
