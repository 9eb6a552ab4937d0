#pragma once

#include "engine/loop/random.h"

#include <vector>

namespace Quor {

/// The chance of one battle. A resumed battle draws the same again, since only the base seed and the callers' keys
/// decide a draw. It never touches the engine's own generator.
class LotteryRandom {
public:
    static constexpr int NoValueForSeed = 0;

    int CreateBaseSeed();
    void SetBaseSeed(int seed);

    /// Starts the sequence that belongs to a situation, such as a stage and a wave.
    void SetChildSeed(const std::vector<int>& keys);
    void SetSeed(int seed);
    /// The next draw starts again from the base seed.
    void ResetChildSeed() { _childSeed = NoValueForSeed; }

    /// `max` is excluded.
    int Range(int min, int max);
    /// Moves `count` random elements out of `list` into the result.
    std::vector<int> Shuffle(std::vector<int>& list, int count);

private:
    RandomGenerator _state;
    int _baseSeed = NoValueForSeed;
    int _childSeed = NoValueForSeed;
};

} // namespace Quor
