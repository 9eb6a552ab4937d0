/*
 * Turns typed calls into posts to fixed server paths: the template argument fixes the record that
 * the reply is read into, and the request becomes the JSON body. Apart from the master data, which
 * is downloaded through `PostBinaryRequest`, the functions hand over to `Api::Post`. Five requests
 * first have their id list made non-null by `SendAsArray`. Nothing is kept here: session, key and
 * base address are statics of `Api`, so these calls share its main-thread rule and its way of
 * returning failures as results.
 */
#include "network/api_post.h"
#include "network/endpoints/ability.h"
#include "network/endpoints/account.h"
#include "network/endpoints/achievement.h"
#include "network/endpoints/app.h"
#include "network/endpoints/battle.h"
#include "network/endpoints/character.h"
#include "network/endpoints/comic.h"
#include "network/endpoints/equipment.h"
#include "network/endpoints/event.h"
#include "network/endpoints/expedition.h"
#include "network/endpoints/gacha.h"
#include "network/endpoints/home.h"
#include "network/endpoints/item.h"
#include "network/endpoints/mail.h"
#include "network/endpoints/quest.h"
#include "network/endpoints/rune.h"
#include "network/endpoints/season.h"
#include "network/endpoints/shop.h"
#include "network/endpoints/user.h"

