/*
 * Runs enemies against the player in a live arena and checks that their attacks warn, hit, are
 * heard, stand interruption and leave nothing behind. The roster tests spawn characters by id,
 * while WeaponTest swaps in weapon and buff rows of its own and arms one enemy with them. The
 * tests drive time through the loop helpers, then read the unit's state and the bullets, lines and
 * enemies in the scene. Most counts look at the whole scene, so a test with several rounds clears
 * the field between them.
 */
#include "battle/ai/attacks/ai_unit_attack_shoot.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/attacks/multi_bullet_shot_manager.h"
#include "battle/bullets/kinds/unit_laser.h"
#include "battle/bullets/kinds/unit_meteor_bullet.h"
#include "battle/bullets/unit_phantom_line.h"
#include "engine/audio/mixer.h"
#include "engine/scene/lookup.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/buffs.h"
#include "protocol/schema/weapons.h"
#include "sound/sound_manager.h"
#include "tests/ai/ai_test.h"

#include <algorithm>
#include <set>

namespace Quor {
namespace {

/// One of the roster, and how far from the player it starts.
struct Attacker {
    std::string Name;
    int CharacterId;
    float Distance;
    bool Summons = false;
};

void PrintTo(const Attacker& attacker, std::ostream* out) {
    *out << attacker.Name;
}

const Attacker Attackers[] = {
    {"Shoot", 1002, 5},
    {"Laser", 1005, 6},
    {"Breath", 1006, 3.5F},
    {"Remote", 1007, 5},
    {"Melee", 1008, 3},
    {"Rush", 1004, 7},
    {"FlyingRush", 1003, 3},
    {"JumpTread", 1009, 5},
    {"AreaDamage", 1019, 3},
    {"SpreadShoot", 1011, 5},
    {"DirectSummon", 1015, 5, true},
    {"Lob", 1013, 6},
    {"Shielded", 1014, 5},
    {"Diver", 1010, 5},
    {"Rooted", 1016, 5},
    {"Splitter", 1017, 3},
    {"MultiAttack", 1101, 5},
    {"Chain", 1102, 7},
    {"Slave", 1103, 6},
    {"MeteorCross", 1104, 5},
    {"ChildCharacter", 1105, 6, true},
    {"DoubleSwing", 1106, 3},
};

// Seconds within which an attack that has begun must be heard.
constexpr double LongestWindUp = 4;

/// With the player disarmed, it is an enemy's.
bool IsAttackHeard() {
    // Only the one-shot voices of the strips are searched, and a clip is known by its name alone.
    return std::ranges::any_of(Mixer::Instance().Strips, [](MixerStrip* strip) {
        return std::ranges::any_of(strip->OneShots, [](const MixerVoice& voice) {
            return voice.Clip->Name().find("_attack_") != std::string::npos;
        });
    });
}

class AttackTest : public AiTest, public testing::WithParamInterface<Attacker> {
protected:
    Ref<EnemyUnit> Start() {
        StartOpenArena();
        return SpawnSturdy(GetParam().CharacterId, PlayerPlace + Vector3::Forward * GetParam().Distance);
    }

