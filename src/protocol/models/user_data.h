#pragma once

#include "protocol/models/api_model.h"
#include "protocol/models/character.h"
#include "protocol/models/inventory.h"
#include "protocol/models/rune.h"
#include "protocol/models/user.h"

namespace Quor::Server::Models {

/// An ability the player has gained, and its level.
struct UserAbility : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t AbilityId = 0;
    std::int64_t Level = 0;
    RECORD(Id, UserId, AbilityId, Level)
};

/// The reply of /user/get_startup_data.
struct GetStartupDataResponse : ApiModel {
    Shared<Models::User> User;
    Shared<Models::UserParty> UserParty;
    SharedList<Shared<UserVeyra>> UserVeyras;
    SharedList<Shared<UserEquipment>> UserEquipments;
    SharedList<Shared<UserAbility>> UserAbilities;
    SharedList<Shared<UserRune>> UserRunes;
    SharedList<Shared<UserItem>> UserItems;
    RECORD(User, UserParty, UserVeyras, UserEquipments, UserAbilities, UserRunes, UserItems)

    void Complete() { CreateLists(UserVeyras, UserEquipments, UserAbilities, UserItems); }
    bool IsUsable() const { return AllPresent(User, UserParty); }
};

/// The account alone. No endpoint uses it: `CheckTakeOverDataResponse` has the same shape.
struct GetUserDataResponse : ApiModel {
    Shared<Models::User> User;
    RECORD(User)
};

/// Sent to /user/get_user_profile.
struct GetUserProfileRequest : ApiModel {
    int UserId = 0;
    RECORD(UserId)
};

/// The reply of /user/get_user_profile.
struct GetUserProfileResponse : ApiModel {
    Shared<Models::UserProfile> UserProfile;
    RECORD(UserProfile)
};

/// Sent to /user/recover_action_point.
struct RecoverActionPointRequest : ApiModel {
    int IsUseAd = 0;
    std::optional<int> IsSkipAd;
    RECORD(IsUseAd, IsSkipAd)
};

/// Sent to /user/set_birth_date.
struct SetBirthDateRequest : ApiModel {
    int BirthYear = 0;
    int BirthMonth = 0;
    int BirthDay = 0;
    RECORD(BirthYear, BirthMonth, BirthDay)
};

/// The reply of /user/set_birth_date.
struct SetBirthDateResponse : ApiModel {
    Shared<Models::User> User;
    int AgePurchaseLimit = 0;
    RECORD(User, AgePurchaseLimit)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /user/set_trigger_tutorial.
struct SetTriggerTutorialRequest : ApiModel {
    int TriggerTutorialId = 0;
    RECORD(TriggerTutorialId)
};

/// The reply of /ability/reinforce_ability.
struct ReinforceAbilityResponse : ApiModel {
    Shared<Models::UserAbility> UserAbility;
    Shared<Models::User> User;
    RECORD(UserAbility, User)

    bool IsUsable() const { return AllPresent(User, UserAbility); }
};

} // namespace Quor::Server::Models
