#pragma once

#include "protocol/models/api_model.h"
#include "protocol/models/battle.h"
#include "protocol/models/character.h"
#include "protocol/models/inventory.h"
#include "protocol/models/user.h"

namespace Quor::Server::Models {

/// How far the player has come in the expedition.
struct UserExpedition : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    int ExpeditionFloor = 0;
    int IsClear = 0;
    std::int64_t ChallengeCount = 0;
    std::int64_t TotalChallengeCount = 0;
    std::optional<DateTime> ActionPointRecoveredAt;
    RECORD(Id, UserId, ExpeditionFloor, IsClear, ChallengeCount, TotalChallengeCount, ActionPointRecoveredAt)
};

/// Sent to /expedition/start_expedition_battle.
struct StartExpeditionBattleRequest : ApiModel {
    int ChapterId = 0;
    Shared<Models::UserParty> UserParty;
    RECORD(ChapterId, UserParty)
};

/// The reply of /expedition/start_expedition_battle.
struct StartExpeditionBattleResponse : ApiModel {
    NullableText TransactionId;
    Shared<Models::UserExpedition> UserExpedition;
    SharedList<Shared<StageWave>> StageWaves;
    SharedList<Shared<StageDropItem>> StageDropItems;
    RECORD(TransactionId, UserExpedition, StageWaves, StageDropItems)
};

/// Sent to /expedition/finish_expedition_battle.
struct FinishExpeditionBattleRequest : ApiModel {
    NullableText TransactionId;
    int StageNumber = 0;
    Shared<Models::BattleLog> BattleLog;
    RECORD(TransactionId, StageNumber, BattleLog)
};

/// Sent to /expedition/cancel_expedition_battle.
struct CancelExpeditionBattleRequest : ApiModel {
    NullableText TransactionId;
    int StageNumber = 0;
    Shared<Models::BattleLog> BattleLog;
    RECORD(TransactionId, StageNumber, BattleLog)
};

/// The reply of /expedition/finish_expedition_battle and /expedition/cancel_expedition_battle.
struct FinishExpeditionBattleResponse : ApiModel {
    int BattleState = 0;
    Shared<Models::UserExpedition> UserExpedition;
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    SharedList<Shared<ItemObject>> ReceiveItems;
    int IsOverStackLimit = 0;
    RECORD(BattleState, UserExpedition, User, UserItems, UserEquipments, ReceiveItems, IsOverStackLimit)

    bool IsUsable() const { return AllPresent(User); }
};

} // namespace Quor::Server::Models
