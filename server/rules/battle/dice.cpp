/*
 * Draws from one 64-bit Mersenne Twister, whose output the standard fixes for a given seed.
 * `Chance` and `PickIndex` both go through `Between`, which takes one number from the sequence, or
 * none when there is no choice.
 */
#include "server/rules/battle/dice.h"

#include "protocol/local_app_const.h"

#include <numeric>
#include <random>

namespace Quor::LocalServer {

struct Dice::Generator {
    std::mt19937_64 Next;
};

Dice::Dice(std::uint64_t seed) : _generator(std::make_unique<Generator>(std::mt19937_64(seed))) {}

Dice::~Dice() = default;

int Dice::Between(int low, int high) {
    if (high <= low) {
        return low;
    }
    // The standard distributions differ between libraries. Over 64 bits the remainder's bias is beyond notice.
    const auto choices = static_cast<std::uint64_t>(std::int64_t{high} - low + 1);
    return static_cast<int>(low + static_cast<std::int64_t>(_generator->Next() % choices));
}

bool Dice::Chance(int perMille) {
    return Between(1, LocalAppConst::ThousandthRate) <= perMille;
}

std::size_t Dice::PickIndex(const std::vector<int>& weights) {
    if (weights.empty()) {
        throw std::logic_error("the master tables offer nothing to draw from");
    }
    const int total = std::accumulate(weights.begin(), weights.end(), 0);
    if (total <= 0) {
        return static_cast<std::size_t>(Between(0, static_cast<int>(weights.size()) - 1));
    }
    std::size_t index = 0;
    // Each weight passed is taken off the roll. With weights 2, 0 and 3, a roll of 4 becomes 2,
    // passes the 0 and ends at index 2. A weight of 0 is never drawn, as the roll stays at least
    // 1.
    for (int roll = Between(1, total); roll > weights.at(index); ++index) {
        roll -= weights.at(index);
    }
    return index;
}

} // namespace Quor::LocalServer
