#pragma once

#include "base/shared.h"
#include "protocol/schema/fwd.h"

#include <string>
#include <vector>

namespace Quor {
namespace MasterData::Wrapper {
struct BuffData;
}
using MasterData::Wrapper::BuffData;
} // namespace Quor

namespace Quor::MasterUtility {

MasterData::Ability GetAbility(int id);
int GetAbilityMaxLevel(int abilityId);
MasterData::AbilitySpec GetAbilitySpec(int abilityId, int level);
MasterData::Spec GetSpec(int id);

/// Empty when there is no such buff. One id always gives the same object.
Shared<const BuffData> GetBuff(int id);
/// The buffs that a battle-buff spec lists. Ids without a buff are skipped.
std::vector<Shared<const BuffData>> GetBuffList(const MasterData::Spec& spec);
Shared<const BuffData> GetRageBuff();
/// Value B at the level.
int GetBuffValue(int buffId, int level);
MasterData::BuffPriority GetBuffPriority(int id);
MasterData::Growth GetGrowth(int groupId, int level);
MasterData::BuffEffect GetBuffEffect(int id);
std::string GetBuffGuageIconByBuffEffectId(int id);

MasterData::Skill GetSkill(int id);
MasterData::BuffEffect GetBuffEffectFindBySkill(int skillId);
bool IsEffectBuffTargetWeaponCategory(int skillId, const std::vector<int>& targetWeaponCategoryList);
bool IsEffectBuffTargetWeaponCategory(int skillId, int targetWeaponCategory);
MasterData::SpecialSkill GetSpecialSkill(int id);

} // namespace Quor::MasterUtility
