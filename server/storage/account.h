#pragma once

#include "protocol/battle_outcome.h"
#include "protocol/models/achievement.h"
#include "protocol/models/battle.h"
#include "protocol/models/comic.h"
#include "protocol/models/event.h"
#include "protocol/models/gacha.h"
#include "protocol/models/quest.h"
#include "protocol/models/season.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/models/user_data.h"

namespace Quor::LocalServer {

namespace Models = Server::Models;

template <class T>
using Records = SharedList<Shared<T>>;

/// What has been settled in one stage, so that a repeated request pays and charges nothing.
struct StageLedger {
    int WaveSpinsPaid = 0;
    int StageSpinsPaid = 0;
    SharedList<int> PacksBought;
    RECORD(WaveSpinsPaid, StageSpinsPaid, PacksBought)
};

/// The account's latest battle. It stays after its end, to answer a repeated finish.
struct Battle {
    std::string TransactionId;
    int ChapterId = 0;
    Records<Models::StageWave> Stages;
    Records<Models::StageDropItem> Drops;
    SharedList<StageLedger> Ledgers;
    /// Per mille, as the party was and as events ran at the start.
    int DropBonus = 0;
    int RevivalsLeft = 0;
    /// The time of the login in which the latest revival was paid; none once that has been repeated.
    std::optional<DateTime> RevivalLogin;

    int State = static_cast<int>(APIBattleState::Starting);
    int ClearRank = 0;
    Records<Models::ItemObject> Loot;
    Records<Models::ItemObject> RankRewards;
    RECORD(TransactionId, ChapterId, Stages, Drops, Ledgers, DropBonus, RevivalsLeft, RevivalLogin, State, ClearRank,
           Loot, RankRewards)
};

/// A mail that was received, and what it gave.
struct MailReceipt {
    int MailId = 0;
    DateTime ReceivedAt;
    Records<Models::ItemObject> Items;
    RECORD(MailId, ReceivedAt, Items)
};

/// All that the server knows of one player, stored as one JSON document. A member added later reads as its default in
/// older accounts, so a feature needs no migration.
struct Account {
    Shared<Models::User> User = MakeShared<Models::User>();
    Shared<Models::UserParty> Party = MakeShared<Models::UserParty>();
    Records<Models::UserVeyra> Veyras;
    Records<Models::UserEquipment> Equipments;
    Records<Models::UserItem> Items;
    Records<Models::UserAbility> Abilities;
    Records<Models::UserComic> Comics;

    Records<Models::UserChapter> Chapters;
    Records<Models::UserEventQuest> EventQuests;
    Records<Models::UserEventChapter> EventChapters;
    Records<Models::UserEventLoginBonus> EventLoginBonuses;
    Records<Models::UserSeason> Seasons;
    Records<Models::UserSeasonReward> SeasonRewards;
    Records<Models::UserAchievement> Achievements;
    /// Missions or a season have paid unasked, and the next login is to say so.
    bool HasUntoldMissionRewards = false;
    /// What the turn of the month took and gave, of which the next login is to tell.
    Records<Models::ItemObject> ExpiredItems;
    Records<Models::ItemObject> ItemsForExpired;
    Records<MailReceipt> MailReceipts;
    SharedList<int> TriggerTutorialIds;
    Shared<LocalServer::Battle> Battle;

    Records<Models::UserShopPack> ShopPacks;
    Records<Models::UserGacha> Gachas;
    Records<Models::UserBoxGachaItem> BoxGachaItems;
    Records<Models::UserPurchaseBonusCampaign> PurchaseBonuses;
    std::optional<DateTime> BirthDate;

    /// A digest of the "uuid" with which the account's one device logs in.
    std::string DeviceKeyDigest;
    /// Enciphered, since the player may ask to see it again.
    std::string TakeOverPassword;
    /// The start of the latest month in which the account was used, in Unix seconds.
    std::int64_t Round = 0;
    /// The latest local date on which the account was used, counted in days, and the moment of its first use on it.
    std::int64_t Date = 0;
    std::int64_t DayStart = 0;
    /// The id that the latest record was given.
    std::int64_t LastRecordId = 0;

    RECORD(User, Party, Veyras, Equipments, Items, Abilities, Comics, Chapters, EventQuests, EventChapters,
           EventLoginBonuses, Seasons, SeasonRewards, Achievements, HasUntoldMissionRewards, ExpiredItems,
           ItemsForExpired, MailReceipts, TriggerTutorialIds, Battle, ShopPacks, Gachas, BoxGachaItems, PurchaseBonuses,
           BirthDate, DeviceKeyDigest, TakeOverPassword, Round, Date, DayStart, LastRecordId)
};

/// The first record whose `key` has the value, or null.
template <class T, class Key>
Shared<T> FindBy(const Records<T>& records, Key T::* key, std::int64_t value) {
    for (const Shared<T>& record : records.View()) {
        if ((*record).*key == value) {
            return record;
        }
    }
    return nullptr;
}

} // namespace Quor::LocalServer
