/*
 * Finds a growth row by group and level with a binary search, and applies such a row to a
 * quantity. A failed search gives the empty row, which GrowQuantity takes as no growth.
 */
#include "protocol/growth_curve.h"

#include "base/decimal.h"
#include "base/numeric.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/growths.h"

namespace Quor::MasterData {

// Ids ascend with (group, level), which the packer ensures.
Growth FindGrowth(const Growths& growths, int groupId, int level) {
    if (groupId < 1 || level < 1) {
        return {};
    }
    // Pairs compare by group first and then by level, the same order as the rows.
    const std::pair wanted(groupId, level);
    int low = 0;
    int high = growths.ListLength() - 1;
    while (low <= high) {
        const int middle = low + (high - low) / 2;
        const Growth growth = growths.List(middle);
        const std::pair probed(growth.GroupId(), growth.Level());
        if (probed == wanted) {
            return growth;
        }
        if (wanted < probed) {
            high = middle - 1;
        } else {
            low = middle + 1;
        }
    }
    return {};
}

int GrowQuantity(int baseValue, const Growth& growth) {
    if (!growth.IsValid()) {
        return baseValue;
    }
    switch (growth.Type()) {
    case LocalAppConst::GrowthType::Coefficient:
        // Binary floating point would make 1.1 * 100 slightly more than 110, and the ceiling 111.
        // A true fraction does round up: 101 at 1100 gives 111.1, so 112.
        return SaturateToInt((Decimal(growth.Value()) / LocalAppConst::ThousandthRate * baseValue).Ceiling().ToLong());
    case LocalAppConst::GrowthType::Add:
        // Widened before the addition, so that the sum saturates instead of overflowing.
        return SaturateToInt(std::int64_t{baseValue} + growth.Value());
    }
    return baseValue;
}

} // namespace Quor::MasterData
