/*
 * Fires the different kinds of bullet in the arena and checks where they go, whom they hurt and
 * when they return to their pools. Most tests place dummies, write the buff and weapon tables,
 * fire, run frames and then compare Lost or PlayerHits. FireLaser, DropMeteor, FireBar and Breathe
 * hold the setup steps of their kinds, and the constant rows below them are weapons shared by
 * several tests. Times in the rows are in milliseconds, while lengths and rates are in
 * thousandths, and the frame counts assume 60 frames a second. Since a call to Weapons replaces
 * the table, a test that needs several weapons passes them together and fetches the later ones by
 * number.
 */
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/attacks/unit_bullet_attacks.h"
#include "battle/bullets/damage/damage_manager.h"
#include "battle/bullets/damage/damage_popups.h"
#include "battle/bullets/kinds/unit_bless.h"
#include "battle/bullets/kinds/unit_buff_blast.h"
#include "battle/bullets/kinds/unit_bullet.h"
#include "battle/bullets/kinds/unit_laser.h"
#include "battle/bullets/kinds/unit_melee_bullet_base.h"
#include "battle/bullets/kinds/unit_meteor_bullet.h"
#include "battle/bullets/kinds/unit_rush_area_base.h"
#include "battle/bullets/kinds/unit_spread_bullet.h"
#include "battle/units/drops/drop_shadow.h"
#include "engine/render/world/sprite_renderer.h"
#include "masterdata/queries/weapons.h"
#include "rules/queries/skills.h"
#include "tests/bullets/bullet_arena.h"

#include <algorithm>

namespace Quor {
namespace {

class BulletKinds : public BulletArena {
protected:
    // Fire creates the beam, but it gets its length from Stretch, so the laser isn't ready until
    // this returns.
    static Ref<UnitLaser> FireLaser(Shared<BulletInfo> shot, Vector3 direction) {
        shot->FromUnit->Weapon = shot->Weapon;
        const auto laser = Fire(shot, direction).As<UnitLaser>();
        // The callback is set before Stretch and rents without waiting, which works because Fire
        // has already loaded the model. It holds its own share of the shot and so keeps it alive
        // as long as the laser keeps the callback.
        laser->SetInstantiateBullet(
            [shot] { return BattlePoolManager::Instance()->Rent(PoolType::BulletModel, shot->Weapon.AmmoModel()); });
        laser->Stretch();
        return laser;
    }

    // A meteor comes from the template pool instead of Fire. Its initialization has to finish
    // before it is aimed, and it is aimed before Shoot starts the fall.
    static Ref<UnitMeteorBullet> DropMeteor(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Vector3 spot) {
        const auto meteor = RentFrame<UnitMeteorBullet>("MeteorBullet");
        RunUntilDone(meteor->InitializeBullet(unit, weapon, ShotOf(unit, weapon)));
        meteor->SetTargetPosition(spot);
        meteor->Shoot();
        return meteor;
    }

    // Initialization is awaited first. Position and direction are then set by hand, because
    // nothing in this path takes them from a muzzle as Fire does.
    static Ref<UnitSpreadBullet> FireBar(Ref<UnitBase> unit, const MasterData::Weapon& weapon) {
        unit->Weapon = weapon;
        const auto bar = RentFrame<UnitSpreadBullet>("SpreadBullet");
        RunUntilDone(bar->InitializeBullet(unit, ShotOf(unit, weapon)));
        bar->GetNode()->SetPosition(unit->GetNode()->Position().WithY(ShotHeight));
        bar->SetMoveDirection(Vector3::Back);
        return bar;
    }

    static Ref<UnitBless> Breathe(Ref<UnitBase> unit, const MasterData::Weapon& weapon) {
        return Fire(ShotOf(unit, weapon), Vector3::Back).As<UnitBless>();
    }

