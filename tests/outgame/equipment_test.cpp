/*
 * Checks how owned equipment is listed and chosen for an agent, and what the detail, fusion and
 * crafting dialogs show for a piece. Own builds the pieces and hands the same records to the store
 * and to List; Arranged then filters, sorts and reveals List, while ChooseAutoEquipment is given
 * just an agent. Both answer with piece ids, so an expectation such as 5, 4, 3 refers to places in
 * the list passed to Own. The dialog tests press nodes by name and wait for the dialog's task to
 * end.
 */
#include "app/dialogs/custom_dialog.h"
#include "network/store_writers.h"
#include "outgame/equipment/auto_equip.h"
#include "outgame/equipment/dialogs/equip_detail_dialog.h"
#include "outgame/equipment/equip_content_list.h"
#include "outgame/synthesis/dialogs/equip_synthesis_result_dialog.h"
#include "outgame/synthesis/equip_synthesis_dialog.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/models/home.h"
#include "protocol/schema/veyras.h"
#include "rules/agents/character_utility.h"
#include "tests/support/game_test.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace Quor {
namespace {

using LocalAppConst::AttributeType;
using LocalAppConst::EquipmentType;
using LocalAppConst::WeaponCategory;
using testing::ElementsAre;

constexpr int Kaelis = 8;
constexpr int Me = 100;
constexpr int Other = 101;

// The last digit of a piece's id is its rarity.
constexpr int Pistol = 208000;
constexpr int Star = 209000;
constexpr int Vest = 310010;
constexpr int Coat = 310020;
constexpr int Mail = 310030;
constexpr int Ring = 320010;
constexpr int Owl = 330010;
constexpr int Bangle = 340010;

// Wearer is the id of the player's agent record, such as Me, and not the agent's own number, such
// as Kaelis; 0 means nobody wears the piece.
struct Holding {
    int EquipmentId = 0;
    int Level = 1;
    int Wearer = 0;
    AttributeType Attribute = AttributeType::Normal;
};

class EquipmentTest : public GameTest {
protected:
    /// The pieces are numbered from 1.
    void Own(std::vector<Holding> owned) {
        auto pieces = EquipContentList::Pieces::Empty();
        for (const Holding& piece : owned) {
            // Ids below Vest are weapons and get type 0; for the others the type is the fifth
            // digit from the right. Ring + 5 is 320015, which gives 32 after the division and type
            // 2, with rarity 5 from the last digit.
            pieces.push_back(Share(
                Models::UserEquipment{.Id = pieces.Count() + 1,
                                      .EquipmentId = piece.EquipmentId,
                                      .EquipmentType = piece.EquipmentId < Vest ? 0 : piece.EquipmentId / 10000 % 10,
                                      .RarityRank = piece.EquipmentId % 10,
                                      .Level = piece.Level,
                                      .EquipUserVeyraId = piece.Wearer,
                                      .Attribute = static_cast<int>(piece.Attribute)}));
        }
        StoreWriters::UpdateUserVeyra(Share(Models::UserVeyra{.Id = Me, .VeyraId = Kaelis}));
        StoreWriters::UpdateUserEquipments(pieces);
        List.Put(pieces);
    }

    // The order is filter, sort, reveal, so the limit cuts the sorted list. The 49 lets 50 pieces
    // through, more than most tests here own.
    std::vector<std::int64_t> Arranged(EquipSortType sortType, const EquipFilter& filter = {}) {
        List.Filter(filter);
        List.Sort(sortType);
        List.Reveal(Me, 49);
        std::vector<std::int64_t> ids;
        for (const EquipContent& entry : List.Shown()) {
            ids.push_back(entry.UserEquipment->Id);
        }
        return ids;
    }

