#pragma once

#include "protocol/models/api_model.h"
#include "protocol/models/character.h"
#include "protocol/models/inventory.h"
#include "protocol/models/user.h"

namespace Quor::Server::Models {

/// A mail and its attachments.
struct MailObject : ApiModel {
    enum States : int { Unread, Read };

    int UserDeliveryItemId = 0;
    int MailId = 0;
    NullableText Title;
    NullableText Body;
    SharedList<Shared<ItemObject>> Items;
    int State = Unread;
    DateTime StateChangedAt;
    RECORD(UserDeliveryItemId, MailId, Title, Body, Items, State, StateChangedAt)
};

/// A row of the present box. No endpoint carries it.
struct UserDeliveryItem : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    int ReasonId = 0;
    std::int64_t ReasonValue = 0;
    int Expire = 0;
    std::int64_t ItemId = 0;
    std::int64_t ItemCount = 0;
    int State = 0;
    std::optional<DateTime> StateChangedAt;
    RECORD(Id, UserId, ReasonId, ReasonValue, Expire, ItemId, ItemCount, State, StateChangedAt)
};

/// Sent to /mail/get_mail_list.
struct GetMailListRequest : ApiModel {
    std::optional<int> IsHistory;
    RECORD(IsHistory)
};

/// The reply of /mail/get_mail_list.
struct GetMailListResponse : ApiModel {
    SharedList<Shared<MailObject>> MailList;
    RECORD(MailList)

    void Complete() { CreateLists(MailList); }
};

/// Sent to /mail/confirm_mail.
struct ConfirmMailRequest : ApiModel {
    SharedList<int> UserDeliveryItemIds;
    RECORD(UserDeliveryItemIds)
};

/// The reply of /mail/confirm_mail.
struct ConfirmMailResponse : ApiModel {
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    SharedList<Shared<UserVeyra>> UserVeyras;
    SharedList<int> StackLimitOverIds;
    SharedList<Shared<ItemObject>> ReceiveItems;
    RECORD(User, UserItems, UserEquipments, UserVeyras, StackLimitOverIds, ReceiveItems)

    bool IsUsable() const { return AllPresent(User); }
};

} // namespace Quor::Server::Models