    // AttackType decides which kind of bullet a row makes, so the helpers' casts and templates
    // must match it.
    const TestTables::RowCells Laser{{"AttackType", 1}, {"AmmoModel", "beam_frost"}, {"AttackTime", 500}};
    const TestTables::RowCells Meteor{{"AttackType", 3},     {"AmmoModel", "meteor_rock"},
                                      {"DamageRange", 3000}, {"ValueA", 4000},
                                      {"ValueC", 457},       {"EffectImpactLanding", 1}};
    const TestTables::RowCells Bar{{"AttackType", 9},   {"AmmoModel", "bar_flame"}, {"AmmoModel2", "bar_end_flame"},
                                   {"AmmoSpeed", 4000}, {"ValueA", 4000},           {"ValueC", 5000}};
    const TestTables::RowCells Breath{{"AttackType", 2},   {"AmmoModel", "breath_fire"}, {"AttackTime", 1000},
                                      {"DamageAngle", 50}, {"AttackRange", 4500},        {"DamageInterval", 400}};
};

// With a speed of 2 units a second, the wave has a period of 1000 ms and swings 0.5 to either
// side.
TEST_F(BulletKinds, PopupWaitsAndWaveSwingsAboutItsLine) {
    const auto weapon = Weapons({{{"AmmoSpeed", 2000},
                                  {"AmmoPopup", 1},
                                  {"AmmoPopupWait", 1000},
                                  {"AmmoMobility", 1},
                                  {"AmmoMobilityVal1", 1000},
                                  {"AmmoMobilityVal2", 500}}});
    const Ref<Node> bullet = Fire(ShotOf(Agent(), weapon), Vector3::Forward)->GetNode();
    // 59 frames are just short of the one second wait, so the bullet must not have moved yet.
    Loop::RunFrames(59);
    EXPECT_EQ(bullet->Position().z, PlayerSpot.z);
    // 75 frames in total leave 15, or 0.25 s, of flight: 2 * 0.25 = 0.5 forward, and a quarter of
    // the wave puts it at its peak on the right.
    Loop::RunFrames(16);
    EXPECT_NEAR(bullet->Position().x, 0.5, 0.1);
    EXPECT_NEAR(bullet->Position().z, PlayerSpot.z + 0.5, 0.05);
    // Half a period later the swing is at its peak on the other side.
    Loop::RunFrames(30);
    EXPECT_NEAR(bullet->Position().x, -0.5, 0.1);
}

TEST_F(BulletKinds, LaserJumpsToTheNextEnemyAndBouncesOffWalls) {
    // The first dummy stands straight ahead and the second off that line, so only a jump reaches
    // it. The third stands on the player's row to the left, where a beam fired to the right
    // arrives after bouncing off the wall.
    const std::array enemies{Dummy(0, 0), Dummy(3, 2), Dummy(-3, PlayerSpot.z)};
    const auto weapon = Weapons({Laser});
    const auto jumping = ShotOf(Agent(), weapon);
    // The jump takes 200 thousandths off the shot, so the second enemy loses 80 instead of 100.
    jumping->SpringBuffInfo = {{.Remaining = 1, .DebuffAtk = 200}};
    FireLaser(jumping, Vector3::Forward);
    const auto bouncing = ShotOf(Agent(), weapon);
    // The bounce costs half, so the enemy behind the player loses 50.
    bouncing->BoundBuffInfo = {.Remaining = 1, .DebuffAtk = 500};
    FireLaser(bouncing, Vector3::Right);
    Loop::RunFrames(12);
    Shot("laser");
    ASSERT_TRUE(RunUntilQuiet());
    EXPECT_EQ(Lost(enemies[0]), 100);
    EXPECT_EQ(Lost(enemies[1]), 80);
    EXPECT_EQ(Lost(enemies[2]), 50);
}

TEST_F(BulletKinds, PiercingLobHitsItsAreaAndLeavesAZone) {
    const auto inside = Dummy(1, 1);
    const auto outside = Dummy(-3, 1);
    // The lob is weapon 1 and names weapon 2 as the zone it leaves where it lands.
    const auto weapon = Weapons({
        {{"AmmoModel", "bullet_grenade"},
         {"Orbit", 1},
         {"ValueA", 2000},
         {"DamageType", 1},
         {"DamageRange", 3000},
         {"EffectImpactLanding", 406},
         {"ChainToWeapon", 2}},
        {{"AttackType", 8}, {"EffectAoe", 404}, {"DamageRange", 3000}, {"AttackTime", 1200}, {"DamageInterval", 500}},
    });
    const auto shot = ShotOf(Agent(), weapon);
    // Unlimited pierce must not carry the lob past its landing point or make its blast count
    // twice.
    shot->PierceBuffInfo.IsUnlimited = true;
    const auto lob = Fire(shot, Vector3::Forward);
    // From z -4 a distance of 5 lands at z 1, which is 1 away from the inside dummy and 3 away
    // from the outside one.
    lob->TargetDistance = 5;
    ASSERT_TRUE(RunUntil([&] { return Lost(inside) > 0; }));
    EXPECT_NEAR(lob->GetNode()->Position().z, lob->DefaultPosition.z + 5, 0.05);
    Loop::RunFrames(10);
    Shot("lob");
    ASSERT_TRUE(RunUntilQuiet());
    // The blast takes 100, then the zone ticks twice, because an interval of 500 ms fits twice
    // into its 1200 ms.
    EXPECT_EQ(Lost(inside), 100 + 2 * 100);
    EXPECT_EQ(Lost(outside), 0);
}

TEST_F(BulletKinds, ALobThatMeetsAWallEndsThere) {
    const auto weapon = Weapons({{{"AmmoModel", "bullet_grenade"}, {"Orbit", 1}, {"ValueA", 500}}});
    const auto lob = Fire(ShotOf(Agent(), weapon), Vector3::Left);
    // Longer than the way to the left wall, so the wall has to end the flight before the landing
    // point does.
    lob->TargetDistance = 30;
    float reached = 0;
    ASSERT_TRUE(RunUntil([&] {
        // The position is noted at every check, so the end of the flight is known even if the node
        // is moved once it is back in the pool.
        reached = std::min(reached, lob->GetNode()->Position().x);
        return lob->IsReturned();
    }));
    EXPECT_NEAR(reached, BattleManager::GetMapSizePosition().Left, 0.5);
}

// Dummies 1 away from the landing spot are hit and the one 3 away isn't. A DamageRange of 3000 is
// thus the width of the blast and not its radius.
TEST_F(BulletKinds, MeteorWithoutHangTimeFallsAtOnceOnAllInItsBlast) {
    const std::array enemies{Dummy(-1, 0), Dummy(1, 0), Dummy(3, 0)};
    DropMeteor(Agent(), Weapons({Meteor}), Vector3::Zero);
    Loop::RunFrames(1);
    Shot("meteor");
    // The short limit is the point here: a meteor that hung in the air first would not hurt anyone
    // in time.
    ASSERT_TRUE(RunWithin(0.5, [&] { return Lost(enemies[0]) > 0; }));
    Loop::RunFrames(8);
    Shot("meteor_blast");
    ASSERT_TRUE(RunUntilQuiet());
    EXPECT_EQ(Lost(enemies[0]), 100);
    EXPECT_EQ(Lost(enemies[1]), 100);
    EXPECT_EQ(Lost(enemies[2]), 0);
}

TEST_F(BulletKinds, ExplosionHurtsAndBlastDebuffsWhoStandsInside) {
    const auto inside = Dummy(1, 0);
    const auto outside = Dummy(3, 0);
    // An empty row is enough, because Weapons fills in the defaults.
    const auto weapon = Weapons({{}});
    TestTables::Use<MasterData::Buffs>({{{"BuffEffectId", BuffEffectId::AmmoSpeedDecrease}}});
    // Both effects are loaded beforehand, since the calls that make them return the object at
    // once.
    Load("eff_buff_bumb_ice_01");
    Load("blast_venom");
    BattleManager::MakeExplosion("eff_buff_bumb_ice_01", {}, Agent(), weapon, ShotOf(Agent(), weapon), 1.5F)
        ->OnHitExplosion();
    const auto blast = BattleManager::MakeBuffBlast("blast_venom", {}, Agent(), weapon, ShotOf(Agent(), weapon), 1.5F);
    // A probability of 1000 thousandths makes the debuff certain. It is set before the hit that
    // applies it.
    blast->SetBuffBlastInfo({.BuffId = 1, .Probability = 1000});
    blast->OnHitDebuffBlast();
    ASSERT_TRUE(RunUntilQuiet());
    // Exactly 100 shows that the explosion hurt once and that the blast on the same spot dealt no
    // damage of its own.
    EXPECT_EQ(Lost(inside), 100);
    EXPECT_EQ(Lost(outside), 0);
    EXPECT_TRUE(inside->BuffManager->HasBuff(1));
    EXPECT_FALSE(outside->BuffManager->HasBuff(1));
}

TEST_F(BulletKinds, BarWidensUntilItCatchesThePlayerBesideItsLine) {
    // The bar runs down x = 2 while the player stands at x = 0, so it hits only if it grows
    // sideways on its way.
    const auto enemy = Dummy(2, 2);
    FireBar(enemy, Weapons({Bar}));
    Loop::RunFrames(60);
    Shot("bar");
    ASSERT_TRUE(RunUntilQuiet());
    // One hit, although the bar goes on moving after it has touched the player.
    EXPECT_EQ(PlayerHits, 1);
}

TEST_F(BulletKinds, BreathHurtsAndTellsOnlyItsOwnUserOfItsEnd) {
    const auto enemy = Dummy(0, 0);
    const auto weapon = Weapons({Breath});
    int ends = 0;
    // The subscription belongs to this one breath, not to later ones by the same enemy.
    Breathe(enemy, weapon)->DestroyObserble().Subscribe(enemy, [&] { ++ends; });
    Loop::RunFrames(40);
    Shot("breath");
    ASSERT_TRUE(RunUntilQuiet());
    EXPECT_GT(PlayerHits, 0);
    // Nobody subscribes to this second breath. If the first subscription outlived its breath, ends
    // would reach 2.
    Breathe(enemy, weapon);
    ASSERT_TRUE(RunUntilQuiet());
    EXPECT_EQ(ends, 1);
}

TEST_F(BulletKinds, SwingHitsOnlyInItsFan) {
    // The player stands 1.5 behind this enemy as long as it faces forward, and in front of it once
    // it faces back.
    const auto enemy = Dummy(0, -2.5F);
    enemy->Weapon = Weapons({{{"AttackType", 4},
                              {"AmmoModel", "swing_claw"},
                              {"AmmoScale", 2000},
                              {"AttackRange", 2000},
                              {"CloseCombatAngle", 120},
                              {"ValueA", 200}}});
    const auto swing = RentFrame<UnitMeleeBulletBase>("MeleeBullet");
    RunUntilDone(swing->InitializeMelee(enemy, ShotOf(enemy, enemy->Weapon)));
    swing->GetNode()->SetPosition(enemy->GetNode()->Position());
    for (const Vector3 facing : {Vector3::Forward, Vector3::Back}) {
        enemy->GetNode()->SetRotation(Quaternion::LookRotation(facing));
        // The swing doesn't follow its unit here, so its rotation is copied before each Play.
        swing->GetNode()->SetRotation(enemy->GetNode()->Rotation());
        swing->Play();
        Loop::RunFrames(8);
        Shot("swing");
        ASSERT_TRUE(RunUntil([&] { return !swing->IsPlay(); }));
        // PlayerHits is never reset, so the expected 1 also proves that the first swing missed and
        // the second hit once.
        EXPECT_EQ(PlayerHits, facing == Vector3::Back ? 1 : 0);
    }
}

// The area opens 200 ms after Play. Stop comes before that, so half a second later nothing has
// happened, and a second Play must still work as if the first had not been made.
TEST_F(BulletKinds, RushAreaOpensAfterItsWaitUnlessStopped) {
    const auto enemy = Dummy(0, -2.5F);
    enemy->Weapon = Weapons({{{"AttackType", 5}, {"CloseCombatAngle", 1500}, {"CloseCombatWait", 200}}});
    const auto area = RentFrame<UnitRushAreaBase>("RushArea");
    area->InitializeRushArea(enemy, ShotOf(enemy, enemy->Weapon));
    area->Play();
    area->Stop();
    Loop::RunSeconds(0.5);
    EXPECT_EQ(PlayerHits, 0);
    area->Play();
    Loop::RunSeconds(0.5);
    EXPECT_EQ(PlayerHits, 1);
}

TEST_F(BulletKinds, AChildWeaponWithoutWarningAimsEachVolleyAnew) {
    const auto enemy = Dummy(0, 2);
    TestTables::Use<MasterData::Buffs>(
        {{{"BuffEffectId", BuffEffectId::MultiAttack}, {"ValueA", "500"}, {"ValueD", "2"}}});
    const auto weapon = Weapons({
        {{"AmmoModel", "bullet_fireball"}, {"AmmoSpeed", 500}, {"ChildWeapon", 2}},
        {{"AmmoModel", "bullet_ember"}, {"AmmoSpeed", 500}, {"AttackInterval", 2000}, {"Buff1", 1}},
    });
    // The carrier itself flies left and so never counts as going right.
    Fire(ShotOf(enemy, weapon), Vector3::Left);
    PlacePlayer({-5, 0, -4});
    // Two bullets are the carrier and the first child shot, which was aimed at the player on the
    // left. The player then changes sides before the next one is fired.
    ASSERT_TRUE(RunUntil([] { return BulletCount() == 2; }));
    PlacePlayer({5, 0, -4});
    ASSERT_TRUE(RunUntil([] { return BulletCount() == 3; }));

    const auto goesRight = [](Ref<UnitBulletBase> bullet) { return bullet->MoveDirection().x > 0; };
    // Just the last shot goes right. An aim kept from the first would make this 0.
    EXPECT_EQ(std::ranges::count_if(FindComponents<UnitBulletBase>(), goesRight), 1);
}

// The volley must follow the line that was shown, and destroying the carrier must cancel what is
// still to come.
TEST_F(BulletKinds, ChildWeaponWarnsAlongItsVolleyAndEndsWithItsCarrier) {
    const auto enemy = Dummy(0, 2);
    TestTables::Use<MasterData::Buffs>({
        {{"Category", 1},
         {"BuffEffectId", BuffEffectId::MultiDirectionShot},
         {"ValueA", "000100000000000000000000"},
         {"ValueB", "1"}},
        {{"Category", 2}, {"BuffEffectId", BuffEffectId::MultiAttack}, {"ValueA", "500"}, {"ValueD", "3"}},
    });
    const auto weapon = Weapons({
        {{"AmmoModel", "bullet_fireball"}, {"AmmoSpeed", 500}, {"ChildWeapon", 2}},
        {{"AmmoModel", "bullet_ember"},
         {"AttackHeading", 1},
         {"AttackInterval", 1000},
         {"PhantomLineInterval", 700},
         {"Buff1", 1},
         {"Buff2", 2}},
    });
    const auto carrier = Fire(ShotOf(enemy, weapon), Vector3::Left);
    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FindComponent<UnitPhantomLine>()); }));
    // The direction is stored now because the line may be gone by the time the bullets appear.
    const Vector3 warned = FindComponent<UnitPhantomLine>()->GetNode()->Forward();
    Loop::RunFrames(10);
    Shot("child_warning");
    ASSERT_TRUE(RunUntil([] { return BulletCount() == 2; }));
    for (const auto& bullet : FindComponents<UnitBulletBase>()) {
        // The carrier flies its own way and is left out of the comparison.
        EXPECT_TRUE(bullet == carrier || Distance(bullet->MoveDirection(), warned) < 0.001F);
    }

    // Follow-ups and the next warning are pending now.
    Loop::RunSeconds(0.4);
    // No frame runs between this and the check below, so the line has to vanish during Destroy
    // itself.
    carrier->Destroy();
    EXPECT_FALSE(FindComponent<UnitPhantomLine>());
    const int flying = BulletCount();
    // Shots already in the air may stay, so the test only asks that their number doesn't grow. One
    // second is longer than the 500 ms between follow-ups.
    EXPECT_FALSE(RunWithin(1, [&] { return BulletCount() > flying; }));
}

