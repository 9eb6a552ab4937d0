/*
 * Checks two sums shown to the player: whether a price can be met, which decides its red colour,
 * and what taking a piece of equipment apart returns. Both read the player's holdings or the
 * piece's level and combine them with the price or the level tables.
 */
#include "framework/utility/utility.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/disassemblies.h"
#include "protocol/schema/equipment_levels.h"
#include "protocol/schema/equipments.h"
#include "tests/support/engine_test.h"
#include "tests/support/master_tables.h"

namespace Quor {
namespace {

constexpr int PaidCrystal = 100001;
constexpr int Crystal = 100002;
constexpr int Gold = 100003;
constexpr int Ticket = 5000;

/// Leaves no stores or tables behind.
class PriceTest : public EngineTest {
    void TearDown() override {
        DataStoreManager::Instance().DeleteAllDataStore();
        Kestrel::MasterDataManager::Release();
    }
};

TEST_F(PriceTest, APriceIsRedWhenItsOwnItemIsShort) {
    GetDataStore<UserDataStore>()->FreeCrystal.Set(90);
    GetDataStore<UserDataStore>()->Crystal.Set(10);
    const auto tickets = MakeShared<Server::Models::UserItem>();
    tickets->ItemId = Ticket;
    tickets->ItemCount = 500;
    GetDataStore<UserItemsDataStore>()->Set(tickets);

    // Holding exactly the price is enough. Crystal adds free and paid ones, 90 + 10, so 100 can be
    // met, while PaidCrystal counts just the 10 paid ones and turns red at 11. Gold and Ticket + 1
    // were never given, so a price of 1 is already too much.
    for (const auto& [itemId, price, isRed] : std::vector<std::tuple<int, int, bool>>{
             {Crystal, 100, false},
             {PaidCrystal, 10, false},
             {PaidCrystal, 11, true},
             {Gold, 1, true},
             {Ticket, 500, false},
             {Ticket, 501, true},
             {Ticket + 1, 1, true},
         }) {
        EXPECT_EQ(Utility::GetItemPriceText(itemId, price).starts_with("<color=red>"), isRed) << itemId << " " << price;
    }
    EXPECT_FALSE(Utility::CanOnlyPaidBuy(PaidCrystal, 11));
}

TEST_F(PriceTest, DisassemblyGivesBackWhatTheLevelsCost) {
    TestTables::Use<MasterData::Equipments>({{{"Id", 7}, {"EquipmentLevel", 1}}});
    // The second slot is left empty and must not put an entry for item 0 in the result. Gold is
    // named without a quantity, so its total comes from the levels alone.
    TestTables::Use<MasterData::Disassemblies>(
        {{{"BaseItemId", 7}, {"CreateItemId1", Ticket}, {"CreateItemQuantity1", 1}, {"CreateItemId3", Gold}}});
    std::vector<TestTables::RowCells> levels;
    for (int level = 1; level <= 4; ++level) {
        levels.push_back({{"GroupId", 1},
                          {"Level", level},
                          {"RequireGold", level * 100},
                          {"RequireItem", Ticket},
                          {"RequireItemQuantity", level}});
    }
    TestTables::Use<MasterData::EquipmentLevels>(levels);

    Server::Models::UserEquipment equipment;
    equipment.EquipmentId = 7;
    equipment.Level = 3;
    // Levels 2 and 3 are refunded; the level 1 row is not, since a piece starts there, and level 4
    // was not reached. Tickets are 1 from the disassembly row plus 2 + 3, and gold is 200 + 300.
    EXPECT_EQ(Utility::GetDisassembleItem(equipment), (OrderedMap<int, int>{{Ticket, 6}, {Gold, 500}}));
    equipment.EquipmentId = 8;
    // Equipment 8 has no row, and the result is then empty.
    EXPECT_FALSE(Utility::GetDisassembleItem(equipment));
}

} // namespace
} // namespace Quor
