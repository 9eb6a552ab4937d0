/*
 * Draws lots by rate or by weight, and formats numbers as text. `Lottery` calls `DrawByWeight`
 * once for each id it wants and removes the id drawn, so later draws are shared among the weights
 * that remain. Its map is a copy, which leaves the caller's weights alone.
 */
#include "framework/utility/utility.h"

#include "base/decimal.h"
#include "base/format.h"
#include "base/numeric.h"
#include "engine/loop/random.h"
#include "protocol/local_app_const.h"

#include <algorithm>

namespace Quor {
namespace {

std::optional<int> DrawByWeight(const OrderedMap<int, int>& weights, const Utility::RandomRange& range) {
    std::int64_t total = 0;
    for (const auto& [id, weight] : weights) {
        total += weight;
    }
    // The upper end is excluded, so the extra 1 lets the ticket reach the total.
    const int end = SaturateToInt(total + 1);
    std::int64_t ticket = range ? range(1, end) : Random::Range(1, end);
    for (const auto& [id, weight] : weights) {
        // Each id owns as many tickets as its weight. With weights 3 and 5, ticket 4 leaves 1
        // after the first and -4 after the second, which is drawn.
        ticket -= weight;
        if (ticket <= 0) {
            return id;
        }
    }
    return std::nullopt;
}

int ToByte(int component) {
    // Keeps each component to two hex digits: 300 gives FF.
    return std::clamp<int>(component, 0, UINT8_MAX);
}

} // namespace

bool Utility::Draw(int rate) {
    return Random::Range(0, LocalAppConst::HundredRate) < rate;
}

bool Utility::LotteryByThousandthRate(int thousandthRate) {
    return Random::Range(0, LocalAppConst::ThousandthRate) < thousandthRate;
}

bool Utility::LotteryBool() {
    return Random::Range(0, 2) == 0;
}

float Utility::CalcRandomFluctuation(float value, float randomRate) {
    return value + value * Random::Range(-randomRate, randomRate);
}

void Utility::Lottery(OrderedMap<int, int> weights, std::vector<int>& drawnIds, int count, const RandomRange& range) {
    for (; count > 0 && !weights.empty(); --count) {
        const std::optional<int> id = DrawByWeight(weights, range);
        // A negative id ends the whole draw, not just this turn, and is not appended.
        if (!id || *id < 0) {
            return;
        }
        drawnIds.push_back(*id);
        weights.erase(*id);
    }
}

float Utility::ToSeconds(int frame) {
    constexpr float FramesPerSecond = 30;
    return static_cast<float>(frame) / FramesPerSecond;
}

std::string Utility::GetPerMillePercentageText(int perMilleValue) {
    return (Decimal(perMilleValue) * LocalAppConst::HundredRate / LocalAppConst::ThousandthRate).ToString();
}

std::string Utility::GetHtmlStringRGB(int red, int green, int blue) {
    return Format("{0:X2}{1:X2}{2:X2}", ToByte(red), ToByte(green), ToByte(blue));
}

std::logic_error Utility::MakeCaseDefaultException(std::string_view value, const std::type_info& type) {
    return std::logic_error(Format("不明なcaseです。 value={0}\ntype={1}", value, ReadableTypeName(type.name())));
}

} // namespace Quor
