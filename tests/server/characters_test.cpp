/*
 * Tests buying and raising agents, reading the player's party and profile, and reinforcing
 * abilities. The fixture signs up a player of a chosen level with plenty of gold and badges, and
 * its helpers reduce a request to its result code. Where a rule needs special rows or limits, a
 * test replaces them with Use or UseConstants after signing up.
 */
#include "protocol/models/character.h"
#include "protocol/models/user_data.h"
#include "protocol/schema/abilities.h"
#include "protocol/schema/ability_levels.h"
#include "protocol/schema/veyras.h"
#include "tests/server/server_test.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

constexpr int Gold = 100003;
constexpr int Badge = 110001;
constexpr int Irvena = 1;

class Characters : public ServerTest {
protected:
    void SignUpRich(int level) {
        Scenario.Account = {.Level = level,
                            .Items = {{.ItemId = Gold, .ItemCount = 1'000'000}, {.ItemId = Badge, .ItemCount = 999}}};
        SignUp();
    }
    int Buy(int veyraId) { return CodeOf("/character/purchase_veyra", PurchaseVeyraRequest{.VeyraId = veyraId}); }
    int Raise(std::int64_t id) {
        return CodeOf("/character/reinforce_veyra", ReinforceVeyraRequest{.UserVeyraId = static_cast<int>(id)});
    }
    int Reinforce() { return CodeOf("/ability/reinforce_ability"); }
};

TEST_F(Characters, OnlyAnAgentOnSaleIsSoldAndItComesWithItsWeapon) {
    constexpr int FromGacha = 3, FromStore = 4, OwnedAtStart = 8, Unknown = 77;
    SignUpRich(1);
    for (const int veyraId : {FromGacha, FromStore, OwnedAtStart, Unknown}) {
        EXPECT_EQ(Buy(veyraId), Code::CantPurchaseVeyra) << veyraId;
    }
    // The plain purchase below succeeds, so it is the receipt that gets this one refused and not
    // the agent.
    EXPECT_EQ(CodeOf("/character/purchase_veyra", PurchaseVeyraRequest{.VeyraId = Irvena, .Receipt = "{}"}),
              Code::CantPurchaseVeyra);

    const auto reply =
        Post<PurchaseVeyraResponse>("/character/purchase_veyra", PurchaseVeyraRequest{.VeyraId = Irvena});
    // The weapon arrives already worn by the new agent.
    EXPECT_EQ(reply.UserEquipment->EquipUserVeyraId, reply.UserVeyra->Id);
    EXPECT_EQ(Buy(Irvena), Code::CantPurchaseVeyra);
}

TEST_F(Characters, AnAgentIsNotSoldOutOfItsTermOrForFreeCurrencyWhenItsPriceIsPaid) {
    constexpr int PaidGold = 199999;
    SignUpRich(1);
    // The term ended one second before Now, while the price of 1 is easily paid, so only the date
    // can refuse the sale.
    Use<MasterData::Veyras>(
        {{{"Id", Irvena}, {"RequirePriceType", Gold}, {"RequirePriceValue", 1}, {"StartAt", 1}, {"EndAt", Now - 1}}});
    EXPECT_EQ(Buy(Irvena), Code::CantPurchaseVeyra);

    const auto gold = Me().Gold;
    // The account's gold must not stand in for PaidGold, so the balance has to stay the same as
    // well.
    Use<MasterData::Veyras>({{{"Id", Irvena}, {"RequirePriceType", PaidGold}, {"RequirePriceValue", 1}}});
    EXPECT_NE(Buy(Irvena), Code::Success);
    EXPECT_EQ(Me().Gold, gold);
}

TEST_F(Characters, GradesStopAtTheLevelAndAtTheLimit) {
    SignUpRich(3);
    const auto agent = Owned().UserVeyras.at(0)->Id;
    EXPECT_EQ(Raise(-1), Code::VeyraCannotReinforce);
    // At level 3 two raises succeed and the third is refused. Below, a limit of 2 leaves room for
    // one. Both counts fit an agent that starts at grade 1.
    EXPECT_EQ(Raise(agent), Code::Success);
    EXPECT_EQ(Raise(agent), Code::Success);
    EXPECT_EQ(Raise(agent), Code::VeyraCannotReinforce);

    // Takes a second agent, because the first has already reached the player's level and would be
    // refused whatever the limit.
    const auto other = Owned().UserVeyras.at(1)->Id;
    UseConstants({{"veyra_grade_limit", 2}});
    EXPECT_EQ(Raise(other), Code::Success);
    EXPECT_EQ(Raise(other), Code::VeyraCannotReinforce);
}

TEST_F(Characters, APlayerReadsTheOwnPartyAndProfileAlone) {
    SignUpRich(5);
    const int me = static_cast<int>(Me().Id);
    EXPECT_EQ(Post<GetUserPartyResponse>("/character/get_user_party").UserParty->UserVeyraId1,
              Owned().UserParty->UserVeyraId1);
    const auto profile = Post<GetUserProfileResponse>("/user/get_user_profile", GetUserProfileRequest{.UserId = me});
    EXPECT_EQ(profile.UserProfile->Level, 5);
    EXPECT_EQ(CodeOf("/user/get_user_profile", GetUserProfileRequest{.UserId = me + 1}), Code::WrongUserid);
}

TEST_F(Characters, AnAbilityWithoutWeightOrPriceIsNeverGiven) {
    SignUpRich(1);
    Use<MasterData::Abilities>({{{"Id", 101}, {"Weight", 0}}, {{"Id", 111}, {"Weight", 9}}});
    EXPECT_EQ(Reinforce(), Code::AbilityCannotReinforce);

    Use<MasterData::Abilities>({{{"Id", 101}, {"Weight", 1}}});
    // Only the price for Times 0 exists, so the first reinforcement is paid with 1 gold and the
    // second finds no row.
    Use<MasterData::AbilityLevels>({{{"Times", 0}, {"RequireGold", 1}}});
    EXPECT_EQ(Reinforce(), Code::Success);
    EXPECT_EQ(Reinforce(), Code::AbilityCannotReinforce);
}

} // namespace
} // namespace Quor::LocalServer
