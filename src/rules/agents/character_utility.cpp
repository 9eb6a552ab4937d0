/*
 * Looks up what the player owns in the data stores and joins it with the master tables. The
 * equipment queries build on each other: an agent's master id becomes the id of the player's copy,
 * which selects the worn pieces, which are then narrowed by slot and finally reduced to the first
 * piece or its master row. The remaining functions cap and print grades, order the roster, and
 * work out the player's level progress. No state is kept here, so results follow the stores as
 * they stand at the call.
 */
#include "rules/agents/character_utility.h"

#include "base/format.h"
#include "base/numeric.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/tables.h"
#include "masterdata/queries/weapons.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/player_levels.h"
#include "protocol/schema/veyras.h"

#include <algorithm>

namespace Quor::CharacterUtility {

using LocalAppConst::EquipmentType;

Shared<Models::UserVeyra> GetUserVeyra(int veyraId) {
    return GetDataStore<UserVeyrasDataStore>()->GetUserVeyraByVeyraId(veyraId);
}

Shared<Models::UserVeyra> GetUserVeyraByUserVeyraId(int userVeyraId) {
    return GetDataStore<UserVeyrasDataStore>()->GetUserVeyraByUserVeyraId(userVeyraId);
}

Shared<Models::UserVeyra> GetUserVeyraByCharacterId(int characterId) {
    return GetDataStore<UserVeyrasDataStore>()->GetUserVeyraByCharacterId(characterId);
}

// Ids below 1 skip the store, and both a bad id and an agent that is not owned come out as 0.
// Callers can therefore test for ownership with `> 0`.
int GetUserVeyraId(int veyraId) {
    const auto owned = veyraId > 0 ? GetUserVeyra(veyraId) : nullptr;
    return owned ? WrapToInt(owned->Id) : 0;
}

int GetVeyraIdByUserVeyraId(int userVeyraId) {
    const auto owned = userVeyraId > 0 ? GetUserVeyraByUserVeyraId(userVeyraId) : nullptr;
    return owned ? WrapToInt(owned->VeyraId) : 0;
}

int GetVeyraIdByCharacterId(int characterId) {
    const auto owned = characterId > 0 ? GetUserVeyraByCharacterId(characterId) : nullptr;
    return owned ? WrapToInt(owned->VeyraId) : 0;
}

// A piece counts only if this agent wears it and its master row exists, so callers can read that
// row without checking again.
RecordList<Models::UserEquipment> GetUserEquipmentList(int veyraId) {
    const int wearer = GetUserVeyraId(veyraId);
    return GetDataStore<UserEquipmentsDataStore>()->List.Where([&](const auto& piece) {
        // An agent that is not owned has wearer 0. Without the `wearer > 0` test it would match
        // every piece whose `EquipUserVeyraId` is 0.
        return wearer > 0 && piece->EquipUserVeyraId == wearer &&
               MasterUtility::GetEquipment(WrapToInt(piece->EquipmentId)).IsValid();
    });
}

RecordList<Models::UserEquipment> GetUserEquipmentList(int veyraId, EquipmentType type) {
    return GetUserEquipmentList(veyraId).Where(
        [&](const auto& piece) { return piece->EquipmentType == static_cast<int>(type); });
}

// If several pieces share the slot, the first in the store's order is taken; the per-slot sums in
// the stats code count them all.
Shared<Models::UserEquipment> GetUserEquipment(int veyraId, EquipmentType type) {
    const auto pieces = GetUserEquipmentList(veyraId, type);
    return pieces.empty() ? nullptr : pieces.front();
}

Shared<Models::UserEquipment> GetUserEquipmentByUserEquipmentId(int userEquipmentId) {
    return GetDataStore<UserEquipmentsDataStore>()->GetUserEquipment(userEquipmentId);
}

bool IsEquipment(int veyraId, int userEquipmentId) {
    return GetUserEquipmentList(veyraId).Any([&](const auto& piece) { return piece->Id == userEquipmentId; });
}

MasterData::Equipment GetEquipment(int veyraId, EquipmentType type) {
    if (const auto worn = GetUserEquipment(veyraId, type)) {
        return MasterUtility::GetEquipment(WrapToInt(worn->EquipmentId));
    }
    // Only the weapon slot has a fallback. It applies to agents that are not owned too, since they
    // have no worn pieces either.
    if (type == EquipmentType::Weapon) {
        return MasterUtility::GetEquipment(MasterUtility::GetVeyra(veyraId).InitWeapon());
    }
    return {};
}

int GetEquipmentItemCount(int equipId) {
    const auto isCopy = [&](const auto& piece) { return piece->EquipmentId == equipId; };
    return GetDataStore<UserEquipmentsDataStore>()->List.Where(isCopy).Count();
}

Shared<Models::UserAbility> GetUserAbility(int abilityId) {
    return GetDataStore<UserAbilitiesDataStore>()->GetUserAbilityByAbilityId(abilityId);
}

Shared<Models::UserItem> GetUserItemByItemId(int itemId) {
    return GetDataStore<UserItemsDataStore>()->GetUserItemByItemId(itemId);
}

// The player's level caps the grade: with a limit of 10, level 7 gives 7 and level 12 gives 10.
int GetMaxGrade() {
    return std::min(GetDataStore<UserDataStore>()->Level.Value(), MasterUtility::GetConstInt("veyra_grade_limit"));
}

std::string GetGradeText(int grade) {
    return Format("{0}/{1}", grade, GetMaxGrade());
}

std::vector<MasterData::Veyra> SortVeyraList(std::vector<MasterData::Veyra> veyraList,
                                             const RecordList<Models::UserVeyra>& userVeyraList) {
    // Pairs compare their first part first, and false sorts before true, so an owned agent with
    // order 5 comes before an unowned one with order 1. The sort is stable, so equal pairs keep
    // their incoming order. The key is worked out again for each comparison and scans the owned
    // list, which costs more as both lists grow.
    std::ranges::stable_sort(veyraList, {}, [&](const MasterData::Veyra& veyra) {
        const bool isOwned = userVeyraList.Any([&](const auto& owned) { return owned->VeyraId == veyra.Id(); });
        return std::pair(!isOwned, veyra.OrderId());
    });
    return veyraList;
}

bool IsPlayerLevelLimit(int level) {
    return level == MasterUtility::GetConstInt("player_level_limit");
}

float GetExpRate(int exp, int nowLevelExp, int nextLevelExp, int level) {
    // At the limit the gauge is full whatever the amounts are, so this comes before the span is
    // used.
    if (IsPlayerLevelLimit(level)) {
        return 1;
    }
    const int span = nextLevelExp - nowLevelExp;
    // A span below 1 would divide by zero or turn the rate negative, so it gives 0. Otherwise 150
    // experience between 100 and 300 gives 50 / 200 = 0.25, and amounts outside the span are
    // clamped to the ends.
    return span < 1 ? 0 : std::clamp(static_cast<float>(exp - nowLevelExp) / static_cast<float>(span), 0.0F, 1.0F);
}

std::vector<MasterData::PlayerLevel> GetPlayerLevel() {
    const auto user = GetDataStore<UserDataStore>();
    std::vector<MasterData::PlayerLevel> reached;
    for (const MasterData::PlayerLevel& row : MasterUtility::GetTable<MasterData::PlayerLevels>()) {
        // The old level is excluded and the new one included: going from 3 to 5 yields the rows
        // for 4 and 5, and an unchanged level yields none.
        if (user->BeforeLevel.Value() < row.Level() && row.Level() <= user->Level.Value()) {
            reached.push_back(row);
        }
    }
    return reached;
}

} // namespace Quor::CharacterUtility
