#pragma once

namespace Quor {

/// Keeps apart the refreshes that a passed time sets off, since a server may name times that have always passed.
class RenewalPause {
public:
    /// Whether one may begin now. If so, the next has to wait.
    bool TryBegin();

private:
    double _end = 0;
};

} // namespace Quor
