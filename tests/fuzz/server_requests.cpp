// Plays a player's requests to the local server in any order, with values that no client would send. Each is answered
// or refused; anything else that is thrown ends the fuzzer.

#include "base/files.h"
#include "base/text.h"
#include "protocol/models/account.h"
#include "protocol/models/battle.h"
#include "server/endpoint.h"
#include "server/json_file.h"

#include <fmt/format.h>
#include <fuzzer/FuzzedDataProvider.h>

namespace {

using namespace Quor;
using namespace Quor::LocalServer;

// Each entry is a path and, after spaces, the names of its body's fields. The literals are joined
// before they are split, so every one but the last has to end with '|', or two requests would
// become one.
const auto Requests = Split(
    "/ability/reinforce_ability|/account/get_take_over_code|/account/set_take_over_password take_over_pass|"
    "/account/check_take_over_data auth_type take_over_id take_over_pass id_token|"
    "/account/connect_ext_account auth_type id_token|/account/disconnect_ext_account auth_type|"
    "/achievement/get_user_achievements|/achievement/receive_achievement_rewards achievement_ids|"
    "/battle/start_battle chapter_id user_party|/battle/finish_battle transaction_id stage_number battle_log|"
    "/battle/cancel_battle transaction_id stage_number battle_log|"
    "/battle/rebirth_battle transaction_id cost_type is_skip_ad|"
    "/battle/receive_npc_item transaction_id stage_number wave_roulette_type stage_roulette_type|"
    "/battle/purchase_npc_item transaction_id stage_number shop_pack_id|"
    "/character/set_user_party user_party|/character/reinforce_veyra user_veyra_id|"
    "/character/purchase_veyra veyra_id receipt signature currency currency_price|/comic/view_comic comic_id|"
    "/character/set_equipment user_veyra_id user_equipment_id slot_number|"
    "/character/set_multi_equipment user_veyra_id user_equipment_ids|"
    "/equipment/reinforce_equipment user_equipment_id|/equipment/decompose_equipment user_equipment_ids|"
    "/equipment/compose_equipment user_equipment_id_1 user_equipment_id_2 user_equipment_id_3|"
    "/event/get_event_list|/event/recover_event_challenge_count event_quest_id is_use_ad is_skip_ad|"
    "/gacha/play_gacha gacha_id count receipt is_use_ad is_skip_ad|/gacha/unlock_next_box_gacha gacha_id|"
    "/home/get_home_info|/home/receive_login_bonus|/home/receive_time_bonus is_use_ad is_skip_ad|"
    "/item/compose_item recipe_id compose_count|/item/compose_attribute user_equipment_id item_id attribute|"
    "/mail/get_mail_list is_history|/mail/confirm_mail user_delivery_item_ids|"
    "/season/get_user_season_info|/season/receive_season_bonus season_reward_id receive_target|"
    "/season/unlock_season_step|/shop/get_shop_list|/shop/get_daily_pack_list|/shop/present_item present_id count|"
    "/shop/purchase_item shop_pack_id count receipt signature currency currency_price is_skip_ad|"
    "/shop/purchase_daily_pack shop_pack_id receipt signature|/shop/get_earn_gold_info shop_pack_id count|"
    "/shop/iap_restore receipt signature|/user/get_startup_data|/user/get_user_profile user_id|"
    "/user/recover_action_point is_use_ad is_skip_ad|/user/set_birth_date birth_year birth_month birth_day|"
    "/user/set_trigger_tutorial trigger_tutorial_id|/user/set_user_tutorial",
    '|');
// Pieces of JSON that go into a body as they stand, so texts carry their own quotes and no value
// may contain '|'. Some lie at or past the limits of integers: 4294967297 is 2^32 + 1 and would
// turn into 1 if cut to 32 bits.
const auto Values =
    Split("0|1|2|3|4|5|-1|100|101|104|6101|10101|3011|801|208001|310011|199998|2147483647|-2147483648|4294967297|"
          "9223372036854775807|1e30|1.5|null|true|\"\"|\"x\"|\"1\"|{}|[]|[1]|[1,1]|[1,2,3]|[-1]|[null]|"
          "{\"user_id\":1,\"user_veyra_id_1\":1,\"user_veyra_id_2\":2}|"
          "{\"hp\":100,\"defeat_enemy_count\":9,\"clear_time\":90000}|"
          "{\"hp\":-1,\"defeat_enemy_count\":2147483647,\"alive_enemy_count\":-5,\"clear_time\":-1}",
          '|');

const std::string Content = ExecutableFolder() + "/../content/";

// Holds a server with a single signed-in account. Setting it up is done once, and inputs then work
// inside transactions that are never committed.
class OnePlayersServer {
public:
    OnePlayersServer() {
        auto transaction = Begin();
        const auto account = Json::Deserialize<Models::SignUpResponse>(Post("/account/sign_up", "{}"));
        // The login needs the uuid and id that the sign-up has just made up, so the order is
        // fixed. Both are committed together and form the state that later transactions fall back
        // to.
        Post("/account/login",
             fmt::format(R"({{"uuid": "{}", "user_id": {}}})", std::string(account.Uuid), account.User->Id));
        transaction.Commit();
    }

