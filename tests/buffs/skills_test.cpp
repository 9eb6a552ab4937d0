/*
 * Plays out real skills on a firing range and measures what they do to enemies, to the player and
 * to a worn familiar. A typical test grants skills by id, places targets relative to the player,
 * attacks once or lets time run, and reads the health lost. `Reset` lies between cases and clears
 * buffs and targets, because the range and the agent are shared within a test. Expected numbers
 * rest on the fixed attack value `Atk`, against which an ordinary hit costs 1000.
 */
#include "battle/ai/familiar.h"
#include "battle/ai/familiar_unit.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/kinds/unit_bullet.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/attacks/player_unit_attacks.h"
#include "battle/units/player_unit.h"
#include "battle/units/player_unit_info.h"
#include "engine/scene/lookup.h"
#include "rules/queries/skills.h"
#include "tests/support/range_test.h"

#include <algorithm>

namespace Quor {
namespace {

/// Checks that the game's skills do what their cards say, by what real attacks do to real enemies.
class SkillsInPlay : public RangeTest {
protected:
    // The party must be chosen before the range starts, as the range is built around it.
    void SetUp() override {
        constexpr int PistolAgent = 8;
        Party = {PistolAgent};
        StartRange();
        Reset();
    }

    /// An empty field, and an agent without buffs who holds fire.
    void Reset() {
        // Buffs go first, so that skills which act on a defeat are already gone when the old
        // targets fall below.
        Buffs()->InitializeCommon([] { Agent()->RecalcBuff(); }, Agent());
        Buffs()->RecalcBuff();
        Agent()->UnitStatus.Atk = Agent()->UnitStatus.MeleeAtk = Atk;
        HoldFire(Agent());
        // `std::exchange` empties the member before the first defeat, so the list is ready for new
        // targets.
        std::ranges::for_each(std::exchange(_targets, {}), Defeat);
        PlacePlayer(PlayerSpot);
        Play(0.1);
    }

    /// `Reset` takes it away again.
    Ref<EnemyUnit> AddTarget(Vector2 offset) { return _targets.emplace_back(RangeTest::AddTarget(offset)); }

    // Undoes `HoldFire` for skills that need many hits. The new interval takes effect through
    // `RecalcBuff`, and the next `Reset` stops the fire again.
    static void KeepAttacking() {
        Agent()->UnitStatus.DefaultBulletFireInterval = 0.3F;
        Agent()->RecalcBuff();
    }

    /// Fires an enemy's shot at the player, and gives the health that it cost.
    static int TakeShot(Ref<EnemyUnit> enemy, int debuffId = 0) {
        // The shot is built by hand so that its damage is exactly 100, whatever the enemy's own
        // attack is.
        const auto shot = MakeShared<BulletInfo>(enemy, enemy->Weapon, false);
        shot->Atk = 100;
        if (debuffId != 0) {
            shot->DebuffCondBuffList.push_back({MasterUtility::GetBuff(debuffId), 1000});
        }
        // A chance far below zero rules out critical hits, which would blur the cost.
        enemy->BuffManager->CriticalBuffProbValue = -PlentyOfHp;
        const Vector3 muzzle = enemy->GetNode()->Position().WithY(0.6F);
        const auto bullet = BattleManager::MakeBullet("bullet_thorn", muzzle, PlayerSpot - muzzle, enemy, shot);
        // Healing first lets the cost be read as maximum minus current health, and it must come
        // before the bullet lands.
        Heal();
        // Ends as soon as the bullet is gone, after 4 seconds at the latest.
        Play(4, [&] { return bullet->IsReturned(); });
        const int cost = ThePlayer()->MaxHitPoint - ThePlayer()->HitPoint;
        Play(1.1); // The player cannot be hit again at once.
        return cost;
    }