TEST_F(BulletKinds, AChildBeamFollowsItsCarrierBouncesAndEndsWithIt) {
    const auto enemy = Dummy(0, 2);
    TestTables::Use<MasterData::Buffs>({{{"BuffEffectId", BuffEffectId::WallBounce}, {"ValueA", "1"}}});
    TestTables::RowCells beam = Laser;
    // These keys aren't in the shared row, so insert adds them and leaves the laser's own cells
    // alone.
    beam.insert({{"AttackInterval", 300}, {"AttackHeading", 1}, {"Buff1", 1}});
    const auto weapon = Weapons({{{"AmmoModel", "bullet_fireball"}, {"AmmoSpeed", 1000}, {"ChildWeapon", 2}}, beam});
    const auto carrier = Fire(ShotOf(enemy, weapon), Vector3::Left);
    // The single bounce makes a second piece of beam, and each piece is a laser of its own.
    ASSERT_TRUE(RunUntil([] { return FindComponents<UnitLaser>().size() == 2; }));
    // In 10 frames the carrier moves about 0.17, more than the 0.1 allowed below, so a beam left
    // behind would fail.
    Loop::RunFrames(10);
    const Ref<Node> followed = FindComponent<UnitLaser>()->GetNode();
    EXPECT_LT(Distance(followed->Position(), carrier->GetNode()->Position()), 0.1F);
    carrier->Destroy();
    EXPECT_FALSE(FindComponent<UnitLaser>());
}

