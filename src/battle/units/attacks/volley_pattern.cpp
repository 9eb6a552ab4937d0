/*
 * Works out which angles a volley covers and when the bullets of a barrage leave, keeping no state
 * between calls. Build starts with the front bullets and then applies the multi-direction,
 * diagonal, side and rear buffs in turn. That order matters: an exclusive buff can only remove
 * what is already there, so diagonal, side and rear shots added later survive it.
 */
#include "battle/units/attacks/volley_pattern.h"

#include "engine/loop/random.h"
#include "framework/utility/math_utility.h"
#include "framework/utility/utility.h"
#include "masterdata/buff_values.h"
#include "protocol/schema/buff_effect_id.h"
#include "rules/buff_utility.h"

#include <algorithm>

namespace Quor::VolleyPattern {
namespace {

constexpr int FrontDeg = 0;
constexpr int SideDeg = 90;
constexpr int RearDeg = 180;
constexpr int FullDeg = 360;

void BothDegShot(ShootDict& volley, int deg) {
    // The count is assigned, not raised, so two buffs that share a side angle still give one
    // bullet there.
    volley[MathUtility::GetDeg(deg)] = 1;
    volley[MathUtility::GetDeg(-deg)] = 1;
}

/// An exclusive buff also takes single shots in other directions away.
void MultiDirectionalShot(ShootDict& volley, const BuffList& buffs) {
    for (const auto& buff : buffs) {
        const BuffValues::MultiDirectionShot shot(*buff);
        const std::optional<std::vector<int>> marked = BuffUtility::GetDirectionAngles(shot.Directions());
        if (!marked) {
            return;
        }
        for (int deg = 0; deg < FullDeg; deg += BuffUtility::DirectionStepDeg) {
            // The binary search needs the marked angles in ascending order.
            if (std::ranges::binary_search(*marked, deg)) {
                // Emplace leaves an existing entry alone: three front bullets stay three when the
                // front is marked too.
                volley.emplace(deg, 1);
            } else if (shot.IsExclusive() && volley.contains(deg) && volley.at(deg) <= 1) {
                // Only single shots are removed. With the front unmarked, a lone front bullet
                // disappears, while a front count of 2 stays.
                volley.erase(deg);
            }
        }
    }
}

/// The first buff gives both the first pair of angles and the pair that any further buff adds.
void DiagonalShot(ShootDict& volley, const BuffList& first, const BuffList& second) {
    const std::size_t count = first.size() + second.size();
    if (count == 0) {
        return;
    }
    // A familiar's buff takes precedence. With one buff in each list, both pairs of angles come
    // from the familiar's, and the other only raises the count to 2.
    const BuffValues::DiagonalShot shot(first.empty() ? *second.front() : *first.front());
    BothDegShot(volley, shot.Angle());
    if (count > 1) {
        BothDegShot(volley, shot.SecondAngle());
    }
}

} // namespace

ShootDict Build(const BuffLookup& buffsOf, bool isFamiliar) {
    // An empty list with static lifetime lets the choices below bind a reference without copying.
    static const BuffList none;
    const BuffList& familiarFront = isFamiliar ? buffsOf(BuffEffectId::FamiliarFrontShot) : none;
    const BuffList& familiarDiagonal = isFamiliar ? buffsOf(BuffEffectId::FamiliarDiagonalShot) : none;

    ShootDict volley;
    // One bullet leaves even without buffs; two front buffs and one for familiars give 1 + 2 + 1 =
    // 4 abreast.
    volley[FrontDeg] = 1 + static_cast<int>(buffsOf(BuffEffectId::FrontShot).size() + familiarFront.size());
    MultiDirectionalShot(volley, buffsOf(BuffEffectId::MultiDirectionShot));
    DiagonalShot(volley, familiarDiagonal, buffsOf(BuffEffectId::DiagonalShot));
    if (!buffsOf(BuffEffectId::SideShot).empty()) {
        BothDegShot(volley, SideDeg);
    }
    if (!buffsOf(BuffEffectId::RearShot).empty()) {
        volley[RearDeg] = 1;
    }
    return volley;
}

std::vector<BarrageShotInfo> ScheduleBarrage(int count, double start, float duration, float jitter) {
    if (count < 1 || duration <= 0) {
        return {};
    }
    // The first moment is the start itself, so the list is never empty below. Five bullets in one
    // second have gaps of 0.2, and without jitter the last leaves at 0.8.
    std::vector<BarrageShotInfo> moments{{1, start}};
    while (std::ssize(moments) < count) {
        const float gap = Utility::CalcRandomFluctuation(duration / static_cast<float>(count), jitter);
        const double time = moments.back().ShotTime + gap;
        if (time > start + duration) {
            break;
        }
        moments.push_back({1, time});
    }
    const int momentCount = static_cast<int>(moments.size());
    // Bullets whose time would fall past the end join moments drawn at random, which keeps the
    // total at `count`: if 8 of 10 found a moment, 2 are shared out here.
    for (int left = count - momentCount; left > 0; --left) {
        ++moments.at(Random::Range(0, momentCount)).Count;
    }
    return moments;
}

} // namespace Quor::VolleyPattern
