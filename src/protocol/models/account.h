/*
 * Describes what travels to and from the account endpoints: signing up, logging in, moving an
 * account to another device, linking external logins and deletion. Signing up and taking over both
 * return a `Uuid` with the user, and a login sends a `Uuid` with the user's id. Moving an account
 * goes from the code and password, through a check that shows the user, to the take-over itself.
 * Replies that carry a `User` count as unreadable without one, so their handlers can rely on it.
 * `RECORD` names the fields of each model, so a new field belongs there too.
 */
#pragma once

#include "protocol/models/api_model.h"
#include "protocol/models/event.h"
#include "protocol/models/inventory.h"
#include "protocol/models/user.h"

namespace Quor::Server::Models {

/// Sent to /account/sign_up.
struct SignUpRequest : ApiModel {
    NullableText Nickname;
    // One of the platform ids of `LocalAppConst`: 1, 2 or 100. The initial 0 is none of them, so
    // the caller has to set it.
    int PlatformId = 0;
    RECORD(Nickname, PlatformId)
};

/// The reply of /account/sign_up and /account/take_over_data.
struct SignUpResponse : ApiModel {
    NullableText Uuid;
    Shared<Models::User> User;
    RECORD(Uuid, User)
    static constexpr bool IsSecret = true;

    // Looks at the user alone: a reply whose `Uuid` is null still passes, and a caller that stores
    // it has to expect that.
    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /account/login.
struct LoginRequest : ApiModel {
    NullableText Uuid;
    int UserId = 0;
    NullableText Language;
    RECORD(Uuid, UserId, Language)
};

/// The reply of /account/login.
struct LoginResponse : ApiModel {
    Shared<Models::User> User;
    int AgePurchaseLimit = 0;
    int MonthlyPurchased = 0;
    int IsReceiveEventAchievementReward = 0;
    // This model has no `Complete()`, so a list here that the server wrote as null is not created
    // beforehand.
    SharedList<int> TriggerTutorialIds;
    SharedList<Shared<ItemObject>> ExchangeFromItems;
    SharedList<Shared<ItemObject>> ExchangeToItems;
    SharedList<Shared<UserEventLoginBonus>> UserEventLoginBonuses;
    SharedList<int> ReceiveEventLoginBonusIds;
    SharedList<Shared<ItemObject>> ReceiveLoginBonusItems;
    RECORD(User, AgePurchaseLimit, MonthlyPurchased, IsReceiveEventAchievementReward, TriggerTutorialIds,
           ExchangeFromItems, ExchangeToItems, UserEventLoginBonuses, ReceiveEventLoginBonusIds, ReceiveLoginBonusItems)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /account/check_take_over_data.
struct CheckTakeOverDataRequest : ApiModel {
    // Tells which of the other fields count: the id and password of a take-over code, or the
    // `IdToken` of an external login. The initial 0 is `TakeoverAuthType::Normal`.
    int AuthType = 0;
    NullableText TakeOverId;
    NullableText TakeOverPass;
    NullableText IdToken;
    RECORD(AuthType, TakeOverId, TakeOverPass, IdToken)
};

/// The reply of /account/check_take_over_data, /user/get_user_data, /user/recover_action_point and
/// /user/set_user_tutorial.
struct CheckTakeOverDataResponse : ApiModel {
    Shared<Models::User> User;
    RECORD(User)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /account/take_over_data.
struct TakeOverDataRequest : ApiModel {
    int PlatformId = 0;
    // The credentials of the check are sent again, because its reply holds only a user and nothing
    // that could stand for them.
    int AuthType = 0;
    NullableText TakeOverId;
    NullableText TakeOverPass;
    NullableText IdToken;
    RECORD(PlatformId, AuthType, TakeOverId, TakeOverPass, IdToken)
};

/// The reply of /account/get_take_over_code.
struct GetTakeOverCodeResponse : ApiModel {
    NullableText TakeOverId;
    NullableText TakeOverPass;
    RECORD(TakeOverId, TakeOverPass)
    static constexpr bool IsSecret = true;
};

/// Sent to /account/set_take_over_password.
struct SetTakeOverPasswordRequest : ApiModel {
    // `LocalAppConst` puts its length at 8 to 12 characters. The model does not enforce that, so
    // it is up to the caller.
    NullableText TakeOverPass;
    RECORD(TakeOverPass)
};

/// Sent to /account/connect_ext_account.
struct ConnectExtAccountRequest : ApiModel {
    int AuthType = 0;
    NullableText IdToken;
    RECORD(AuthType, IdToken)
};

/// Sent to /account/disconnect_ext_account.
struct DisconnectExtAccountRequest : ApiModel {
    int AuthType = 0;
    RECORD(AuthType)
};

/// The reply of /account/connect_ext_account, /account/disconnect_ext_account and
/// /account/get_connect_ext_account_list.
struct ConnectExtAccountResponse : ApiModel {
    // Numbers of `TakeoverAuthType`. Linking, unlinking and asking share this form, so one handler
    // can serve all three.
    SharedList<int> ConnectAuthTypeList;
    RECORD(ConnectAuthTypeList)
};

/// The reply of /account/get_account_delete_code.
struct GetAccountDeleteCodeResponse : ApiModel {
    NullableText DeleteCode;
    RECORD(DeleteCode)
};

/// Sent to /account/delete_account.
struct DeleteAccountRequest : ApiModel {
    // The code that `GetAccountDeleteCodeResponse` brought, so deleting takes two calls in that
    // order.
    NullableText DeleteCode;
    RECORD(DeleteCode)
};

} // namespace Quor::Server::Models
