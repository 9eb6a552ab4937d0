#pragma once

#include "protocol/models/api_model.h"

namespace Quor::Server::Models {

/// One owned piece of equipment, and who wears it.
struct UserEquipment : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t EquipmentId = 0;
    std::int64_t EquipmentType = 0;
    std::int64_t RarityRank = 0;
    std::int64_t Level = 0;
    std::int64_t EquipUserVeyraId = 0; ///< Zero when nobody wears it.
    std::int64_t SlotNumber = 0;
    std::int64_t State = 0; ///< Anything but zero keeps it out of synthesis.
    std::int64_t Attribute = 0;
    RECORD(Id, UserId, EquipmentId, EquipmentType, RarityRank, Level, EquipUserVeyraId, SlotNumber, State, Attribute)
};

/// The player's stock of one item.
struct UserItem : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t ItemId = 0;
    std::int64_t ItemCount = 0;
    RECORD(Id, UserId, ItemId, ItemCount)
};

/// An amount of an item, as rewarded or displayed.
struct ItemObject : ApiModel {
    int ItemId = 0;
    int ItemCount = 0;
    int ItemAttribute = 0;
    RECORD(ItemId, ItemCount, ItemAttribute)
};

} // namespace Quor::Server::Models