TEST_F(BulletKinds, AChildAttackThatIsDestroyedTakesItsShotsAlong) {
    const auto enemy = Dummy(0, 2);
    // The first weapon names no child weapon, so the attack made by hand below is the only source
    // of further bullets.
    const auto weapon = Weapons({{{"AmmoModel", "bullet_fireball"}, {"AmmoSpeed", 500}}, {{"AmmoSpeed", 500}}});
    const auto carrier = Fire(ShotOf(enemy, weapon), Vector3::Left);
    const auto attack = New<UnitBulletChildAttack>();
    attack->Initialize(MasterUtility::GetWeapon(2), carrier, enemy);
    Loop::RunFrames(2);
    attack->StartAttack();
    // The carrier and one child shot. No frame runs in between, so StartAttack has to fire at
    // once.
    EXPECT_EQ(BulletCount(), 2);
    attack->Destroy();
    // The attack takes its own shot with it but leaves the carrier flying.
    EXPECT_EQ(BulletCount(), 1);

    carrier.As<UnitBullet>()->PlayMistEffect();
    EXPECT_TRUE(RunWithin(0.6, [] { return BulletCount() == 0; }));
}

TEST_F(BulletKinds, AShadowFadesOutAndIn) {
    const auto weapon = Weapons({{{"AmmoModel", "bullet_bomb"}, {"Orbit", 1}, {"AmmoSpeed", 500}, {"ValueA", 3000}}});
    // The slow, long lob keeps its shadow in the scene through both fades.
    Fire(ShotOf(Agent(), weapon), Vector3::Forward)->TargetDistance = 9;
    const auto shadow = FindComponent<DropShadow>();
    const auto picture = shadow->GetComponentInChildren<SpriteRenderer>();
    shadow->Fadeout();
    Loop::RunSeconds(0.6);
    EXPECT_EQ(picture->Color.a, 0);
    shadow->Fadein();
    Loop::RunSeconds(0.6);
    // A shadow that has faded in fully is half transparent, so the fade must stop at 0.5 and not
    // at 1.
    EXPECT_EQ(picture->Color.a, 0.5F);
}