    // The starting values are read at the call, so it has to be called before the hit lands or the
    // summon appears. Summoners succeed by raising the number of enemies, the others by lowering
    // the player's hit points.
    static bool TakesEffect() {
        const int hitPoint = ThePlayer()->HitPoint;
        const std::size_t enemyCount = Enemies().size();
        return RunWithin(
            25, [&] { return GetParam().Summons ? Enemies().size() > enemyCount : ThePlayer()->HitPoint < hitPoint; });
    }
};

TEST_P(AttackTest, WarnsHitsAndEnds) {
    const Ref<EnemyUnit> enemy = Start();
    ASSERT_TRUE(Reaches(enemy, State::Attack));
    // Read when the attack has just begun, so that any hit in the next 0.45 seconds shows as a
    // difference.
    const int hitPoint = ThePlayer()->HitPoint;
    Loop::RunSeconds(0.45);
    Shot(GetParam().Name + "_1_warning");
    EXPECT_EQ(ThePlayer()->HitPoint, hitPoint) << "it hit without a warning";

    EXPECT_TRUE(TakesEffect());
    Shot(GetParam().Name + "_2_hit");
    EXPECT_TRUE(Leaves(enemy, State::Attack));
    ExpectAllCanBeCleared();
}

TEST_P(AttackTest, ResumesAfterASpecialMoveAtAnyMoment) {
    const Ref<EnemyUnit> enemy = Start();
    // Seconds into an attack at which the special move cuts in, so that different stages of it are
    // interrupted. The same enemy has to get back to Attack for each of them.
    for (const double moment : {0.1, 0.65, 0.95, 1.3, 1.7}) {
        ASSERT_TRUE(Reaches(enemy, State::Attack)) << moment;
        Loop::RunSeconds(moment);
        PlaySpecialMove();
        // Nothing of the attack may outlast the interruption: the unit has left the state, stands
        // on the ground even if it was in the middle of a leap, and has no warning or rush area
        // still rented.
        EXPECT_NE(enemy->GetState(), State::Attack) << moment;
        EXPECT_EQ(enemy->GetNode()->Position().y, 0) << moment;
        EXPECT_TRUE(Rented(PoolType::PhantomTemplates).empty()) << moment;
        EXPECT_EQ(std::ranges::count(Rented(PoolType::BulletTemplate), "RushArea"), 0) << moment;
        for (const Ref<EnemyUnit>& other : Enemies()) {
            // Summoned enemies are removed after each moment, so that they don't pile up over the
            // five rounds. The attacker itself is kept.
            if (other != enemy) {
                Defeat(other);
            }
        }
    }
    // One undisturbed attack at the end shows that the interruptions have not left the enemy
    // unable to act.
    EXPECT_TRUE(TakesEffect());
    EXPECT_GT(PlayerPosition().z, BattleManager::GetMapSizePosition().Bottom) << "pushed through the wall";
    ExpectAllCanBeCleared();
}

INSTANTIATE_TEST_SUITE_P(Roster, AttackTest, testing::ValuesIn(Attackers), testing::PrintToStringParamName());

TEST_F(AiTest, EveryAttackIsHeard) {
    // Needed here because the check below looks for voices that are playing.
    RunUntilDone(SoundManager::Instance()->Initialize());
    StartOpenArena();
    DisarmPlayer();
    for (const Attacker& attacker : Attackers) {
        const Ref<EnemyUnit> enemy =
            SpawnSturdy(attacker.CharacterId, PlayerPlace + Vector3::Forward * attacker.Distance);
        EXPECT_TRUE(Reaches(enemy, State::Attack)) << attacker.Name;
        EXPECT_TRUE(RunWithin(LongestWindUp, &IsAttackHeard)) << attacker.Name;
        // Besides checking the pools, this empties the field for the next attacker.
        ExpectAllCanBeCleared();
    }
}

TEST_F(AiTest, AnAttackEndsWithTheBattle) {
    // A character, and the seconds into its attack at which the battle is taken away.
    const std::pair<int, double> momentsOfAttacks[] = {{1101, 1.3}, {1015, 0.65}};
    for (const auto& [attacker, moment] : momentsOfAttacks) {
        StartOpenArena();
        const Ref<EnemyUnit> enemy = SpawnSturdy(attacker, PlayerPlace + Vector3::Forward * 5);
        ASSERT_TRUE(Reaches(enemy, State::Attack));
        Loop::RunSeconds(moment);
        UnitDamageParameter scratch(1); // Its flash keeps the enemy's memory for a while.
        enemy->Damage(scratch);
        KillBattle();
        // Nothing is asserted after this. What counts is that the frames after the battle's end
        // run without a failure.
        Loop::RunSeconds(0.5);
    }
}

class BossTest : public AiTest, public testing::WithParamInterface<int> {};

// For each of two levels of health the allowed weapons are worked out from the boss's row, and its
// attacks are then watched until each of them has been used.
TEST_P(BossTest, UsesEachWeaponInItsBandOfHealthAndFinishesIt) {
    RunUntilDone(SoundManager::Instance()->Initialize());
    StartOpenArena();
    DisarmPlayer();
    const Ref<EnemyUnit> boss = SpawnSturdy(GetParam(), {0, 0, 4});
    const MasterData::Character row = boss->Character;

    for (const int perMille : {900, 300}) {
        // PlentyOfHp is 1,000,000, so 900 per mille sets 900,000 and 300 sets 300,000.
        boss->UnitStatus.Hp = PlentyOfHp / 1000 * perMille;
        std::set<int> allowed;
        for (std::size_t slot = 0; slot < row.WeaponList().size(); ++slot) {
            const int low = row.WeaponConditionLowList().at(slot);
            const int high = row.WeaponConditionHighList().at(slot);
            // A slot counts if it holds a weapon and its band includes the level, ends included. A
            // high end of 0 means that there is no band. A band from 0 to 500 is thus open at 300
            // and closed at 900.
            if (row.WeaponList().at(slot) != 0 && (high == 0 || (low <= perMille && perMille <= high))) {
                allowed.insert(row.WeaponList().at(slot));
            }
        }
        std::set<int> used;
        // Ends as soon as the sets match, or after 40 attacks. A weapon from outside its band also
        // enters `used`, after which the sets can't match any more and the comparison below fails.
        for (int attack = 0; attack < 40 && used != allowed; ++attack) {
            ASSERT_TRUE(Reaches(boss, State::Attack));
            // insert tells whether the weapon is new, so sound and picture are taken once for each
            // weapon and level.
            if (used.insert(boss->Weapon.Id()).second) {
                EXPECT_TRUE(RunWithin(LongestWindUp, &IsAttackHeard)) << boss->Weapon.Id();
                Shot("Boss_" + std::to_string(boss->Weapon.Id()));
            }
            // The boss has to leave the state first, or the next Reaches would be met by the same
            // attack.
            ASSERT_TRUE(Leaves(boss, State::Attack)) << boss->Weapon.Id();
        }
        EXPECT_EQ(used, allowed);
    }
    ExpectAllCanBeCleared();
}

INSTANTIATE_TEST_SUITE_P(Roster, BossTest, testing::Values(2001, 2002, 2003, 2004), testing::PrintToStringParamName());

TEST_F(AiTest, AWaveOfEveryMoveTypeFightsOnThroughARealSpecialMoveAndClears) {
    constexpr int FloorWithObstacles = 104;
    UseFloor(FloorWithObstacles);
    UseEnemies({1004, 1009, 1010, 1011, 1012, 1015, 1016, 1017});
    StartBattle();
    Wake();
    ThePlayer()->HitPoint = ThePlayer()->MaxHitPoint = PlentyOfHp;
    // The whole wave must be there, since the hit points below go only to the enemies present at
    // that moment.
    ASSERT_TRUE(RunUntil([] { return Enemies().size() >= 8; }));
    for (const Ref<EnemyUnit>& enemy : Enemies()) {
        enemy->UnitStatus.Hp = enemy->UnitStatus.MaxHp = PlentyOfHp;
    }
    Loop::RunSeconds(4.5);
    Shot("Wave");

    ThePlayer()->SetLimitExp(PlentyOfHp);
    ASSERT_TRUE(ThePlayer()->OnSpecialAttackButton());
    // Both waits are needed. The flag may still be down just after the button, so waiting only for
    // it to fall could end before the move has begun.
    ASSERT_TRUE(RunUntil([] { return ThePlayer()->IsSpecialAttackProcess; }));
    ASSERT_TRUE(RunWithin(20, [] { return !ThePlayer()->IsSpecialAttackProcess; }));
    for (const Ref<EnemyUnit>& enemy : Enemies()) {
        // A unit that acts by moving shows that it goes on by reaching Move, any other by reaching
        // Attack. Spawned children are passed over.
        const State acting = enemy->IsMoveAIUnit() ? State::Move : State::Attack;
        EXPECT_TRUE(enemy->IsChildSpawned || Reaches(enemy, acting)) << enemy->Character.Id();
    }
    // Defeat is repeated at every check, because enemies may still appear after the first round.
    EXPECT_TRUE(RunWithin(20, [] {
        std::ranges::for_each(Enemies(), Defeat);
        return Battle()->IsStageCleared();
    }));
}

TEST_F(AiTest, ABreathBeginsInReachAndEndsEvenIfThePlayerRunsOutOfIt) {
    constexpr int Salamander = 1006;
    constexpr float Far = 9;
    StartOpenArena();
    DisarmPlayer();
    const Ref<EnemyUnit> enemy = SpawnSturdy(Salamander, PlayerPlace + Vector3::Forward * Far);
    // The range is kept in thousandths: 3500 would be 3.5 units.
    const float reach = ThousandthRateToFloat(enemy->Weapon.AttackRange());
    const auto runAway = [&] {
        const Vector3 place = enemy->GetNode()->Position();
        // Goes 9 units towards the other half of the map, so that the player isn't put beyond the
        // near wall: an enemy at z 2 sends the player to -7, one at -2 to 7.
        PlacePlayer(place + Vector3::Forward * (place.z > 0 ? -Far : Far));
    };
    for (int attack = 0; attack < 3; ++attack) {
        // The player is moved away twice: as the enemy stops walking, so that the attack may begin
        // only after it has come near again, and as soon as the attack has begun, which then has
        // to end without its target.
        ASSERT_TRUE(Reaches(enemy, State::Move) && Leaves(enemy, State::Move));
        runAway();
        ASSERT_TRUE(Reaches(enemy, State::Attack, 30));
        EXPECT_LT(Distance(enemy->GetNode()->Position(), PlayerPosition()), reach + 0.1F);
        runAway();
        ASSERT_TRUE(Leaves(enemy, State::Attack, 5)) << "it waits for the player to come back";
    }
}

TEST_F(AiTest, TheRestOfASeriesWaitsForAFrozenArcherAndDiesWithIt) {
    constexpr int EliteArcher = 1101;
    constexpr int Freeze = 10170;
    constexpr std::size_t Volley = 3;
    StartOpenArena();
    DisarmPlayer();
    const Ref<EnemyUnit> archer = SpawnSturdy(EliteArcher, {0, 0, 3});
    const auto arrows = [] { return FindComponents<UnitBulletBase>().size(); };
    // True if the count stays at three for the whole wait or if its first change is a fall. An
    // added arrow makes it false.
    const auto fliesAlone = [&] { return !RunUntil([&] { return arrows() != Volley; }) || arrows() < Volley; };

    ASSERT_TRUE(RunUntil([&] { return arrows() == Volley; }));
    archer->BuffManager->AddBuffInfo(Freeze);
    EXPECT_TRUE(fliesAlone());
    // Three arrows after the freeze show that the series was held back, not dropped.
    ASSERT_TRUE(RunWithin(2, [&] { return arrows() == Volley; }));
    Defeat(archer);
    EXPECT_TRUE(fliesAlone());
    // The arrows in flight may still vanish, but a count that gets back to three would mean that
    // the defeated archer had fired again.
    EXPECT_FALSE(RunWithin(2, [&] { return arrows() >= Volley; }));
}

TEST_F(AiTest, NothingIsFiredWhileAnAilmentHoldsTheUnit) {
    constexpr int Freeze = 10170;
    // They volley, cross meteors, throw a bar, swing twice, spiral and sweep the field.
    constexpr std::array Shooters{1101, 1104, 1011, 1106, 2004, 2002};
    StartOpenArena();
    DisarmPlayer();
    for (const int characterId : Shooters) {
        // Thirteen moments from 0.1 to 1.9 seconds, so the six shooters are frozen 78 times in
        // all, before, between and after their shots.
        for (double moment = 0.1; moment < 2; moment += 0.15) {
            SCOPED_TRACE(testing::Message() << characterId << " at " << moment);
            const Ref<EnemyUnit> enemy = SpawnSturdy(characterId, {0, 0, 1});
            // About 333 per mille, which decides what a unit may use if its weapons have bands of
            // health.
            enemy->UnitStatus.Hp = PlentyOfHp / 3;
            ASSERT_TRUE(Reaches(enemy, State::Attack));
            Loop::RunSeconds(moment);
            enemy->BuffManager->AddBuffInfo(Freeze);
            // One frame passes before the count is taken, so that a shot from the very frame of
            // the freeze isn't held against it.
            Loop::RunFrames(1);
            std::size_t shotCount = FindComponents<UnitBulletBase>().size();
            bool hasFired = false;
            EXPECT_FALSE(RunWithin(1, [&] {
                // Compares each count with the one before it, not with the first. In 3, 2, 3 the
                // last step is a new shot, although the count never exceeds its start.
                const std::size_t before = std::exchange(shotCount, FindComponents<UnitBulletBase>().size());
                return hasFired = hasFired || shotCount > before;
            }));
            Defeat(enemy);
            // The result doesn't matter. The wait gives old bullets time to go, so that they don't
            // disturb the next count.
            RunWithin(5, [] { return FindComponents<UnitBulletBase>().empty(); });
        }
    }
}

TEST_F(AiTest, AnEnemyTurnsAsFastAtAnyFrameRateAndNotInAPause) {
    constexpr int Turtle = 1014;
    StartOpenArena();
    DisarmPlayer();
    const Ref<EnemyUnit> enemy = SpawnSturdy(Turtle, {0, 0, 7});
    // Faces the enemy forward, lets 0.1 seconds pass in the given number of frames and returns the
    // degrees turned. Six frames are steps of about 0.017 seconds, three of about 0.033.
    const auto turnFor = [&](int frames, const std::function<void()>& turn) {
        constexpr double Seconds = 0.1;
        enemy->GetNode()->SetRotation({});
        for (int frame = 0; frame < frames; ++frame) {
            Loop::Step(Seconds / frames);
            turn();
        }
        return Angle(enemy->GetNode()->Forward(), Vector3::Forward);
    };
    // The same time in six frames and in three may differ by one degree at most, and at time scale
    // 0 there must be no turn at all. The scale is put back to 1 for whatever runs next.
    const auto expectSteady = [&](float least, const std::function<void()>& turn) {
        const float turned = turnFor(6, turn);
        EXPECT_GT(turned, least);
        EXPECT_NEAR(turnFor(3, turn), turned, 1);
        Time::SetScale(0);
        EXPECT_EQ(turnFor(6, turn), 0);
        Time::SetScale(1);
    };
    // Behind its shield it turns as it walks.
    ASSERT_TRUE(Reaches(enemy, State::Move));
    // The empty callback leaves the turning to the unit's own update.
    expectSteady(10, [] {});
    EXPECT_EQ(enemy->GetState(), State::Move);
    // Once disabled, the unit no longer turns by itself, so what is measured next is LookToTarget
    // alone.
    enemy->SetEnabled(false);
    expectSteady(60, [&] { enemy->LookToTarget(ThePlayer()->GetNode()); });
}

/// The rooted plant, with a weapon and a buff of the test's own.
class WeaponTest : public AiTest {
protected:
    /// The other weapons are those that it links to.
    static Ref<EnemyUnit> SpawnArmed(TestTables::RowCells weapon, TestTables::RowCells buff = {},
                                     std::vector<TestTables::RowCells> weapons = {}) {
        constexpr int Plant = 1016;
        const Ref<EnemyUnit> enemy = SpawnSturdy(Plant, {0, 0, 2});
        // insert leaves a key that is already there as it is, so these cells are defaults: a test
        // that gives an AttackRange of 4000 keeps it.
        buff.insert({"Id", 1});
        weapon.insert({{"Id", enemy->Weapon.Id()}, {"AttackRange", 20000}, {"Buff1", 1}, {"AmmoScale", 1000}});
        TestTables::Use<MasterData::Buffs>({buff});
        weapons.push_back(weapon);
        TestTables::Use<MasterData::Weapons>(weapons);
        // The new row bears the id of the plant's own weapon, so this lookup finds it. Both tables
        // must be in place by now.
        enemy->SetWeapon(MasterUtility::GetWeapon(enemy->Weapon.Id()));
        return enemy;
    }

