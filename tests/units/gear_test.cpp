/*
 * Fights on the test range with weapons, rings, familiars and whole outfits, and compares what
 * targets lose with fixed figures or with the values of the master data. Gear and Party are set
 * first, StartRange then builds the battle from them, and the tests add targets and play time
 * forward. The weapon tests share one measuring method that returns a loss for each target, in the
 * order in which the places were given. Pieces are addressed by the id of their line, and the
 * legend is found by adding ToLegend.
 */
#include "base/format.h"
#include "battle/ai/familiar.h"
#include "battle/ai/familiar_unit.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/flow/pools/battle_pool_table.h"
#include "battle/units/player_unit_info.h"
#include "engine/animation/spring_bones.h"
#include "engine/assets/templates.h"
#include "masterdata/queries/tables.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/skill_selects.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/skills.h"
#include "tests/support/range_test.h"

#include <algorithm>

namespace Quor {
namespace {

constexpr int Kaelis = 8;
constexpr int Pellis = 9;
/// From a line's first id to its legend's.
constexpr int ToLegend = 4;

// Asks the unit's own buff manager, so a familiar answers for itself and not for its agent.
bool HoldsBothSkills(Ref<UnitBase> unit, int equipmentId) {
    const MasterData::Equipment piece = MasterUtility::GetEquipment(equipmentId);
    return unit->BuffManager->HasBuff(piece.Skill1()) && unit->BuffManager->HasBuff(piece.Skill2());
}

struct Armed {
    int EquipmentId;
    /// What one attack costs each of `Formation`.
    std::vector<int> Losses;
    /// What it costs each of `Huddle`, when shots do no harm.
    std::vector<int> SwingLosses;
};

// GoogleTest prints a parameter through this overload, so a failure names the piece by its id.
void PrintTo(const Armed& armed, std::ostream* out) {
    *out << armed.EquipmentId;
}

/// The nearest, one in line behind it, one beside it, and one out of the way.
constexpr Vector2 Formation[] = {{0, 4}, {0, 7}, {1.5F, 4.3F}, {-4.5F, 9}};
/// In front, to the side and behind.
constexpr Vector2 Huddle[] = {{0, 1.3F}, {1.6F, 0.2F}, {0, -1.7F}};

class WeaponInPlay : public RangeTest, public testing::WithParamInterface<Armed> {
protected:
    // The piece has to be in Gear before StartRange, which is why the tests of this fixture call
    // this first.
    void Arm(int equipmentId) {
        Party = {Kaelis};
        Gear = {equipmentId};
        StartRange();
    }

