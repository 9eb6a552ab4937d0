/*
 * Checks the lookups that join master tables with the player's stored state: constants, terms,
 * shops, growth, skills, chapters, stages and voices. A test replaces just the tables it needs,
 * sets the server time or the player's records where these matter, and compares the ids or values
 * that come back. Rows given without an Id are numbered from 1 in order, and the expected ids rely
 * on that. Many cases pin down what happens at a boundary, with a badly formed list or with an id
 * that has no row.
 */
#include "base/format.h"
#include "base/ordered_map.h"
#include "base/text.h"
#include "battle/buffs/skills/skill_pool.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/rates.h"
#include "masterdata/queries/shops.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "masterdata/queries/weapons.h"
#include "masterdata/system_voice.h"
#include "network/store_writers.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/progress_stores.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/master_const.h"
#include "protocol/models/event.h"
#include "protocol/schema/abilities.h"
#include "protocol/schema/ability_specs.h"
#include "protocol/schema/buff_effects.h"
#include "protocol/schema/buffs.h"
#include "protocol/schema/chapter_buffs.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/event_quests.h"
#include "protocol/schema/floors.h"
#include "protocol/schema/game_constants.h"
#include "protocol/schema/growths.h"
#include "protocol/schema/items.h"
#include "protocol/schema/npcs.h"
#include "protocol/schema/recipes.h"
#include "protocol/schema/season_rewards.h"
#include "protocol/schema/shop_items.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/skill_selects.h"
#include "protocol/schema/skills.h"
#include "protocol/schema/specs.h"
#include "protocol/schema/stages.h"
#include "protocol/schema/veyras.h"
#include "protocol/schema/wall_groups.h"
#include "protocol/schema/walls.h"
#include "protocol/schema/waves.h"
#include "protocol/schema/weapons.h"
#include "rules/agents/character_utility.h"
#include "rules/buff_utility.h"
#include "rules/growth_utility.h"
#include "rules/queries/player_chapters.h"
#include "rules/queries/player_holdings.h"
#include "rules/queries/skills.h"
#include "rules/queries/terms.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "tests/support/engine_test.h"
#include "tests/support/master_tables.h"

#include <gmock/gmock.h>

#include <set>

namespace Quor::MasterUtility {
namespace {

using namespace MasterData;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using TestTables::Use;

// Keeps order and duplicates, so a comparison with ElementsAre also checks sorting and repeated
// rows.
template <class TRow>
std::vector<int> Ids(const std::vector<TRow>& rows) {
    std::vector<int> ids;
    for (const TRow& row : rows) {
        ids.push_back(row.Id());
    }
    return ids;
}

class MasterQueries : public EngineTest {
protected:
    MasterQueries() { TestTables::UsePacked(); }
    ~MasterQueries() override { DataStoreManager::Instance().DeleteAllDataStore(); }

    // Terms are judged by the time stored here and not by the machine's clock, which lets a test
    // choose its own present.
    static void SetServerTime(std::int64_t seconds) {
        GetDataStore<ApiAccessDataStore>()->Apply({.Time = DateTime::FromUnixSeconds(seconds)});
    }

