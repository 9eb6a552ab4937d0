/*
 * Draws repeatable pseudo-random numbers and deals them out from three separate streams: play,
 * identifiers and cosmetic effects. Both kinds of Range and Value rest on Next, and Seed restarts
 * all three streams from a single number.
 */
#include "engine/loop/random.h"

#include <fmt/core.h>

namespace Quor {

// SplitMix64.
std::uint64_t RandomGenerator::Next() {
    // Only this counter is kept between calls; the lines below scramble a copy. Unsigned overflow
    // wraps by definition, so the sum may run past 64 bits.
    std::uint64_t bits = _state += 0x9e3779b97f4a7c15;
    bits = (bits ^ (bits >> 30)) * 0xbf58476d1ce4e5b9;
    bits = (bits ^ (bits >> 27)) * 0x94d049bb133111eb;
    return bits ^ (bits >> 31);
}

float RandomGenerator::Value() {
    // A float holds 24 bits exactly, so the largest result is just under 1 and cannot round up to
    // it.
    constexpr int MantissaBits = 24;
    return static_cast<float>(Next() >> (64 - MantissaBits)) / (1 << MantissaBits);
}

int RandomGenerator::Range(int min, int max) {
    // An empty range returns without a draw, so the stream does not move on.
    if (max <= min) {
        return min;
    }
    // The subtraction is done in 64 bits because the distance between two ints may not fit in an
    // int. For 3 to 7 the span is 4, and a draw of 10 gives 3 + 2 = 5.
    const auto span = static_cast<std::uint64_t>(std::int64_t{max} - min);
    return static_cast<int>(min + static_cast<std::int64_t>(Next() % span));
}

float RandomGenerator::Range(float min, float max) {
    return min + (max - min) * Value();
}

namespace Random {
namespace {

// Without a call to Seed these fixed starting values make each run draw the same numbers.
RandomGenerator play;
RandomGenerator identifiers(1);
RandomGenerator cosmetic(2);

} // namespace

void Seed(std::uint64_t seed) {
    // The order of these three draws decides which stream gets which seed, so changing it changes
    // every seeded run.
    RandomGenerator seeds(seed);
    play = RandomGenerator(seeds.Next());
    identifiers = RandomGenerator(seeds.Next());
    cosmetic = RandomGenerator(seeds.Next());
}

RandomGenerator& Generator() {
    return play;
}

float Value() {
    return play.Value();
}

int Range(int min, int max) {
    return play.Range(min, max);
}

float Range(float min, float max) {
    return play.Range(min, max);
}

std::string NewIdentifier() {
    const std::uint64_t high = identifiers.Next();
    const std::uint64_t low = identifiers.Next();
    // The fixed 4 and the 0x8000 mark a random UUID, version 4. Shifting by 50 leaves 14 bits, so
    // the fourth group starts with 8, 9, a or b.
    return fmt::format("{:08x}-{:04x}-4{:03x}-{:04x}-{:012x}", high >> 32, (high >> 16) & 0xffff, high & 0xfff,
                       0x8000 | (low >> 50), low & 0xffffffffffff);
}

RandomGenerator& Cosmetic() {
    return cosmetic;
}

} // namespace Random
} // namespace Quor
