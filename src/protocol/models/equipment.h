#pragma once

#include "protocol/models/api_model.h"
#include "protocol/models/inventory.h"
#include "protocol/models/user.h"

namespace Quor::Server::Models {

/// Sent to /equipment/compose_equipment.
struct ComposeEquipmentRequest : ApiModel {
    int UserEquipmentId1 = 0;
    int UserEquipmentId2 = 0;
    int UserEquipmentId3 = 0;
    RECORD(UserEquipmentId1, UserEquipmentId2, UserEquipmentId3)
};

/// The reply of /equipment/compose_equipment.
struct ComposeEquipmentResponse : ApiModel {
    Shared<Models::UserEquipment> UserEquipment;
    SharedList<Shared<ItemObject>> ReceiveItems;
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    int IsOverStackLimit = 0;
    RECORD(UserEquipment, ReceiveItems, User, UserItems, IsOverStackLimit)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /equipment/decompose_equipment.
struct DecomposeEquipmentRequest : ApiModel {
    SharedList<int> UserEquipmentIds;
    RECORD(UserEquipmentIds)
};

/// The reply of /equipment/decompose_equipment.
struct DecomposeEquipmentResponse : ApiModel {
    SharedList<Shared<ItemObject>> ReceiveItems;
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    int IsOverStackLimit = 0;
    RECORD(ReceiveItems, User, UserItems, IsOverStackLimit)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /equipment/reinforce_equipment.
struct ReinforceEquipmentRequest : ApiModel {
    int UserEquipmentId = 0;
    RECORD(UserEquipmentId)
};

/// The reply of /equipment/reinforce_equipment.
struct ReinforceEquipmentResponse : ApiModel {
    Shared<Models::UserEquipment> UserEquipment;
    Shared<Models::User> User;
    Shared<Models::UserItem> UserItem;
    RECORD(UserEquipment, User, UserItem)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /item/compose_attribute.
struct ComposeAttributeRequest : ApiModel {
    int UserEquipmentId = 0;
    int ItemId = 0;
    int Attribute = 0;
    RECORD(UserEquipmentId, ItemId, Attribute)
};

/// The reply of /item/compose_attribute.
struct ComposeAttributeResponse : ApiModel {
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    RECORD(User, UserItems, UserEquipments)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /item/compose_item.
struct ComposeItemRequest : ApiModel {
    int RecipeId = 0;
    int ComposeCount = 0;
    RECORD(RecipeId, ComposeCount)
};

} // namespace Quor::Server::Models