    // Giving the same id again replaces the earlier record, so a test can raise an ability by
    // calling this twice.
    static void OwnAbility(int id, int level) {
        const auto ability = MakeShared<Models::UserAbility>();
        ability->Id = ability->AbilityId = id;
        ability->Level = level;
        GetDataStore<UserAbilitiesDataStore>()->SetSome(ability);
    }
};

TEST_F(MasterQueries, Constants) {
    // The first of two rows with the same key wins, and spaces around a value are ignored.
    Use<GameConstants>({
        {{"TextKey", "spaced"}, {"Value", " -42 "}},
        {{"TextKey", "spaced"}, {"Value", "7"}},
        {{"TextKey", "half"}, {"Value", "0.5"}},
        {{"TextKey", "yes"}, {"Value", " TRUE "}},
        {{"TextKey", "one"}, {"Value", "1"}},
    });
    EXPECT_EQ(GetConstInt("spaced"), -42);
    EXPECT_EQ(GetConstInt("half"), 0);
    EXPECT_EQ(GetConstFloat("half"), 0.5F);
    EXPECT_TRUE(GetConstBoolOrDefault("yes", false));
    // A value that is present but is not the word true reads as false. The default does not step
    // in, as the next check with true shows.
    EXPECT_FALSE(GetConstBoolOrDefault("one", false));
    EXPECT_FALSE(GetConstBoolOrDefault("one", true));
    EXPECT_EQ(GetConstInt("late"), 0);

    // The key was looked up before this table arrived, so the answer of 0 must not be remembered.
    Use<GameConstants>({{{"TextKey", "late"}, {"Value", "3"}}});
    EXPECT_EQ(GetConstInt("late"), 3);
    EXPECT_THAT(GetDelimitedIntList("3;;7;x;12"), ElementsAre(3, 7, 12));
}

TEST_F(MasterQueries, TermsExcludeTheirEnds) {
    struct Case {
        std::int64_t Start;
        std::int64_t End;
        bool IsOpen;
    };
    SetServerTime(1000);
    // At time 1000 a term is open strictly between its ends, so starting or ending at 1000 is
    // closed. Two zeros mean no limit, and a start of 0 with a later end is open, but a start of 5
    // with an end of 0 is closed.
    const Case cases[] = {{0, 0, true},     {0, 1001, true},     {999, 1001, true},
                          {0, 1000, false}, {1000, 2000, false}, {5, 0, false}};
    for (const auto& [start, end, isOpen] : cases) {
        EXPECT_EQ(IsLimitTimeClear(start, end), isOpen) << start << " to " << end;
        EXPECT_EQ(IsLimitTimeClear(start, end, DataEndTime(1000)), isOpen) << start << " to " << end;
    }
}

TEST_F(MasterQueries, AnEventOverridesTheTermOfItsRows) {
    SetServerTime(1000);
    GetDataStore<UserDataStore>()->Country.Set("US");
    // The player is in US. The second event's list has a space before US, and the name has to
    // match exactly, so that event is closed to this player. The third ended at 500.
    Use<EventManagements>({
        {{"TargetCountries", "JP,US"}, {"EndAt", 2000}},
        {{"TargetCountries", "JP, US"}},
        {{"EndAt", 500}},
    });
    // Pack 1 shows although its own end has passed, because the open event decides. Packs 2 and 3
    // fall with their events, 4 names an event that has no row, and 5 has no event and is past its
    // own end. Pack 6 has neither event nor limit and shows.
    Use<ShopPacks>({
        {{"EventManagementId", 1}, {"EndAt", 1}},
        {{"EventManagementId", 2}},
        {{"EventManagementId", 3}},
        {{"EventManagementId", 99}},
        {{"EndAt", 1}},
        {},
    });
    Use<ChapterBuffs>({{{"EventManagementId", 3}, {"VeyraIds", "8"}}, {{"EventManagementId", 1}, {"VeyraIds", "3;8"}}});

    EXPECT_THAT(Ids(GetShopPackList(0)), ElementsAre(1, 6));
    // An empty DateTime means the server's present, when event 3 is over. At 100 both events are
    // open and the second row comes first.
    EXPECT_THAT(Ids(GetChapterBuffList(8, DateTime())), ElementsAre(2));
    EXPECT_THAT(Ids(GetChapterBuffList(8, DataEndTime(100))), ElementsAre(2, 1));
    EXPECT_THAT(GetChapterBuffList(9, DateTime()), IsEmpty());
}

TEST_F(MasterQueries, ABoxGachaCanOutliveItsEvent) {
    Use<EventManagements>({{{"Type", 4}, {"EndAt", 1000}}});
    Use<EventQuests>({{{"EventManagementId", 1}}});
    EXPECT_FALSE(ShowBoxEvent());

    const auto box = MakeShared<Models::Gacha>();
    box->Category = LocalAppConst::GachaCategory::BoxEventGacha;
    box->EndAt = DateTime::FromUnixSeconds(2000);
    GetDataStore<GachaResultDataStore>()->PlayGachaResponse()->Gachas = {box};
    // The event ends at 1000 and the box at 2000. At 500 the event itself still runs, at 2500 the
    // box is closed too, and only the time between counts as the box outliving its event.
    for (const auto& [now, isShown] : {std::pair(500, false), {1500, true}, {2500, false}}) {
        SetServerTime(now);
        EXPECT_EQ(ShowBoxEvent(), isShown) << now;
    }
}

TEST_F(MasterQueries, QuantitiesGrowExactlyAndStatsInDoubles) {
    Use<Growths>({
        {{"GroupId", 4}, {"Level", 2}, {"Type", 1}, {"Value", -5}},
        {{"GroupId", 5}, {"Level", 1}, {"Value", 1500}},
        {{"GroupId", 5}, {"Level", 2}, {"Value", 1100}},
        {{"GroupId", 6}, {"Level", 1}, {"Type", 2}, {"Value", 9}},
    });
    // The last two columns are the same base of 100 grown as a quantity and as a stat. They part
    // at 1100, where the quantity is exactly 110 and the stat 111, because doubles put it just
    // above 110 before rounding up. Type 1 adds its value, here -5; level 3 has no row and Type 2
    // has no effect, so both leave 100.
    const int cases[][4] = {{4, 2, 95, 95}, {5, 1, 150, 150}, {5, 2, 110, 111}, {5, 3, 100, 100}, {6, 1, 100, 100}};
    for (const auto& [group, level, quantity, stat] : cases) {
        EXPECT_EQ(GrowthUtility::CalcGrowth(100, GetGrowth(group, level)), quantity);
        EXPECT_EQ(CharacterUtility::CalcGrowth(100, GetGrowth(group, level)), stat);
    }
    EXPECT_EQ(BuffUtility::GetIntValue(100, 5, 1), 100);

    Use<Items>({{{"QuantityGrowth", 5}}});
    Use<ShopItems>(
        {{{"ItemId", 1}, {"ItemQuantity", 3}, {"IsQuantityGrowth", 1}}, {{"ItemId", 1}, {"ItemQuantity", 3}}});
    GetDataStore<UserDataStore>()->Level.Set(1);
    // Level 1 grows 3 by 1500 to 4.5, which rounds up to 5. Growth needs both the flag on the row
    // and the argument; without either, the count stays 3.
    EXPECT_THAT(GrowthUtility::GetBuyItemCountList({}, true), ElementsAre(5, 3));
    EXPECT_THAT(GrowthUtility::GetBuyItemCountList({}, false), ElementsAre(3, 3));
}

TEST_F(MasterQueries, Goods) {
    Use<Recipes>({{{"MaterialItem1", 7}, {"MaterialItem2", 9}}, {{"MaterialItem1", 8}, {"MaterialItem3", 7}}});
    EXPECT_THAT(Ids(GetRecipes(7)), ElementsAre(1, 2));
    // A recipe has to contain every material asked for, in whichever slot: 7 is in the third slot
    // of recipe 2. An empty request matches nothing, although it could be said to fit each recipe.
    EXPECT_THAT(Ids(GetRecipe(std::vector{7, 8}).value()), ElementsAre(2));
    EXPECT_FALSE(GetRecipe(std::vector<int>()));

    Use<SeasonRewards>({{{"Step", 3}}, {{"Step", 1}}, {{"Step", 1}}});
    // Sorted by step, with rows of equal step keeping their table order.
    EXPECT_THAT(Ids(GetSeasonRewards(0)), ElementsAre(2, 3, 1));

    Use<Veyras>({{{"Id", 4}, {"ShopPackIds", "3;"}}});
    Use<Items>({{{"Category", 6}, {"Value1", 999}}, {{"Category", 6}, {"Value1", 4}}});
    Use<ShopItems>({{{"ItemId", 1}}, {{"ItemId", 2}}});
    // The first item points to agent 999, who has no row; the search goes on to the next item
    // instead of giving up.
    EXPECT_EQ(GetVeyraByShopItems(GetShopItemList(0)).Id(), 4);
    // This list is read strictly: the empty piece after the semicolon in "3;" throws, where
    // GetDelimitedIntList would skip it.
    EXPECT_THROW(GetShopPackIdsByVeyra(GetVeyra(4)), FormatError);
}

TEST_F(MasterQueries, WeaponKinds) {
    Use<Weapons>({{{"AttackType", 9}, {"AmmoMobility", 2}, {"Orbit", 1}}, {{"AttackType", 10}}, {{"AttackType", 5}}});

    EXPECT_TRUE(IsAmmoMobilityRotate(GetWeapon(1)));
    EXPECT_FALSE(IsParabola(GetWeapon(1)));
    // Attack type 10 is neither long nor short, yet it can hit several times, so not being long
    // does not imply being short.
    EXPECT_FALSE(IsLongAttackType(GetWeapon(2)) || IsShortAttackType(GetWeapon(2)));
    EXPECT_TRUE(CanMultiAttack(GetWeapon(2)));
    EXPECT_FALSE(CanMultiAttack(GetWeapon(3)));
    // A default Weapon is what a caller may hold when there was no row; these questions answer no
    // for it.
    EXPECT_FALSE(IsAttackTypeShoot(Weapon()) || IsLongAttackType(Weapon()) || CanMultiAttack(Weapon()));
}

TEST_F(MasterQueries, AbilitiesAtTheirLimit) {
    Use<Abilities>({{{"Id", 1}, {"Weight", 1}}, {{"Id", 2}}, {{"Id", TimeBonusAbilityId}, {"Weight", 1}}});
    Use<AbilitySpecs>({{{"AbilityId", 1}, {"Level", 1}}, {{"AbilityId", 1}, {"Level", 2}, {"SpecId", 1}}});
    Use<Specs>({{{"SpecEffectId", 104}, {"ValueA", "50"}}});

    // Ability 1 has specs up to level 2, so level 1 is below its limit. Ability 2 is not owned,
    // but its weight is 0 and it does not hold the result back.
    OwnAbility(1, 1);
    EXPECT_FALSE(IsLevelLimitAbility());
    EXPECT_EQ(BuffUtility::CalcEquipBonusStatus(100), 100);
    OwnAbility(1, 2);
    EXPECT_TRUE(IsLevelLimitAbility());
    // The spec belongs to level 2 and counts in thousandths: 50 adds 5 to 100.
    EXPECT_EQ(BuffUtility::CalcEquipBonusStatus(100), 105);
    // Nothing but this time changes, and the limit no longer counts as reached.
    GetDataStore<UserDataStore>()->TimeBonusReceivedAt.Set(DateTime::Now());
    EXPECT_FALSE(IsLevelLimitAbility());
}

TEST_F(MasterQueries, ASkillsEffectMayComeFromAListInItsSpec) {
    Use<Buffs>({{{"BuffEffectId", 1001}}, {{"BuffEffectId", 1004}}});
    Use<BuffEffects>({{{"Id", 1004}, {"WeaponCategory15", 4}}});
    Use<Specs>({{{"SpecEffectId", 101}, {"ValueA", "2;99;1"}}});
    Use<Skills>({{{"SpecId", 1}}, {{"BuffId", 1}, {"SpecId", 1}}});

    // The spec's list decides the order, so buff 2 comes first, and id 99, which has no row, drops
    // out.
    EXPECT_THAT(GetBuffList(GetSpec(1)), ElementsAre(GetBuff(2), GetBuff(1)));
    // Skill 1 has no buff of its own, so its spec's list is used, and buff 2 leads to the effect
    // whose fifteenth category slot holds 4. Skill 2 names buff 1 directly; the same list is then
    // not consulted, and category 4 fails.
    EXPECT_TRUE(IsEffectBuffTargetWeaponCategory(1, {3, 4}));
    EXPECT_FALSE(IsEffectBuffTargetWeaponCategory(1, 3));
    EXPECT_FALSE(IsEffectBuffTargetWeaponCategory(2, 4));

    // The third row repeats skill 2 without a weight; it neither adds a second entry nor
    // overwrites the 5.
    Use<SkillSelects>({{{"SkillId", 2}, {"Weight", 5}}, {{"SkillId", 1}, {"Weight", 6}}, {{"SkillId", 2}}});
    EXPECT_THAT(GetSkillSelectList(0, nullptr), ElementsAre(Pair(2, 5), Pair(1, 6)));
}

TEST_F(MasterQueries, BuffValuesShowTheirNextLevelUntilTheLimit) {
    Use<Growths>({{{"GroupId", 1}, {"Level", 2}, {"Type", 1}, {"Value", 30}}});
    // Percentages are stored in tenths: 125 reads as 12.5, and the next level's 30 as 3.
    const std::string rising = Format(TextManager::Get("buff_value_percentage_lvup"), "12.5", "3");

    // Each occurrence of the placeholder is replaced and other placeholders stay. The later calls
    // pass true and show no next level: with 0 the number appears as it is, and with 2 the
    // placeholder becomes empty.
    EXPECT_EQ(ReplaceBuffValueText(1, false, "{a} {a} {b}", 125, 1, 1, "{a}"), rising + " " + rising + " {b}");
    EXPECT_EQ(ReplaceBuffValueText(1, true, "{a}", 125, 1, 0, "{a}"),
              Format(TextManager::Get("buff_value_direct"), 125));
    EXPECT_EQ(ReplaceBuffValueText(1, true, "{a}", 125, 1, 2, "{a}"), "");
}

// An increase rounds up, 106.05 to 107, and a decrease rounds down, 95.95 to 95, unless the last
// argument is true, which gives 96. Tiny float errors must not trigger a step: 1.1F is slightly
// more than 1.1, yet 100 gives 110. Negative factors stop at 0.
TEST(BuffUtility, RoundsAwayFromTheBaseValue) {
    EXPECT_EQ(BuffUtility::GetBuffedValue(100, 1.1F, false), 110);
    EXPECT_EQ(BuffUtility::GetBuffedValue(101, 1.05F, false), 107);
    EXPECT_EQ(BuffUtility::GetBuffedValue(101, 0.95F, false), 95);
    EXPECT_EQ(BuffUtility::GetBuffedValue(101, 0.95F, true), 96);
    EXPECT_EQ(BuffUtility::GetBuffedValue(7, 1.0000001F, false), 7);
    EXPECT_EQ(BuffUtility::GetBuffedValue(7, -2.0F, false), 0);
    EXPECT_EQ(BuffUtility::CalcDebuffEffectDamage(101, 0.1F), 11);
}

TEST_F(MasterQueries, ChapterLocks) {
    Use<Chapters>({{{"UnlockChapterId", "0"}}, {{"UnlockChapterId", "101;102"}}});
    const auto record = [](int chapterId, int wins) {
        const auto chapter = MakeShared<Models::UserChapter>();
        chapter->ChapterId = chapterId;
        chapter->WinCount = wins;
        return chapter;
    };
    const auto store = GetDataStore<UserChaptersDataStore>();
    const Chapter chapter = GetChapter(2);

    // Chapter 2 needs wins in both 101 and 102, and 102 has none. Chapter 999 is won but is not
    // among the requirements, so asking about it still answers locked.
    store->Set({record(101, 1), record(102, 0), record(999, 1)});
    EXPECT_FALSE(ChapterExtensions::IsLock(GetChapter(1)));
    EXPECT_TRUE(ChapterExtensions::IsLock(chapter));
    EXPECT_FALSE(ChapterExtensions::CheckLock(chapter, 101));
    EXPECT_TRUE(ChapterExtensions::CheckLock(chapter, 999));
    // Event chapters have a list of their own, so the win in the ordinary chapter 101 does not
    // count here until the same id is added there.
    EXPECT_TRUE(ChapterExtensions::CheckEventIdLock(chapter, 101));
    StoreWriters::UpdateUserEventChapterList({Share(Models::UserEventChapter{.ChapterId = 101, .WinCount = 1})});
    EXPECT_FALSE(ChapterExtensions::CheckEventIdLock(chapter, 101));
    store->Set({record(101, 1), record(102, 1)});
    EXPECT_FALSE(ChapterExtensions::IsLock(chapter));
}

TEST_F(MasterQueries, AStageNamesItsFloorsAndItsNpc) {
    Use<Npcs>({{}, {}});
    Use<Stages>({
        {{"ChapterId", 1}, {"StageNumber", 1}, {"FloorGroupId", 6}, {"NpcId", 1}},
        {{"ChapterId", 1}, {"StageNumber", 2}, {"FloorGroupId", 7}, {"NpcId", 2}},
    });
    EXPECT_EQ(StagesExtensions::GetFloorGroupId(GetTable<Stages>(), 1, 2), 7);
    // A stage number without a row gives 0 or an invalid row, not the nearest stage.
    EXPECT_EQ(StagesExtensions::GetFloorGroupId(GetTable<Stages>(), 1, 3), 0);
    EXPECT_EQ(GetNpcByStageNumber(1, 2).Id(), 2);
    EXPECT_FALSE(GetNpcByStageNumber(1, 3).IsValid());

    Use<Waves>({{{"Mode", 0}}, {{"Mode", 1}}, {{"Mode", 2}}});
    EXPECT_EQ(GetWaveMode(GetWave(2)), WaveMode::NPC);
    EXPECT_EQ(GetWaveMode(GetWave(3)), WaveMode::Enemy);
}

TEST_F(MasterQueries, AnAgentSaysOneOfItsLinesForTheOccasion) {
    using enum SystemVoiceConstants::SystemVoiceType;
    const Wrapper::SystemVoiceWrapperData agent{.Voices = {{MailVoice, {4, 5}}}};
    std::set<int> said;
    // If both lines are equally likely, 50 draws miss one of them about once in 2^49 runs, so the
    // random choice does not make this test unreliable.
    for (int draw = 0; draw < 50; ++draw) {
        said.insert(agent.GetRandomVoice(MailVoice));
    }
    EXPECT_THAT(said, ElementsAre(4, 5));
    EXPECT_EQ(agent.GetRandomVoice(ShopVoice), 0);
}

TEST_F(MasterQueries, StageElementsAndWalls) {
    using enum LocalAppConst::AttributeType;
    // Weaknesses come first, marked true, then resistances, and an element repeated on the same
    // side is listed once. Fire is on both sides and appears twice. The empty piece after "5;" is
    // not skipped but read as Normal.
    Use<Stages>({{{"ResistAttribute", "2"}, {"WeakAttribute", "2;5"}}, {{"WeakAttribute", "5;"}}});
    EXPECT_THAT(GetStageAttributeFromChapter(0),
                ElementsAre(Pair(Fire, true), Pair(Water, true), Pair(Normal, true), Pair(Fire, false)));

    Use<Floors>({{{"WallGroupId", 1}}});
    // Wall 2 is in the group but on another side, and wall 4 is on the left but not in the group,
    // so just 1 and 3 may be drawn.
    Use<Walls>({{{"Attribute", 1}}, {{"Attribute", 2}}, {{"Attribute", 1}}, {{"Attribute", 1}}});
    Use<WallGroups>(
        {{{"GroupId", 1}, {"WallId", 1}}, {{"GroupId", 1}, {"WallId", 2}}, {{"GroupId", 1}, {"WallId", 3}}});
    std::set<int> drawn;
    for (int draw = 0; draw < 50; ++draw) {
        drawn.insert(GetWall(1, MasterConst::MapWallAttribute::LeftWall).Id());
    }
    EXPECT_THAT(drawn, ElementsAre(1, 3));
    EXPECT_FALSE(GetWall(1, MasterConst::MapWallAttribute::TopWall).IsValid());
}

} // namespace
} // namespace Quor::MasterUtility
