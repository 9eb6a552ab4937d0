#pragma once

#include "base/ordered_map.h"
#include "base/shared.h"
#include "masterdata/buff_data.h"

#include <functional>

namespace Quor {

/// A volley: how many bullets leave side by side at each angle, in degrees from the aim towards its left.
using ShootDict = OrderedMap<int, int>;

/// Where and when the bullets of one shot leave.
namespace VolleyPattern {

using BuffList = std::vector<Shared<const BuffData>>;
/// Gives the shot's buffs of one effect.
using BuffLookup = std::function<const BuffList&(int buffEffectId)>;

/// With `isFamiliar` the pattern buffs that are meant for familiars count too.
ShootDict Build(const BuffLookup& buffsOf, bool isFamiliar);

/// Bullets that leave together.
struct BarrageShotInfo {
    int Count = 0;
    double ShotTime = 0;
};

/// Spreads all of `count` bullets over `duration` seconds from `start`. Each gap is off by up to `jitter` of itself.
std::vector<BarrageShotInfo> ScheduleBarrage(int count, double start, float duration, float jitter);

} // namespace VolleyPattern
} // namespace Quor