    EquipContentList List;
};

TEST_F(EquipmentTest, EachOrderHasItsOwnFirstKeyAndLeavesOutWhatTheAgentWears) {
    Own({{Ring + 5},
         {Vest + 1, 9},
         {Pistol + 1, 1, Other, AttributeType::Fire},
         {Pistol + 1},
         {Star + 2},
         {Vest + 5, 1, Me}});
    // Piece 6 is worn by Me and drops out of all three orders. By rarity, piece 1 (5) and piece 5
    // (2) lead, and the three of rarity 1 stay in the Kind order 4, 3, 2. By level, piece 2 leads
    // with 9, and the rest, all at level 1, again follow the Kind order.
    EXPECT_THAT(Arranged(EquipSortType::Kind), ElementsAre(5, 4, 3, 2, 1));
    EXPECT_THAT(Arranged(EquipSortType::Rarity), ElementsAre(1, 5, 4, 3, 2));
    EXPECT_THAT(Arranged(EquipSortType::Level), ElementsAre(2, 5, 4, 3, 1));
}

TEST_F(EquipmentTest, APieceMustMatchOneValueOfEveryFilter) {
    Own({{Pistol + 4, 1, 0, AttributeType::Fire}, {Star + 5, 1, 0, AttributeType::Fire}, {Star + 4}, {Ring + 1}});
    // Piece 2 fails on rarity 5 and piece 3 on its attribute, while the empty third set excludes
    // nothing.
    EXPECT_THAT(Arranged(EquipSortType::Kind, {{AttributeType::Fire}, {1, 4}, {}}), ElementsAre(1));
    // A weapon category is part of each entry, but it counts for weapons alone: the ring is found
    // although its entry says Sword.
    const EquipFilter pistolsAndRings{.FilterEquips = {{EquipmentType::Weapon, WeaponCategory::HandGun},
                                                       {EquipmentType::Ring, WeaponCategory::Sword}}};
    EXPECT_THAT(Arranged(EquipSortType::Kind, pistolsAndRings), ElementsAre(1, 4));
}

TEST_F(EquipmentTest, APieceThatTheContentNoLongerHasIsNeitherListedNorPutOn) {
    constexpr int Gone = Vest + 9;
    Own({{Gone}, {Vest + 1}, {Gone, 1, Me}});
    // Pieces 1 and 3 have an id that the equipment table lacks. Piece 3 is even worn by Me, yet it
    // does not appear among the agent's equipment below.
    EXPECT_THAT(Arranged(EquipSortType::Kind), ElementsAre(2));
    EXPECT_THAT(ChooseAutoEquipment(Kaelis), ElementsAre(2));
    EXPECT_TRUE(CharacterUtility::GetUserEquipmentList(Kaelis).empty());
}

TEST_F(EquipmentTest, TheLimitShowsOneMoreAndAnEmptySlotReachesPastIt) {
    std::vector<Holding> owned(50, {Vest + 1});
    owned.push_back({Ring + 1});
    Own(owned);
    EXPECT_EQ(Arranged(EquipSortType::Kind).size(), 50u);
    // Of the 51 pieces, a limit of 50 shows all and the answer is true; a limit of 49 leaves the
    // ring out and the answer is false.
    EXPECT_TRUE(List.Reveal(Me, 50));
    EXPECT_FALSE(List.Reveal(Me, 49));

    // Locking for the ring slot brings piece 51 to the front although the limit had cut it off,
    // and the 50 vests stay listed but locked.
    List.LockCategory(EquipmentType::Ring);
    EXPECT_EQ(List.Shown().front().UserEquipment->Id, 51);
    EXPECT_EQ(std::ranges::count(List.Shown(), true, &EquipContent::IsLocked), 50);
}

TEST_F(EquipmentTest, AutoEquipPrefersTheAgentsOwnWeaponAndFillsOnlyOpenSlots) {
    Own({{Star + 5},
         {Pistol + 1},
         {Pistol + 1, 2},
         {Vest + 5, 1, Other},
         {Vest + 1, 10},
         {Vest + 2},
         {Ring + 1, 1, Me},
         {Ring + 1},
         {Ring + 3},
         {Owl + 1},
         {Owl + 2},
         {Bangle + 1},
         {Vest + 2, 5}});
    GetDataStore<UserDataStore>()->Level.Set(2);
    // Pistol 3 beats the rarer star and the pistol of lower level. Vest 13 wins on rarity over 5
    // and on level over 6, while 4 is left to its wearer. Two rings fit: 9 by rarity, then 7,
    // which Me already wears, before its equal 8.
    EXPECT_THAT(ChooseAutoEquipment(Kaelis), ElementsAre(3, 13, 9, 7, 11));
    GetDataStore<UserDataStore>()->Level.Set(8);
    // The higher player level opens two more slots, which the second owl and the bangle fill after
    // the earlier choices.
    EXPECT_THAT(ChooseAutoEquipment(Kaelis), ElementsAre(3, 13, 9, 7, 11, 10, 12));
}

TEST_F(EquipmentTest, AutoEquipRanksTheAgentsKindOfWeaponAboveRarity) {
    TestTables::Use<MasterData::Veyras>({{{"Id", Kaelis}, {"SpecialWeaponCategory", 4}}}); // No weapon is its own.
    Own({{Star + 5}, {Pistol + 1}});
    EXPECT_THAT(ChooseAutoEquipment(Kaelis), ElementsAre(2));
}

TEST_F(EquipmentTest, OfEqualProtectorsAutoEquipTakesTheOneWithTheMostImportantSkill) {
    const auto protector = [](std::int64_t id, std::int64_t skill) {
        return TestTables::RowCells{{"Id", id}, {"Type", 1}, {"Hp", 10}, {"Skill1", skill}};
    };
    // Type, Hp, level and rarity are equal for the three, so Skill1 alone can decide between them.
    TestTables::Use<MasterData::Equipments>(
        {protector(Vest + 1, 0), protector(Coat + 1, 20113), protector(Mail + 1, 20115)});
    Own({{Vest + 1}, {Coat + 1}, {Mail + 1}});
    EXPECT_THAT(ChooseAutoEquipment(Kaelis), ElementsAre(3));
}

TEST_F(EquipmentTest, AFinishedPieceShowsItsValuesWithoutAPriceOrAGain) {
    Own({{Pistol + 1, 9}, {Pistol + 1, 10}});
    // Piece 1 at level 9 can still rise, so a gain and a price are shown; piece 2 at level 10
    // shows the maximum instead. Each dialog is closed before the next pass, which looks for the
    // same node names.
    for (const int id : {1, 2}) {
        const bool isFinished = id == 2;
        const Task<> dialog = CustomDialog<EquipDetailDialogView>::Show(
            Share(EquipDetailDialogParameter{.VeyraId = Kaelis, .UserEquipmentId = id}));
        Loop::RunSeconds(1);
        EXPECT_EQ(TextOf("longWeaponAttackCountText").find("+") == std::string::npos, isFinished);
        EXPECT_EQ(Inspection::Find("levelMaxTextObject").has_value(), isFinished);
        EXPECT_EQ(Inspection::Find("goldCountObject").has_value(), !isFinished);
        PressBack();
        RunUntilDone(dialog);
    }
}

TEST_F(EquipmentTest, AFusionTellsOnlyOfTheSkillThatIsNew) {
    const auto pistol = [](int rarity) {
        return Share(Models::UserEquipment{.EquipmentId = Pistol + rarity, .RarityRank = rarity, .Level = 1});
    };
    const Task<> result = CustomDialog<EquipSynthesisResultDialogView>::Show(
        Share(EquipSynthesisResultDialogParameter{.SynthesizedEquip = pistol(5),
                                                  .UsedSynthesisEquip = pistol(4),
                                                  .MaterialEquipDataList = {pistol(4), pistol(4), pistol(4)}}),
        &EquipSynthesisResultDialogView::OnDismiss);
    Tap("backgroundButton");
    const auto shown = Inspection::VisibleObjects();
    // The rows are counted because a lookup by name would not reveal a second skill row.
    EXPECT_EQ(std::ranges::count_if(shown, [](const auto& line) { return line.Target->Name == "skillContent"; }), 1);
    EXPECT_EQ(TextOf("skillContent/nameText"), "Signed For");
    Tap("okButton");
    RunUntilDone(result);
}

TEST_F(EquipmentTest, ACraftedWeaponShowsBothAttacksEvenWithoutOneOfThem) {
    constexpr int RangedWeapon = 801;
    // The row names a LongWeaponId and no other weapon, so one of the two attacks has nothing
    // behind it.
    TestTables::Use<MasterData::Equipments>({{{"Id", Pistol + 1}, {"LimitLevel", 10}, {"LongWeaponId", RangedWeapon}}});
    const auto pistol = Share(Models::UserEquipment{.EquipmentId = Pistol + 1, .RarityRank = 1, .Level = 1});
    const Task<> result = CustomDialog<EquipSynthesisResultDialogView>::Show(
        Share(EquipSynthesisResultDialogParameter{.SynthesizedEquip = pistol}),
        &EquipSynthesisResultDialogView::OnDismiss);
    Tap("backgroundButton");
    const auto shown = Inspection::VisibleObjects();
    EXPECT_EQ(std::ranges::count_if(shown, [](const auto& line) { return line.Target->Name == "oldNumText"; }), 3);
    Tap("okButton");
    RunUntilDone(result);
}

// Takes the place of the crafting request: the dialog gets a reply that is not null but whose
// fields are all at their defaults.
Task<Shared<Models::ReceiveTimeBonusResponse>> ReplyWithNothing(int, int) {
    co_return MakeShared<Models::ReceiveTimeBonusResponse>();
}

TEST_F(EquipmentTest, ACraftWhoseReplyHoldsNothingStartsOver) {
    const int materials[] = {110005, 110006, 110007};
    auto items = RecordList<Models::UserItem>::Empty();
    for (const int itemId : materials) {
        items.push_back(Share(Models::UserItem{.ItemId = itemId, .ItemCount = 9}));
    }
    StoreWriters::UpdateUserItems(items);
    const auto workshop = CustomDialog<EquipSynthesisDialogView>::Open(
        Share(EquipSynthesisDialogParameter{.IsEquipSynthesis = false, .OnSynthesisItem = ReplyWithNothing}));
    for (const int itemId : materials) {
        Tap("item" + std::to_string(itemId));
    }
    Tap("decisionButton");
    // The button's disappearance shows that the craft went ahead. The extra second lets the dialog
    // settle before the check that no chosen material is left.
    EXPECT_TRUE(RunUntil([] { return !Inspection::Find("decisionButton"); }));
    Loop::RunSeconds(1);
    EXPECT_FALSE(Inspection::Find("materialIcon"));
}

} // namespace
} // namespace Quor
