/*
 * Picks gear for one agent by ranking the owned pieces of each type and filling the open slots
 * from the top. For each entry of SlotRules, Ranked turns the store's matching pieces into score
 * vectors, one number per merit function, and sorts them. ChooseAutoEquipment then deals the
 * ranked ids out to the slots. Nothing here writes to a store: the result is a list of ids, and
 * putting the pieces on is left to the caller.
 */
#include "outgame/equipment/auto_equip.h"

#include "masterdata/queries/agents.h"
#include "masterdata/queries/weapons.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/equipment_slots.h"
#include "protocol/schema/buff_priorities.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/skills.h"
#include "protocol/schema/veyras.h"
#include "protocol/schema/weapons.h"
#include "rules/agents/character_utility.h"
#include "rules/equipment_extensions.h"
#include "rules/queries/skills.h"

#include <algorithm>
#include <array>

namespace Quor {
namespace {

using LocalAppConst::EquipmentType;

/// A smaller number is a higher priority.
constexpr int LowestPriority = 99;

// One piece as the merit functions see it: the owned copy's rarity and level, beside the master
// rows of the equipment and of the agent it is ranked for.
struct Candidate {
    int Rarity = 0;
    int Level = 0;
    MasterData::Equipment Equipment;
    MasterData::Veyra Agent;
};

// What makes one piece better than another: the larger value.

int IsSignature(const Candidate& piece) {
    return CharacterUtility::IsSpecialEquipment(piece.Agent.Id(), piece.Equipment.Id());
}

int SuitsHand(const Candidate& piece) {
    const MasterData::Weapon weapon = MasterUtility::GetWeaponByEquipmentId(piece.Equipment.Id(), true);
    // A piece without a valid weapon row scores 0 before any category is compared.
    return weapon.IsValid() && weapon.WeaponCategory() == piece.Agent.SpecialWeaponCategory();
}

int Rarity(const Candidate& piece) {
    return piece.Rarity;
}

int Hp(const Candidate& piece) {
    return CharacterUtility::GetEquipHpByEquipmentId(piece.Equipment.Id(), piece.Level);
}

int Attack(const Candidate& piece) {
    return CharacterUtility::GetEquipAttackByEquipmentId(piece.Equipment.Id(), piece.Level);
}

int WeaponAttack(const Candidate& piece) {
    const auto attack = [&](bool isLong) {
        return CharacterUtility::GetWeaponAttackByEquipmentId(piece.Equipment.Id(), isLong, piece.Level);
    };
    // The stronger side counts: 120 long and 90 short give 120.
    return std::max(attack(true), attack(false));
}

int BuffValue(const Candidate& piece) {
    return MasterUtility::GetBuffValue(piece.Equipment.ValueType1(), piece.Level);
}

int PriorityOf(int buffId) {
    const MasterData::BuffPriority row = MasterUtility::GetBuffPriority(buffId);
    // A buff without a priority row falls back to 99, behind those listed with a smaller number.
    return row.IsValid() ? row.Priority() : LowestPriority;
}

int BuffImportance(const Candidate& piece) {
    // Negated because the larger merit wins while the smaller priority is better: 3 becomes -3,
    // which beats -7.
    return -PriorityOf(piece.Equipment.ValueType1());
}

int SkillImportance(const Candidate& piece) {
    // The best skill decides and the others add nothing: priorities 12 and 5 give -5. A piece
    // without skills ends at -99.
    int priority = LowestPriority;
    for (const int skillId : piece.Equipment.SkillList()) {
        if (skillId > 0) {
            priority = std::min(priority, PriorityOf(MasterUtility::GetSkill(skillId).BuffId()));
        }
    }
    return -priority;
}

/// Each merit only breaks the ties of those before it.
struct SlotRule {
    EquipmentType Type;
    std::vector<int (*)(const Candidate&)> Merits;
};

// The order of entries is the order of types in the result. The order of merits decides what
// outranks what: a signature weapon of rarity 3 beats a rarity 5 weapon that is not one, while a
// protector's HP matters only between equal rarities.
const std::array<SlotRule, 6> SlotRules{{
    {EquipmentType::Weapon, {IsSignature, SuitsHand, Rarity, WeaponAttack}},
    {EquipmentType::Protector, {Rarity, Hp, SkillImportance}},
    {EquipmentType::Ring, {Rarity, BuffValue, BuffImportance}},
    {EquipmentType::Familiar, {Rarity, WeaponAttack, BuffImportance}},
    {EquipmentType::Bracelet, {Rarity, Attack, SkillImportance}},
    {EquipmentType::Necklace, {Rarity, Hp, SkillImportance}},
}};

/// The ids of the pieces of the rule's type that the agent may take, best first. Ties keep the store's order.
std::vector<int> Ranked(const SlotRule& rule, int veyraId) {
    const int userVeyraId = CharacterUtility::GetUserVeyraId(veyraId);
    std::vector<std::pair<std::vector<int>, int>> scored;
    for (const auto& piece : GetDataStore<UserEquipmentsDataStore>()->List.View()) {
        // A wearer id below 1 means that nobody wears the piece. The agent's own gear stays in the
        // running, so it can be chosen again.
        const bool isFree = piece->EquipUserVeyraId < 1 || piece->EquipUserVeyraId == userVeyraId;
        const MasterData::Equipment row = MasterUtility::GetEquipment(static_cast<int>(piece->EquipmentId));
        if (!isFree || !row.IsValid() || static_cast<EquipmentType>(piece->EquipmentType) != rule.Type) {
            continue;
        }
        const Candidate candidate{static_cast<int>(piece->RarityRank), static_cast<int>(piece->Level), row,
                                  MasterUtility::GetVeyra(veyraId)};
        // This reference points into the vector, so it is good only until the next emplace_back,
        // which may move the elements.
        std::vector<int>& score = scored.emplace_back(std::vector<int>(), piece->Id).first;
        for (const auto merit : rule.Merits) {
            score.push_back(merit(candidate));
        }
    }
    // Vectors compare element by element, so the first merit that differs decides: {0, 1, 4, 10}
    // beats {0, 0, 5, 900}. All scores here have the same length because they come from one rule.
    std::ranges::stable_sort(scored, [](const auto& a, const auto& b) { return a.first > b.first; });
    std::vector<int> ids;
    for (const auto& [score, id] : scored) {
        ids.push_back(id);
    }
    return ids;
}

} // namespace

std::vector<int> ChooseAutoEquipment(int veyraId) {
    std::vector<int> chosen;
    for (const SlotRule& rule : SlotRules) {
        const std::vector<int> ranked = Ranked(rule, veyraId);
        auto next = ranked.begin();
        // Ends when the slots or the pieces run out. A closed slot is passed over without using up
        // a piece: with slots 1 and 3 of three open and ranked ids 8, 4, 6, the result gets 8 and
        // 4. It leaves no gap, so a position in the result is not a slot number.
        for (int slot = 1; slot <= EquipmentSlots::Count(rule.Type) && next != ranked.end(); ++slot) {
            if (EquipmentExtensions::IsSlotOpen(rule.Type, slot)) {
                chosen.push_back(*next++);
            }
        }
    }
    return chosen;
}

} // namespace Quor
