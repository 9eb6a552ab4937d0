#pragma once

#include <cstdint>
#include <string>
#include <utility>

namespace Quor {

/// A small, fast generator that gives the same numbers for a seed everywhere. Not for secrets.
class RandomGenerator {
public:
    explicit RandomGenerator(std::uint64_t seed = 0) : _state(seed) {}

    std::uint64_t Next();

    /// From 0 up to, but not including, 1.
    float Value();

    /// `max` is excluded. An empty range gives `min`.
    int Range(int min, int max);
    float Range(float min, float max);

    template <class List>
    void Shuffle(List& list) {
        for (int i = static_cast<int>(list.size()) - 1; i > 0; --i) {
            std::swap(list[i], list[Range(0, i + 1)]);
        }
    }

private:
    std::uint64_t _state;
};

/// The game's chance. One seed gives one run.
namespace Random {

void Seed(std::uint64_t seed);
RandomGenerator& Generator();

float Value();
int Range(int min, int max);
float Range(float min, float max);

/// Looks like "3f2504e0-4f89-41d3-9a0c-0305e82c3301". Drawn apart from the numbers above, and not for secrets.
std::string NewIdentifier();

/// For what only looks or sounds, so that it cannot disturb the draws of play.
RandomGenerator& Cosmetic();

} // namespace Random
} // namespace Quor