    void SetUp() override {
        StartOpenArena();
        DisarmPlayer();
    }
};

TEST_F(WeaponTest, AOneSidedPatternFliesAlongItsWarning) {
    SpawnArmed(
        {{"AmmoModel", "bullet_ember"}, {"AmmoSpeed", 1000}, {"PhantomLineFix", 900}, {"PhantomLineInterval", 900}},
        {{"BuffEffectId", 1034}, {"ValueA", "000100000000000000000000"}, {"ValueB", "1"}});
    // Holds the direction of the last warning seen, since the line may be gone by the time the
    // bullet appears.
    Vector3 warned;
    ASSERT_TRUE(RunUntil([&] {
        if (const auto line = FindComponent<UnitPhantomLine>()) {
            warned = line->GetNode()->Forward();
        }
        return static_cast<bool>(FindComponent<UnitBulletBase>());
    }));
    EXPECT_LT(Angle(warned, FindComponent<UnitBulletBase>()->MoveDirection()), 1);
    // Back is the way from the plant at z 2 to the player at z -3. The shot must leave 45 degrees
    // to its side, and the check above ties the warning to the same direction.
    EXPECT_NEAR(Angle(warned, Vector3::Back), 45, 1);
}

TEST_F(WeaponTest, SlavesFireAlongOnceEachEvenIfTheyFormARing) {
    const TestTables::RowCells shot{{"AmmoModel", "bullet_ember"}, {"AmmoSpeed", 500}, {"AmmoScale", 1000}};
    std::vector slaves{shot, shot};
    // Each slave names the other, so following the links without a stop would never end. One shot
    // from the master and one from each slave make the three bullets expected below.
    slaves[0]["SlaveWeapon"] = 2;
    slaves[1]["SlaveWeapon"] = 1;
    TestTables::RowCells master = shot;
    master["SlaveWeapon"] = 1;
    const Ref<EnemyUnit> enemy = SpawnArmed(master, {}, slaves);
    ASSERT_TRUE(Reaches(enemy, State::Attack));
    ASSERT_TRUE(Leaves(enemy, State::Attack));
    EXPECT_EQ(FindComponents<UnitBulletBase>().size(), 3);
}

TEST_F(WeaponTest, AUnitIsReadyOnceItsWeaponIsAndATargetIsInReach) {
    const Ref<EnemyUnit> enemy =
        SpawnArmed({{"AmmoModel", "bullet_ember"}, {"AttackRange", 4000}, {"AttackInterval", 500}});
    // Two seconds outlast the attack interval of 0.5, so only distance still holds the unit back:
    // the player is 5 units away and the reach is 4. The move below makes it 3.
    Loop::RunSeconds(2);
    EXPECT_FALSE(enemy->IsFinishAttackInterval());
    PlacePlayer({0, 0, -1});
    EXPECT_TRUE(enemy->IsFinishAttackInterval());
    ASSERT_TRUE(Reaches(enemy, State::Attack, 0.1));
    // Starting the attack has used up the readiness, though the target is still in reach.
    EXPECT_FALSE(enemy->IsFinishAttackInterval());
}

TEST_F(WeaponTest, AnAimIsGivenUpWhenItsTargetLeaves) {
    const Ref<EnemyUnit> enemy = SpawnArmed({{"AmmoModel", "bullet_ember"},
                                             {"AttackRange", 6000},
                                             {"PhantomLineFix", 3000},
                                             {"PhantomLineInterval", 3000}});
    ASSERT_TRUE(Reaches(enemy, State::Attack));
    Loop::RunSeconds(0.5);
    EXPECT_TRUE(FindComponent<UnitPhantomLine>());
    // The distance grows from 5 to 9 units, beyond the reach of 6, with about 2.5 of the 3 seconds
    // of aiming left. The attack must end at once and take its line with it.
    PlacePlayer({0, 0, -7});
    EXPECT_TRUE(Leaves(enemy, State::Attack, 0.1));
    EXPECT_FALSE(FindComponent<UnitPhantomLine>());
}

TEST_F(WeaponTest, MeteorsFallInAPatternOrAtRandomSpots) {
    using Volleys = MultiBulletShotManager;
    // Each buff with the number of meteors it should bring. For the pattern, that number is asked
    // of the function that lays it out.
    const std::pair<TestTables::RowCells, std::size_t> volleys[] = {
        {{{"ValueA", "1"}, {"ValueB", "1"}}, Volleys::GetRhombusShotPositon({}, 1).size()},
        {{{"ValueA", "0"}, {"ValueB", "3"}, {"ValueC", "0"}}, 3},
    };
    // Taken by value, because the effect's id is added to the buff and the list is const.
    for (auto [buff, count] : volleys) {
        buff["BuffEffectId"] = 1041;
        const Ref<EnemyUnit> enemy = SpawnArmed(
            {{"AttackType", 3}, {"AmmoModel", "meteor_rock"}, {"AmmoSpeed", 6000}, {"DamageRange", 1000}}, buff);
        EXPECT_TRUE(RunUntil([&] { return FindComponents<UnitMeteorBullet>().size() == count; })) << count;
        Defeat(enemy);
        // The count above asks for an exact number, so no meteor may be left over for the next
        // round.
        EXPECT_TRUE(RunUntil([] { return FindComponents<UnitMeteorBullet>().empty(); }));
    }
}

TEST_F(WeaponTest, ASpinnerTurnsWhileItAims) {
    constexpr int Spin = 6;
    const Ref<EnemyUnit> enemy = SpawnArmed({{"AmmoModel", "bullet_ember"},
                                             {"CharacterHeading", Spin},
                                             {"CharacterHeadingValue", 250},
                                             {"PhantomLineFix", 3000},
                                             {"PhantomLineInterval", 3000}});
    ASSERT_TRUE(Reaches(enemy, State::Attack));
    const Vector3 before = enemy->GetNode()->Forward();
    Loop::RunSeconds(1);
    // A heading value of 250 is a quarter of a turn each second, which makes 90 degrees in the
    // second that passed. The aim of 3 seconds is still going on by then.
    EXPECT_NEAR(Angle(before, enemy->GetNode()->Forward()), 90, 3);
}

TEST_F(WeaponTest, AShotCanPopUpBeforeItsUnitAndFlyBackToIt) {
    constexpr int ToItsUnit = 1;
    const Ref<EnemyUnit> enemy = SpawnArmed({{"AmmoModel", "bullet_ember"},
                                             {"AmmoSpeed", 1000},
                                             {"AmmoPopup", 1},
                                             {"AmmoPopupDistance", 2000},
                                             {"AmmoPopupDir", ToItsUnit}});
    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FindComponent<UnitBulletBase>()); }));
    const auto bullet = FindComponent<UnitBulletBase>();
    // Flattened, so that the bullet's height doesn't count. The popup distance of 2000 must then
    // give 2 units, and the bullet must move along this way, back to its unit.
    const Vector3 way = (enemy->GetNode()->Position() - bullet->GetNode()->Position()).WithY(0);
    EXPECT_NEAR(way.Length(), 2, 0.1);
    EXPECT_LT(Angle(way, bullet->MoveDirection()), 1);
}

