/*
 * Builds the weighted list of skills to offer and tells whether a skill's stat is already at its
 * cap. The two halves are independent: the list is filtered by what the buff manager can take, not
 * by the caps.
 */
#include "battle/buffs/skills/skill_pool.h"

#include "base/ordered_map.h"
#include "battle/buffs/buff_manager.h"
#include "battle/units/player_unit.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/buff_effects.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/skill_selects.h"
#include "rules/buff_utility.h"
#include "rules/queries/skills.h"

#include <algorithm>

namespace Quor::MasterUtility {

using namespace MasterData;

namespace {

// The constant holds the bonus alone, while AttackBuffRate includes the base of 1. A constant of
// 500 therefore gives a cap of 1.5.
bool IsAttackCapped(const Ref<PlayerUnit>& unit) {
    const int cap = GetConstInt("buff_limit_atk_max") + LocalAppConst::ThousandthRate;
    return unit->BuffManager->AttackBuffRate >= ThousandthRateToFloat(cap);
}

// Both values must be at their caps, since the skill is still of use while either can grow.
bool IsCriticalCapped(const Ref<PlayerUnit>& unit) {
    return unit->BuffManager->CriticalBuffProbValue >= GetConstInt("critical_prob_max") &&
           unit->BuffManager->CriticalBuffIncValue >= GetConstInt("critical_inc_max");
}

/// The party shares one pool of health, so its bonuses count together.
bool IsHpCapped(const std::vector<Ref<PlayerUnit>>& units) {
    // Bonuses of 300 and 200 reach a limit of 500 together, though neither does alone.
    std::int64_t bonus = 0;
    for (const Ref<PlayerUnit>& unit : units) {
        int nonBuffedHp = 0;
        int buffedHp = 0;
        unit->GetMaxHp(nonBuffedHp, buffedHp);
        bonus += buffedHp - nonBuffedHp;
    }
    return bonus >= GetConstInt("buff_limit_hp");
}

} // namespace

// For attack and critical one unit below the cap is enough for false, and an empty list counts as
// capped. Effects without a case are never capped.
bool IsEffectBuffUpperLimitValue(int skillId, const std::vector<Ref<PlayerUnit>>& unitList) {
    switch (GetBuffEffectFindBySkill(skillId).Id()) {
    case BuffUtility::BuffEffectId::AttackIncrease:
        return std::ranges::all_of(unitList, IsAttackCapped);
    case BuffUtility::BuffEffectId::CriticalIncrease:
        return std::ranges::all_of(unitList, IsCriticalCapped);
    case BuffUtility::BuffEffectId::HpIncrease:
        return IsHpCapped(unitList);
    default:
        return false;
    }
}

// For HP this compares the one unit's bonus with the limit meant for the whole party.
bool IsEffectBuffUpperLimitValue(int skillId, Ref<PlayerUnit> unit) {
    return IsEffectBuffUpperLimitValue(skillId, std::vector{unit});
}

OrderedMap<int, int> GetSkillSelectList(int groupId, Ref<BuffManager> buffManager) {
    OrderedMap<int, int> weights;
    for (const SkillSelect& entry : GetTable<SkillSelects>().Where(&SkillSelect::GroupId, groupId)) {
        if (!buffManager || buffManager->CanAddSkillInfo(entry.SkillId())) {
            weights.emplace(entry.SkillId(), entry.Weight());
        }
    }
    return weights;
}

// An unknown chapter gives an empty map, just as a group with nothing left to take does.
OrderedMap<int, int> GetSkillSelectListByChapterId(int chapterId, Ref<BuffManager> buffManager) {
    const Chapter chapter = GetChapter(chapterId);
    return chapter.IsValid() ? GetSkillSelectList(chapter.SkillSelectGroup(), buffManager) : OrderedMap<int, int>();
}

} // namespace Quor::MasterUtility
