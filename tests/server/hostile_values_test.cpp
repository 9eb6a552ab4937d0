/*
 * Sends the local server requests with wrong values and checks that a refusal leaves the stored
 * account exactly as it was. Each row of Targets describes a request that works; the main test
 * spoils one field at a time, then sends the request unspoiled and repeats it. SetUp signs up a
 * stranger whose records exist but belong to someone else, and the tests then sign up the player
 * who sends the requests. The tests after the main one cover box unlocking, parties and store
 * receipts.
 */
#include "protocol/store_receipt.h"
#include "tests/server/server_test.h"

#include <fmt/format.h>

namespace Quor::LocalServer {
namespace {

using namespace Models;

constexpr int Pistol = 208001;
constexpr int Vest = 310011;
constexpr int DefeatMonster = 22;

/// Decides which values are hostile.
enum class Kind {
    /// Zero is as wrong as a negative or a huge number.
    Positive,
    /// Zero is sound.
    Natural,
    /// A list of positive ids, none of which may stand twice.
    List,
    /// Is sent as it stands.
    Fixed,
};

struct Field {
    const char* Key;
    /// JSON, in which a {name} stands for one of the player's own records. Another player's is tried in its place.
    const char* Sound;
    Kind Is = Kind::Positive;
};

/// What the sound request does when it comes a second time.
enum class Repeat { IsRefused, ChangesNothing, IsANewDeal };

// One sound request and how it behaves when repeated. A path may stand in several rows where its
// values lead to different rules, as for the three gacha plays.
struct Target {
    const char* Path;
    std::vector<Field> Fields;
    Repeat Again;
};

// The values of a row must work for the account that StartAfresh leaves behind, because the test
// finally sends them as they are. A request that depends on earlier events also needs its branch
// in Prepare.
const Target Targets[] = {
    {"/character/set_equipment",
     {{"user_veyra_id", "{agent}"}, {"user_equipment_id", "{vest}"}, {"slot_number", "1"}},
     Repeat::IsANewDeal},
    {"/character/set_multi_equipment",
     {{"user_veyra_id", "{agent}"}, {"user_equipment_ids", "{vest}", Kind::List}},
     Repeat::IsANewDeal},
    {"/character/reinforce_veyra", {{"user_veyra_id", "{agent}"}}, Repeat::IsANewDeal},
    {"/character/purchase_veyra", {{"veyra_id", "1"}}, Repeat::IsRefused},
    {"/equipment/reinforce_equipment", {{"user_equipment_id", "{vest}"}}, Repeat::IsANewDeal},
    {"/equipment/compose_equipment",
     {{"user_equipment_id_1", "{pistol1}"}, {"user_equipment_id_2", "{pistol2}"}, {"user_equipment_id_3", "{pistol3}"}},
     Repeat::IsRefused},
    {"/equipment/decompose_equipment", {{"user_equipment_ids", "{vest}", Kind::List}}, Repeat::IsRefused},
    {"/item/compose_item", {{"recipe_id", "4"}, {"compose_count", "1"}}, Repeat::IsANewDeal},
    {"/item/compose_attribute",
     {{"user_equipment_id", "{pistol1}"}, {"item_id", "199998"}, {"attribute", "5"}},
     Repeat::IsRefused},
    {"/gacha/play_gacha", {{"gacha_id", "3"}, {"count", "1"}}, Repeat::IsANewDeal},
    {"/gacha/play_gacha", {{"gacha_id", "801"}, {"count", "1"}}, Repeat::IsANewDeal},
    {"/gacha/play_gacha", {{"gacha_id", "1"}, {"count", "1"}, {"is_use_ad", "1", Kind::Fixed}}, Repeat::IsRefused},
    {"/shop/get_earn_gold_info", {{"shop_pack_id", "6102"}, {"count", "1"}}, Repeat::ChangesNothing},
    {"/shop/purchase_item", {{"shop_pack_id", "6102"}, {"count", "1"}}, Repeat::IsANewDeal},
    {"/shop/purchase_item", {{"shop_pack_id", "13103"}, {"count", "1"}}, Repeat::IsRefused},
    {"/shop/purchase_item", {{"shop_pack_id", "6101"}, {"count", "1"}}, Repeat::IsANewDeal},
    {"/shop/purchase_daily_pack", {{"shop_pack_id", "10101"}}, Repeat::IsRefused},
    {"/shop/present_item", {{"present_id", "1"}, {"count", "1"}}, Repeat::IsANewDeal},
    {"/event/recover_event_challenge_count", {{"event_quest_id", "8"}}, Repeat::IsRefused},
    {"/season/receive_season_bonus",
     {{"season_reward_id", "101"}, {"receive_target", "0", Kind::Natural}},
     Repeat::ChangesNothing},
    {"/achievement/receive_achievement_rewards", {{"achievement_ids", "2011", Kind::List}}, Repeat::IsRefused},
    {"/mail/confirm_mail", {{"user_delivery_item_ids", "1", Kind::List}}, Repeat::IsRefused},
    {"/comic/view_comic", {{"comic_id", "1"}}, Repeat::ChangesNothing},
    {"/user/set_birth_date",
     {{"birth_year", "1990"}, {"birth_month", "2"}, {"birth_day", "28"}},
     Repeat::ChangesNothing},
    {"/user/set_trigger_tutorial", {{"trigger_tutorial_id", "{tip}"}}, Repeat::ChangesNothing},
};

using Names = std::map<std::string, std::int64_t>;

// Replaces a text only if the whole of it is a known name: {vest} becomes the id of the vest,
// while 1 comes back unchanged. Callers need not know which of the two they hold.
std::string Fill(std::string text, const Names& names) {
    const auto named = names.find(text);
    return named != names.end() ? std::to_string(named->second) : text;
}

/// An account that can afford every sound request, and a stranger whose records it does not have.
class HostileValues : public ServerTest {
protected:
    void SignUpRich(int oddsAndEnds) {
        Scenario.Account = {.Level = 20, .ClearedChapters = {101, 102}, .ActionPoint = 99};
        Scenario.Account.Deeds = {{.Deed = DefeatMonster, .Times = 500}};
        // These pieces come first in the list, so the stranger's 400 push the ids of the pieces
        // after them beyond those of a player who has none.
        Scenario.Account.Items = {{.ItemId = Pistol + 1, .ItemCount = oddsAndEnds},
                                  {.ItemId = Pistol, .ItemCount = 3},
                                  {.ItemId = Vest, .ItemCount = 1},
                                  {.ItemId = 600'006, .ItemCount = 1},
                                  {.ItemId = 500'001, .ItemCount = 1}};
        for (const int item :
             {100'002, 100'003, 98'003, 98'020, 110'001, 110'002, 110'005, 110'006, 110'007, 199'998}) {
            Scenario.Account.Items.push_back({.ItemId = item, .ItemCount = 50'000});
        }
        SignUp();
    }

    /// The newest records, which in the stranger's account come after all that the player has.
    Names OwnRecords() {
        const Account account = Stored();
        const auto newest = [&](int equipment, int skipped = 0) {
            const auto pieces =
                account.Equipments.Where([&](const auto& each) { return each->EquipmentId == equipment; });
            // Counts back from the newest piece, so that skipping 0, 1 and 2 yields three
            // different pistols to compose. The account must own more pieces of the kind than are
            // skipped.
            return pieces.at(pieces.Count() - 1 - skipped)->Id;
        };
        return {{"{agent}", account.Veyras.at(account.Veyras.Count() - 1)->Id},
                {"{vest}", newest(Vest)},
                {"{pistol1}", newest(Pistol)},
                {"{pistol2}", newest(Pistol, 1)},
                {"{pistol3}", newest(Pistol, 2)}};
    }

    // The stranger's ids and account are kept here, before a test's own sign-up makes another
    // player the current one.
    void SetUp() override {
        SignUpRich(/*oddsAndEnds=*/400);
        _strangers = OwnRecords();
        Stranger = Stored();
    }

    // The ids can be read only after the sign-up, and Prepare comes last because it sends requests
    // as the new player. The {tip} id belongs to no record and is added by hand; the stranger's
    // names lack it, so ValuesAgainst tries no foreign value for it.
    void StartAfresh(const Target& target) {
        SignUpRich(0);
        _own = OwnRecords();
        _own["{tip}"] = static_cast<int>(LocalAppConst::TriggerTutorials::Achivement);
        Prepare(target.Path);
    }

    /// What some sound requests need to have happened.
    void Prepare(std::string_view path) {
        if (path == "/season/receive_season_bonus") {
            Post("/season/unlock_season_step");
        } else if (path == "/event/recover_event_challenge_count") {
            // Uses up a try, because a recovery is refused while one is left.
            Post("/battle/start_battle", StartBattleRequest{.ChapterId = 3011, .UserParty = Owned().UserParty});
        }
    }

    std::string SoundValue(const Field& field) const {
        // A list field is written with one element, so a vest with id 12 becomes [12].
        return fmt::format(fmt::runtime(field.Is == Kind::List ? "[{}]" : "{}"), Fill(field.Sound, _own));
    }

    std::vector<std::string> ValuesAgainst(const Field& field) const {
        if (field.Is == Kind::Fixed) {
            return {};
        }
        // Besides the negative numbers, 10000 is an ordinary int that no target accepts, and
        // 2147483647 is the largest int. 4294967297 is 2^32 + 1, which would turn into a valid 1
        // if it were cut to 32 bits, and 1e30 fits no integer type.
        std::vector<std::string> values{"-1", "-2147483648", "10000", "2147483647", "4294967297", "1e30"};
        if (field.Is != Kind::Natural) {
            values.emplace_back("0");
        }
        // Only names such as {agent} are found here; a plain number has no counterpart among the
        // stranger's records.
        if (_strangers.contains(field.Sound)) {
            values.push_back(Fill(field.Sound, _strangers));
        }
        if (field.Is == Kind::List) {
            // The sound id comes first, so that the refusal has something to undo.
            values.push_back(Fill(field.Sound, _own));
            // With 12 as the sound id, -1 becomes [12, -1], and the sound id added just before
            // becomes [12, 12], the forbidden repetition.
            for (std::string& value : values) {
                value = fmt::format("[{}, {}]", Fill(field.Sound, _own), value);
            }
        }
        return values;
    }

    // Builds the request with one field spoiled, or with none when attacked is null. The field is
    // recognised by its address, so the pointer must lead into target.Fields itself; a copy would
    // never match, and the body would stay sound. The value goes in as raw JSON, without quotes.
    std::string Body(const Target& target, const Field* attacked = nullptr, const std::string& value = "") const {
        std::vector<std::string> members;
        for (const Field& field : target.Fields) {
            members.push_back(fmt::format(R"("{}": {})", field.Key, &field == attacked ? value : SoundValue(field)));
        }
        return fmt::format("{{{}}}", fmt::join(members, ", "));
    }

    // The whole stored account as text, so a change in any part that is serialized shows in a
    // comparison.
    std::string State() { return Json::Serialize(Stored()); }

    void ExpectRefused(const char* path, const std::string& body) {
        const std::string before = State();
        EXPECT_THROW(PostJson(path, body), Refusal) << body;
        // The comparison stands inside EXPECT_TRUE, so a failure prints the short request and not
        // two whole accounts.
        EXPECT_TRUE(State() == before) << body;
    }

    // Expects the sound request to have succeeded once already, since Again describes the second
    // time.
    void ExpectRepeat(const Target& target) {
        if (target.Again == Repeat::IsRefused) {
            return ExpectRefused(target.Path, Body(target));
        }
        const std::string before = State();
        EXPECT_NO_THROW(PostJson(target.Path, Body(target)));
        // Works in both directions: ChangesNothing needs an equal state, and IsANewDeal needs a
        // different one, so a repeat that is accepted without effect fails there.
        EXPECT_EQ(State() == before, target.Again == Repeat::ChangesNothing);
    }

    Account Stranger;

private:
    Names _own;
    Names _strangers;
};

TEST_F(HostileValues, EachIsRefusedInARequestThatIsOtherwiseSound) {
    for (const Target& target : Targets) {
        // Starts each row on a new account, so that what one request spent or unlocked cannot
        // decide the outcome of the next.
        StartAfresh(target);
        SCOPED_TRACE(target.Path + Body(target));
        for (const Field& field : target.Fields) {
            for (const std::string& value : ValuesAgainst(field)) {
                ExpectRefused(target.Path, Body(target, &field, value));
            }
        }
        // Shows that the refusals above came from the spoiled values: the same request without
        // them goes through on the same account. It also counts as the first sending for
        // ExpectRepeat.
        EXPECT_NO_THROW(PostJson(target.Path, Body(target)));
        ExpectRepeat(target);
    }
}

TEST_F(HostileValues, OnlyABoxHasANextBox) {
    SignUpRich(0);
    // Gacha 1 can be played but has no boxes; the other numbers name no gacha.
    for (const int gachaId : {-1, 0, 1, std::numeric_limits<int>::max()}) {
        ExpectRefused("/gacha/unlock_next_box_gacha", fmt::format(R"({{"gacha_id": {}}})", gachaId));
    }
}

TEST_F(HostileValues, NoPartyHoldsAStrangerOrOneAgentTwice) {
    SignUpRich(0);
    const UserParty own = *Owned().UserParty;
    const std::int64_t user = own.UserId, leader = own.UserVeyraId1, huge = std::numeric_limits<std::int64_t>::max();
    const std::int64_t foreign = Stranger.Veyras.at(Stranger.Veyras.Count() - 1)->Id;
    // Each row holds a user and two agents. The first two name the wrong user, the next leaves the
    // first place empty while the second is filled, and the rest name an agent that does not
    // exist, is the stranger's or stands twice. A 0 in the second place alone is no fault, so it
    // does not explain a refusal.
    const std::array<std::int64_t, 3> parties[] = {
        {Stranger.User->Id, leader, 0},
        {0, leader, 0},
        {user, 0, leader},
        {user, -1, 0},
        {user, huge, 0},
        {user, foreign, 0},
        {user, leader, -1},
        {user, leader, huge},
        {user, leader, leader},
        {user, leader, foreign},
    };
    for (const auto& [userId, first, second] : parties) {
        const auto party = Share(UserParty{.UserId = userId, .UserVeyraId1 = first, .UserVeyraId2 = second});
        ExpectRefused("/character/set_user_party", Json::Serialize(SetUserPartyRequest{.UserParty = party}));
        // A battle brings its own party along, so it has to apply the same rules as saving one.
        ExpectRefused("/battle/start_battle",
                      Json::Serialize(StartBattleRequest{.ChapterId = 101, .UserParty = party}));
    }
    // A request without a party is refused as well.
    ExpectRefused("/character/set_user_party", "{}");
}

TEST_F(HostileValues, NoReceiptButASoundOneOfThePlayersOwnBuysAnything) {
    SignUpRich(0);
    Post("/user/set_birth_date", SetBirthDateRequest{.BirthYear = 1990, .BirthMonth = 1, .BirthDay = 1});
    Post("/season/get_user_season_info");
    // The goods end with their own comma, so an empty text still leaves valid JSON. The receipt is
    // itself JSON and must be serialized once more to become a string with its quotes escaped.
    const auto body = [](const char* goods, const std::string& receipt, const std::string& signature) {
        const auto quoted = [](const std::string& text) { return Json::Serialize(NullableText(text)); };
        return fmt::format(R"({{{} "receipt": {}, "signature": {}}})", goods, quoted(receipt), quoted(signature));
    };
    struct Sale {
        const char* Path;
        const char* Goods;
        const char* Product;
    };
    const Sale sales[] = {
        {"/shop/purchase_item", R"("shop_pack_id": 5102, "count": 1,)", "quor.crystals.pouch"},
        {"/shop/purchase_daily_pack", R"("shop_pack_id": 10103,)", "quor.packs.daily_deal"},
        {"/character/purchase_veyra", R"("veyra_id": 4,)", "quor.agents.grisel"},
        {"/season/purchase_battle_pass", "", "quor.passes.season"},
        {"/shop/iap_restore", "", "quor.crystals.pouch"},
    };
    for (const auto& [path, goods, product] : sales) {
        SCOPED_TRACE(path);
        const auto order = [&](std::int64_t buyer, const char* bought) {
            // The path fills the first value, so the two sales of the same crystals still have
            // different orders.
            return Json::Serialize(StorePurchaseData{path, bought, ObfuscatedAccountIdOf(buyer)});
        };
        const auto signedBody = [&](const std::string& receipt) {
            return body(goods, receipt, StoreSignatureOf(receipt));
        };
        const std::string sound = order(Me().Id, product);
        // No text, an object without members, broken JSON and an unknown product. All four carry a
        // matching signature, so it is the content that is refused.
        for (const std::string& receipt :
             {std::string(), std::string("{}"), std::string("[1"), order(Me().Id, "none")}) {
            ExpectRefused(path, signedBody(receipt));
        }
        // The reverse case, a sound receipt under a wrong signature. It must not use up the order,
        // which is sent properly below.
        ExpectRefused(path, body(goods, sound, "forged"));

        // These two are answered with a state of their own, for the client to close the order.
        const auto changes = [&](const std::string& receipt) {
            // Compares only belongings and seasons, not the whole account as State does, so these
            // answers may change other parts of what is stored.
            const std::string before = Json::Serialize(Owned()) + Json::Serialize(Stored().Seasons);
            PostJson(path, signedBody(receipt));
            return Json::Serialize(Owned()) + Json::Serialize(Stored().Seasons) != before;
        };
        // The order matters: the stranger's receipt gives nothing, the player's own then gives the
        // goods, and the same one again gives nothing more.
        EXPECT_FALSE(changes(order(Stranger.User->Id, product)));
        EXPECT_TRUE(changes(sound));
        EXPECT_FALSE(changes(sound));
    }
}

} // namespace
} // namespace Quor::LocalServer
