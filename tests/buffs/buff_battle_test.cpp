/*
 * Runs the game's buffs on units in an arena and checks their effects on damage, health, icons and
 * time. Some tests give skills to the player's own set, reached through AgentBuffs; others build a
 * separate set with SetFor and drive it themselves. Pass moves the buff clock without running
 * frames, so tests run a few frames afterwards before they expect ended buffs to be gone. The
 * level-up tests go through LevelUp, wait for the reels to stop and then choose a card.
 */
#include "battle/ai/familiar_unit.h"
#include "battle/buffs/buff_icon_manager.h"
#include "battle/buffs/buff_manager.h"
#include "battle/buffs/circle_buff.h"
#include "battle/bullets/bullet_info.h"
#include "battle/bullets/unit_bullet_base.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/player_unit.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/tables.h"
#include "protocol/schema/buffs.h"
#include "protocol/schema/skill_selects.h"
#include "protocol/schema/skills.h"
#include "rules/queries/skills.h"
#include "tests/support/battle_test.h"

namespace Quor {
namespace {

constexpr int Slime = 1001;
constexpr int AttackBoost = 10010;
constexpr int DoubleTap = 10080;
constexpr int Burn = 10160;
constexpr int Freeze = 10170;
constexpr int FlameCircle = 10230;
constexpr int ReviveBarrier = 10280;
constexpr int StarBarrier = 10281;
constexpr int SecondWind = 10410;
constexpr int Shock = 10750;
constexpr int Squad = 10770;

/// The game's own buffs, in an arena.
class BuffsInBattle : public BattleTest {
protected:
    static Ref<BuffManager> AgentBuffs() { return ThePlayer()->CurrentBuffManager(); }
    // Moves only the clock that buffs measure their time by; no frame runs, so nothing else in the
    // battle advances.
    static void Pass(float seconds) { Battle()->BuffTime += seconds; }

    /// A set of its own for the unit, which nothing drives.
    static Owned<BuffManager> SetFor(Ref<UnitBase> unit) {
        const auto buffs = New<BuffManager>();
        buffs->InitializeAIUnit({}, unit, {}, false);
        return buffs;
    }

    static std::vector<Ref<CircleBuff>> ShownCircles() {
        return BattlePoolManager::Instance()->GetComponentsInChildren<CircleBuff>();
    }

    /// Opens an arena where a level-up has no other skills to offer, and levels up.
    void Offer(const std::vector<int>& skillIds) {
        std::vector<TestTables::RowCells> pool;
        for (const int skillId : skillIds) {
            pool.push_back({{"GroupId", 1}, {"SkillId", skillId}, {"Weight", 1}});
        }
        // The table has to be in place before the level-up draws from it. One group and equal
        // weights give every skill in the list the same chance.
        TestTables::Use<MasterData::SkillSelects>(pool);
        StartArena();
        LevelUp();
    }

    // Gives the experience that the next level asks for, and returns while the reels still turn.
    // Callers wait for IsSpiningReel to go false before they tap a card.
    static void LevelUp() {
        ThePlayer()->AddExp(MasterUtility::GetCharacterLevelExp(ThePlayer()->PlayerLevel + 1));
        ASSERT_TRUE(RunUntil([] { return Battle()->IsSpiningReel; }));
    }

    /// Taps the card that offers the skill, and waits for the battle to go on.
    static void Pick(int skillId) {
        ASSERT_TRUE(RunUntil([] { return !Battle()->IsSpiningReel; }));
        Shot("card_" + std::to_string(skillId));
        // Cards are told apart by their title, so the skill's id is first turned into the text
        // that its card shows.
        const std::string name = TextManager::Get(MasterUtility::GetSkill(skillId).Name());
        Tap(CardOf(name));
        ASSERT_TRUE(RunUntil([] { return !ThePlayer()->IsAddSkillDirection; }));
    }

    static bool IsReelTurning(const std::string& card) {
        return Inspection::Find(card + "/frameImage/reelIconView").has_value();
    }