TEST_F(BulletKinds, AShieldCircleStopsABarButNeitherABreathNorAZone) {
    const auto enemy = Dummy(0, 0);
    // The numbers follow the order of the rows: 1 the bar, 2 the shot that becomes the shield, 3
    // the breath and 4 the zone.
    const auto bar = Weapons({Bar,
                              {{"AmmoModel", "bullet_orb"}},
                              Breath,
                              {{"AttackType", 8}, {"AmmoModel", "zone_spore_cloud"}, {"AttackTime", 5000}}});
    TestTables::Use<MasterData::Buffs>({{{"BuffEffectId", BuffEffectId::ShieldCircle}}});
    const auto shield = Fire(ShotOf(Agent(), MasterUtility::GetWeapon(2)), Vector3::Forward);
    // Turns an ordinary friendly shot into the shield circle, which is then placed between the
    // enemy and the player.
    shield->Info()->InitCircleBuff(MasterUtility::GetBuff(1), Agent());
    shield->GetNode()->SetPosition({0, ShotHeight, -2});

    const auto stopped = FireBar(enemy, bar);
    const auto zone = Fire(ShotOf(enemy, MasterUtility::GetWeapon(4)), Vector3::Back);
    // The zone lies right on the shield, so it would be gone at the check below if the shield
    // stopped zones.
    zone->GetNode()->SetPosition(shield->GetNode()->Position());
    EXPECT_TRUE(RunWithin(3, [&] { return stopped->IsReturned(); }));
    EXPECT_EQ(PlayerHits, 0);
    EXPECT_FALSE(zone->IsReturned());

    // PlayerHits is still 0 here, so a hit now can come only from the breath reaching past the
    // shield.
    Breathe(enemy, MasterUtility::GetWeapon(3));
    EXPECT_TRUE(RunWithin(1, [&] { return PlayerHits > 0; }));
}

