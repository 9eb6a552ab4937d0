#pragma once

#include "protocol/models/api_model.h"
#include "protocol/models/character.h"
#include "protocol/models/inventory.h"
#include "protocol/models/user.h"

namespace Quor::Server::Models {

/// The server's plan for one stage of a battle.
struct StageWave : ApiModel {
    int StageNumber = 0; ///< From 1.
    SharedList<int> WaveIds;
    SharedList<int> WaveRouletteIds; ///< Outcomes of the ordinary spin, then the advertisement spin.
    int NpcFlag = 0;                 ///< 1: appears even if the player was hurt.
    SharedList<int> StageRouletteIds;
    int StageEnemyCount = 0;
    RECORD(StageNumber, WaveIds, WaveRouletteIds, NpcFlag, StageRouletteIds, StageEnemyCount)
};

/// Loot to be dealt among the enemies of one stage.
struct StageDropItem : ApiModel {
    int StageNumber = 0;
    int ItemId = 0;
    int ItemCount = 0;
    RECORD(StageNumber, ItemId, ItemCount)
};

/// The client's report of how a battle went.
struct BattleLog : ApiModel {
    int Hp = 0;
    int DefeatEnemyCount = 0;
    int AliveEnemyCount = 0; ///< Without those that came of another enemy.
    int ClearTime = 0;       ///< Milliseconds.
    int EnemyHitCount = 0;
    int IsKillHiddenBoss = 0;
    RECORD(Hp, DefeatEnemyCount, AliveEnemyCount, ClearTime, EnemyHitCount, IsKillHiddenBoss)
};

/// Sent to /battle/start_battle.
struct StartBattleRequest : ApiModel {
    int ChapterId = 0;
    Shared<Models::UserParty> UserParty;
    RECORD(ChapterId, UserParty)
};

/// The reply of /battle/start_battle.
struct StartBattleResponse : ApiModel {
    NullableText TransactionId;
    Shared<Models::User> User;
    SharedList<Shared<StageWave>> StageWaves;
    SharedList<Shared<StageDropItem>> StageDropItems;
    RECORD(TransactionId, User, StageWaves, StageDropItems)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /battle/finish_battle.
struct FinishBattleRequest : ApiModel {
    NullableText TransactionId;
    int StageNumber = 0;
    Shared<Models::BattleLog> BattleLog;
    RECORD(TransactionId, StageNumber, BattleLog)
};

/// Sent to /battle/cancel_battle.
struct CancelBattleRequest : ApiModel {
    NullableText TransactionId;
    int StageNumber = 0;
    Shared<Models::BattleLog> BattleLog;
    RECORD(TransactionId, StageNumber, BattleLog)
};

/// The reply of /battle/finish_battle.
struct FinishBattleResponse : ApiModel {
    int BattleState = 0;
    float StageClearRate = 0;
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    SharedList<Shared<ItemObject>> ReceiveItems;
    int IsOverStackLimit = 0;
    SharedList<Shared<ItemObject>> ReceiveClearRankRewardItems;
    int ClearRank = 0;
    RECORD(BattleState, StageClearRate, User, UserItems, UserEquipments, ReceiveItems, IsOverStackLimit,
           ReceiveClearRankRewardItems, ClearRank)

    bool IsUsable() const { return AllPresent(User); }
};

/// The reply of /battle/cancel_battle.
struct CancelBattleResponse : ApiModel {
    int BattleState = 0;
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    SharedList<Shared<ItemObject>> ReceiveItems;
    int IsOverStackLimit = 0;
    RECORD(BattleState, User, UserItems, UserEquipments, ReceiveItems, IsOverStackLimit)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /battle/rebirth_battle.
struct RebirthBattleRequest : ApiModel {
    NullableText TransactionId;
    int CostType = 0;
    std::optional<int> IsSkipAd;
    RECORD(TransactionId, CostType, IsSkipAd)
};

/// The reply of /battle/rebirth_battle.
struct RebirthBattleResponse : ApiModel {
    int ResurrectionTimes = 0;
    Shared<Models::User> User;
    RECORD(ResurrectionTimes, User)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /battle/receive_npc_item.
struct ReceiveNpcItemRequest : ApiModel {
    NullableText TransactionId;
    int StageNumber = 0;
    int WaveRouletteType = 0; ///< The number of spins made.
    int StageRouletteType = 0;
    RECORD(TransactionId, StageNumber, WaveRouletteType, StageRouletteType)
};

/// Sent to /battle/purchase_npc_item.
struct PurchaseNpcItemRequest : ApiModel {
    NullableText TransactionId;
    int StageNumber = 0;
    int ShopPackId = 0;
    RECORD(TransactionId, StageNumber, ShopPackId)
};

/// The reply of /battle/receive_npc_item and /battle/purchase_npc_item.
struct ReceiveNpcItemResponse : ApiModel {
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    int IsOverStackLimit = 0;
    RECORD(User, UserItems, UserEquipments, IsOverStackLimit)

    bool IsUsable() const { return AllPresent(User); }
};

/// No endpoint uses it: a merchant purchase is answered with `ReceiveNpcItemResponse`.
struct PurchaseNpcItemResponse : ApiModel {
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    int IsOverStackLimit = 0;
    RECORD(User, UserItems, UserEquipments, IsOverStackLimit)
};

} // namespace Quor::Server::Models
