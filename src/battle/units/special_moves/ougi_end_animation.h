#pragma once

namespace Quor {

/// A component that stages an agent's own finish of a special move, in the field.
class IOugiEndAnimation {
public:
    virtual void StartAnimation() = 0;

protected:
    ~IOugiEndAnimation() = default;
};

} // namespace Quor