namespace Quor::Server {

using Kestrel::Network::Api;

namespace {

/// A list that nothing was added to is null, and the server wants `[]`.
void SendAsArray(SharedList<int>& ids) {
    // Only the member of this request is replaced, so a list that the caller still shares is left
    // as it was.
    ids = ids.Copy();
}

} // namespace

// The path starts with "/" because `BuildRequest` joins it to `BaseUri` without a separator: a
// base ending in "/api" gives "/api/ability/reinforce_ability".
ApiTask<Models::ReinforceAbilityResponse> Ability::AbilityReinforceAbilityPost() {
    return Api::Post<Models::ReinforceAbilityResponse>("/ability/reinforce_ability");
}

// The request is taken by value and moved on, as the coroutine behind `Post` can outlive the
// caller's own copy.
ApiTask<Models::CheckTakeOverDataResponse>
Account::AccountCheckTakeOverDataPost(Models::CheckTakeOverDataRequest request) {
    return Api::Post<Models::CheckTakeOverDataResponse>("/account/check_take_over_data", std::move(request));
}

// Connecting, disconnecting and the listing below share one reply type, so a new member there has
// to suit all three.
ApiTask<Models::ConnectExtAccountResponse>
Account::AccountConnectExtAccountPost(Models::ConnectExtAccountRequest request) {
    return Api::Post<Models::ConnectExtAccountResponse>("/account/connect_ext_account", std::move(request));
}

// `ApiTask<>` defaults to `ApiModel`, which must match the type given to `Post` here.
ApiTask<> Account::AccountDeleteAccountPost(Models::DeleteAccountRequest request) {
    return Api::Post<Models::ApiModel>("/account/delete_account", std::move(request));
}

ApiTask<Models::ConnectExtAccountResponse>
Account::AccountDisconnectExtAccountPost(Models::DisconnectExtAccountRequest request) {
    return Api::Post<Models::ConnectExtAccountResponse>("/account/disconnect_ext_account", std::move(request));
}

// Without a body argument `Post` passes a null writer, and the body starts as an empty string.
ApiTask<Models::GetAccountDeleteCodeResponse> Account::AccountGetAccountDeleteCodePost() {
    return Api::Post<Models::GetAccountDeleteCodeResponse>("/account/get_account_delete_code");
}

ApiTask<Models::ConnectExtAccountResponse> Account::AccountGetConnectExtAccountListPost() {
    return Api::Post<Models::ConnectExtAccountResponse>("/account/get_connect_ext_account_list");
}

ApiTask<Models::GetTakeOverCodeResponse> Account::AccountGetTakeOverCodePost() {
    return Api::Post<Models::GetTakeOverCodeResponse>("/account/get_take_over_code");
}

// If this is sent with a session that changes before the reply arrives, the reply is dropped, so
// its data cannot reach the next session.
ApiTask<Models::LoginResponse> Account::AccountLoginPost(Models::LoginRequest request) {
    return Api::Post<Models::LoginResponse>("/account/login", std::move(request));
}

ApiTask<> Account::AccountSetTakeOverPasswordPost(Models::SetTakeOverPasswordRequest request) {
    return Api::Post<Models::ApiModel>("/account/set_take_over_password", std::move(request));
}

ApiTask<Models::SignUpResponse> Account::AccountSignUpPost(Models::SignUpRequest request) {
    return Api::Post<Models::SignUpResponse>("/account/sign_up", std::move(request));
}

// Reads the same record as a sign-up, so a caller can go on from either in the same way.
ApiTask<Models::SignUpResponse> Account::AccountTakeOverDataPost(Models::TakeOverDataRequest request) {
    return Api::Post<Models::SignUpResponse>("/account/take_over_data", std::move(request));
}

ApiTask<Models::GetChapterAchievementsResponse> Achievement::AchievementGetChapterAchievementsPost() {
    return Api::Post<Models::GetChapterAchievementsResponse>("/achievement/get_chapter_achievements");
}

ApiTask<Models::GetUserAchievementsResponse> Achievement::AchievementGetUserAchievementsPost() {
    return Api::Post<Models::GetUserAchievementsResponse>("/achievement/get_user_achievements");
}

ApiTask<Models::ReceiveAchievementRewardsResponse>
Achievement::AchievementReceiveAchievementRewardsPost(Models::ReceiveAchievementRewardsRequest request) {
    // Must come before the move below, which gives `request` away. A claim with no ids then goes
    // out as `[]` and not as null.
    SendAsArray(request.AchievementIds);
    return Api::Post<Models::ReceiveAchievementRewardsResponse>("/achievement/receive_achievement_rewards",
                                                                std::move(request));
}

ApiTask<Models::ReceiveChapterBonusResponse>
Achievement::AchievementReceiveChapterBonusPost(Models::ReceiveChapterBonusRequest request) {
    SendAsArray(request.AchievementIds);
    return Api::Post<Models::ReceiveChapterBonusResponse>("/achievement/receive_chapter_bonus", std::move(request));
}

ApiTask<Models::GetMaintenanceTextResponse> App::AppGetMaintenanceTextPost(Models::GetMaintenanceTextRequest request) {
    return Api::Post<Models::GetMaintenanceTextResponse>("/app/get_maintenance_text", std::move(request));
}

// Goes through the download route, with up to 3600 seconds and 64 MiB instead of the limits for
// JSON replies. With an empty `savePath` nothing is written, and the bytes come back in the result
// alone.
ApiTask<std::string> App::AppGetMasterDataPost(std::string savePath, std::shared_ptr<Http::Progress> progress) {
    // `progress` is a shared pointer that the request keeps, so a caller that wants to read it
    // meanwhile has to hold a copy.
    return Api::PostBinaryRequest("/app/get_master_data", std::move(savePath), std::move(progress));
}

// When this is sent without a session and the server has moved, `FollowMove` sets `BaseUri` from
// the final address: "/app/get_server_info" is cut off its end and the rest is kept.
ApiTask<Models::GetServerInfoResponse> App::AppGetServerInfoPost(Models::GetServerInfoRequest request) {
    return Api::Post<Models::GetServerInfoResponse>("/app/get_server_info", std::move(request));
}

ApiTask<> App::AppGetServerTimePost() {
    return Api::Post<Models::ApiModel>("/app/get_server_time");
}

ApiTask<Models::GetShopMaintenanceStateResponse>
App::AppGetShopMaintenanceStatePost(Models::GetShopMaintenanceStateRequest request) {
    return Api::Post<Models::GetShopMaintenanceStateResponse>("/app/get_shop_maintenance_state", std::move(request));
}

// This function does not store `SessionId` or `TemporaryCommonKey` itself; later requests use
// whatever `Api` holds when they are built.
ApiTask<Models::MakeSessionResponse> App::AppMakeSessionPost(Models::MakeSessionRequest request) {
    return Api::Post<Models::MakeSessionResponse>("/app/make_session", std::move(request));
}

// Posts once and leaves any repeat to the caller. `IsRepeatable` in battle.h tells that repeating
// is allowed for this path.
ApiTask<Models::CancelBattleResponse> Battle::BattleCancelBattlePost(Models::CancelBattleRequest request) {
    return Api::Post<Models::CancelBattleResponse>("/battle/cancel_battle", std::move(request));
}

// As with cancelling, a repeat after a lost answer gives the same outcome and pays once.
ApiTask<Models::FinishBattleResponse> Battle::BattleFinishBattlePost(Models::FinishBattleRequest request) {
    return Api::Post<Models::FinishBattleResponse>("/battle/finish_battle", std::move(request));
}

// A timeout does not tell whether the server carried out the purchase, so an error here is no
// proof that nothing was bought.
ApiTask<Models::ReceiveNpcItemResponse> Battle::BattlePurchaseNpcItemPost(Models::PurchaseNpcItemRequest request) {
    return Api::Post<Models::ReceiveNpcItemResponse>("/battle/purchase_npc_item", std::move(request));
}

ApiTask<Models::RebirthBattleResponse> Battle::BattleRebirthBattlePost(Models::RebirthBattleRequest request) {
    return Api::Post<Models::RebirthBattleResponse>("/battle/rebirth_battle", std::move(request));
}

// Shares `ReceiveNpcItemResponse` with the purchase above; only the request and the path tell them
// apart.
ApiTask<Models::ReceiveNpcItemResponse> Battle::BattleReceiveNpcItemPost(Models::ReceiveNpcItemRequest request) {
    return Api::Post<Models::ReceiveNpcItemResponse>("/battle/receive_npc_item", std::move(request));
}

// With `TimeoutSeconds` at 0 the server has 10 seconds to answer, and the same limit holds for an
// idle connection.
ApiTask<Models::StartBattleResponse> Battle::BattleStartBattlePost(Models::StartBattleRequest request) {
    return Api::Post<Models::StartBattleResponse>("/battle/start_battle", std::move(request));
}

ApiTask<Models::GetUserPartyResponse> Character::CharacterGetUserPartyPost() {
    return Api::Post<Models::GetUserPartyResponse>("/character/get_user_party");
}

// A null entry in place of a record in a list of the reply fails the whole call, so callers need
// no check per item.
ApiTask<Models::GetUserVeyraListResponse> Character::CharacterGetUserVeyraListPost() {
    return Api::Post<Models::GetUserVeyraListResponse>("/character/get_user_veyra_list");
}

ApiTask<Models::PurchaseCostumeResponse>
Character::CharacterPurchaseCostumePost(Models::PurchaseCostumeRequest request) {
    return Api::Post<Models::PurchaseCostumeResponse>("/character/purchase_costume", std::move(request));
}

ApiTask<Models::PurchaseVeyraResponse> Character::CharacterPurchaseVeyraPost(Models::PurchaseVeyraRequest request) {
    return Api::Post<Models::PurchaseVeyraResponse>("/character/purchase_veyra", std::move(request));
}

ApiTask<Models::ReinforceVeyraResponse> Character::CharacterReinforceVeyraPost(Models::ReinforceVeyraRequest request) {
    return Api::Post<Models::ReinforceVeyraResponse>("/character/reinforce_veyra", std::move(request));
}

ApiTask<Models::SetEquipmentResponse> Character::CharacterSetEquipmentPost(Models::SetEquipmentRequest request) {
    return Api::Post<Models::SetEquipmentResponse>("/character/set_equipment", std::move(request));
}

ApiTask<Models::SetEquipmentResponse>
Character::CharacterSetMultiEquipmentPost(Models::SetMultiEquipmentRequest request) {
    // With no pieces chosen the list can be null, and this makes it `[]`: an empty selection is
    // sent as one, not as a missing value.
    SendAsArray(request.UserEquipmentIds);
    return Api::Post<Models::SetEquipmentResponse>("/character/set_multi_equipment", std::move(request));
}

// Answers with `ApiModel`, so a caller that wants the server's party has to ask
// `CharacterGetUserPartyPost`.
ApiTask<> Character::CharacterSetUserPartyPost(Models::SetUserPartyRequest request) {
    return Api::Post<Models::ApiModel>("/character/set_user_party", std::move(request));
}

ApiTask<Models::GetComicListResponse> Comic::ComicGetComicListPost() {
    return Api::Post<Models::GetComicListResponse>("/comic/get_comic_list");
}

ApiTask<Models::ViewComicResponse> Comic::ComicViewComicPost(Models::ViewComicRequest request) {
    return Api::Post<Models::ViewComicResponse>("/comic/view_comic", std::move(request));
}

// Posts to the same path as `ShopGetDailyPackListPost` in `Shop` and reads the same type, so
// change both together.
ApiTask<Models::GetDailyPackListResponse> DailyPack::ShopGetDailyPackListPost() {
    return Api::Post<Models::GetDailyPackListResponse>("/shop/get_daily_pack_list");
}

ApiTask<Models::ComposeEquipmentResponse>
Equipment::EquipmentComposeEquipmentPost(Models::ComposeEquipmentRequest request) {
    return Api::Post<Models::ComposeEquipmentResponse>("/equipment/compose_equipment", std::move(request));
}

ApiTask<Models::DecomposeEquipmentResponse>
Equipment::EquipmentDecomposeEquipmentPost(Models::DecomposeEquipmentRequest request) {
    // An empty selection is not refused here: the server gets `[]` and decides.
    SendAsArray(request.UserEquipmentIds);
    return Api::Post<Models::DecomposeEquipmentResponse>("/equipment/decompose_equipment", std::move(request));
}

ApiTask<Models::ReinforceEquipmentResponse>
Equipment::EquipmentReinforceEquipmentPost(Models::ReinforceEquipmentRequest request) {
    return Api::Post<Models::ReinforceEquipmentResponse>("/equipment/reinforce_equipment", std::move(request));
}

ApiTask<Models::GetEventListResponse> Event::EventGetEventListPost() {
    return Api::Post<Models::GetEventListResponse>("/event/get_event_list");
}

ApiTask<Models::RecoverEventChallengeCountResponse>
Event::EventRecoverEventChallengeCountPost(Models::RecoverEventChallengeCountRequest request) {
    return Api::Post<Models::RecoverEventChallengeCountResponse>("/event/recover_event_challenge_count",
                                                                 std::move(request));
}

// Cancelling reads the record that finishing reads, whereas ordinary battles have a separate
// `CancelBattleResponse`. One handler can therefore take both outcomes of an expedition battle.
ApiTask<Models::FinishExpeditionBattleResponse>
Expedition::ExpeditionCancelExpeditionBattlePost(Models::CancelExpeditionBattleRequest request) {
    return Api::Post<Models::FinishExpeditionBattleResponse>("/expedition/cancel_expedition_battle",
                                                             std::move(request));
}

ApiTask<Models::FinishExpeditionBattleResponse>
Expedition::ExpeditionFinishExpeditionBattlePost(Models::FinishExpeditionBattleRequest request) {
    return Api::Post<Models::FinishExpeditionBattleResponse>("/expedition/finish_expedition_battle",
                                                             std::move(request));
}

ApiTask<Models::StartExpeditionBattleResponse>
Expedition::ExpeditionStartExpeditionBattlePost(Models::StartExpeditionBattleRequest request) {
    return Api::Post<Models::StartExpeditionBattleResponse>("/expedition/start_expedition_battle", std::move(request));
}

// If the reply is lost, the error alone does not tell whether the draw took place.
ApiTask<Models::PlayGachaResponse> Gacha::GachaPlayGachaPost(Models::PlayGachaRequest request) {
    return Api::Post<Models::PlayGachaResponse>("/gacha/play_gacha", std::move(request));
}

ApiTask<Models::UnlockNextBoxGachaResponse>
Gacha::GachaUnlockNextBoxGachaPost(Models::UnlockNextBoxGachaRequest request) {
    return Api::Post<Models::UnlockNextBoxGachaResponse>("/gacha/unlock_next_box_gacha", std::move(request));
}

ApiTask<Models::GetCampaignListResponse> Home::HomeGetCampaignListPost() {
    return Api::Post<Models::GetCampaignListResponse>("/home/get_campaign_list");
}

ApiTask<Models::GetHomeInfoResponse> Home::HomeGetHomeInfoPost() {
    return Api::Post<Models::GetHomeInfoResponse>("/home/get_home_info");
}

ApiTask<Models::GetScenarioListResponse> Home::HomeGetScenarioListPost() {
    return Api::Post<Models::GetScenarioListResponse>("/home/get_scenario_list");
}

// Takes no request, although it reads the same type as the time bonus, which needs one.
ApiTask<Models::ReceiveTimeBonusResponse> Home::HomeReceiveLoginBonusPost() {
    return Api::Post<Models::ReceiveTimeBonusResponse>("/home/receive_login_bonus");
}

ApiTask<Models::ReceiveTimeBonusResponse> Home::HomeReceiveTimeBonusPost(Models::ReceiveTimeBonusRequest request) {
    return Api::Post<Models::ReceiveTimeBonusResponse>("/home/receive_time_bonus", std::move(request));
}

ApiTask<> Item::ItemCheckAdSkipPassLimitPost() {
    return Api::Post<Models::ApiModel>("/item/check_ad_skip_pass_limit");
}

ApiTask<Models::ComposeAttributeResponse> Item::ItemComposeAttributePost(Models::ComposeAttributeRequest request) {
    return Api::Post<Models::ComposeAttributeResponse>("/item/compose_attribute", std::move(request));
}

// Reads `ReceiveTimeBonusResponse`, as the two bonus calls do, so a change to that type reaches
// item composing too.
ApiTask<Models::ReceiveTimeBonusResponse> Item::ItemComposeItemPost(Models::ComposeItemRequest request) {
    return Api::Post<Models::ReceiveTimeBonusResponse>("/item/compose_item", std::move(request));
}

ApiTask<Models::ConfirmMailResponse> Mail::MailConfirmMailPost(Models::ConfirmMailRequest request) {
    // An empty choice of mail goes out as `[]`; without this line the member could be null in the
    // JSON.
    SendAsArray(request.UserDeliveryItemIds);
    return Api::Post<Models::ConfirmMailResponse>("/mail/confirm_mail", std::move(request));
}

// Unlike the chapter and comic lists, the mail list takes a request, so the caller shapes what is
// asked for.
ApiTask<Models::GetMailListResponse> Mail::MailGetMailListPost(Models::GetMailListRequest request) {
    return Api::Post<Models::GetMailListResponse>("/mail/get_mail_list", std::move(request));
}

ApiTask<Models::GetChapterListResponse> Quest::QuestGetChapterListPost() {
    return Api::Post<Models::GetChapterListResponse>("/quest/get_chapter_list");
}

// Forging and applying are two posts, so either can fail without the other.
ApiTask<Models::ApplyForgedRuneResponse> Rune::RuneApplyForgedRunePost(Models::ApplyForgedRuneRequest request) {
    return Api::Post<Models::ApplyForgedRuneResponse>("/rune/apply_forged_rune", std::move(request));
}

ApiTask<Models::ForgeRuneResponse> Rune::RuneForgeRunePost(Models::ForgeRuneRequest request) {
    return Api::Post<Models::ForgeRuneResponse>("/rune/forge_rune", std::move(request));
}

ApiTask<Models::GetRuneListResponse> Rune::RuneGetRuneListPost() {
    return Api::Post<Models::GetRuneListResponse>("/rune/get_rune_list");
}

ApiTask<Models::GetUserSeasonInfoResponse> Season::SeasonGetUserSeasonInfoPost() {
    return Api::Post<Models::GetUserSeasonInfoResponse>("/season/get_user_season_info");
}

ApiTask<Models::PurchaseBattlePassResponse>
Season::SeasonPurchaseBattlePassPost(Models::PurchaseBattlePassRequest request) {
    return Api::Post<Models::PurchaseBattlePassResponse>("/season/purchase_battle_pass", std::move(request));
}

ApiTask<Models::ReceiveSeasonBonusResponse>
Season::SeasonReceiveSeasonBonusPost(Models::ReceiveSeasonBonusRequest request) {
    return Api::Post<Models::ReceiveSeasonBonusResponse>("/season/receive_season_bonus", std::move(request));
}

// Takes no argument, so the caller cannot choose which step is unlocked.
ApiTask<Models::UnlockSeasonStepResponse> Season::SeasonUnlockSeasonStepPost() {
    return Api::Post<Models::UnlockSeasonStepResponse>("/season/unlock_season_step");
}

ApiTask<Models::GetAvailablePurchaseResponse> Shop::ShopGetAvailablePurchasePost() {
    return Api::Post<Models::GetAvailablePurchaseResponse>("/shop/get_available_purchase");
}

// The twin of `DailyPack::ShopGetDailyPackListPost`; both return the same task type, so callers
// can use either.
ApiTask<Models::GetDailyPackListResponse> Shop::ShopGetDailyPackListPost() {
    return Api::Post<Models::GetDailyPackListResponse>("/shop/get_daily_pack_list");
}

ApiTask<Models::GetEarnGoldInfoResponse> Shop::ShopGetEarnGoldInfoPost(Models::GetEarnGoldInfoRequest request) {
    return Api::Post<Models::GetEarnGoldInfoResponse>("/shop/get_earn_gold_info", std::move(request));
}

ApiTask<Models::GetShopListResponse> Shop::ShopGetShopListPost() {
    return Api::Post<Models::GetShopListResponse>("/shop/get_shop_list");
}

ApiTask<Models::IapRestoreResponse> Shop::ShopIapRestorePost(Models::IapRestoreRequest request) {
    return Api::Post<Models::IapRestoreResponse>("/shop/iap_restore", std::move(request));
}

ApiTask<Models::PresentItemResponse> Shop::ShopPresentItemPost(Models::PresentItemRequest request) {
    return Api::Post<Models::PresentItemResponse>("/shop/present_item", std::move(request));
}

ApiTask<Models::PurchaseDailyPackResponse> Shop::ShopPurchaseDailyPackPost(Models::PurchaseDailyPackRequest request) {
    return Api::Post<Models::PurchaseDailyPackResponse>("/shop/purchase_daily_pack", std::move(request));
}

// After an error, ask the server for the current state before buying again, since the purchase may
// have gone through.
ApiTask<Models::PurchaseItemResponse> Shop::ShopPurchaseItemPost(Models::PurchaseItemRequest request) {
    return Api::Post<Models::PurchaseItemResponse>("/shop/purchase_item", std::move(request));
}

// Holds all of the player's gear, which has no upper limit, so this is the reply that
// `LargestReply` must fit: 16 << 20 is 16,777,216 bytes.
ApiTask<Models::GetStartupDataResponse> User::UserGetStartupDataPost() {
    return Api::Post<Models::GetStartupDataResponse>("/user/get_startup_data");
}

// Three calls of `User` read `CheckTakeOverDataResponse`, as the take-over check does, so its
// members have to suit all four.
ApiTask<Models::CheckTakeOverDataResponse> User::UserGetUserDataPost() {
    return Api::Post<Models::CheckTakeOverDataResponse>("/user/get_user_data");
}

ApiTask<Models::GetUserProfileResponse> User::UserGetUserProfilePost(Models::GetUserProfileRequest request) {
    return Api::Post<Models::GetUserProfileResponse>("/user/get_user_profile", std::move(request));
}

// Returns the same type as `UserGetUserDataPost`, so one handler can take the player data from
// either call.
ApiTask<Models::CheckTakeOverDataResponse> User::UserRecoverActionPointPost(Models::RecoverActionPointRequest request) {
    return Api::Post<Models::CheckTakeOverDataResponse>("/user/recover_action_point", std::move(request));
}

ApiTask<Models::SetBirthDateResponse> User::UserSetBirthDatePost(Models::SetBirthDateRequest request) {
    return Api::Post<Models::SetBirthDateResponse>("/user/set_birth_date", std::move(request));
}

// Answers only with `ApiModel`, whereas `UserSetUserTutorialPost` reads the player data type.
ApiTask<> User::UserSetTriggerTutorialPost(Models::SetTriggerTutorialRequest request) {
    return Api::Post<Models::ApiModel>("/user/set_trigger_tutorial", std::move(request));
}

ApiTask<Models::CheckTakeOverDataResponse> User::UserSetUserTutorialPost() {
    return Api::Post<Models::CheckTakeOverDataResponse>("/user/set_user_tutorial");
}

} // namespace Quor::Server