TEST_F(BulletKinds, APoppedUpShotLastsAsLongAsItsWeaponSays) {
    // Without a direction the shot can't end at a wall, so only its 500 ms of life can send it
    // back.
    const auto bullet = Fire(ShotOf(Agent(), Weapons({{{"AmmoPopup", 1}, {"ValueE", 500}}})), Vector3::Zero);
    // Still there at 0.45 s and gone by 0.55 s, which brackets the 500 ms from both sides.
    EXPECT_FALSE(RunWithin(0.45, [&] { return bullet->IsReturned(); }));
    EXPECT_TRUE(RunWithin(0.1, [&] { return bullet->IsReturned(); }));
}

TEST_F(BulletKinds, WarningLineBouncesAndEndsWithItsUnit) {
    const auto enemy = Dummy(0, 2);
    const auto line = UnitPhantomLine::Rent({0, UnitPhantomLine::Height, 2});
    // The count is set before Initialize, which lays out the line. Two reflections give three
    // pieces, the first one and one after each bounce.
    line->SetReflectCount(2);
    line->Initialize(Vector3{1, 0, -0.25F}, enemy, ShotOf(enemy, Weapons({{}})), 0.4F);
    line->GetNode()->SetActive(true);
    Loop::RunFrames(1);
    Shot("warning");
    EXPECT_EQ(FindComponents<UnitPhantomLine>().size(), 3);
    // Setting the hit points to 0 has to be enough to end all three pieces.
    enemy->UnitStatus.Hp = 0;
    EXPECT_TRUE(RunUntilQuiet());
}