TEST_F(WeaponTest, ABeamBouncesOffTheWalls) {
    constexpr int ToTheRight = 3;
    SpawnArmed({{"AttackType", 1}, {"EffectBeam", 452}, {"AttackHeading", ToTheRight}, {"AttackTime", 500}},
               {{"BuffEffectId", 1010}, {"ValueA", "2"}});
    // Two bounces split the beam into three stretches, each with a UnitLaser of its own.
    EXPECT_TRUE(RunUntil([] { return FindComponents<UnitLaser>().size() == 3; }));
}

TEST_F(WeaponTest, ASummonWhoseRepeatsOutlastItsMotionSummonsOnceAndEnds) {
    const Ref<EnemyUnit> enemy =
        SpawnArmed({{"AttackType", 10}, {"ValueB", 1}, {"ValueC", 1012}, {"AttackInterval", 4000}},
                   {{"BuffEffectId", 1008}, {"ValueA", "1000"}, {"ValueD", "3"}});
    ASSERT_TRUE(Reaches(enemy, State::Attack));
    // Together the two waits place the end of the attack between 1.9 and 2.4 seconds after its
    // start.
    EXPECT_FALSE(Leaves(enemy, State::Attack, 1.9));
    EXPECT_TRUE(Leaves(enemy, State::Attack, 0.5));
    Loop::RunSeconds(1);
    // The plant and a single summon. A repeat that still went off would make it more.
    EXPECT_EQ(Enemies().size(), 2);
}

