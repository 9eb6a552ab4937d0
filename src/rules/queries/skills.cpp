/*
 * Looks up abilities, specs, buffs and skills in the master tables and follows the links between
 * them. A skill leads to a buff, either its own or one from its spec, and the buff leads to the
 * effect that carries the gauge icon and the weapon categories. A lookup that finds nothing gives
 * an empty row, a null buff or 0, which the next step takes as "none". Buffs and ability specs are
 * kept in memos that live as long as the program.
 */
#include "rules/queries/skills.h"

#include "masterdata/buff_data.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/memo.h"
#include "masterdata/queries/tables.h"
#include "protocol/growth_curve.h"
#include "protocol/schema/abilities.h"
#include "protocol/schema/ability_specs.h"
#include "protocol/schema/buff_effects.h"
#include "protocol/schema/buff_priorities.h"
#include "protocol/schema/buffs.h"
#include "protocol/schema/growths.h"
#include "protocol/schema/skills.h"
#include "protocol/schema/special_skills.h"
#include "protocol/schema/specs.h"
#include "rules/agents/character_utility.h"
#include "rules/buff_utility.h"

#include <algorithm>

namespace Quor::MasterUtility {

using namespace MasterData;

namespace {

/// Ids below 1 mean "none" in these tables, even if a row has one.
template <class TRoot>
auto FindNamed(int id) {
    // A default-constructed root stands in for an empty table, so both branches give the same row
    // type and an id of 0 or less finds nothing.
    return id > 0 ? GetTable<TRoot>().Find(id) : TRoot().Find(id);
}

int EffectIdOfBuff(int buffId) {
    const Shared<const BuffData> buff = GetBuff(buffId);
    return buff ? buff->BuffEffectId : 0;
}

} // namespace

Ability GetAbility(int id) {
    return GetTable<Abilities>().Find(id);
}

int GetAbilityMaxLevel(int abilityId) {
    // The rows need no order, since all of the ability's levels are compared. Without rows the
    // limit is 0, which no owned level can be below.
    int maxLevel = 0;
    for (const AbilitySpec& spec : GetTable<AbilitySpecs>().Where(&AbilitySpec::AbilityId, abilityId)) {
        maxLevel = std::max(maxLevel, spec.Level());
    }
    return maxLevel;
}

AbilitySpec GetAbilitySpec(int abilityId, int level) {
    // The key needs both numbers, as neither alone picks a row. The memo spares a search through
    // the table by predicate on repeated calls.
    static Memo<std::pair<int, int>, AbilitySpec> memo;
    const auto isWanted = [&](const AbilitySpec& spec) {
        return spec.AbilityId() == abilityId && spec.Level() == level;
    };
    return memo.Get(std::pair(abilityId, level), [&] { return GetTable<AbilitySpecs>().First(isWanted); });
}

Spec GetSpec(int id) {
    return GetTable<Specs>().Find(id);
}

Shared<const BuffData> GetBuff(int id) {
    static Memo<int, Shared<const BuffData>> memo;
    return memo.Get(id, [&]() -> Shared<const BuffData> {
        const Buff row = FindNamed<Buffs>(id);
        return row.IsValid() ? MakeShared<BuffData>(row) : nullptr;
    });
}

std::vector<Shared<const BuffData>> GetBuffList(const Spec& spec) {
    std::vector<Shared<const BuffData>> buffs;
    // `ValueA` is read as a list of buff ids only after the effect is known to be a battle buff.
    if (BuffUtility::IsBattleBuff(spec.SpecEffectId())) {
        for (const int id : BuffUtility::GetBuffIdList(spec.ValueA())) {
            if (const Shared<const BuffData> buff = GetBuff(id)) {
                buffs.push_back(buff);
            }
        }
    }
    return buffs;
}

Shared<const BuffData> GetRageBuff() {
    return GetBuff(GetConstInt("rage_buff_id"));
}

int GetBuffValue(int buffId, int level) {
    const Shared<const BuffData> buff = GetBuff(buffId);
    // An empty text means that value B is not set, which differs from a written "0". Both a
    // missing buff and an unset value give 0 without looking at growth.
    if (!buff || buff->ValueB.empty()) {
        return 0;
    }
    return CharacterUtility::CalcGrowth(buff->ValueBInt, GetGrowth(buff->ValueBGrowthGroupId, level));
}

BuffPriority GetBuffPriority(int id) {
    return GetTable<BuffPriorities>().Find(id);
}

Growth GetGrowth(int groupId, int level) {
    // Groups and levels start at 1; anything lower gets an empty growth row without a search.
    return groupId > 0 && level > 0 ? FindGrowth(GetTable<Growths>(), groupId, level) : Growth();
}

BuffEffect GetBuffEffect(int id) {
    return FindNamed<BuffEffects>(id);
}

std::string GetBuffGuageIconByBuffEffectId(int id) {
    return GetBuffEffect(id).BuffGuageIcon();
}

Skill GetSkill(int id) {
    return FindNamed<Skills>(id);
}

BuffEffect GetBuffEffectFindBySkill(int skillId) {
    const Skill skill = GetSkill(skillId);
    if (!skill.IsValid()) {
        return {};
    }
    // The skill's own buff comes first. The spec is asked only when that buff is missing or names
    // no effect.
    if (const int effectId = EffectIdOfBuff(skill.BuffId()); effectId != 0) {
        return GetBuffEffect(effectId);
    }
    const std::vector<int> specBuffIds = GetDelimitedIntList(GetSpec(skill.SpecId()).ValueA());
    // Only the first listed buff counts: a list of 12 and 15 gives the effect of buff 12, even if
    // 12 has none and 15 has one.
    return specBuffIds.empty() ? BuffEffect() : GetBuffEffect(EffectIdOfBuff(specBuffIds.front()));
}

bool IsEffectBuffTargetWeaponCategory(int skillId, const std::vector<int>& targetWeaponCategoryList) {
    // The `int` argument selects the other overload, so this does not call itself. An empty
    // category list gives false.
    return std::ranges::any_of(targetWeaponCategoryList,
                               [&](int category) { return IsEffectBuffTargetWeaponCategory(skillId, category); });
}

bool IsEffectBuffTargetWeaponCategory(int skillId, int targetWeaponCategory) {
    const BuffEffect effect = GetBuffEffectFindBySkill(skillId);
    return effect.IsValid() && std::ranges::count(effect.WeaponCategoryList(), targetWeaponCategory) > 0;
}

SpecialSkill GetSpecialSkill(int id) {
    return GetTable<SpecialSkills>().Find(id);
}

} // namespace Quor::MasterUtility
