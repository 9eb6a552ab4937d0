/*
 * Registers skills on a unit, hands their buffs out and tracks which skills still have a valid
 * buff. A skill has a buff of its own, which goes to this unit, and the buffs of its spec, which
 * go to the listed units or to this one if none are listed. All managers concerned hold the same
 * SkillInfo, so a change to IsValidBuff in one is seen in the others. When a new buff overfills
 * its stack, the skills behind the weakest buffs lose their validity, though the records
 * themselves stay held.
 */
#include "battle/buffs/buff_manager.h"

#include "battle/units/player_unit.h"
#include "masterdata/buff_values.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/skills.h"
#include "rules/buff_utility.h"
#include "rules/queries/skills.h"

#include <algorithm>

namespace Quor {

namespace {

/// A buff that hands out another at random also takes a place in that one's stack.
int PlacesInStack(const BuffData& buff, int category) {
    const bool handsOut = buff.BuffEffectId == BuffEffectId::RandomIntervalAddBuff;
    const Shared<const BuffData> handedOut =
        handsOut ? MasterUtility::GetBuff(BuffValues::RandomIntervalAddBuff(buff).Buff()) : nullptr;
    // Gives 0, 1 or 2: a buff of category 4 that hands out another of category 4 takes two places.
    // A handed-out id without a buff counts for nothing.
    return (buff.Category == category ? 1 : 0) + (handedOut && handedOut->Category == category ? 1 : 0);
}

} // namespace

// Returns whether at least one buff was accepted. A known skill is listed even if all its buffs
// were refused; an unknown one changes nothing.
bool BuffManager::AddSkillInfo(int skillId, const std::vector<Ref<PlayerUnit>>& playerUnitList, int characterId,
                               int equipmentId, bool isVeyraSkill) {
    const MasterData::Skill skill = MasterUtility::GetSkill(skillId);
    if (!skill.IsValid()) {
        return false;
    }
    const Buff ownBuff = MasterUtility::GetBuff(skill.BuffId());
    const std::vector<Buff> specBuffs = MasterUtility::GetBuffList(MasterUtility::GetSpec(skill.SpecId()));

    const auto info = Share(SkillInfo{skillId, characterId, equipmentId, isVeyraSkill});
    info->IsValidBuff =
        AddBuffInfo(ownBuff, {.IsVeyraSkill = isVeyraSkill, .SkillId = skillId}, /*isRecalcBuff=*/false);
    // Listed before the sharing below, so that ShareSkill finds the skill when the receiver is
    // this unit and does not list it twice.
    SkillInfoList.push_back(info);
    if (info->IsValidBuff) {
        CheckValidSkillInfo(*ownBuff);
    }

    const BuffSource source{
        .CharacterId = characterId, .EquipmentId = equipmentId, .IsVeyraSkill = isVeyraSkill, .SkillId = skillId};
    if (playerUnitList.empty()) {
        info->IsValidBuff |= AddBuffInfo(specBuffs, source, /*isRecalcBuff=*/false);
    }
    const bool isForAll = skill.Belong() == LocalAppConst::SkillBelongType::AllUnit;
    for (const Ref<PlayerUnit>& agent : playerUnitList) {
        // Without this check ShareSkill would list the skill with a unit that gets no buff from
        // it.
        if (!specBuffs.empty()) {
            ShareSkill(info, specBuffs, source, agent);
        }
        // This unit is left out because it received the skill's own buff above.
        if (isForAll && agent != _unit) {
            ShareSkill(info, {ownBuff}, source, agent);
        }
    }
    RecalcBuff();
    return info->IsValidBuff;
}

void BuffManager::ShareSkill(const Shared<SkillInfo>& skill, const std::vector<Buff>& buffs, const BuffSource& source,
                             Ref<PlayerUnit> receiver) {
    BuffManager& theirs = *receiver->BuffManager;
    skill->IsValidBuff |= theirs.AddBuffInfo(buffs, source, /*isRecalcBuff=*/false);
    // A unit that gets both the spec buffs and the skill's own buff comes through here twice, but
    // must list the skill once.
    if (std::ranges::find(theirs.SkillInfoList, skill) == theirs.SkillInfoList.end()) {
        skill->CharacterId = receiver->Character.Id();
        theirs.SkillInfoList.push_back(skill);
    }
}

// Expects the new buff to be held already, since the excess is counted with it included. With a
// StackCount of 2 and priorities 1, 2 and 3 after adding the 3, the excess is 1 and the skill
// behind the 1 is marked.
void BuffManager::CheckValidSkillInfo(const BuffData& buff) {
    if (buff.StackCount == 0) {
        return;
    }
    std::vector<HeldBuff> rivals;
    for (const HeldBuff& record : _buffInfoList) {
        rivals.insert(rivals.end(), PlacesInStack(*record->Buff, buff.Category), record);
    }
    std::ranges::stable_sort(rivals, {}, [](const HeldBuff& record) { return record->Buff->Priority; });

    int excess = static_cast<int>(rivals.size()) - buff.StackCount;
    for (const HeldBuff& rival : rivals) {
        // The rivals ascend by priority, so the first one that is not weaker than the new buff
        // ends the search.
        if (excess <= 0 || rival->Buff->Priority >= buff.Priority) {
            return;
        }
        // A rival that comes from no valid skill finds nothing here and leaves the excess as it
        // is, so the next weakest is tried.
        const auto pushedOut = std::ranges::find_if(SkillInfoList, [&](const Shared<SkillInfo>& skill) {
            return skill->IsValidBuff && skill->Id == rival->SkillId;
        });
        if (pushedOut != SkillInfoList.end()) {
            (*pushedOut)->IsValidBuff = false;
            --excess;
        }
    }
}

bool BuffManager::CanAddSkillInfo(int skillId) const {
    const MasterData::Skill skill = MasterUtility::GetSkill(skillId);
    const Buff buff = MasterUtility::GetBuff(skill.BuffId());
    // A skill without a buff has no stack to fill and can be added; one whose buff has a full
    // stack cannot.
    return skill.IsValid() && (!buff || CanAddBuff(buff));
}

int BuffManager::GetBuffsCount(int skillId) const {
    const Buff buff = MasterUtility::GetBuff(MasterUtility::GetSkill(skillId).BuffId());
    // Gives 0 for a full stack as well as for an empty one: with a StackCount of 3, two held give
    // 2 and three give 0. CanAddBuff also refuses null, which protects the dereference.
    return CanAddBuff(buff) ? CountStacked(*buff) : 0;
}

int BuffManager::GetInitSkillSelectCount() const {
    int count = 0;
    for (const AbilityInfo& ability : AbilityInfoList) {
        if (ability.Spec.SpecEffectId() == BuffUtility::SpecEffectId::InitSkillSelect) {
            // The best ability counts, not the sum: values of 1 and 2 give 2.
            count = std::max(count, BuffUtility::GetIntValue(ability.Spec.ValueA()));
        }
    }
    return count;
}

} // namespace Quor