// An enemy fires six weapons of different kinds, and the player's special move must clear them
// within one frame.
TEST_F(BulletKinds, SpecialMoveSendsEveryKindBackToItsPool) {
    const auto enemy = Dummy(3, 3);
    const auto plain =
        Weapons({{{"AmmoSpeed", 1000}}, Laser, Meteor, Bar, Breath, {{"AmmoModel", "bullet_bomb"}, {"Orbit", 1}}});
    Fire(ShotOf(enemy, plain), Vector3::Back);
    FireLaser(ShotOf(enemy, MasterUtility::GetWeapon(2)), Vector3::Left);
    DropMeteor(enemy, MasterUtility::GetWeapon(3), Vector3::Zero);
    FireBar(enemy, MasterUtility::GetWeapon(4));
    Breathe(enemy, MasterUtility::GetWeapon(5));
    Fire(ShotOf(enemy, MasterUtility::GetWeapon(6)), Vector3::Left)->TargetDistance = 5;
    Loop::RunFrames(2);
    // Makes sure that all six are in flight. Otherwise the final count of 0 would prove nothing.
    ASSERT_EQ(BulletCount(), 6);
    ThePlayer()->IsSpecialAttackProcess = true;
    Loop::RunFrames(1);
    EXPECT_EQ(BulletCount(), 0);
}

