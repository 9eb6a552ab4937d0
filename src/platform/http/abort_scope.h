#pragma once

namespace Quor::Http {

/// While it lives, every transfer fails at once, those under way included. The end of the program holds one.
class [[nodiscard]] AbortScope {
public:
    AbortScope();
    ~AbortScope();
    AbortScope(const AbortScope&) = delete;
    AbortScope& operator=(const AbortScope&) = delete;
};

} // namespace Quor::Http
