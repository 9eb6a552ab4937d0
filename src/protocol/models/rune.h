#pragma once

#include "protocol/models/api_model.h"
#include "protocol/models/inventory.h"
#include "protocol/models/user.h"

namespace Quor::Server::Models {

/// The best rarity that a rune has rolled for an effect.
struct UserRuneEffectStat : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    int RuneId = 0;
    int RuneEffectId = 0;
    int MaxRare = 0;
    RECORD(Id, UserId, RuneId, RuneEffectId, MaxRare)
};

/// An owned rune. The `Tmp` effects are a forging that has not been applied yet.
struct UserRune : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    int RuneId = 0;
    std::int64_t ForgeCount = 0;
    int RuneEffectId1 = 0;
    int RuneEffectRare1 = 0;
    int RuneEffectValue1 = 0;
    int RuneEffectId2 = 0;
    int RuneEffectRare2 = 0;
    int RuneEffectValue2 = 0;
    int RuneEffectId3 = 0;
    int RuneEffectRare3 = 0;
    int RuneEffectValue3 = 0;
    int RuneEffectId4 = 0;
    int RuneEffectRare4 = 0;
    int RuneEffectValue4 = 0;
    int RuneEffectId5 = 0;
    int RuneEffectRare5 = 0;
    int RuneEffectValue5 = 0;
    int TmpRuneEffectId1 = 0;
    int TmpRuneEffectRare1 = 0;
    int TmpRuneEffectValue1 = 0;
    int TmpRuneEffectId2 = 0;
    int TmpRuneEffectRare2 = 0;
    int TmpRuneEffectValue2 = 0;
    int TmpRuneEffectId3 = 0;
    int TmpRuneEffectRare3 = 0;
    int TmpRuneEffectValue3 = 0;
    int TmpRuneEffectId4 = 0;
    int TmpRuneEffectRare4 = 0;
    int TmpRuneEffectValue4 = 0;
    int TmpRuneEffectId5 = 0;
    int TmpRuneEffectRare5 = 0;
    int TmpRuneEffectValue5 = 0;
    int State = 0;
    RECORD(Id, UserId, RuneId, ForgeCount, RuneEffectId1, RuneEffectRare1, RuneEffectValue1, RuneEffectId2,
           RuneEffectRare2, RuneEffectValue2, RuneEffectId3, RuneEffectRare3, RuneEffectValue3, RuneEffectId4,
           RuneEffectRare4, RuneEffectValue4, RuneEffectId5, RuneEffectRare5, RuneEffectValue5, TmpRuneEffectId1,
           TmpRuneEffectRare1, TmpRuneEffectValue1, TmpRuneEffectId2, TmpRuneEffectRare2, TmpRuneEffectValue2,
           TmpRuneEffectId3, TmpRuneEffectRare3, TmpRuneEffectValue3, TmpRuneEffectId4, TmpRuneEffectRare4,
           TmpRuneEffectValue4, TmpRuneEffectId5, TmpRuneEffectRare5, TmpRuneEffectValue5, State)
};

/// Sent to /rune/forge_rune.
struct ForgeRuneRequest : ApiModel {
    int RuneId = 0;
    RECORD(RuneId)
};

/// Sent to /rune/apply_forged_rune.
struct ApplyForgedRuneRequest : ApiModel {
    int RuneId = 0;
    RECORD(RuneId)
};

/// The reply of /rune/get_rune_list.
struct GetRuneListResponse : ApiModel {
    SharedList<Shared<UserRune>> UserRunes;
    SharedList<int> UnlockRuneIds;
    SharedList<Shared<UserRuneEffectStat>> UserRuneEffectStats;
    RECORD(UserRunes, UnlockRuneIds, UserRuneEffectStats)
};

/// The reply of /rune/forge_rune.
struct ForgeRuneResponse : ApiModel {
    Shared<Models::UserRune> UserRune;
    SharedList<Shared<UserRuneEffectStat>> UserRuneEffectStats;
    Shared<Models::User> User;
    Shared<Models::UserItem> UserItem;
    RECORD(UserRune, UserRuneEffectStats, User, UserItem)

    bool IsUsable() const { return AllPresent(User); }
};

/// The reply of /rune/apply_forged_rune.
struct ApplyForgedRuneResponse : ApiModel {
    Shared<Models::UserRune> UserRune;
    RECORD(UserRune)
};

} // namespace Quor::Server::Models
