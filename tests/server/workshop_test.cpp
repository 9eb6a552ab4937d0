#include "protocol/models/equipment.h"
#include "protocol/models/home.h"
#include "protocol/schema/equipment_levels.h"
#include "tests/server/server_test.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;
using LocalAppConst::AttributeType;

constexpr int Gold = 100003;
constexpr int Badge = 110001;
constexpr int Scroll = 110002;
constexpr int Jelly = 110003;
constexpr int Clover = 110004;
constexpr int Amber = 110005;
constexpr int FireStone = 199996;
constexpr int RandomStone = 199997;
constexpr int PrismStone = 199998;
constexpr int Pistol = 208001;
constexpr int LegendaryPistol = 208005;
constexpr int Vest = 310011;
constexpr int Nothing = 9999;

class Workshop : public ServerTest {
protected:
    /// Of the four pistols the first is worn. Each level costs 10 gold and a scroll.
    Workshop() {
        for (const auto [item, count] : {std::pair{Pistol, 1},
                                         {LegendaryPistol, 3},
                                         {Jelly, 4},
                                         {Clover, 3},
                                         {Amber, 2},
                                         {FireStone, 2},
                                         {RandomStone, 1},
                                         {PrismStone, 1}}) {
            Scenario.Account.Items.push_back({.ItemId = item, .ItemCount = count});
        }
        const auto level = [](int number) -> TestTables::RowCells {
            return {{"GroupId", 1},
                    {"Level", number},
                    {"RequireGold", 10},
                    {"RequireItem", Scroll},
                    {"RequireItemQuantity", 1}};
        };
        Use<MasterData::EquipmentLevels>({level(2), level(3)});
        SignUp();
    }

    void Raise(int piece, int levels) {
        while (levels-- > 0) {
            Post("/equipment/reinforce_equipment", ReinforceEquipmentRequest{.UserEquipmentId = piece});
        }
    }

    int Change(int piece, int stone, AttributeType attribute) {
        return CodeOf("/item/compose_attribute", ComposeAttributeRequest{.UserEquipmentId = piece,
                                                                         .ItemId = stone,
                                                                         .Attribute = static_cast<int>(attribute)});
    }

    auto Compose(std::array<int, 3> ids) {
        return Post<ComposeEquipmentResponse>("/equipment/compose_equipment",
                                              ComposeEquipmentRequest{.UserEquipmentId1 = ids[0],
                                                                      .UserEquipmentId2 = ids[1],
                                                                      .UserEquipmentId3 = ids[2]});
    }

    auto Decompose(SharedList<int> ids) {
        return Post<DecomposeEquipmentResponse>("/equipment/decompose_equipment",
                                                DecomposeEquipmentRequest{.UserEquipmentIds = ids});
    }

    auto Craft(int recipe, int count) {
        return Post<ReceiveTimeBonusResponse>("/item/compose_item",
                                              ComposeItemRequest{.RecipeId = recipe, .ComposeCount = count});
    }

    using Counts = std::map<std::int64_t, std::int64_t>;

    template <class Stacks>
    static Counts CountsOf(const Stacks& stacks) {
        Counts counts;
        for (const auto& stack : stacks) {
            counts[stack->ItemId] += stack->ItemCount;
        }
        return counts;
    }
};

TEST_F(Workshop, ASynthesisKeepsTheLastOfTheHighestAndRefundsTheOthers) {
    const std::array ids{Piece(Pistol, 1), Piece(Pistol, 2), Piece(Pistol, 3)};
    Raise(ids[0], 2);
    Raise(ids[1], 2);
    Raise(ids[2], 1);
    Change(ids[0], FireStone, AttributeType::Fire);
    Change(ids[2], PrismStone, AttributeType::Soil);
    const int pieces = Owned().UserEquipments.Count();

    const auto reply = Compose(ids);
    EXPECT_EQ(reply.UserEquipment->EquipmentId, Pistol + 1);
    EXPECT_EQ(reply.UserEquipment->Level, 3);
    EXPECT_EQ(reply.UserEquipment->Attribute, static_cast<int>(AttributeType::Fire));
    EXPECT_EQ(CountsOf(reply.ReceiveItems), (Counts{{Gold, 30}, {Scroll, 3}}));
    EXPECT_EQ(Owned().UserEquipments.Count(), pieces - 2);
}

TEST_F(Workshop, WornUnlikeRepeatedAndForeignPiecesAreRefused) {
    const int worn = Piece(Pistol);
    const int first = Piece(Pistol, 1);
    const int second = Piece(Pistol, 2);
    const std::array legends{Piece(LegendaryPistol), Piece(LegendaryPistol, 1), Piece(LegendaryPistol, 2)};
    const int pieces = Owned().UserEquipments.Count();
    for (const int third : {worn, first, Piece(Vest), Nothing}) {
        EXPECT_THROW(Compose({first, second, third}), Refusal) << third;
    }
    EXPECT_THROW(Compose(legends), Refusal);

    UseConstants({{"weapons_disassembly_limit", 2}});
    const std::vector<int> lists[] = {{}, {first, worn}, {first, first}, {first, Nothing}, {first, second, legends[0]}};
    for (const auto& ids : lists) {
        EXPECT_THROW(Decompose(ids), Refusal);
    }
    EXPECT_EQ(Owned().UserEquipments.Count(), pieces);
}

TEST_F(Workshop, ADisassemblyPaysItsRowsAndTheLevels) {
    Raise(Piece(Vest), 2);
    const auto reply = Decompose({Piece(Vest), Piece(Pistol, 1)});
    EXPECT_EQ(CountsOf(reply.ReceiveItems), (Counts{{Gold, 220}, {Scroll, 4}}));
}

TEST_F(Workshop, ARecipeSpendsAllItsMaterialsAsOftenAsAsked) {
    for (const auto [recipe, count] : {std::pair{1, 0}, {1, -1}, {1, 3}, {1, INT_MAX}, {2, 1}, {Nothing, 1}}) {
        EXPECT_THROW(Craft(recipe, count), Refusal) << recipe << ' ' << count;
    }
    const auto reply = Craft(1, 2);
    EXPECT_EQ(CountsOf(reply.ReceiveItems), (Counts{{Badge, 2}}));
    const Counts left = CountsOf(reply.UserItems);
    EXPECT_EQ(std::tuple(left.at(Jelly), left.at(Clover), left.at(Amber)), std::tuple(0, 1, 0));
}

TEST_F(Workshop, AStoneGivesAWeaponOnlyAnElementThatItCanAndTheWeaponLacks) {
    using enum AttributeType;
    const int weapon = Piece(Pistol);
    EXPECT_EQ(Change(Piece(Vest), FireStone, Fire), Code::EquipmentCanNotAttributeAssignment);
    for (const auto [stone, attribute] :
         {std::pair{FireStone, Water}, {RandomStone, Soil}, {PrismStone, Normal}, {Scroll, Fire}}) {
        EXPECT_EQ(Change(weapon, stone, attribute), Code::EquipmentCanNotAttributeAssignment) << stone;
    }
    EXPECT_EQ(Change(weapon, FireStone, Fire), Code::Success);
    EXPECT_EQ(Change(weapon, FireStone, Fire), Code::EquipmentSameAttributeAssignment);
    EXPECT_EQ(Change(weapon, PrismStone, Soil), Code::Success);
    EXPECT_EQ(Change(weapon, PrismStone, Tree), Code::UserItemCountShorten);
}

} // namespace
} // namespace Quor::LocalServer