TEST_F(WeaponTest, ASweepCoversEveryRowOfItsColumnsFromTheTop) {
    const Ref<EnemyUnit> enemy = SpawnArmed({{"AttackType", 7},
                                             {"AmmoModel", "bullet_saw"},
                                             {"ValueA", 3},
                                             {"ValueB", 2},
                                             {"ValueD", 200},
                                             {"AttackInterval", 1000}});
    std::set<float> columns;
    // Keeps the rows in the order in which they were first seen, which the sorting check below
    // depends on. The columns are only counted, so a set will do.
    std::vector<float> rows;
    ASSERT_TRUE(Reaches(enemy, State::Attack));
    RunWithin(20, [&] {
        for (const Ref<UnitBulletBase>& bullet : FindComponents<UnitBulletBase>()) {
            const Vector3 position = bullet->GetNode()->Position();
            columns.insert(position.x);
            if (std::ranges::count(rows, position.z) == 0) {
                rows.push_back(position.z);
            }
        }
        return enemy->GetState() != State::Attack;
    });
    const MapEdges map = BattleManager::GetMapSizePosition();
    EXPECT_EQ(columns.size(), 3);
    // One row for each unit of the map's height: from -8 to 8 there would be 16.
    EXPECT_EQ(rows.size(), static_cast<std::size_t>(map.Top - map.Bottom));
    EXPECT_TRUE(std::ranges::is_sorted(rows, std::greater()));

    const auto isSweeping = [] { return !FindComponents<UnitBulletBase>().empty(); };
    // The next sweep is cut short after half a second by defeating the enemy, and its bullets must
    // then vanish with it.
    ASSERT_TRUE(RunUntil(isSweeping));
    Loop::RunSeconds(0.5);
    Defeat(enemy);
    EXPECT_TRUE(RunWithin(0.5, [&] { return !isSweeping(); }));
}

