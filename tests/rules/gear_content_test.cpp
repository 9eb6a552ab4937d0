/*
 * Checks that the game's own equipment, weapon, recipe and drop tables fit together, rather than
 * testing code on made-up rows. Each test walks a whole table and follows its ids into others, so
 * a new row is covered as soon as it is added. The helpers give the two values that need more than
 * one lookup: how strong a piece is, and which items battles can drop.
 */
#include "masterdata/queries/items.h"
#include "masterdata/queries/resources.h"
#include "masterdata/queries/tables.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/buff_priorities.h"
#include "protocol/schema/disassemblies.h"
#include "protocol/schema/drop_groups.h"
#include "protocol/schema/effects.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/item_packs.h"
#include "protocol/schema/items.h"
#include "protocol/schema/recipes.h"
#include "protocol/schema/stages.h"
#include "protocol/schema/weapons.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/skills.h"
#include "tests/support/game_test.h"

#include <set>

namespace Quor {
namespace {

using namespace MasterData;
using MasterUtility::GetTable;

class GearContent : public GameTest {
protected:
    /// The sum of what the piece's card shows at level 1.
    static int Strength(const Equipment& piece) {
        using namespace CharacterUtility;
        // Weapon attack already contains the piece's own Atk, so the larger of the two is taken
        // instead of their sum; a piece with no long weapon falls back to Atk. Category -1 and
        // agent 0 keep agent bonuses out of the comparison.
        return std::max(GetWeaponAttackByEquipmentId(piece.Id(), true, 1, -1, 0), piece.Atk()) + piece.Hp();
    }

    // Follows each stage to its drop group and from there to the item packs, collecting direct
    // drops and pack contents alike. Items that no stage leads to stay out, even if a drop group
    // lists them.
    static std::set<int> DroppedItemIds() {
        std::set<int> ids;
        for (const Stage& stage : GetTable<Stages>()) {
            for (const DropGroup& drop : GetTable<DropGroups>().Where(&DropGroup::GroupId, stage.DropGroupId())) {
                ids.insert(drop.ItemId());
                for (const ItemPack& pack : GetTable<ItemPacks>().Where(&ItemPack::GroupId, drop.ItemPackGroupId())) {
                    ids.insert(pack.ItemId());
                }
            }
        }
        return ids;
    }
};

TEST_F(GearContent, EveryPieceBreaksDownRanksItsBuffsAndMergesIntoAStrongerOne) {
    constexpr int Legend = 5;
    for (const Equipment& piece : GetTable<Equipments>()) {
        SCOPED_TRACE(piece.Id());
        EXPECT_EQ(GetTable<Disassemblies>().Where(&Disassembly::BaseItemId, piece.Id()).size(), 1);
        // A 0 means the slot holds no buff; other ids need a priority row.
        for (const int buffId : {piece.ValueType1(), piece.Skill1(), piece.Skill2()}) {
            EXPECT_TRUE(buffId == 0 || MasterUtility::GetBuffPriority(buffId).IsValid()) << buffId;
        }
        // Pieces of rarity 5 and up end the chain and need no successor. Below that, merging must
        // raise rarity by exactly one and strength by more than a fifth: a piece of 100 needs a
        // successor of at least 121, as 120 fails.
        if (const int rarity = MasterUtility::GetItem(piece.Id()).Rarity(); rarity < Legend) {
            const Equipment next = MasterUtility::GetEquipment(piece.NextEquipment());
            EXPECT_EQ(MasterUtility::GetItem(next.Id()).Rarity(), rarity + 1);
            EXPECT_GT(Strength(next), Strength(piece) * 1.2);
        }
    }
}

TEST_F(GearContent, EverySwingSoundsLikeItsWeapon) {
    for (const Equipment& piece : GetTable<Equipments>()) {
        const Weapon swing = MasterUtility::GetWeaponByEquipmentId(piece.Id(), /*isLong=*/false);
        // A piece without a short weapon has no swing to hear, so an invalid row passes.
        EXPECT_TRUE(!swing.IsValid() ||
                    MasterUtility::GetEffect(swing.EffectLanding()).SeId() != SoundDefine::SEType::None)
            << piece.Id();
    }
}

TEST_F(GearContent, EveryLineMaterialAndStoneDropsInBattle) {
    constexpr int FirstStone = 199992;
    constexpr int LastStone = 199998;
    const std::set<int> dropped = DroppedItemIds();
    for (const Equipment& piece : GetTable<Equipments>()) {
        // Pieces above rarity 1 are exempt from the drop rule.
        EXPECT_TRUE(MasterUtility::GetItem(piece.Id()).Rarity() > 1 || dropped.contains(piece.Id())) << piece.Id();
    }
    for (const Recipe& recipe : GetTable<Recipes>()) {
        for (const int itemId : {recipe.MaterialItem1(), recipe.MaterialItem2(), recipe.MaterialItem3()}) {
            EXPECT_TRUE(dropped.contains(itemId)) << itemId;
        }
    }
    // Both ends belong to the range, which makes seven stones.
    for (int stoneId = FirstStone; stoneId <= LastStone; ++stoneId) {
        EXPECT_TRUE(dropped.contains(stoneId)) << stoneId;
    }
}

} // namespace
} // namespace Quor
