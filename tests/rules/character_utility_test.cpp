/*
 * Checks the stat, equipment, grade and roster rules for agents against tables small enough to
 * work out by hand. The fixture fills the tables and puts one owned agent in the data store; a
 * test then adds equipment, items or player levels and calls the rules, which read both sources.
 * Growth values count in thousandths unless their row has Type 1, which adds the value instead.
 * The stores are shared by the whole process, so the fixture empties them when a test ends.
 */
#include "masterdata/queries/tables.h"
#include "rules/agents/character_utility.h"

#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/characters.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/game_constants.h"
#include "protocol/schema/growths.h"
#include "protocol/schema/player_levels.h"
#include "protocol/schema/veyra_grades.h"
#include "protocol/schema/veyras.h"
#include "protocol/schema/weapons.h"
#include "tests/support/engine_test.h"
#include "tests/support/master_tables.h"

namespace Quor {
namespace {

using namespace CharacterUtility;
using LocalAppConst::EquipmentType;
using TestTables::Use;

constexpr int Gunner = 1;
constexpr int Stranger = 2;
constexpr int OwnedGunner = 71;

// These ids follow row order in UseEquipment: rows without an Id are numbered from 1, so moving a
// row there changes what these names point to.
constexpr int SignatureGun = 1;
constexpr int PlainGun = 2;
constexpr int Sword = 3;
constexpr int Ring = 4;

/// The player owns the gunner at grade 2, and not the stranger.
class CharacterUtilityTest : public EngineTest {
protected:
    CharacterUtilityTest() {
        TestTables::UsePacked();
        UseAgents();
        UseEquipment();
        Use<MasterData::GameConstants>({{{"TextKey", "expert_weapon_bonus"}, {"Value", "1500"}},
                                        {{"TextKey", "weapon_bonus"}, {"Value", "1200"}},
                                        {{"TextKey", "weapon_bonus_negative"}, {"Value", "0"}},
                                        {{"TextKey", "veyra_grade_limit"}, {"Value", "3"}}});
        // The owned record's id, 71, differs from the agent's id, 1, so code that confuses the two
        // finds nothing. Equipment refers to its wearer by the record's id.
        _gunner->Id = OwnedGunner;
        _gunner->VeyraId = _gunner->CharacterId = Gunner;
        _gunner->Grade = 2;
        GetDataStore<UserVeyrasDataStore>()->List.push_back(_gunner);
    }

    ~CharacterUtilityTest() override { DataStoreManager::Instance().DeleteAllDataStore(); }

    static void Give(int equipmentId, EquipmentType type, int level, int wearer = OwnedGunner) {
        const auto piece = MakeShared<Models::UserEquipment>();
        piece->EquipmentId = equipmentId;
        piece->EquipmentType = static_cast<int>(type);
        piece->Level = level;
        piece->EquipUserVeyraId = wearer;
        GetDataStore<UserEquipmentsDataStore>()->List.push_back(piece);
    }

    // The store holds this same object, so a grade changed here is what the rules see on their
    // next lookup.
    Shared<Models::UserVeyra> _gunner = MakeShared<Models::UserVeyra>();

private:
    static void UseAgents() {
        Use<MasterData::Growths>({{{"GroupId", 1}, {"Level", 1}, {"Value", 1000}},
                                  {{"GroupId", 1}, {"Level", 2}, {"Value", 1100}},
                                  {{"GroupId", 1}, {"Level", 3}, {"Value", 1500}},
                                  {{"GroupId", 2}, {"Level", 2}, {"Type", 1}, {"Value", 7}}});
        Use<MasterData::Characters>({{{"BaseHp", 100},
                                      {"HpGradeGrowth", 1},
                                      {"HpLevelGrowth", 1},
                                      {"BaseAttack", 20},
                                      {"AttackGradeGrowth", 1},
                                      {"AttackLevelGrowth", 2}}});
        // The id list holds an empty piece and a letter on purpose: reading it has to pass over
        // both and still reach the 1 at the end.
        Use<MasterData::Veyras>({{{"OrderId", 3},
                                  {"CharacterId", 1},
                                  {"InitWeapon", SignatureGun},
                                  {"SpecialWeaponCategory", 4},
                                  {"SpecialEquipmentIds", "9;;x;1"}},
                                 {{"OrderId", 2}, {"CharacterId", 1}},
                                 {{"OrderId", 1}}});
    }