    // Dresses the current player in a familiar without going through an inventory. Initialisation
    // runs over several steps and must finish before the holder is activated and its first unit
    // handed out; `at(0)` throws if there is none.
    static Ref<FamiliarUnit> WearOwl() {
        const auto equipment = MakeShared<Server::Models::UserEquipment>();
        equipment->EquipmentId = 330011;
        equipment->SlotNumber = equipment->Level = 1;
        const Ref<Familiar> holder = ThePlayer()->CurrentVeyra()->Familiar;
        RunUntilDone(holder->Initialize(Agent(), equipment, nullptr));
        holder->SetActive(true);
        return holder->Units().at(0);
    }

private:
    std::vector<Ref<EnemyUnit>> _targets;
};

// Each case fires a single attack, so a loss above one hit comes from extra bullets, bounces or
// lasting damage.
TEST_F(SkillsInPlay, OneAttackDealsWhatTheCardsSay) {
    // `Offset` is measured from the player, and `Loss` is everything the target loses during the
    // case, not one hit.
    struct Target {
        Vector2 Offset;
        int Loss;
    };
    struct Case {
        const char* What;
        std::vector<int> Skills;
        /// The first is the nearest.
        std::vector<Target> Targets;
        // Must outlast the slowest effect: five burns of 150 need 3.5 seconds here, eight
        // poisonings of 200 need 9.5.
        double Seconds = 1.5;
    };
    // Losses along a chain fall by a fixed step, not by a factor: ricochet goes 1000, 700, 400,
    // 100 and then ends, and piercing goes 1000, 670, 340. Targets with a loss of 0 mark where an
    // effect must stop.
    const Case cases[] = {
        {"nothing", {}, {{{0, 4}, 1000}, {{0, 6}, 0}}},
        {"attack, twice", {10010, 10010}, {{{0, 4}, 1500}}},
        {"several buffs", {10760, 10761}, {{{0, 4}, 1550}}},
        {"ricochet", {10070}, {{{0, 3}, 1000}, {{2, 4}, 700}, {{2, 6.5F}, 400}, {{-1, 7}, 100}, {{-4, 7}, 0}}},
        {"double tap", {10080}, {{{0, 4}, 1800}}},
        {"pierce", {10090}, {{{0, 3}, 1000}, {{0, 5}, 670}, {{0, 7}, 340}}},
        {"front", {10110}, {{{0, 4}, 1500}}},
        {"diagonal", {10120}, {{{0, 3}, 800}, {{2.3F, 4.4F}, 800}, {{-2.3F, 4.4F}, 800}}},
        {"sides", {10130}, {{{0, 3}, 1000}, {{3.5F, 0.4F}, 1000}, {{-3.5F, 0.4F}, 1000}}},
        {"sides and bounce", {10130, 10100}, {{{0, 3}, 1000}, {{-3.5F, 0.4F}, 1000 + 750}}},
        {"rear", {10140}, {{{0, 2.8F}, 1000}, {{0, -3}, 1000}}},
        {"four diagonals", {10340}, {{{0, 3}, 1000}, {{2.6F, 3}, 1000}, {{-2.8F, -2.4F}, 1000}}},
        {"homing diagonals", {10120, 10360}, {{{0, 8}, 3 * 800}}},
        {"boomerang", {10350}, {{{0, 4}, 750 + 450}}, 2.5},
        {"burn", {10150}, {{{0, 4}, 1000 + 5 * 150}}, 3.5},
        {"poison", {10152}, {{{0, 4}, 1000 + 8 * 200}}, 9.5},
        {"lightning", {10190}, {{{0, 4}, 1000}, {{2, 5}, 300}, {{-3, 7}, 0}}},
        {"sparks", {10200}, {{{0, 4}, 1000}, {{2.5F, 4}, 500}, {{-2.5F, 4}, 500}}},
        {"shatter", {10420}, {{{0, 4}, 900}, {{4, 2.5F}, 900}, {{-4, 2.5F}, 900}}},
        {"healthy target", {11009}, {{{0, 4}, 1600}}},
        {"far but not near", {11011, 11012}, {{{0, 8}, 1300}}},
        {"near but not far", {11011, 11012}, {{{0, 2.8F}, 1400}}},
    };
    for (const Case& c : cases) {
        // Skills are granted before the attack, and the same id may appear twice to test stacking.
        std::ranges::for_each(c.Skills, GrantSkill);
        std::vector<Ref<EnemyUnit>> enemies;
        for (const Target& target : c.Targets) {
            enemies.push_back(AddTarget(target.Offset));
        }
        AttackOnce();
        Play(c.Seconds);
        // Must be read before `Reset`, which defeats these enemies.
        for (std::size_t i = 0; i < enemies.size(); ++i) {
            EXPECT_EQ(Lost(enemies[i]), c.Targets[i].Loss) << c.What << ", target " << i;
        }
        Reset();
    }
}

TEST_F(SkillsInPlay, ShotsDaggersCirclesAndMeteorsLeaveTheirDebuff) {
    using namespace BuffEffectId;
    // Without `Attacks` the agent holds fire, so the debuff can only come from what the skill
    // itself sends out. `Distance` is 1.8 for the skills that reach only close around the player.
    struct Case {
        int Skill;
        int Effect;
        float Distance = 4;
        bool Attacks = false;
    };
    const Case cases[] = {
        {10151, Frozen, 4, true}, {10153, Electrify, 4, true}, {10210, Burned},
        {10211, Frozen},          {10212, Poisoned},           {10230, Burned, 1.8F},
        {10231, Frozen, 1.8F},    {10232, Poisoned, 1.8F},     {10730, Frozen},
    };
    for (const Case& c : cases) {
        GrantSkill(c.Skill);
        const Ref<EnemyUnit> enemy = AddTarget({0, c.Distance});
        if (c.Attacks) {
            KeepAttacking();
        }
        EXPECT_TRUE(Play(20, [&] { return enemy->BuffManager->HasBuffEffect(c.Effect); })) << c.Skill;
        // Gives the enemy time to act on the new debuff. Freezing and electrifying stop its
        // attacks, while burning and poison do not.
        Loop::RunFrames(2);
        EXPECT_EQ(enemy->CanAttack(), c.Effect != Frozen && c.Effect != Electrify) << c.Skill;
        Reset();
    }
}

TEST_F(SkillsInPlay, LightningOfDaggersCirclesAndMeteorsLeapsToANeighbourOnTheField) {
    for (const int skillId : {10220, 10240, 10740}) {
        GrantSkill(skillId);
        // It is not fixed which of the two is struck first, so the smaller loss is taken as that
        // of the one hit by the leap alone: 300.
        const std::array pair{AddTarget({0, 2.4F}), AddTarget({0, 4.3F})};
        // Nearer to both enemies than they are to each other, so it would be the first choice if
        // inactive units counted.
        const Ref<EnemyUnit> unseen = AddTarget({1, 4});
        unseen->SetActive(false);
        EXPECT_TRUE(Play(8, [&] { return Lost(pair[0]) > 0; })) << skillId;
        EXPECT_EQ(std::min(Lost(pair[0]), Lost(pair[1])), 300) << skillId;
        EXPECT_EQ(Lost(unseen), 0) << skillId;
        Reset();
    }
}

TEST_F(SkillsInPlay, ADefeatedEnemyBurstsExplodesFreezesAndHeals) {
    // Resets at the start, not at the end, so the bystander it returns is still alive for the
    // checks. The victims stand 1.8 from it, and the agent is named as attacker so that its skills
    // answer the defeat.
    const auto defeatBesideOne = [this](int skillId, int victimCount = 1) {
        Reset();
        GrantSkill(skillId);
        const Ref<EnemyUnit> bystander = AddTarget({0, 5.8F});
        for (int i = 0; i < victimCount; ++i) {
            AddTarget({0, 4})->Damage({.DamageValue = PlentyOfHp, .AttackerUnit = Agent()});
        }
        Play(0.15);
        Shot("defeat_" + std::to_string(skillId));
        Play(0.35);
        return bystander;
    };
    EXPECT_EQ(Lost(defeatBesideOne(10460)), 500);
    EXPECT_EQ(Lost(defeatBesideOne(10470)), 1000);

    // Two victims freeze the bystander twice. After the time is up no trace of either may remain.
    const Ref<EnemyUnit> chilled = defeatBesideOne(10480, 2);
    EXPECT_TRUE(chilled->IsFrozen);
    Play(1.5);
    EXPECT_FALSE(chilled->BuffManager->HasBuffEffect(BuffEffectId::Frozen)) << "the second blast left a record";

    // Set before the helper runs its `Reset`, which leaves health alone. Starting from 1 keeps the
    // maximum from hiding the healing.
    ThePlayer()->HitPoint = 1;
    defeatBesideOne(10440);
    EXPECT_EQ(ThePlayer()->HitPoint, 1 + CeilToInt(ThePlayer()->MaxHitPoint * 0.015));
}

TEST_F(SkillsInPlay, SummonsComeAndFight) {
    for (const int skillId : {10490, 10500, 10610}) {
        GrantSkill(skillId);
        const Ref<EnemyUnit> survivor = AddTarget({0, 8});
        // Summoning may not succeed at the first defeat, so up to 100 victims are spent. Each
        // stands nearer than the survivor and draws the agent's fire away from it.
        for (int tries = 0; tries < 100 && Battle()->CurrentTemporaryFamiliarCount() == 0; ++tries) {
            const Ref<EnemyUnit> victim = AddTarget({3, 3});
            AttackOnce();
            Defeat(victim);
            Loop::RunFrames(1);
        }
        ASSERT_EQ(Battle()->CurrentTemporaryFamiliarCount(), 1) << skillId;
        // With the skill gone no further familiar can come, so the count can return to 0 below.
        Buffs()->ClearBuffInfoList();
        // The agent's stray shots are whole thousands.
        EXPECT_TRUE(Play(4, [&] { return Lost(survivor) % Atk != 0; })) << skillId;
        EXPECT_TRUE(Play(10, [] { return Battle()->CurrentTemporaryFamiliarCount() == 0; })) << skillId;
        Reset();
    }
}

TEST_F(SkillsInPlay, DefencesSpareThePlayer) {
    constexpr int Burn = 10160;
    EXPECT_EQ(TakeShot(AddTarget({0, 4})), 100);
    // With both skills granted, the shot costs 85 instead of 100 and its burn does not take hold.
    GrantSkill(10310);
    GrantSkill(10370);
    EXPECT_EQ(TakeShot(AddTarget({0, 4}), Burn), 85);
    EXPECT_FALSE(Buffs()->IsBurnedCond());

    const Ref<EnemyUnit> enemy = AddTarget({0, 4});
    // Counts the shots that cost nothing. The shield does not stop every one, so a single spared
    // shot out of ten is enough.
    const auto sparedOf = [&](int shots) {
        int spared = 0;
        for (int shot = 0; shot < shots; ++shot) {
            spared += TakeShot(enemy) == 0 ? 1 : 0;
        }
        return spared;
    };
    GrantSkill(10250);
    EXPECT_GT(sparedOf(10), 0) << "shield circle";

    // Drops the earlier damage cut, which could otherwise bring a blow of 1 down to 0 and pass for
    // a dodge.
    Reset();
    std::ranges::for_each(std::array{10430, 10430, 10430}, GrantSkill);
    int dodged = 0;
    for (int hit = 0; hit < 300; ++hit) {
        Heal();
        UnitDamageParameter blow(1);
        dodged += ThePlayer()->Damage(blow, false) == 0 ? 1 : 0;
    }
    // Three copies make a chance of about 30 percent, or 90 in 300. Chance alone strays by about
    // 8, so a margin of 30 seldom fails.
    EXPECT_NEAR(dodged, 90, 30);
}

TEST_F(SkillsInPlay, HealingAndHittingBringTheirBonusesForAWhile) {
    const int plainMaxHp = ThePlayer()->MaxHitPoint;
    std::ranges::for_each(std::array{10040, 10050, 10330, 10800, 10790}, GrantSkill);
    // The 0.001 absorbs floating-point error: a product just above a whole number would otherwise
    // round up to the next one.
    EXPECT_EQ(ThePlayer()->MaxHitPoint, CeilToInt(plainMaxHp * 1.2 - 0.001));

    // From 1 there is room for both healings. The plain 10 becomes 14 and the level-up one 24,
    // which makes 39 in all.
    ThePlayer()->HitPoint = 1;
    ThePlayer()->Recovery(10, true);
    ThePlayer()->Recovery(10, true, /*isLvUp=*/true);
    EXPECT_EQ(ThePlayer()->HitPoint, 1 + 14 + 24);
    // Two healings, yet the bonus counts once.
    EXPECT_FLOAT_EQ(Buffs()->AttackBuffRate, 1.4F);

    AddTarget({0, 1.4F});
    AttackOnce();
    EXPECT_TRUE(Play(1, [] { return Buffs()->AttackSpeedRate() == 0.75F; }));
    // The shooter keeps its own interval, so it is recalculated before the comparison.
    Agent()->AttackShoot->RecalcBuff();
    EXPECT_EQ(Agent()->AttackShoot->BulletFireInterval, Agent()->UnitStatus.DefaultBulletFireInterval * 0.75F);
    // Long enough for both bonuses to run out, after which the rates are exactly 1 again.
    Play(6);
    EXPECT_EQ(Buffs()->AttackBuffRate, 1);
    EXPECT_EQ(Buffs()->AttackSpeedRate(), 1);
}

TEST_F(SkillsInPlay, FuryGrowsWithLostHealthAndASprayIsThreeShots) {
    GrantSkill(10260);
    // Set after the grant, so that nothing the grant recalculates overwrites it. With half the
    // health lost the hit grows from 1000 to 1600.
    ThePlayer()->MaxHitPoint = 1000;
    ThePlayer()->HitPoint = 500;
    const Ref<EnemyUnit> enemy = AddTarget({0, 8});
    AttackOnce();
    Play(1.5);
    EXPECT_EQ(Lost(enemy), 1600);

    GrantSkill(10390);
    AttackOnce();
    EXPECT_TRUE(Play(1, [] { return FindComponents<UnitBullet>().size() == 3; }));
}

TEST_F(SkillsInPlay, BuffsThatSpecialMovesAndRageBringTakeEffect) {
    constexpr int FifthOfHealth = 10780;
    ThePlayer()->MaxHitPoint = 1000;
    ThePlayer()->HitPoint = 1;
    // The call returns false even though the buff works: the health arrives within the next two
    // frames, 1 + 1000 / 5 = 201.
    EXPECT_FALSE(Buffs()->OugiAddBuff(FifthOfHealth));
    Loop::RunFrames(2);
    EXPECT_EQ(ThePlayer()->HitPoint, 201);

    // The rage buff is held at once but counts only while `IsRageMode` is set, hence 1 first and
    // 1.3 after.
    Buffs()->StartRAGEBuff();
    EXPECT_EQ(Buffs()->GetAttackBuffRate(0, 0, false), 1);
    ThePlayer()->IsRageMode = true;
    EXPECT_FLOAT_EQ(Buffs()->GetAttackBuffRate(0, 0, false), 1.3F);
}

TEST_F(SkillsInPlay, ExperienceWalkingAndBumpingFollowTheirSkills) {
    const int plainCap = ThePlayer()->PlayerMaxLevel;
    const Ref<EnemyUnit> enemy = AddTarget({0, 4});
    // Taken before the skills for comparison. The pause after it lets the player be hit again.
    const int plainBump = ThePlayer()->Damage(enemy);
    Play(2);
    std::ranges::for_each(std::array{10060, 10320, 10520}, GrantSkill);
    EXPECT_EQ(ThePlayer()->PlayerMaxLevel, plainCap + 1);
    EXPECT_EQ(ThePlayer()->GetBuffedExp(100), 130);
    // Multiplying before dividing keeps the integer result right: 10 gives 30 / 4 = 7.
    EXPECT_EQ(ThePlayer()->Damage(enemy), plainBump * 3 / 4);
    EXPECT_FALSE(Agent()->CapsuleColliderInfo.ObstacleLayerMask & Layers::Mask({BattleLayers::Obstacle}));
    EXPECT_TRUE(Buffs()->IsWallWalkerCond(BattleTags::SpecialObstacleSaw));
    EXPECT_FALSE(Buffs()->IsWallWalkerCond(BattleTags::SpecialObstacleFloor));
}

TEST_F(SkillsInPlay, AWornFamiliarTakesUpItsSkillsAtOnce) {
    // Worn before the skills are granted, so the unit has to pick up each new one while already in
    // play.
    const Ref<FamiliarUnit> owl = WearOwl();
    const int plainAtk = owl->UnitStatus.Atk;
    const float plainInterval = owl->UnitStatus.BulletFireInterval;
    std::ranges::for_each(std::array{10680, 10550, 10560, 10580, 10590, 10600}, GrantSkill);
    EXPECT_EQ(owl->UnitStatus.Atk, plainAtk + 400);
    EXPECT_FLOAT_EQ(owl->UnitStatus.BulletFireInterval, plainInterval * 0.75F);
    EXPECT_EQ(owl->BuffManager->CriticalBuffProbValue, 200);
    EXPECT_EQ(Buffs()->GetAttackBuffRate(0, 0, false), 1) << "the agent pays for its familiar's skills";

    // Twice two ahead and two at an angle.
    AddTarget({0, 9});
    // The agent holds fire, so all the bullets found belong to the owl.
    EXPECT_TRUE(Play(8, [] { return FindComponents<UnitBullet>().size() == 8; }));
}

TEST_F(SkillsInPlay, ABodyguardStopsEnemyShots) {
    const Ref<FamiliarUnit> owl = WearOwl();
    // Switched off so that it does not act by itself, then put two ahead, in the line of a shot
    // that comes from five ahead.
    owl->SetEnabled(false);
    owl->GetNode()->SetPosition(PlayerSpot + Vector3::Forward * 2);
    const Ref<EnemyUnit> enemy = AddTarget({0, 5});
    // The same position must not stop the shot before the skill is granted, which shows that the
    // skill does it.
    EXPECT_EQ(TakeShot(enemy), 100);
    GrantSkill(10570);
    EXPECT_EQ(TakeShot(enemy), 0);
    Shot("bodyguard");
}

} // namespace
} // namespace Quor
