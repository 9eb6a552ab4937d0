/*
 * Applies growth rows to stats and maps the id of a player's agent record to the agent's own id.
 */
#include "outgame/characters/character_utility.h"

#include "base/numeric.h"
#include "masterdata/schema/growths.h"
#include "persistence/local_app_const.h"
#include "persistence/stores/inventory_stores.h"

namespace Quor::CharacterUtility {

int CalcGrowth(int baseValue, const MasterData::Growth& growth) {
    // An invalid row means no growth; so does a type that the switch does not know.
    if (!growth.IsValid()) {
        return baseValue;
    }
    switch (static_cast<LocalAppConst::GrowthType>(growth.Type())) {
    case LocalAppConst::GrowthType::Coefficient:
        return CeilToInt(static_cast<double>(growth.Value()) / LocalAppConst::ThousandthRate * baseValue);
    case LocalAppConst::GrowthType::Add:
        // The sum is made in 64 bits, so it cannot overflow before SaturateToInt brings it into
        // the range of int.
        return SaturateToInt(std::int64_t{baseValue} + growth.Value());
    }
    return baseValue;
}

int GetVeyraIdByUserVeyraId(int userVeyraId) {
    // Ids below 1 name no record and skip the store.
    if (userVeyraId < 1) {
        return 0;
    }
    const auto owned = GetDataStore<UserVeyrasDataStore>()->GetUserVeyraByUserVeyraId(userVeyraId);
    return owned ? WrapToInt(owned->VeyraId) : 0;
}

} // namespace Quor::CharacterUtility
