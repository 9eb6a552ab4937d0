#pragma once

namespace Quor::Server::Models {

struct BattleLog;
struct Campaign;
struct ComposeAttributeResponse;
struct ComposeEquipmentResponse;
struct Event;
struct EventQuest;
struct Gacha;
struct GetCampaignListResponse;
struct GetComicListResponse;
struct GetDailyPackListResponse;
struct GetEarnGoldInfoResponse;
struct GetHomeInfoResponse;
struct GetMailListResponse;
struct GetMaintenanceTextResponse;
struct GetScenarioListResponse;
struct GetServerInfoResponse;
struct GetShopListResponse;
struct GetUserAchievementsResponse;
struct ItemObject;
struct MailObject;
struct PlayGachaRequest;
struct PlayGachaResponse;
struct PurchaseDailyPackResponse;
struct PurchaseItemResponse;
struct PurchaseState;
struct ReceiveAchievementRewardsResponse;
struct ReceiveTimeBonusResponse;
struct Season;
struct Shop;
struct ShopPack;
struct StageDropItem;
struct StageWave;
struct User;
struct UserAbility;
struct UserAchievement;
struct UserBoxGachaItem;
struct UserChapter;
struct UserComic;
struct UserEquipment;
struct UserEventChapter;
struct UserEventLoginBonus;
struct UserEventQuest;
struct UserGacha;
struct UserItem;
struct UserParty;
struct UserPurchaseBonusCampaign;
struct UserScenario;
struct UserSeason;
struct UserSeasonReward;
struct UserVeyra;

} // namespace Quor::Server::Models

namespace Quor {
namespace Models = Server::Models;
}
