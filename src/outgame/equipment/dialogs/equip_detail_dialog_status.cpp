/*
 * Fills the texts that describe a piece at a given level, and gathers the skills along its chain
 * of upgrades. The equipment type decides where the attack goes: weapons and familiars get one
 * text for the long weapon and one for the short, while other types get an attack line at the head
 * of the status lines. Nothing is kept between calls, so each text is built anew from master data.
 */
#include "outgame/equipment/dialogs/equip_detail_dialog.h"

#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/items.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"

#include <fmt/ranges.h>

namespace Quor {

namespace {

using LocalAppConst::EquipmentType;

// Bounds the recursion, so that a chain of upgrades that loops in the master data still ends. From
// a count of 0, the piece and up to five successors are read.
constexpr int MaxSuccessors = 5;

std::string WeaponAttackText(const MasterData::Equipment& equipment, bool isLong, int level, bool isLevelLimit) {
    const auto attackAt = [&](int at) {
        return CharacterUtility::GetWeaponAttackByEquipmentId(equipment.Id(), isLong, at);
    };
    if (isLevelLimit) {
        return std::to_string(attackAt(level));
    }
    if ((isLong ? equipment.LongWeaponId() : equipment.ShortWeaponId()) == 0) {
        return {};
    }
    // With an attack of 100 at this level and 112 at the next, the format gets 100 and the gain of
    // 12.
    return TextManager::Format("equip_status_lvup", attackAt(level), attackAt(level + 1) - attackAt(level));
}

std::string StatusLines(const MasterData::Equipment& equipment, int level, bool isLevelLimit, bool hasAttackLine) {
    std::vector<std::string> lines;
    // A value of 0 or less adds no line, so a piece shows only the stats it has. The next level is
    // read only below the limit, where a gain has to be worked out.
    const auto addStat = [&](int (*valueOf)(int, int), const char* limitKey, const char* gainKey) {
        if (const int value = valueOf(equipment.Id(), level); value > 0) {
            lines.push_back(isLevelLimit
                                ? TextManager::Format(limitKey, value)
                                : TextManager::Format(gainKey, value, valueOf(equipment.Id(), level + 1) - value));
        }
    };
    if (hasAttackLine) {
        addStat(CharacterUtility::GetEquipAttackByEquipmentId, "equip_status_attack", "equip_status_lvup_attack");
    }
    addStat(CharacterUtility::GetEquipHpByEquipmentId, "equip_status_hp", "equip_status_lvup_hp");
    for (const int buffId : {equipment.ValueType1(), equipment.ValueType2()}) {
        // An id of 0 marks an unused buff place and adds no line.
        if (buffId > 0) {
            lines.push_back(MasterUtility::GetBuffText(buffId, level, isLevelLimit));
        }
    }
    return fmt::to_string(fmt::join(lines, "\n"));
}

} // namespace

void EquipDetailDialogView::SetStatusText(const MasterData::Equipment& equipment, int level, bool isLevelLimit,
                                          EquipmentType equipmentType, Ref<Text> longWeaponAttackCountText,
                                          Ref<Text> shortWeaponAttackCountText, Ref<Text> equipDetailStatusText) {
    const bool hasWeapons = equipmentType == EquipmentType::Weapon || equipmentType == EquipmentType::Familiar;
    longWeaponAttackCountText->SetText(hasWeapons ? WeaponAttackText(equipment, true, level, isLevelLimit) : "");
    shortWeaponAttackCountText->SetText(hasWeapons ? WeaponAttackText(equipment, false, level, isLevelLimit) : "");
    equipDetailStatusText->SetText(StatusLines(equipment, level, isLevelLimit, !hasWeapons));
}

void EquipDetailDialogView::AddEquipmentSkillIdRecursively(const MasterData::Equipment& equipment,
                                                           OrderedMap<int, int>& skillIdDict, int recursiveCount) {
    const MasterData::Item item = MasterUtility::GetItemEquipment(equipment.Id());
    if (!equipment.IsValid() || !item.IsValid()) {
        return;
    }
    for (const int skillId : equipment.SkillList()) {
        if (skillId > 0) {
            // The first entry for a skill stays, so pieces must be visited from the lowest upgrade
            // up: a skill on a piece of rarity 3 and again on its successor of rarity 4 is kept
            // with 3.
            skillIdDict.emplace(skillId, item.Rarity());
        }
    }
    if (equipment.NextEquipment() > 0 && recursiveCount < MaxSuccessors) {
        AddEquipmentSkillIdRecursively(MasterUtility::GetEquipment(equipment.NextEquipment()), skillIdDict,
                                       recursiveCount + 1);
    }
}

} // namespace Quor