    static void UseEquipment() {
        Use<MasterData::Weapons>({{{"WeaponCategory", 4}, {"Attack", 101}, {"AmmoSpeed", 1500}},
                                  {{"WeaponCategory", 1}, {"Attack", 200}, {"AttackLevelGrowth", 2}}});
        Use<MasterData::Equipments>({{{"LongWeaponId", 1}},
                                     {{"LongWeaponId", 1}},
                                     {{"LongWeaponId", 1}, {"ShortWeaponId", 2}, {"Atk", 9}},
                                     {{"Atk", 10}, {"AtkGrowth", 2}, {"Hp", 30}, {"HpGrowth", 1}}});
    }
};

TEST_F(CharacterUtilityTest, OwnStatsGrowByGradeAndThenByLevel) {
    const struct {
        int VeyraId, Level, Hp, Attack;
    } cases[] = {
        {Gunner, 0, 111, 22},   {Gunner, 2, 123, 29}, {Gunner, 9, 111, 22},
        {Stranger, 0, 100, 20}, {3, 1, 0, 0},         {0, 1, 0, 0},
    };
    for (const auto& [veyraId, level, hp, attack] : cases) {
        EXPECT_EQ(GetUserVeyraHp(veyraId, level), hp) << veyraId << " at " << level;
        EXPECT_EQ(GetUserVeyraAttack(veyraId, level), attack) << veyraId << " at " << level;
    }
}

// The signature gun earns the 1500 bonus: 101 * 1.5 = 151.5, so 152. The plain gun matches by
// category alone and earns 1200: 121.2, so 122. Category -1 earns neither. The sword's short side
// has 200, plus 7 for level 2, plus the piece's own 9, which is 216; the bonus applies to that
// whole sum, giving 259.2, so 260.
TEST_F(CharacterUtilityTest, AWeaponsBonusDependsOnTheHandThatHoldsIt) {
    const struct {
        int EquipmentId;
        bool IsLong;
        int Category, Attack;
    } cases[] = {
        {SignatureGun, true, 4, 152}, {PlainGun, true, 4, 122}, {SignatureGun, true, -1, 101},
        {PlainGun, false, 4, 0},      {Sword, false, 4, 216},   {Sword, false, 1, 260},
    };
    for (const auto& [equipmentId, isLong, category, attack] : cases) {
        EXPECT_EQ(GetWeaponAttackByEquipmentId(equipmentId, isLong, 2, category, Gunner), attack);
    }
}

TEST_F(CharacterUtilityTest, TotalsCountOnlyWhatIsWorn) {
    // Wearer 0 means nobody wears this ring. It stays out of the totals but still counts among the
    // pieces owned, which is why the last check expects 3.
    Give(Ring, EquipmentType::Ring, 3, 0);
    EXPECT_EQ(GetUserVeyraTotalAttack(Gunner, WeaponTakeType::Long), 22) << "the starting weapon adds nothing";
    EXPECT_EQ(GetEquipment(Gunner, EquipmentType::Weapon).Id(), SignatureGun);
    EXPECT_EQ(GetEquipmentSpeed(Gunner), 1);
    EXPECT_EQ(GetUserVeyraTotalHp(Stranger), 100);

    Give(Sword, EquipmentType::Weapon, 1);
    Give(Ring, EquipmentType::Ring, 1);
    Give(Ring, EquipmentType::Ring, 2);
    // Both worn rings count, each at its own level: 30 HP at level 1 and 30 * 1.1 = 33 at level 2.
    EXPECT_EQ(GetUserVeyraTotalHp(Gunner), 111 + 30 + 33);
    // The long side gives (101 + 9) * 1.2 = 132. The short side's category differs from the
    // agent's, so it stays at 200 + 9 = 209, and Higher picks that one.
    EXPECT_EQ(GetUserVeyraTotalAttack(Gunner, WeaponTakeType::Long), 22 + 132 + 10 + 17);
    EXPECT_EQ(GetUserVeyraTotalAttack(Gunner, WeaponTakeType::Higher), 22 + 209 + 10 + 17);
    EXPECT_EQ(GetEquipmentItemCount(Ring), 3);
}

TEST_F(CharacterUtilityTest, TheNextGradeNeedsTheLevelTheGoldAndTheItems) {
    Use<MasterData::VeyraGrades>({{{"Grade", 3}, {"Gold", 50}, {"RequireItem", 5}, {"RequireItemQuantity", 2}}});
    const auto user = GetDataStore<UserDataStore>();
    const auto badges = MakeShared<Models::UserItem>();
    badges->ItemId = 5;
    GetDataStore<UserItemsDataStore>()->List.push_back(badges);

    // The first row meets every condition; each later row lowers a single value, so a failure
    // points to the condition that was ignored.
    const struct {
        int Level, Gold, Badges;
        bool CanGradeUp;
    } cases[] = {{7, 50, 2, true}, {2, 50, 2, false}, {7, 49, 2, false}, {7, 50, 1, false}};
    for (const auto& row : cases) {
        user->Level.Set(row.Level);
        user->Gold.Set(row.Gold);
        badges->ItemCount = row.Badges;
        EXPECT_EQ(UserVeyraExtensions::CanGradeUp(_gunner), row.CanGradeUp);
    }
    EXPECT_EQ(UserVeyraExtensions::GetGradeText(_gunner), "2/3");
    // Grade 3 gives 100 * 1.5 = 150 against the present 111, a gain of 39. At the limit of 3 there
    // is no next grade, and the gain is 0.
    EXPECT_EQ(GetUserVeyraGradeUpHp(Gunner), 150 - 111);

    _gunner->Grade = 3;
    EXPECT_FALSE(UserVeyraExtensions::NotMaxGradeUp(_gunner));
    EXPECT_EQ(GetUserVeyraGradeUpHp(Gunner), 0);
}

TEST_F(CharacterUtilityTest, TheRosterStartsWithOwnedAgents) {
    std::vector<int> ids;
    const auto everyone = MasterUtility::GetTable<MasterData::Veyras>().ToList();
    for (const MasterData::Veyra& veyra : SortVeyraList(everyone, {_gunner})) {
        ids.push_back(veyra.Id());
    }
    // The gunner leads because it is owned, although its OrderId of 3 is the highest. The other
    // two follow by OrderId, 1 before 2.
    EXPECT_EQ(ids, (std::vector{Gunner, 3, Stranger}));
}

TEST_F(CharacterUtilityTest, ALevelUpListsEveryLevelReached) {
    const auto user = GetDataStore<UserDataStore>();
    user->Level.Set(7);
    user->BeforeLevel.Set(4);
    const auto reached = GetPlayerLevel();
    // The level before is left out and the present one included: from 4 to 7 gives 5, 6 and 7.
    ASSERT_EQ(reached.size(), 3U);
    EXPECT_EQ(reached.front().Level(), 5);
}

} // namespace
} // namespace Quor
