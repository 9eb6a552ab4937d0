#pragma once

#include "protocol/schema/fwd.h"

#include <utility>

namespace Quor::MasterUtility {

constexpr int TimeBonusAbilityId = 111;

int GetCurrency(bool isGold);
int GetPaidOnlyCurrency(bool isGold);
MasterData::Veyra GetVeyraByUserVeyraId(int userVeyraId);
bool CheckAvailableAbility(int abilityId);
/// Whether every ability is at its limit.
bool IsLevelLimitAbility();
/// Whether the player can pay for the upgrade, and its price.
std::pair<bool, int> CheckLevelUpAbilityGold(int levelUpAbilityCount);
MasterData::Spec GetSpecOfUserAbilityBySpecEffectId(int specEffectId);

} // namespace Quor::MasterUtility
