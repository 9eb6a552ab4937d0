#pragma once

#include "engine/reactive/stream.h"
#include "persistence/stores/data_store.h"
#include "protocol/local_app_const.h"
#include "protocol/models/character.h"
#include "protocol/models/inventory.h"
#include "protocol/models/user_data.h"

// In these stores `Set` of a list replaces everything and refuses null, `Set` of a record replaces its namesake in
// place, and `SetSome` moves the given records to the end. A lookup that finds nothing gives null.

namespace Quor {

/// The player's item stacks, one to an item id.
class UserItemsDataStore final : public DataStoreBase {
public:
    void Set(const RecordList<Models::UserItem>& items);
    void Set(const Shared<Models::UserItem>& item);
    void SetSome(const RecordList<Models::UserItem>& items);
    Shared<Models::UserItem> GetUserItemByItemId(int itemId) const;

    RecordList<Models::UserItem> List = EmptyList;
    Subject<RecordList<Models::UserItem>> OnAddUserItem;
};

/// The player's pieces of equipment.
class UserEquipmentsDataStore final : public DataStoreBase {
public:
    void Set(const RecordList<Models::UserEquipment>& pieces);
    void Set(const Shared<Models::UserEquipment>& piece);
    void SetSome(const RecordList<Models::UserEquipment>& pieces);
    void Remove(const Shared<Models::UserEquipment>& piece);
    void RemoveSome(const RecordList<Models::UserEquipment>& pieces);

    Shared<Models::UserEquipment> GetUserEquipment(int userEquipmentId) const;
    /// The first piece of that type that the agent wears.
    Shared<Models::UserEquipment> GetUserEquipment(int veyraId, int equipmentType) const;
    Shared<Models::UserEquipment> GetUserEquipment(int veyraId, LocalAppConst::EquipmentType equipmentType) const;

    RecordList<Models::UserEquipment> List = EmptyList;
    Subject<RecordList<Models::UserEquipment>> OnAddEquipData;
    Subject<RecordList<Models::UserEquipment>> OnRemoveEquipData;
};

/// The player's agents.
class UserVeyrasDataStore final : public DataStoreBase {
public:
    void Set(const RecordList<Models::UserVeyra>& veyras);
    void Set(const Shared<Models::UserVeyra>& veyra);
    void SetSome(const RecordList<Models::UserVeyra>& veyras);

    Shared<Models::UserVeyra> GetUserVeyraByVeyraId(int veyraId) const;
    Shared<Models::UserVeyra> GetUserVeyraByUserVeyraId(std::int64_t userVeyraId) const;
    Shared<Models::UserVeyra> GetUserVeyraByCharacterId(int characterId) const;

    RecordList<Models::UserVeyra> List = EmptyList;
};

/// The abilities that the player has gained.
class UserAbilitiesDataStore final : public DataStoreBase {
public:
    void Set(const RecordList<Models::UserAbility>& abilities);
    void SetSome(const Shared<Models::UserAbility>& ability);
    Shared<Models::UserAbility> GetUserAbilityByAbilityId(int abilityId) const;

    RecordList<Models::UserAbility> List = EmptyList;
};

/// The two agents that go into battle.
class UserPartyDataStore final : public DataStoreBase {
public:
    void Set(Shared<Models::UserParty> party);
    /// The master id of the agent in place 1 or 2, or 0 when nobody stands there.
    int GetVeyraIdByOrder(int order) const;

    Shared<Models::UserParty> Data;
};

} // namespace Quor