TEST_F(BulletKinds, DamageNumbersAreLimitedAndComeBack) {
    const auto numbers = DamageManager::Instance();
    // The second round repeats the first to show that the numbers come back from their pool in a
    // usable state.
    for (int round = 0; round < 2; ++round) {
        for (int i = 0; i < 40; ++i) {
            // Lays the numbers out in rows of five, 2 apart: i = 7 gives x = 2 * 2 - 4 = 0 and z =
            // 1 - 2 = -1.
            const Vector3 spot{static_cast<float>(i % 5 * 2 - 4), 0, static_cast<float>(i / 5 - 2)};
            const auto weakness = static_cast<LocalAppConst::WeakSystemType>(i % 5);
            numbers->ViewDamage(spot, 120 + i * 37, i / 5 == 1, weakness, i == 10, i == 15);
        }
        numbers->ViewRecovery(PlayerSpot + Vector3::Left * 2, 85);
        numbers->ViewMaxHpUp(PlayerSpot + Vector3::Back * 2, 120);
        Loop::RunFrames(20);
        Shot("numbers");
        // The 40 damage numbers are cut down to the limit, and two more are allowed on top of it.
        EXPECT_EQ(FindComponents<Damage>().size(), DamageManager::ViewDamageMax + 1 + 1);
        EXPECT_TRUE(RunWithin(2, [] { return !FindComponent<Damage>() && !FindComponent<MaxHpText>(); }));
    }
}

TEST_F(BulletKinds, EveryLookFliesAndEndsAtTheWall) {
    const std::array friendly{"pop_pistol", "paper_star", "arrow", "knife", "crescent",
                              "bolt",       "shard",      "orb",   "axe",   "sickle"};
    const std::array hostile{"ember", "fireball", "thorn", "hex", "rock", "saw"};
    const auto enemy = Dummy(0, 6);
    const auto fireRow = [](const auto& looks, Ref<UnitBase> unit, float z) {
        float x = -4;
        // The copy into a std::string is needed for the concatenation below, as two character
        // pointers can't be added.
        for (const std::string look : looks) {
            // Each look replaces the weapon table, so its shot is made and fired before the next
            // row is written.
            const auto shot = ShotOf(unit, Weapons({{{"AmmoModel", "bullet_" + look}}}));
            // exchange hands out the current x and moves on by 0.9, so ten looks run from -4 to
            // 4.1 side by side.
            Fire(shot, Vector3::Forward)->GetNode()->SetPosition({std::exchange(x, x + 0.9F), ShotHeight, z});
        }
    };
    fireRow(friendly, Agent(), -2);
    fireRow(hostile, enemy, 1);
    Loop::RunFrames(3);
    Shot("looks");
    EXPECT_TRUE(RunUntilQuiet());
}

} // namespace
} // namespace Quor
