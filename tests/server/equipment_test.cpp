/*
 * Tests putting equipment on, taking it off and raising its level. The fixture signs up one
 * account with spare pieces and keeps the ids of its first two agents. Set and Moves turn a reply
 * into triples of piece, wearer and slot, which the tests compare with the full list of changes
 * they expect.
 */
#include "protocol/models/equipment.h"
#include "protocol/schema/equipment_levels.h"
#include "tests/server/server_test.h"

#include <gmock/gmock.h>

namespace Quor::LocalServer {
namespace {

using namespace Models;

constexpr int Scroll = 110002;
constexpr int Vest = 310011;
constexpr int Ring = 320011;
constexpr int Owl = 330011;
constexpr int Bangle = 340011;

class Gear : public ServerTest {
protected:
    /// At level 2 only the first familiar's slot has opened.
    Gear() {
        Scenario.Account = {.Level = 2,
                            .Items = {{.ItemId = Ring, .ItemCount = 2},
                                      {.ItemId = Owl, .ItemCount = 2},
                                      {.ItemId = Bangle, .ItemCount = 1}}};
        SignUp();
        // The agents get their ids at sign-up, so these lines must follow it.
        Leader = static_cast<int>(Owned().UserVeyras[0]->Id);
        Sub = static_cast<int>(Owned().UserVeyras[1]->Id);
    }

    /// The piece, wearer and slot of each record in the reply.
    template <class Request>
    std::vector<std::array<std::int64_t, 3>> Moves(std::string_view path, const Request& request) {
        std::vector<std::array<std::int64_t, 3>> moves;
        for (const auto& piece : Post<SetEquipmentResponse>(path, request).UserEquipments) {
            // A piece that has come off is reported with wearer 0 and slot 0.
            moves.push_back({piece->Id, piece->EquipUserVeyraId, piece->SlotNumber});
        }
        return moves;
    }

    auto Set(int agent, int piece, int slot) {
        return Moves("/character/set_equipment",
                     SetEquipmentRequest{.UserVeyraId = agent, .UserEquipmentId = piece, .SlotNumber = slot});
    }

    static auto Are(std::vector<std::array<std::int64_t, 3>> moves) {
        // The order is free, but a missing or an additional record fails the match.
        return testing::UnorderedElementsAreArray(moves);
    }

    int Leader = 0;
    int Sub = 0;
};

TEST_F(Gear, APieceDisplacesTheOccupantAndComesOffWhenSetAgain) {
    const int first = Piece(Ring);
    const int second = Piece(Ring, 1);
    EXPECT_THAT(Set(Leader, first, 2), Are({{first, Leader, 2}}));
    EXPECT_THAT(Set(Sub, second, 1), Are({{second, Sub, 1}}));
    // The second ring leaves Sub's slot 1 for Leader's slot 2, and the first ring, which sat
    // there, comes off. Both records are in the reply.
    EXPECT_THAT(Set(Leader, second, 2), Are({{first, 0, 0}, {second, Leader, 2}}));
    // Setting a piece where it already sits takes it off.
    EXPECT_THAT(Set(Leader, second, 2), Are({{second, 0, 0}}));
}

TEST_F(Gear, ASetTakesTheNextSlotsAndTakesNothingOffThatItNames) {
    const int first = Piece(Ring);
    const int second = Piece(Ring, 1);
    const int vest = Piece(Vest);
    Set(Leader, first, 1);
    Set(Leader, second, 2);
    Set(Leader, vest, 1);
    // Slots are counted per kind in the order of the list: the vest gets slot 1, the second ring
    // slot 1 and the first ring slot 2. The rings trade places, yet neither is reported as taken
    // off, and the vest stays on although it is set where it already was.
    EXPECT_THAT(Moves("/character/set_multi_equipment",
                      SetMultiEquipmentRequest{.UserVeyraId = Leader, .UserEquipmentIds = {vest, second, first}}),
                Are({{vest, Leader, 1}, {second, Leader, 1}, {first, Leader, 2}}));
}

TEST_F(Gear, SlotsThatAreMissingOrClosedAndStrangersAreRefused) {
    constexpr int Nobody = 9999;
    // A vest has no slot 2, and rings have neither a slot 0 nor a slot 3. The bangle's slot and
    // the second owl's are still closed at level 2. In the last two, the agent or the piece does
    // not exist.
    const std::array<int, 3> singles[] = {
        {Leader, Piece(Vest), 2}, {Leader, Piece(Ring), 0}, {Leader, Piece(Ring), 3}, {Leader, Piece(Bangle), 1},
        {Leader, Piece(Owl), 2},  {Nobody, Piece(Ring), 1}, {Leader, Nobody, 1}};
    for (const auto [agent, piece, slot] : singles) {
        EXPECT_THROW(Set(agent, piece, slot), Refusal) << agent << ' ' << piece << ' ' << slot;
    }
    // One ring named twice, three rings for two slots, and two owls while one slot is open.
    const SharedList<int> sets[] = {
        {Piece(Ring), Piece(Ring)}, {Piece(Ring), Piece(Ring, 1), Piece(Ring, 2)}, {Piece(Owl), Piece(Owl, 1)}};
    for (const auto& ids : sets) {
        EXPECT_NE(CodeOf("/character/set_multi_equipment",
                         SetMultiEquipmentRequest{.UserVeyraId = Leader, .UserEquipmentIds = ids}),
                  Code::Success);
    }
}

TEST_F(Gear, ALevelCostsItsRowAndStopsAtTheLimit) {
    constexpr std::string_view Path = "/equipment/reinforce_equipment";
    const ReinforceEquipmentRequest request{.UserEquipmentId = Piece(Vest)};
    const std::int64_t gold = Me().Gold;
    // Level is the level to be reached. Reaching 2 takes 70 gold and the account's last 5 scrolls,
    // so level 3, which asks for 99, is refused. The gold is down by 70 and not by 140, so the
    // refused try cost nothing.
    Use<MasterData::EquipmentLevels>(
        {{{"GroupId", 1}, {"Level", 2}, {"RequireGold", 70}, {"RequireItem", Scroll}, {"RequireItemQuantity", 5}},
         {{"GroupId", 1}, {"Level", 3}, {"RequireGold", 70}, {"RequireItem", Scroll}, {"RequireItemQuantity", 99}}});
    const auto reply = Post<ReinforceEquipmentResponse>(Path, request);
    EXPECT_EQ(reply.UserEquipment->Level, 2);
    EXPECT_EQ(reply.UserItem->ItemCount, 0);
    EXPECT_EQ(CodeOf(Path, request), Code::UserItemCountShorten);
    EXPECT_EQ(Me().Gold, gold - 70);

    // Without rows the raises go on although no scrolls are left, from level 3 up to 10. The
    // refusal after that comes from the limit and not from a price.
    Use<MasterData::EquipmentLevels>({});
    for (int level = 3; level <= 10; ++level) {
        EXPECT_EQ(Post<ReinforceEquipmentResponse>(Path, request).UserEquipment->Level, level);
    }
    EXPECT_EQ(CodeOf(Path, request), Code::EquipmentCannotReinforce);
}

} // namespace
} // namespace Quor::LocalServer
