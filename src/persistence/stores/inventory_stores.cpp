/*
 * Keeps the player's items, equipment, agents, abilities and party in memory. Changes to the lists
 * go through the RecordLists helpers, which match records by a key member: the item id for items
 * and the record's own Id for the rest. Items and equipment send a signal after the list has
 * changed; the others change silently. Equipment and party lookups also depend on the agents'
 * store, because their records name an agent by the player's record of it and not by its master
 * id.
 */
#include "persistence/stores/inventory_stores.h"

#include "persistence/stores/record_lists.h"

namespace Quor {

using Models::UserAbility;
using Models::UserEquipment;
using Models::UserItem;
using Models::UserVeyra;

void UserItemsDataStore::Set(const RecordList<UserItem>& items) {
    // A null list throws here, so the held list stays and no signal goes out.
    RecordLists::Replace(List, Required(items));
    OnAddUserItem.Send(List);
}

void UserItemsDataStore::Set(const Shared<UserItem>& item) {
    if (item) {
        RecordLists::Upsert(List, item, &UserItem::ItemId);
        // The signal carries only the record that changed, whereas setting a whole list sends the
        // whole list.
        OnAddUserItem.Send({item});
    }
}

void UserItemsDataStore::SetSome(const RecordList<UserItem>& items) {
    if (items) {
        RecordLists::Merge(List, items, &UserItem::ItemId);
        OnAddUserItem.Send(items);
    }
}

Shared<UserItem> UserItemsDataStore::GetUserItemByItemId(int itemId) const {
    return RecordLists::FindBy(List, &UserItem::ItemId, itemId);
}

void UserEquipmentsDataStore::Set(const RecordList<UserEquipment>& pieces) {
    RecordLists::Replace(List, Required(pieces));
    OnAddEquipData.Send(List);
}

void UserEquipmentsDataStore::Set(const Shared<UserEquipment>& piece) {
    if (piece) {
        RecordLists::Upsert(List, piece, &UserEquipment::Id);
        OnAddEquipData.Send({piece});
    }
}

void UserEquipmentsDataStore::SetSome(const RecordList<UserEquipment>& pieces) {
    if (pieces) {
        RecordLists::Merge(List, pieces, &UserEquipment::Id);
        OnAddEquipData.Send(pieces);
    }
}

void UserEquipmentsDataStore::Remove(const Shared<UserEquipment>& piece) {
    // The piece is looked up by Id first, so removing one that is not held sends no signal.
    // Another record with the same Id will do.
    if (piece && RecordLists::FindBy(List, &UserEquipment::Id, piece->Id)) {
        RemoveSome({piece});
    }
}

void UserEquipmentsDataStore::RemoveSome(const RecordList<UserEquipment>& pieces) {
    if (pieces) {
        RecordLists::RemoveMatching(List, pieces, &UserEquipment::Id);
        // Sends the pieces as given, including those that matched nothing in the list.
        OnRemoveEquipData.Send(pieces);
    }
}

Shared<UserEquipment> UserEquipmentsDataStore::GetUserEquipment(int userEquipmentId) const {
    return RecordLists::FindBy(List, &UserEquipment::Id, userEquipmentId);
}

Shared<UserEquipment> UserEquipmentsDataStore::GetUserEquipment(int veyraId, int equipmentType) const {
    // Pieces point at the player's own agent record, so the master id is translated first. If
    // agent 7 is held as record 301, the search is for a piece whose EquipUserVeyraId is 301. An
    // agent the player does not have wears nothing, hence the null.
    const auto wearer = GetDataStore<UserVeyrasDataStore>()->GetUserVeyraByVeyraId(veyraId);
    if (!wearer) {
        return nullptr;
    }
    return List.Find([&](const auto& piece) {
        return piece->EquipUserVeyraId == wearer->Id && piece->EquipmentType == equipmentType;
    });
}

Shared<UserEquipment> UserEquipmentsDataStore::GetUserEquipment(int veyraId,
                                                                LocalAppConst::EquipmentType equipmentType) const {
    return GetUserEquipment(veyraId, static_cast<int>(equipmentType));
}

void UserVeyrasDataStore::Set(const RecordList<UserVeyra>& veyras) {
    RecordLists::Replace(List, Required(veyras));
}

void UserVeyrasDataStore::Set(const Shared<UserVeyra>& veyra) {
    if (veyra) {
        RecordLists::Upsert(List, veyra, &UserVeyra::Id);
    }
}

void UserVeyrasDataStore::SetSome(const RecordList<UserVeyra>& veyras) {
    RecordLists::Merge(List, veyras, &UserVeyra::Id);
}

Shared<UserVeyra> UserVeyrasDataStore::GetUserVeyraByVeyraId(int veyraId) const {
    return RecordLists::FindBy(List, &UserVeyra::VeyraId, veyraId);
}

Shared<UserVeyra> UserVeyrasDataStore::GetUserVeyraByUserVeyraId(std::int64_t userVeyraId) const {
    return RecordLists::FindBy(List, &UserVeyra::Id, userVeyraId);
}

Shared<UserVeyra> UserVeyrasDataStore::GetUserVeyraByCharacterId(int characterId) const {
    return RecordLists::FindBy(List, &UserVeyra::CharacterId, characterId);
}

void UserAbilitiesDataStore::Set(const RecordList<UserAbility>& abilities) {
    RecordLists::Replace(List, Required(abilities));
}

void UserAbilitiesDataStore::SetSome(const Shared<UserAbility>& ability) {
    if (ability) {
        // Merging a list of one moves the ability to the end, as SetSome does elsewhere, where an
        // upsert would leave it in its place.
        RecordLists::Merge(List, {ability}, &UserAbility::Id);
    }
}

Shared<UserAbility> UserAbilitiesDataStore::GetUserAbilityByAbilityId(int abilityId) const {
    return RecordLists::FindBy(List, &UserAbility::AbilityId, abilityId);
}

void UserPartyDataStore::Set(Shared<Models::UserParty> party) {
    Data = Required(party);
}

int UserPartyDataStore::GetVeyraIdByOrder(int order) const {
    // Before a party is set, and for a place other than 1 or 2, the answer is 0.
    if (!Data || (order != 1 && order != 2)) {
        return 0;
    }
    const std::int64_t userVeyraId = order == 1 ? Data->UserVeyraId1 : Data->UserVeyraId2;
    // The party stores record ids and callers want master ids. With UserVeyraId2 at 301 and that
    // record's VeyraId at 7, place 2 gives 7. The agents must be loaded first, or the result is 0.
    const auto member = GetDataStore<UserVeyrasDataStore>()->GetUserVeyraByUserVeyraId(userVeyraId);
    return member ? static_cast<int>(member->VeyraId) : 0;
}

} // namespace Quor