    /// Empty when no card has that title.
    static std::string CardOf(const std::string& title) {
        for (const std::string card : {"skill1", "skill2", "skill3"}) {
            if (TextOf(card + "/texts/header/skillNameText") == title) {
                return card;
            }
        }
        return {};
    }
};

TEST_F(BuffsInBattle, ALevelUpStopsTimeOffersThreeSkillsAndLeavesOutAFullStack) {
    constexpr int GuardianStar = 10270;
    Offer({AttackBoost, DoubleTap, GuardianStar});
    Loop::RunFrames(24);
    Shot("skill_reels");
    const auto hint = Inspection::Find("tapText")->Target->GetComponent<Text>();
    EXPECT_EQ(hint->Alpha(), 0) << "no card can be tapped yet";
    // Back during the spin must not bring up the pause menu, which the missing retreatButton
    // confirms below. Once the reels stand, the same key does open it.
    PressBack();
    ASSERT_TRUE(RunUntil([] { return !Battle()->IsSpiningReel; }));
    Shot("skill_offer");
    EXPECT_EQ(hint->Alpha(), 1);
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_FALSE(Inspection::Find("retreatButton"));
    for (const char* title : {"Attack Boost", "Double Tap", "Guardian Star"}) {
        EXPECT_NE(CardOf(title), "") << title;
    }

    PressBack();
    ASSERT_TRUE(RunUntil([] { return Inspection::Find("retreatButton").has_value(); }));
    Loop::RunFrames(40);
    PressBack();
    ASSERT_TRUE(RunUntil([] { return !Inspection::Find("retreatButton"); }));
    // Closing the menu must leave time stopped, because the choice of a skill is still open.
    EXPECT_EQ(Time::Scale(), 0);

    Pick(DoubleTap);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(AgentBuffs()->GetBuffAttackCount(BuffEffectId::MultiAttack), 2);

    LevelUp();
    ASSERT_TRUE(RunUntil([] { return !Battle()->IsSpiningReel; }));
    // One pick fills Double Tap's stack, so with just three skills in the pool the next offer has
    // no card of that name.
    EXPECT_EQ(CardOf("Double Tap"), "");
    Pick(AttackBoost);
    for (const Ref<PlayerUnit>& agent : ThePlayer()->UnitList()) {
        EXPECT_FLOAT_EQ(agent->BuffManager->AttackBuffRate, 1.15F);
    }
}

TEST_F(BuffsInBattle, TheReelsOfALevelUpStopOneAfterAnother) {
    constexpr int LevelUps = 5;
    StartArena();
    for (int i = 0; i < LevelUps; ++i) {
        LevelUp();
        ASSERT_TRUE(RunUntil([] {
            // As false is less than true, a card may turn only while the one to its right turns
            // too. Read from left to right, 111, 011, 001 and 000 are allowed and 101 is not.
            EXPECT_LE(IsReelTurning("skill1"), IsReelTurning("skill2"));
            EXPECT_LE(IsReelTurning("skill2"), IsReelTurning("skill3"));
            return !Battle()->IsSpiningReel;
        }));
        Tap("skill1");
        ASSERT_TRUE(RunUntil([] { return !ThePlayer()->IsAddSkillDirection; }));
    }
}

TEST_F(BuffsInBattle, AFightWithEverySkillRunsWithoutAnError) {
    constexpr int Rounds = 8;
    StartArena();
    for (const auto& skill : MasterUtility::GetTable<MasterData::Skills>()) {
        GrantSkill(skill.Id());
    }
    EXPECT_TRUE(AgentBuffs()->OugiAddBuff(Squad));

    int mostSummons = 0;
    for (int round = 0; round < Rounds; ++round) {
        std::vector<Ref<EnemyUnit>> enemies;
        for (const float x : {-3.0F, 0.0F, 3.0F}) {
            enemies.push_back(SpawnEnemy(Slime, PlayerPosition() + Vector3{x, 0, 6}));
            enemies.back()->UnitStatus.Hp = enemies.back()->UnitStatus.MaxHp = 4000;
        }
        Loop::RunFrames(50);
        Shot("every_skill_" + std::to_string(round));
        EXPECT_TRUE(RunWithin(30, [&] {
            Heal();
            // Sampled on every pass, since summons are temporary. A peak of at least 3 shows that
            // summoning happened at all, which gives the check against the limit its meaning.
            mostSummons = std::max(mostSummons, Battle()->CurrentTemporaryFamiliarCount());
            return Enemies().empty();
        }));
        ThePlayer()->ChangeCharacter(false);
    }
    EXPECT_GE(mostSummons, 3);
    EXPECT_LE(mostSummons, MasterUtility::GetConstInt("summon_limit"));

    PressBack();
    Loop::RunFrames(40);
    Shot("every_skill_paused");
}

TEST_F(BuffsInBattle, StrikesMeteorsAndCirclesHurtByThemselves) {
    StartArena();
    for (const int buffId : {10210, 10220, FlameCircle, 10240, 10650, 10730, 10740}) {
        const float distance = buffId == 10240 ? 2.4F : 1.8F;
        const Ref<EnemyUnit> enemy = SpawnEnemy(Slime, PlayerPosition() + Vector3::Forward * distance);
        enemy->UnitStatus.Hp = enemy->UnitStatus.MaxHp = 100'000;
        const Vector3 place = enemy->GetNode()->Position();
        const Ref<PlayerUnit> agent = ThePlayer()->CurrentUnit();
        // Keeps the agent from shooting, so that any health the enemy loses comes from the buff
        // under test.
        agent->UnitStatus.BulletFireInterval = 1000;
        const Owned<BuffManager> buffs = SetFor(agent);
        buffs->AddBuffInfo(buffId);

        EXPECT_TRUE(RunWithin(8, [&] {
            // All five triggers are called on each pass; the set holds just one buff, so only what
            // belongs to it can strike. The enemy is put back each time so that it stays within
            // reach.
            enemy->GetNode()->SetPosition(place);
            buffs->DebuffStrike(agent);
            buffs->VoltStrike(agent);
            buffs->AutoMeteor();
            buffs->DebuffAutoMeteor();
            buffs->VoltAutoMeteor();
            return enemy->UnitStatus.Hp < enemy->UnitStatus.MaxHp;
        })) << buffId;
        Shot("buff_" + std::to_string(buffId));
        buffs->Dispose();
        Defeat(enemy);
        Loop::RunFrames(90);
    }
}

TEST_F(BuffsInBattle, DamageConditionsLookAtBothUnits) {
    StartArena();
    const Ref<EnemyUnit> enemy = SpawnEnemy(Slime, PlayerPosition() + Vector3::Forward * 8);
    const Ref<PlayerUnit> agent = ThePlayer()->CurrentUnit();
    const MasterData::Weapon gun = agent->Weapon;
    const Ref<UnitBulletBase> bullet =
        BattleManager::MakeBullet(gun.AmmoModel(), {}, Vector3::Back, agent, MakeShared<BulletInfo>(agent, gun, false));
    // The ids of these buffs count up with their conditions.
    const auto conditionsMet = [&](int firstId, int count, bool isStop) {
        std::vector<int> met;
        // Stops before count: 14 tests conditions 1 to 13, with ids 11001 to 11013. A new set for
        // each id keeps the conditions apart. One counts as met if it either raises 100 damage or
        // gives a reduction above 0.
        for (int condition = 1; condition < count; ++condition) {
            const Owned<BuffManager> buffs = SetFor(agent);
            EXPECT_TRUE(buffs->AddBuffInfo(firstId + condition));
            if (buffs->CalcDamageIncrease(100, enemy, isStop) > 100 ||
                buffs->GetReduceDamageBuffRate(isStop, false, gun, bullet, false, false) > 0) {
                met.push_back(condition);
            }
        }
        return met;
    };

    agent->GetNode()->SetRotation(Quaternion::Identity);
    EXPECT_EQ(conditionsMet(11000, 14, true), (std::vector{1, 3, 5, 7, 9, 11}));
    EXPECT_EQ(conditionsMet(11100, 10, true), (std::vector{2, 4, 7, 8}));

    // The second scene turns the first around: the agent faces away with 1 health, the enemy is
    // frozen, flying and near, and isStop is false. Opposite conditions change sides, as 1 and 2
    // do in both families, while 5 of the first family holds in both scenes.
    agent->GetNode()->SetRotation(Quaternion::Euler(0, 180, 0));
    ThePlayer()->HitPoint = 1;
    enemy->UnitStatus.Hp = 1;
    enemy->IsFly = true;
    enemy->BuffManager->AddBuffInfo(Freeze);
    enemy->GetNode()->SetPosition(PlayerPosition() + Vector3{0, 9, 2});
    EXPECT_EQ(conditionsMet(11000, 14, false), (std::vector{2, 5, 6, 8, 10, 12, 13}));
    EXPECT_EQ(conditionsMet(11100, 10, false), (std::vector{1, 3, 4, 7, 9}));
}

TEST_F(BuffsInBattle, ConditionsKeepTheirRhythmOnTheBuffClock) {
    StartArena();
    const Owned<BuffManager> buffs = SetFor(ThePlayer()->CurrentUnit());
    buffs->AddBuffInfo(Burn, {.DamageValue = 101});
    buffs->AddBuffInfo(Shock);

    std::vector<int> ticks;
    std::string held;
    for (int step = 0; step < 12; ++step) {
        // A first step of 0.1 and then steps of 0.25 give 0.1, 0.35, 0.6 and so on up to 2.85,
        // clear of the half-second marks. The shock holds for the first half of each second: x at
        // 0.1 and 0.35, a dash at 0.6 and 0.85.
        Pass(step == 0 ? 0.1F : 0.25F);
        if (buffs->IsIncurBurnedEffect()) {
            buffs->BurnedEffect([&](auto&, int damage) { ticks.push_back(damage); });
        }
        buffs->UpdateElectrifyEffect();
        held += buffs->IsIncurElectrifyEffect() ? 'x' : '-';
    }
    // Four ticks of 16 each; with braces this would be the two numbers 4 and 16.
    EXPECT_EQ(ticks, std::vector(4, 16));
    EXPECT_EQ(held, "xx--xx--xx--");

    Loop::RunFrames(2);
    EXPECT_FALSE(buffs->HasBuff(Burn));
    EXPECT_TRUE(buffs->HasBuff(Shock));
}

TEST_F(BuffsInBattle, AConditionSetAsItsPredecessorEndsLastsItsOwnTime) {
    StartArena();
    const Owned<BuffManager> buffs = SetFor(ThePlayer()->CurrentUnit());
    buffs->AddBuffInfo(Freeze);
    // The first freeze is due to end now, but no frame has removed it yet when the second is set.
    // Clearing the first must not take the second with it.
    Pass(2);
    buffs->AddBuffInfo(Freeze);
    Loop::RunFrames(3);
    EXPECT_TRUE(buffs->IsFrozenCond());
    Pass(2);
    Loop::RunFrames(2);
    EXPECT_TRUE(buffs->BuffInfoList().empty());
}

TEST_F(BuffsInBattle, ASpecialMovesConditionReplacesOnlyAShorterOne) {
    StartArena();
    AgentBuffs()->AddBuffInfo(ReviveBarrier);
    // The barrier already there has longer to run, so the new one is refused. After 1.5 it has
    // less left, and the new one takes its place.
    EXPECT_FALSE(AgentBuffs()->OugiAddBuff(StarBarrier));
    Pass(1.5F);
    EXPECT_TRUE(AgentBuffs()->OugiAddBuff(StarBarrier));
    EXPECT_FALSE(AgentBuffs()->HasBuff(ReviveBarrier));
    BuffIconManager::Instance()->SetIcon(Squad);
    SpawnEnemy(Slime, PlayerPosition() + Vector3{2, 0, 2})->BuffManager->AddBuffInfo(Shock);
    Loop::RunFrames(20);
    EXPECT_TRUE(Inspection::Find("buffIcon"));
    Shot("barrier");
    Pass(1.4F);
    EXPECT_TRUE(AgentBuffs()->IsBarrierCond());
    Pass(0.4F);
    Loop::RunFrames(2);
    EXPECT_FALSE(AgentBuffs()->HasBuff(StarBarrier));
}

TEST_F(BuffsInBattle, ASpecialMovesIconHidesWithItsAgentAndEndsWithItsBuff) {
    constexpr int HolyBarrier = 50030;
    StartArena();
    const auto shown = [] { return FindComponents<BuffIconView>(); };
    // Runs a frame first so that the view can follow the clock. Two of the buff's five seconds
    // fill 0.4 of the mask.
    const auto progress = [&] {
        Loop::RunFrames(1);
        return shown().at(0)->GetNode()->FindDescendant("timeLimitMask")->GetComponent<Image>()->FillAmount();
    };
    EXPECT_TRUE(AgentBuffs()->OugiAddBuff(HolyBarrier));
    BuffIconManager::Instance()->SetIcon(HolyBarrier);
    Pass(2);
    EXPECT_NEAR(progress(), 0.4, 0.01);

    AgentBuffs()->ChangeActiveOugiBuffIcon(false);
    EXPECT_TRUE(shown().empty());
    // Only the icon starts again; the buff keeps its own time and ends after 2 + 3.1, just past
    // five seconds. Its icon goes with it, while Squad's stays.
    BuffIconManager::Instance()->SetIcon(HolyBarrier);
    EXPECT_NEAR(progress(), 0, 0.01) << "the other agent's move gives the same buff";

    BuffIconManager::Instance()->SetIcon(Squad);
    EXPECT_EQ(shown().size(), 2U);
    Pass(3.1F);
    Loop::RunFrames(2);
    EXPECT_FALSE(AgentBuffs()->HasBuff(HolyBarrier));
    ASSERT_EQ(shown().size(), 1U);
    EXPECT_EQ(shown().at(0)->BuffId, Squad);
}

TEST_F(BuffsInBattle, ARandomGiftIsTakenBackAndComesOnlyWithTheRightWeapon) {
    constexpr int NoSuchCategory = 99;
    // Both sources differ only in their weapon category. ValueA names the gift by its id, the
    // row's place in the table; ValueB and ValueC set the interval of 5000 ms, and the gift is
    // over once the 2000 of ValueG have passed.
    const auto source = [](int weaponCategory) {
        return TestTables::RowCells{{"BuffEffectId", BuffEffectId::RandomIntervalAddBuff},
                                    {"Category", weaponCategory},
                                    {"ValueA", "1"},
                                    {"ValueB", "5000"},
                                    {"ValueC", "5000"},
                                    {"ValueD", std::to_string(weaponCategory)},
                                    {"ValueF", "1000"},
                                    {"ValueG", "2000"}};
    };
    StartArena();
    TestTables::Use<MasterData::Buffs>(
        {{{"BuffEffectId", BuffEffectId::AttackIncrease}, {"ValueA", "500"}}, source(0), source(NoSuchCategory)});
    for (const int sourceId : {2, 3}) {
        const Owned<BuffManager> buffs = SetFor(ThePlayer()->CurrentUnit());
        buffs->AddBuffInfo(sourceId);
        // 4.9 is short of the five seconds, and 0.2 more passes them. The trigger uses up the
        // count whether or not the weapon category lets the gift through.
        buffs->CountIntervalRandomIntervalAddBuff(4.9F);
        EXPECT_FALSE(buffs->IsIncurRandomIntervalAddBuff());
        buffs->CountIntervalRandomIntervalAddBuff(0.2F);
        buffs->RandomIntervalAddBuff();
        EXPECT_FALSE(buffs->IsIncurRandomIntervalAddBuff());
        EXPECT_EQ(buffs->HasBuff(1), sourceId == 2);
        Loop::RunSeconds(2.1);
        EXPECT_FALSE(buffs->HasBuff(1));
    }
}

TEST_F(BuffsInBattle, ASpecialMovesHealingGoesByTheMaximumAtTheStartOrByTheNewOne) {
    StartArena();
    TestTables::Use<MasterData::Buffs>(
        {{{"BuffEffectId", BuffEffectId::RecoveryHp}, {"ValueA", "500"}, {"ValueB", "0"}},
         {{"BuffEffectId", BuffEffectId::RecoveryHp}, {"ValueA", "500"}, {"ValueB", "1"}}});
    const int maxHp = ThePlayer()->MaxHitPoint;
    // The maximum grows fourfold after the arena has started, so the two rules differ. With 1000
    // at the start, half of it heals 500 and half of the new 4000 heals 2000; the tolerance of 2
    // takes in the 1 that was left.
    ThePlayer()->MaxHitPoint = 4 * maxHp;
    for (const int buffId : {1, 2}) {
        ThePlayer()->HitPoint = 1;
        AgentBuffs()->OugiAddBuff(buffId);
        EXPECT_NEAR(ThePlayer()->HitPoint, buffId == 1 ? maxHp / 2 : 2 * maxHp, 2);
    }
}

TEST_F(BuffsInBattle, TriggersGoByHealthChanceAndTime) {
    constexpr int Fury = 10260;
    constexpr int GuardianStar = 10270;
    constexpr int ThickAir = 10290;
    constexpr int Bloodthirst = 10440;
    constexpr int HeadShot = 10450;
    StartArena();
    for (const int skillId : {Fury, GuardianStar, ThickAir, Bloodthirst, HeadShot}) {
        GrantSkill(skillId);
    }
    EXPECT_TRUE(RunWithin(12.1, [] { return AgentBuffs()->IsBarrierCond(); }));
    EXPECT_TRUE(RunWithin(2.1, [] { return !AgentBuffs()->HasBuff(StarBarrier); }));
    EXPECT_FLOAT_EQ(SpawnEnemy(Slime, {})->BuffManager->AmmoSpeedBuffRate, 0.7F);

    EXPECT_EQ(AgentBuffs()->GetRageBuffAttack(), 0);
    // 610 of 1010 health lost is 60.4%, which counts as 61, and each percent gives 12.
    ThePlayer()->MaxHitPoint = 1010;
    ThePlayer()->HitPoint = 400;
    EXPECT_EQ(AgentBuffs()->GetRageBuffAttack(), 61 * 12);
    EXPECT_EQ(AgentBuffs()->GetRecoveryValueWhenDefeated(), 16);

    const auto headShotsIn1000 = [](int hp) {
        int count = 0;
        for (int hit = 0; hit < 1000; ++hit) {
            count += AgentBuffs()->IsIncurHeadShot(hp, 1000) ? 1 : 0;
        }
        return count;
    };
    // The chance applies below 41% of health: 409 of 1000 has it, 410 does not. About 150 of 1000
    // hits are expected, and 50 either way is over four standard deviations, so bad luck hardly
    // ever fails the test.
    EXPECT_NEAR(headShotsIn1000(409), 150, 50);
    EXPECT_EQ(headShotsIn1000(410), 0);
}

TEST_F(BuffsInBattle, AFamiliarGoesByItsOwnEffects) {
    constexpr int ShadowTwin = 10490;
    StartArena();
    GrantSkill(ShadowTwin);
    const int veyraId = ThePlayer()->CurrentUnit()->Veyra.Id();
    AgentBuffs()->CheckSummonByVeyra({BuffEffectId::SummonOnDefeat}, veyraId, {}, {}, false);
    const auto shadow = BattlePoolManager::Instance()->GetComponentInChildren<TemporaryFamiliarUnit>();
    ASSERT_TRUE(shadow);
    // Half the agent's attack, rounded up: 101 gives 51.
    EXPECT_EQ(shadow->UnitStatus.Atk, (ThePlayer()->CurrentUnit()->UnitStatus.Atk + 1) / 2);

    // Attack +25% for the agent; for familiars +50%, a second shot at -20%, and 25% faster.
    for (const int skillId : {AttackBoost, 10540, 10590, 10550}) {
        GrantSkill(skillId);
    }
    // The twin was summoned before these skills were granted, so its list is made again. 1 + 0.5 -
    // 0.2 gives 1.3; had the agent's own 25% been passed on as well, it would be 1.55.
    shadow->RemakeBuffList(AgentBuffs()->GetFamilairBuffList());
    EXPECT_FLOAT_EQ(shadow->BuffManager->GetAttackBuffRate(0, 0, false), 1.3F);
    EXPECT_FLOAT_EQ(shadow->BuffManager->AttackSpeedRate(), 0.75F);
    EXPECT_FLOAT_EQ(AgentBuffs()->AttackBuffRate, 1.25F);
}

TEST_F(BuffsInBattle, TheExtraLifeSavesOnceAndIsNotOfferedAgain) {
    StartArena();
    GrantSkill(SecondWind);
    // Far more than the agent's health, so full health afterwards can only come from the extra
    // life.
    UnitDamageParameter blow(1'000'000);
    ThePlayer()->Damage(blow, false);
    Loop::RunFrames(20);
    Shot("extra_life");
    EXPECT_EQ(ThePlayer()->HitPoint, ThePlayer()->MaxHitPoint);
    EXPECT_TRUE(AgentBuffs()->IsBarrierCond());
    EXPECT_FALSE(AgentBuffs()->IsExtraLifeCond());
    EXPECT_FALSE(AgentBuffs()->CanAddSkillInfo(SecondWind));
}

TEST_F(BuffsInBattle, OtherExtraLivesAddUpAndAResumedBattleKnowsThoseThatAreUsed) {
    constexpr int Phoenix = 10530;
    StartArena();
    const Ref<PlayerUnit> agent = ThePlayer()->CurrentUnit();
    const Owned<BuffManager> buffs = SetFor(agent);
    for (int life = 0; life < 3; ++life) {
        buffs->AddBuffInfo(Phoenix);
    }
    buffs->ActiveExtraLife(agent->GetNode());
    EXPECT_TRUE(buffs->IsBarrierCond());
    EXPECT_EQ(buffs->GetUsedExtraLifeCount(), 1);
    // One of three lives used leaves two. A count of 5 is more than the set ever held, so it is
    // cut to 3.
    buffs->SetUsedExtraLifeCount(1);
    EXPECT_TRUE(buffs->IsExtraLifeCond());
    buffs->SetUsedExtraLifeCount(5);
    EXPECT_FALSE(buffs->IsExtraLifeCond());
    EXPECT_EQ(buffs->GetUsedExtraLifeCount(), 3);
}

TEST_F(BuffsInBattle, CirclesSpreadOutAndGoBackWhenReplacedOrDisposed) {
    StartArena();
    const Owned<BuffManager> buffs = SetFor(ThePlayer()->CurrentUnit());
    // Four buffs are added, but the second FlameCircle replaces the first, so three circles are
    // shown.
    for (const int buffId : {FlameCircle, FlameCircle, FlameCircle + 1, FlameCircle + 2}) {
        buffs->AddBuffInfo(buffId, {.ParentBuffId = 1});
    }
    Loop::RunFrames(30);
    Shot("circles");
    const std::vector<Ref<CircleBuff>> circles = ShownCircles();
    ASSERT_EQ(circles.size(), 3U);
    EXPECT_NEAR(Angle(circles[0]->GetNode()->Rotation(), circles[1]->GetNode()->Rotation()), 90, 0.1);

    // IsReady hides the circles even though they are switched on, and they come back without
    // another call once it is false.
    Battle()->IsReady = true;
    buffs->ChangeActiveEffectCircleBuff(true);
    Loop::RunFrames(2);
    EXPECT_TRUE(ShownCircles().empty());
    Battle()->IsReady = false;
    Loop::RunFrames(2);
    EXPECT_EQ(ShownCircles().size(), 3U);

    buffs->Dispose();
    Loop::RunFrames(2);
    EXPECT_TRUE(ShownCircles().empty());
}

TEST_F(BuffsInBattle, AnAttacksOwnBuffSetLeavesTheUnitsWalkingAlone) {
    constexpr int WaterWalker = 10510;
    StartArena();
    const Ref<PlayerUnit> agent = ThePlayer()->CurrentUnit();
    const LayerMask water = Layers::Mask({BattleLayers::Water});
    // If water did not block the agent from the start, the check after the skill would prove
    // nothing.
    ASSERT_TRUE(agent->CapsuleColliderInfo.ObstacleLayerMask & water);
    GrantSkill(WaterWalker);
    const auto attacksSet = SetFor(agent);
    attacksSet->AddBuffInfo(WaterWalker);
    // Disposing the attack's set must not put water back among the obstacles, since the unit's own
    // set still holds the skill. Removing the skill from the unit's set does put it back.
    attacksSet->Dispose();
    EXPECT_FALSE(agent->CapsuleColliderInfo.ObstacleLayerMask & water);
    agent->BuffManager->RemoveBuffInfo(WaterWalker);
    EXPECT_TRUE(agent->CapsuleColliderInfo.ObstacleLayerMask & water);
}

} // namespace
} // namespace Quor
