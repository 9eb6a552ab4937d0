/*
 * Draws random numbers from a base seed plus the caller's keys. SetChildSeed or SetSeed starts a
 * sequence, and Range continues it, falling back to the base seed when no child seed is set.
 */
#include "battle/flow/lottery_random.h"

#include "base/numeric.h"

#include <numeric>
#include <string>

namespace Quor {

int LotteryRandom::CreateBaseSeed() {
    constexpr int HexBase = 16;
    const std::string identifier = Random::NewIdentifier();
    const std::string firstGroup = identifier.substr(0, identifier.find('-'));
    // Parsed as long long because a group such as ffffffff exceeds the range of int.
    _baseSeed = WrapToInt(std::stoll(firstGroup, nullptr, HexBase));
    return _baseSeed;
}

void LotteryRandom::SetBaseSeed(int seed) {
    _baseSeed = seed;
    ResetChildSeed();
}

void LotteryRandom::SetChildSeed(const std::vector<int>& keys) {
    const int seed = std::accumulate(keys.begin(), keys.end(), _baseSeed, WrappingAdd);
    // The complement maps -1 to 0 and cannot overflow, as negating the smallest int would.
    SetSeed(seed < 0 ? ~seed : seed);
}

void LotteryRandom::SetSeed(int seed) {
    _childSeed = seed;
    _state = RandomGenerator(static_cast<std::uint32_t>(seed));
}

int LotteryRandom::Range(int min, int max) {
    if (_childSeed == NoValueForSeed) {
        SetSeed(_baseSeed);
    }
    return _state.Range(min, max);
}

std::vector<int> LotteryRandom::Shuffle(std::vector<int>& list, int count) {
    // Kept aside because SetChildSeed overwrites it. From situation 40, the draws use the keys
    // {40, 1}, {40, 2} and so on.
    const int situation = _childSeed;
    std::vector<int> drawn;
    // A count beyond the list's size empties the list and returns fewer elements.
    for (int draw = 1; draw <= count && !list.empty(); ++draw) {
        SetChildSeed({situation, draw});
        const int index = Range(0, static_cast<int>(list.size()));
        drawn.push_back(list.at(index));
        list.erase(list.begin() + index);
    }
    return drawn;
}

} // namespace Quor