TEST_F(WeaponTest, ARushThatIsFrozenAtItsLaunchEndsWithoutCharging) {
    const Ref<EnemyUnit> enemy =
        SpawnArmed({{"AttackType", 5}, {"AmmoSpeed", 5000}, {"ValueA", 500}, {"AttackInterval", 3000}});
    ASSERT_TRUE(Reaches(enemy, State::Attack));
    Loop::RunSeconds(0.2);
    const Vector3 position = enemy->GetNode()->Position();
    enemy->SetEnabled(false);
    enemy->SetFrozen(true);
    Loop::RunSeconds(0.5);
    // The freeze isn't lifted here. The rush must therefore end within 0.1 seconds and leave the
    // unit where it stood.
    enemy->SetEnabled(true);
    EXPECT_TRUE(Leaves(enemy, State::Attack, 0.1));
    EXPECT_EQ(enemy->GetNode()->Position(), position);
}

TEST_F(WeaponTest, AChargeALeapAndAMeteorGoWhereTheirHeadingPoints) {
    constexpr int ToTheRight = 3;
    constexpr int Anywhere = 6;
    // The charge, the leap and the meteor, in the order of the test's name.
    for (const int attackType : {5, 6, 3}) {
        for (const int heading : {ToTheRight, Anywhere}) {
            SCOPED_TRACE(testing::Message() << "type " << attackType << ", heading " << heading);
            const Ref<EnemyUnit> enemy = SpawnArmed({{"AttackType", attackType},
                                                     {"AttackHeading", heading},
                                                     {"CharacterHeading", 5},
                                                     {"ForceAttack", 1},
                                                     {"AttackRange", 4000},
                                                     {"AmmoModel", "meteor_rock"},
                                                     {"AmmoSpeed", 6000},
                                                     {"AttackInterval", 1000}});
            const Vector3 start = enemy->GetNode()->Position();
            Vector3 way;
            EXPECT_TRUE(RunWithin(10, [&] {
                const auto meteor = FindComponent<UnitMeteorBullet>();
                // A meteor is followed if there is one. In a charge or a leap it is the unit
                // itself that travels.
                const Ref<Node> traveller = meteor ? meteor->GetNode() : enemy->GetNode();
                way = (traveller->Position() - start).WithY(0);
                return way.Length() > 1;
            }));
            // With the heading Anywhere any direction will do, and only the distance travelled is
            // checked.
            EXPECT_TRUE(heading == Anywhere || Angle(way, Vector3::Right) < 30);
            Defeat(enemy);
            RunWithin(5, [] { return FindComponents<UnitBulletBase>().empty(); });
        }
    }
}

TEST_F(WeaponTest, TheUnwarnedLobPausesOnlyBeforeItsFirstAttack) {
    const Ref<EnemyUnit> enemy = SpawnArmed(
        {{"AmmoModel", "bullet_bomb"}, {"Orbit", 1}, {"PhantomLineInterval", 2000}, {"AttackInterval", 99000}});
    const auto lob = New<AIUnitAttackParabolaShoot>();
    lob->Initialize(enemy, {.Weapon = enemy->Weapon});
    // One attack object serves both passes: the first should wait the 2 seconds of
    // PhantomLineInterval, the second not at all. A new object in each pass would make each attack
    // its first.
    for (const double expected : {2.0, 0.0}) {
        const double start = Time::Now();
        lob->StartAttack();
        RunUntil([&] {
            // The attack is updated by hand here, once for each check of the loop.
            lob->Update();
            return !lob->IsAttacking();
        });
        EXPECT_NEAR(Time::Now() - start, expected, 0.2);
    }
}

} // namespace
} // namespace Quor
