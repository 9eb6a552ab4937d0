/*
 * Calls endpoint functions one after another and checks the path and body each sends and one
 * number decoded from its reply. A row of the table joins the expected request, a scripted reply
 * and a function that makes the call. The loop queues the reply first, runs the call to its end
 * through Finish, and then looks at the newest request the server has logged. Because a call
 * follows its reply down to a single member, a field read under a wrong name breaks its own row
 * and no other.
 */
#include "network/endpoints/achievement.h"
#include "network/endpoints/app.h"
#include "network/endpoints/character.h"
#include "network/endpoints/expedition.h"
#include "network/endpoints/quest.h"
#include "network/endpoints/rune.h"
#include "network/endpoints/user.h"
#include "tests/network/api_fixture.h"

#include <gmock/gmock.h>

#include <functional>

namespace Quor::Testing {
namespace {

using namespace Server;
using EndpointTest = ApiFixture;

TEST_F(EndpointTest, ThoseThatNoScreenCallsSendTheirRequestsAndReadTheirReplies) {
    // Each reply puts 7 in one field, the one its call returns. Other numbers sent or received
    // differ from 7, so a neighbouring field can't pass for it.
    constexpr int Answered = 7;
    const auto log = Share(Models::BattleLog{.ClearTime = 5000});
    // Finishing and cancelling an expedition battle send the same body. Members of the log that
    // were never set go out as 0, so just the clear time of 5000 stands out.
    const std::string ending =
        R"({"transaction_id":"t","stage_number":3,"battle_log":{"hp":0,"defeat_enemy_count":0,)"
        R"("alive_enemy_count":0,"clear_time":5000,"enemy_hit_count":0,"is_kill_hidden_boss":0}})";
    const struct {
        const char* Path;
        // An empty text means that the call sends no body at all. A parameter left unset is still
        // written, as null: setting only PlatformId to 2 gives {"platform_id":2,"user_id":null}.
        std::string Body;
        const char* Reply;
        // The endpoints return different reply types, so each function reduces its reply to one
        // integer and the rows can share a type.
        std::function<std::int64_t()> Call;
    } cases[] = {
        {"/achievement/get_chapter_achievements", "", R"({"user_achievements":[{"achievement_id":7}]})",
         [&] {
             return Finish(Achievement::AchievementGetChapterAchievementsPost())
                 .Data->UserAchievements[0]
                 ->AchievementId;
         }},
        {"/achievement/receive_chapter_bonus", R"({"achievement_ids":[1,2]})",
         R"({"user":{},"receive_items":[{"item_count":7}]})",
         [&] {
             return Finish(Achievement::AchievementReceiveChapterBonusPost({.AchievementIds = {1, 2}}))
                 .Data->ReceiveItems[0]
                 ->ItemCount;
         }},
        {"/app/get_shop_maintenance_state", R"({"platform_id":2,"user_id":null})", R"({"maintenance_state":7})",
         [&] { return Finish(App::AppGetShopMaintenanceStatePost({.PlatformId = 2})).Data->MaintenanceState; }},
        {"/character/get_user_party", "", R"({"user_party":{"user_veyra_id_2":7}})",
         [&] { return Finish(Character::CharacterGetUserPartyPost()).Data->UserParty->UserVeyraId2; }},
        {"/character/purchase_costume", R"({"veyra_id":4})", R"({"user_veyra":{"character_id":7}})",
         [&] { return Finish(Character::CharacterPurchaseCostumePost({.VeyraId = 4})).Data->UserVeyra->CharacterId; }},
        {"/expedition/start_expedition_battle", R"({"chapter_id":5,"user_party":null})",
         R"({"transaction_id":"t","user_expedition":{"expedition_floor":7}})",
         [&] {
             return Finish(Expedition::ExpeditionStartExpeditionBattlePost({.ChapterId = 5}))
                 .Data->UserExpedition->ExpeditionFloor;
         }},
        {"/expedition/finish_expedition_battle", ending, R"({"user":{},"battle_state":7})",
         [&] {
             return Finish(Expedition::ExpeditionFinishExpeditionBattlePost(
                               {.TransactionId = "t", .StageNumber = 3, .BattleLog = log}))
                 .Data->BattleState;
         }},
        {"/expedition/cancel_expedition_battle", ending, R"({"user":{},"user_expedition":{"challenge_count":7}})",
         [&] {
             return Finish(Expedition::ExpeditionCancelExpeditionBattlePost(
                               {.TransactionId = "t", .StageNumber = 3, .BattleLog = log}))
                 .Data->UserExpedition->ChallengeCount;
         }},
        {"/quest/get_chapter_list", "", R"({"user_chapters":[{"chapter_id":7}]})",
         [&] { return Finish(Quest::QuestGetChapterListPost()).Data->UserChapters[0]->ChapterId; }},
        {"/rune/get_rune_list", "", R"({"user_runes":[{"tmp_rune_effect_value_5":7}]})",
         [&] { return Finish(Rune::RuneGetRuneListPost()).Data->UserRunes[0]->TmpRuneEffectValue5; }},
        {"/rune/forge_rune", R"({"rune_id":6})", R"({"user":{},"user_rune_effect_stats":[{"max_rare":7}]})",
         [&] { return Finish(Rune::RuneForgeRunePost({.RuneId = 6})).Data->UserRuneEffectStats[0]->MaxRare; }},
        {"/rune/apply_forged_rune", R"({"rune_id":6})", R"({"user_rune":{"forge_count":7}})",
         [&] { return Finish(Rune::RuneApplyForgedRunePost({.RuneId = 6})).Data->UserRune->ForgeCount; }},
        {"/user/get_user_profile", R"({"user_id":8})", R"({"user_profile":{"level":7}})",
         [&] { return Finish(User::UserGetUserProfilePost({.UserId = 8})).Data->UserProfile->Level; }},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.Path);
        // The reply has to be queued before the call, which would otherwise find nothing to read.
        Answer(0, expected.Reply);
        EXPECT_EQ(expected.Call(), Answered);
        // The log of requests grows over all rows, so the last entry belongs to this one.
        const auto request = Remote.Requests().back();
        // The closing space ends the path in the request line. Without it, a longer path with the
        // same beginning would pass too.
        EXPECT_THAT(request.Head, testing::StartsWith("POST /api" + std::string(expected.Path) + " "));
        EXPECT_EQ(request.Body, expected.Body);
    }
}

} // namespace
} // namespace Quor::Testing