    /// What is not committed is undone, so that each input starts with the same account.
    Database::Transaction Begin() { return _accounts.Begin(); }

    // Answers a request directly, without a network. The path has to belong to an endpoint,
    // because the result of Find is used at once.
    std::string Post(std::string_view path, const std::string& body) {
        // A fixed clock, so that results do not depend on when an input is run.
        constexpr UnixTime Now = 1'900'000'000;
        // Static, because reading the tables for each request would slow the fuzzer down. They are
        // read at the first request, which is the sign-up.
        static const GameData data(MasterData::ReadTableFiles(Content + "tables"), Now);
        Call call{_deployment, data, {}, _accounts, _sessions, _dice, &_session, Now};
        return Endpoint::Find(path)->Answer(call, body);
    }

private:
    // Declared before the accounts, which are given its path. Members are destroyed in reverse, so
    // the accounts go before the folder does.
    TemporaryFolder _folder;
    Deployment _deployment{.Post = ReadJsonFile<PostOffice>(Content + "server/mail.json"), .SettlesAccounts = true};
    Accounts _accounts{_folder.Path()};
    Sessions _sessions;
    // Passed to every call, so that later requests run in the same session as the login. A
    // transaction does not cover it.
    Session _session;
    Dice _dice{1};
};

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    // Built at the first input and kept for the rest.
    static OnePlayersServer server;
    FuzzedDataProvider choices(data, size);
    const auto pick = [&](const std::vector<std::string>& list) {
        return list[choices.ConsumeIntegralInRange<std::size_t>(0, list.size() - 1)];
    };
    // Never committed: leaving the function undoes what the requests changed.
    const auto transaction = server.Begin();
    // An empty JSON text until a battle has started, so that the body stays well formed.
    std::string battle = "\"\"";
    // Picking a request uses up at least one byte, so the loop ends. If the bytes run out within a
    // request, the remaining picks take the first entry of their list.
    while (choices.remaining_bytes() > 0) {
        const std::vector<std::string> words = Split(pick(Requests), ' ');
        std::string body = "{";
        for (std::size_t i = 1; i < words.size(); ++i) {
            // Random values would hardly ever hit a real transaction, so about half of these
            // fields get the id of the last battle started. That lets finishing, cancelling and
            // reviving get past the first check. The extra choice is consumed for this field only.
            const std::string value = words[i] == "transaction_id" && choices.ConsumeBool() ? battle : pick(Values);
            // For "/gacha/unlock_next_box_gacha gacha_id" and the value 3, the body becomes
            // {"gacha_id":3}. A path without fields sends {}.
            body += fmt::format("{}\"{}\":{}", i == 1 ? "" : ",", words[i], value);
        }
        try {
            const std::string reply = server.Post(words[0], body + "}");
            if (words[0] == "/battle/start_battle") {
                // Written back as JSON, since it goes into later bodies unquoted. A refused start
                // throws before this and keeps the earlier id.
                battle = Json::Serialize(Json::Deserialize<Models::StartBattleResponse>(reply).TransactionId);
            }
        } catch (const Refusal&) {
            // As it should most of these.
        }
    }
    return 0;
}
