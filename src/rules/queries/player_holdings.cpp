/*
 * Answers what the player holds and what it still allows, by joining the user stores with the
 * master tables. Ability questions start either from the master rows, to find one that can still
 * rise, or from the owned abilities, to find the spec that each has at its present level.
 */
#include "rules/queries/player_holdings.h"

#include "base/numeric.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/tables.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/abilities.h"
#include "protocol/schema/ability_levels.h"
#include "protocol/schema/ability_specs.h"
#include "protocol/schema/specs.h"
#include "protocol/schema/veyras.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/skills.h"

namespace Quor::MasterUtility {

using namespace MasterData;

namespace {

// An ability with a weight below 1 is left out altogether. An owned one can rise while it is below
// its highest spec level; one not yet owned counts as able to rise if it is available, so a single
// such ability keeps `IsLevelLimitAbility` false.
bool CanStillRise(const Ability& ability) {
    if (ability.Weight() < 1) {
        return false;
    }
    const auto owned = GetDataStore<UserAbilitiesDataStore>()->GetUserAbilityByAbilityId(ability.Id());
    return owned ? owned->Level < GetAbilityMaxLevel(ability.Id()) : CheckAvailableAbility(ability.Id());
}

} // namespace

int GetCurrency(bool isGold) {
    const auto user = GetDataStore<UserDataStore>();
    return isGold ? user->AllGold.Value() : user->AllCrystal.Value();
}

int GetPaidOnlyCurrency(bool isGold) {
    const auto user = GetDataStore<UserDataStore>();
    return isGold ? user->PremiumGold.Value() : user->Crystal.Value();
}

Veyra GetVeyraByUserVeyraId(int userVeyraId) {
    return GetVeyra(CharacterUtility::GetVeyraIdByUserVeyraId(userVeyraId));
}

bool CheckAvailableAbility(int abilityId) {
    return abilityId != TimeBonusAbilityId || GetDataStore<UserDataStore>()->IsUnlockTimeBonus();
}

bool IsLevelLimitAbility() {
    return !GetTable<Abilities>().First(CanStillRise).IsValid();
}

std::pair<bool, int> CheckLevelUpAbilityGold(int levelUpAbilityCount) {
    const int price = GetTable<AbilityLevels>().First(&AbilityLevel::Times, levelUpAbilityCount).RequireGold();
    // Holding exactly the price is enough.
    return {GetDataStore<UserDataStore>()->AllGold.Value() >= price, price};
}

Spec GetSpecOfUserAbilityBySpecEffectId(int specEffectId) {
    for (const Shared<Models::UserAbility>& owned : GetDataStore<UserAbilitiesDataStore>()->List.View()) {
        // The spec depends on the level too, so the same ability can match at one level and not at
        // another. The first match in list order wins.
        const AbilitySpec level = GetAbilitySpec(WrapToInt(owned->AbilityId), WrapToInt(owned->Level));
        const Spec spec = level.IsValid() ? GetSpec(level.SpecId()) : Spec();
        if (spec.IsValid() && spec.SpecEffectId() == specEffectId) {
            return spec;
        }
    }
    return {};
}

} // namespace Quor::MasterUtility