    // Targets are added in the order of the offsets, and their losses come back in that order, so
    // an expected list can be matched by index. The targets are defeated at the end, which lets
    // one test measure twice without the first group standing in the way of the second.
    static std::vector<int> LossesOfOneAttack(std::span<const Vector2> offsets, const std::string& picture) {
        std::vector<Ref<EnemyUnit>> targets;
        std::ranges::transform(offsets, std::back_inserter(targets), AddTarget);
        AttackOnce();
        // The result goes unread on purpose of the measurement: when the first target is never
        // hit, the wait ends after two seconds and the loss of 0 tells of it, as for the huddle of
        // 204001.
        Play(2, [&] { return Lost(targets.front()) > 0; });
        Play(0.05);
        Shot(Format("{0}_{1}", picture, GetParam().EquipmentId));
        // Later strikes, and those on targets further back, still count towards the losses.
        Play(2.5);

        std::vector<int> losses;
        std::ranges::transform(targets, std::back_inserter(losses), Lost);
        std::ranges::for_each(targets, Defeat);
        return losses;
    }
};

TEST_P(WeaponInPlay, FightsInItsOwnWay) {
    Arm(GetParam().EquipmentId);
    // Both strengths get the same figure, so the expected losses do not depend on the stats of the
    // agent or the piece.
    Agent()->UnitStatus.Atk = Agent()->UnitStatus.MeleeAtk = Atk;
    EXPECT_EQ(LossesOfOneAttack(Formation, "shot"), GetParam().Losses);

    // With Atk at zero a shot does no harm, and what the huddle loses comes from MeleeAtk.
    Agent()->UnitStatus.Atk = 0;
    EXPECT_EQ(LossesOfOneAttack(Huddle, "swing"), GetParam().SwingLosses);
}

TEST_P(WeaponInPlay, ItsLegendHoldsBothSkillsAndHitsFarHarder) {
    const int commonId = GetParam().EquipmentId;
    Arm(commonId + ToLegend);
    EXPECT_TRUE(HoldsBothSkills(Agent(), commonId + ToLegend));
    // The yardstick is the agent's own attack plus that of the common piece. For 201001 the legend
    // is 201005, and its attack must take more than twice this sum from the nearest target.
    const int commonAttack = CharacterUtility::GetUserVeyraAttack(Kaelis, 1, false) +
                             CharacterUtility::GetWeaponAttackByEquipmentId(commonId, true, 1, -1, 0);
    EXPECT_GT(LossesOfOneAttack(Formation, "legend").front(), 2 * commonAttack);
}

TEST_P(WeaponInPlay, HitsWithAnyOneSkillThatItIsOfferedAndItsShotsEnd) {
    constexpr int LaterChaptersPool = 2;
    Arm(GetParam().EquipmentId);
    const Ref<EnemyUnit> target = AddTarget(Formation[0]);
    AddTarget(Formation[2]);
    for (const auto& offer : MasterUtility::GetTable<MasterData::SkillSelects>()) {
        const int skillId = offer.SkillId();
        // An offer is passed over when it belongs to another group, when the agent cannot take it
        // now, or when it does not apply to the category of the weapon in hand.
        if (offer.GroupId() != LaterChaptersPool || !Buffs()->CanAddSkillInfo(skillId) ||
            !MasterUtility::IsEffectBuffTargetWeaponCategory(skillId, Agent()->Weapon.WeaponCategory())) {
            continue;
        }
        Buffs()->AddBuffInfo(skillId);
        // Health and place are put back for each skill. A loss left from the skill before would
        // end the wait below at once, and a target that was pushed away might be missed.
        target->UnitStatus.Hp = PlentyOfHp;
        target->GetNode()->SetPosition(PlayerSpot + Vector3::Forward * Formation[0].y);
        AttackOnce();
        EXPECT_TRUE(Play(2, [&] { return Lost(target) > 0; })) << skillId;
        // Taken off again, so that the next skill is tried without this one.
        Buffs()->RemoveBuffInfo(skillId);
        HoldFire(Agent());
    }
    Buffs()->Dispose();
    // A shot that never ended would keep its model under this node, and the wait below would run
    // out.
    const Ref<Node> rented =
        BattlePoolManager::Instance()->GetPoolTable(PoolType::BulletModel)->Area(CacheArea::Temporary);
    EXPECT_TRUE(Play(10, [&] { return rented->Children().empty(); }));
}

TEST_P(WeaponInPlay, ServesTheAgentsShadowsToo) {
    constexpr int ShadowSquad = 10770;
    Arm(GetParam().EquipmentId);
    const Ref<EnemyUnit> target = AddTarget({0, 6});
    Buffs()->AddBuffInfo(ShadowSquad);
    AttackOnce();
    Play(2.5);
    // No further attack is ordered after this reading, so a loss that still grows must come from
    // the shadows.
    const int lostSoFar = Lost(target);
    EXPECT_TRUE(Play(3, [&] { return Lost(target) > lostSoFar; }));
}

// The zeros are checked as strictly as the hits: 201001 takes 1000 from the nearest target and
// nothing from the one in line behind it. Sums are compared as one figure, so 650 + 650 stands for
// a loss of 1300.
INSTANTIATE_TEST_SUITE_P(
    EveryLine, WeaponInPlay,
    testing::Values(Armed{201001, {1000, 0, 0, 0}, {1000, 1000, 0}}, Armed{202001, {1000, 0, 0, 0}, {1000, 0, 0}},
                    Armed{203001, {1000, 0, 0, 0}, {1000, 1000, 1000}},
                    Armed{204001, {1000 + 450, 900 + 550, 0, 0}, {0, 0, 0}},
                    Armed{206001, {650 + 650, 0, 0, 0}, {650 + 650, 0, 0}},
                    Armed{208001, {1000, 0, 0, 0}, {1000, 0, 0}}, Armed{209001, {1000, 0, 0, 0}, {1000, 0, 0}},
                    Armed{210001, {1000 + 500, 1000 + 500, 0, 0}, {1000, 1000, 0}},
                    Armed{200011, {1000, 300, 650, 0}, {1000, 0, 0}}, Armed{200021, {1000, 0, 1000, 0}, {0, 0, 0}}));

TEST_F(RangeTest, ThePlumBombIsLobbedOverARock) {
    constexpr int PlumBomb = 200021;
    Gear = {PlumBomb};
    StartRange();
    // The boulder stands 1 ahead and the target 6 ahead on the same line, so a straight shot would
    // have to pass the rock.
    Templates::Spawn("maps/pieces/meadow/boulder", Battle()->GetNode())->SetPosition(PlayerSpot + Vector3::Forward);
    const Ref<EnemyUnit> hidden = AddTarget({0, 6});
    AttackOnce();
    EXPECT_TRUE(Play(2, [&] { return Lost(hidden) > 0; }));
}

TEST_F(RangeTest, OnlyKnucklesAreWornWithGloves) {
    constexpr int Brumo = 6;
    Party = {Brumo, Kaelis};
    StartRange();
    for (const auto& agent : ThePlayer()->VeyraInfoList) {
        // Inactive nodes are included, because the model of the agent in reserve may be switched
        // off.
        const auto hands = agent->Character->GetComponentInChildren<SpringBones>(Inactive::Include);
        EXPECT_EQ(hands->SpecialMeshes.at(1)->IsActiveSelf(), agent->VeyraId == Brumo);
        EXPECT_NE(hands->DefaultMeshes.at(1)->IsActiveSelf(), agent->VeyraId == Brumo);
    }
}

TEST_F(RangeTest, TheWispsBeamPiercesARow) {
    constexpr int Wisp = 330021;
    Gear = {Wisp};
    StartRange();
    const Ref<Node> wisp = ThePlayer()->CurrentVeyra()->Familiar->Units().at(0)->GetNode();
    const Ref<Node> first = AddTarget({0, 5})->GetNode();
    const Ref<EnemyUnit> second = AddTarget({0, 7});
    EXPECT_TRUE(Play(8, [&] {
        // The second target is moved whenever the condition is checked, to 2 beyond the first on
        // the line from the wisp. A fixed place would fall out of that line as soon as the wisp
        // moved. Height is dropped to keep the line level.
        const Vector3 heading = (first->Position() - wisp->Position()).WithY(0).Normalized();
        second->GetNode()->SetPosition(first->Position() + heading * 2);
        return Lost(second) > 0;
    }));
}

TEST_F(RangeTest, ARingsBuffGrowsInBattleAsOnItsCard) {
    constexpr int Level = 10;
    StartRange();
    const auto wear = [](int ringId) {
        const int buffId = MasterUtility::GetEquipment(ringId).ValueType1();
        Buffs()->AddBuffInfo(buffId, {.Level = Level});
        // If the value did not grow with the level, the checks below would also pass for a buff
        // that ignored its level.
        EXPECT_GT(MasterUtility::GetBuffValue(buffId, Level), MasterUtility::GetBuffValue(buffId, 1));
        return MasterUtility::GetBuffValue(buffId, Level);
    };
    const int criticalBonus = wear(320011);
    const int heartBonus = wear(320021);
    EXPECT_EQ(Buffs()->GetCriticalBuffIncValue(), criticalBonus);
    EXPECT_NEAR(Buffs()->GetBuffedHpDropValue(1000), 1000 + heartBonus, 1);
}

class FamiliarInParty : public RangeTest, public testing::WithParamInterface<int> {};

TEST_P(FamiliarInParty, FightsAsItsCardSaysAndLeavesWithItsAgent) {
    Party = {Kaelis, Pellis};
    Gear = {GetParam(), GetParam() + ToLegend};
    StartRange();
    // A copy of the list, so after the switch of agents it still holds the familiars of the first
    // one.
    const auto familiars = ThePlayer()->CurrentVeyra()->Familiar->Units();
    ASSERT_EQ(familiars.size(), 2);
    // The first familiar belongs to the common piece, yet it must hold the legend's skills too:
    // what one piece brings reaches both.
    EXPECT_TRUE(HoldsBothSkills(familiars.front(), Gear.back()));
    const auto shownAttack = [](int id) { return CharacterUtility::GetWeaponAttackByEquipmentId(id, true, 1, -1, 0); };
    // Only the difference is compared, so whatever is added equally to both familiars cancels out.
    EXPECT_EQ(familiars.back()->UnitStatus.Atk - familiars.front()->UnitStatus.Atk,
              shownAttack(Gear.back()) - shownAttack(Gear.front()));

    const Ref<EnemyUnit> target = AddTarget({0, 5});
    EXPECT_TRUE(Play(8, [&] { return Lost(target) >= shownAttack(Gear.front()); }));
    Shot(Format("familiar_{0}", GetParam()));

    ASSERT_TRUE(ThePlayer()->ChangeCharacter(false));
    EXPECT_TRUE(Play(3, [&] { return !familiars.front()->IsActiveAndEnabled(); }));
}

INSTANTIATE_TEST_SUITE_P(EveryLine, FamiliarInParty, testing::Values(330011, 330021, 330031));

class OutfitInPlay : public RangeTest, public testing::WithParamInterface<std::vector<int>> {};

TEST_P(OutfitInPlay, RaisesTheStatsAndBringsItsBuffs) {
    Party = {Kaelis};
    Gear = GetParam();
    StartRange();
    for (const int equipmentId : Gear) {
        const int grownBuffId = MasterUtility::GetEquipment(equipmentId).ValueType1();
        EXPECT_TRUE(HoldsBothSkills(Agent(), equipmentId)) << equipmentId;
        // An id of 0 means that the piece has no growing buff, and then there is nothing to look
        // for.
        EXPECT_TRUE(grownBuffId == 0 || Buffs()->HasBuff(grownBuffId)) << equipmentId;
    }
    EXPECT_GT(ThePlayer()->MaxHitPoint, 2 * CharacterUtility::GetUserVeyraHp(Kaelis, 1));
    EXPECT_GT(Agent()->UnitStatus.Atk, 2 * CharacterUtility::GetUserVeyraAttack(Kaelis, 1, false));

    // Circles, meteors and daggers need no attack.
    const Ref<EnemyUnit> target = AddTarget({0, 1.8F});
    EXPECT_TRUE(Play(6, [&] { return Lost(target) > 0; }));
}

INSTANTIATE_TEST_SUITE_P(EveryLegend, OutfitInPlay,
                         testing::Values(std::vector{310015, 320015, 320025, 340015, 350015},
                                         std::vector{310025, 340025, 350025}));

} // namespace
} // namespace Quor
