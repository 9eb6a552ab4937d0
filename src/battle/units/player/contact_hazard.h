#pragma once

#include "engine/scene/object.h"

#include <vector>

namespace Quor {

class Node;

/// A moment of grace after a hit, in which no more of its kind are taken.
class GuardInterval {
public:
    void Start() { _secondsLeft = Length; }
    void Advance(float seconds) { _secondsLeft -= seconds; }
    bool IsRunning() const { return _secondsLeft > 0; }

    float Length = 0;

private:
    float _secondsLeft = 0;
};

/// One kind of thing that hurts by touch, and those of it that touch the player now.
struct ContactHazard {
    GuardInterval Guard;
    std::vector<Ref<Node>> Touching;
};

} // namespace Quor
