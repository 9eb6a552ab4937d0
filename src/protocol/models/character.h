/*
 * Covers the agents a player owns, the party they form and the gear they wear. Buying names an
 * agent by `VeyraId`, since no owned row exists yet; strengthening, equipping and the party go by
 * the row, `UserVeyra::Id`. Replies bring back rows for the client to put in its stores. Only
 * those with a `User` refuse a null one; the others can succeed with null members.
 */
#pragma once

#include "protocol/models/api_model.h"
#include "protocol/models/inventory.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/models/user.h"

namespace Quor::Server::Models {

/// An owned agent.
struct UserVeyra : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    // Which agent it is. Requests named `UserVeyraId` want `Id` instead, and mixing up the two
    // points at another row.
    std::int64_t VeyraId = 0;
    std::int64_t CharacterId = 0;
    std::int64_t Grade = 0;
    RECORD(Id, UserId, VeyraId, CharacterId, Grade)
};

/// The two agents that go into battle, by `UserVeyra::Id`. Zero leaves a place empty.
struct UserParty : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t UserVeyraId1 = 0;
    std::int64_t UserVeyraId2 = 0;
    RECORD(Id, UserId, UserVeyraId1, UserVeyraId2)
};

/// The reply of /character/get_user_party.
struct GetUserPartyResponse : ApiModel {
    // With no `IsUsable()` here, a reply with a null party still counts as a success, so test it
    // before use.
    Shared<Models::UserParty> UserParty;
    RECORD(UserParty)
};

/// The reply of /character/get_user_veyra_list.
struct GetUserVeyraListResponse : ApiModel {
    SharedList<Shared<UserVeyra>> UserVeyras;
    // `Complete()` creates this list if the server wrote null for it. `UserVeyras` does not get
    // that treatment.
    SharedList<Shared<UserEquipment>> UserEquipments;
    RECORD(UserVeyras, UserEquipments)

    void Complete() { CreateLists(UserEquipments); }
};

/// Sent to /character/purchase_costume.
struct PurchaseCostumeRequest : ApiModel {
    // A costume is asked for by a `VeyraId` and comes back as a `UserVeyra`, in the same form as
    // an agent.
    int VeyraId = 0;
    RECORD(VeyraId)
};

/// The reply of /character/purchase_costume.
struct PurchaseCostumeResponse : ApiModel {
    Shared<Models::UserVeyra> UserVeyra;
    Shared<Models::UserItem> UserItem;
    Shared<Models::UserEquipment> UserEquipment;
    RECORD(UserVeyra, UserItem, UserEquipment)
};

/// Sent to /character/purchase_veyra.
struct PurchaseVeyraRequest : ApiModel {
    int VeyraId = 0;
    NullableText Receipt;
    NullableText Signature;
    NullableText Currency;
    // Empty means that no price is given, which differs from a price of 0.
    std::optional<float> CurrencyPrice;
    RECORD(VeyraId, Receipt, Signature, Currency, CurrencyPrice)
};

/// The reply of /character/purchase_veyra.
struct PurchaseVeyraResponse : ApiModel {
    SharedList<Shared<PurchaseState>> PurchaseStates;
    // `IsUsable()` checks only the user, so this and the other members can be null in an accepted
    // reply.
    Shared<Models::UserVeyra> UserVeyra;
    Shared<Models::User> User;
    Shared<Models::UserItem> UserItem;
    Shared<Models::UserEquipment> UserEquipment;
    // At login this is a plain number, but here it can be absent. Keep the known total then;
    // reading it as 0 would lose what was already spent.
    std::optional<int> MonthlyPurchased;
    SharedList<Shared<UserPurchaseBonusCampaign>> UserPurchaseBonusCampaigns;
    RECORD(PurchaseStates, UserVeyra, User, UserItem, UserEquipment, MonthlyPurchased, UserPurchaseBonusCampaigns)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /character/reinforce_veyra.
struct ReinforceVeyraRequest : ApiModel {
    // An `int`, while `UserVeyra::Id` has 64 bits, so the caller narrows it.
    int UserVeyraId = 0;
    RECORD(UserVeyraId)
};

/// The reply of /character/reinforce_veyra.
struct ReinforceVeyraResponse : ApiModel {
    Shared<Models::UserVeyra> UserVeyra;
    Shared<Models::User> User;
    Shared<Models::UserItem> UserItem;
    RECORD(UserVeyra, User, UserItem)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /character/set_equipment.
struct SetEquipmentRequest : ApiModel {
    int UserVeyraId = 0;
    int UserEquipmentId = 0;
    // Empty names no slot, which is not the same as slot 0.
    std::optional<int> SlotNumber;
    RECORD(UserVeyraId, UserEquipmentId, SlotNumber)
};

/// The reply of /character/set_equipment and /character/set_multi_equipment.
struct SetEquipmentResponse : ApiModel {
    // A list even when a single piece was set, so go through all its rows and not just the piece
    // that was sent.
    SharedList<Shared<UserEquipment>> UserEquipments;
    RECORD(UserEquipments)
};

/// Sent to /character/set_multi_equipment.
struct SetMultiEquipmentRequest : ApiModel {
    int UserVeyraId = 0;
    // Unlike `SetEquipmentRequest`, no slot numbers go with these ids.
    SharedList<int> UserEquipmentIds;
    RECORD(UserVeyraId, UserEquipmentIds)
};

/// Sent to /character/set_user_party.
struct SetUserPartyRequest : ApiModel {
    // The whole party is sent, not a change to it: to replace one agent, fill in the other as
    // well, because a place left at zero goes out as empty.
    Shared<Models::UserParty> UserParty;
    RECORD(UserParty)
};

} // namespace Quor::Server::Models
