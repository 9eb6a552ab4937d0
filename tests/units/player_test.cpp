/*
 * Runs whole battles in the arena and checks the player's side of them: aiming, switching agents,
 * levels, damage and grace, special moves, death and drops. Most tests set Party, Grade or Gear
 * first, call StartArena, place dummies or blocks relative to where the player stands, and then
 * let time run until a condition holds or its limit passes. Harm to dummies is read against
 * DummyHp and harm to the player against the maximum, so tests that measure twice heal in between.
 * The last fixture repeats the basic attack for single agents.
 */
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/unit_bullet_base.h"
#include "battle/map/map_manager.h"
#include "battle/units/drops/drop_manager.h"
#include "battle/units/drops/field_drop.h"
#include "battle/units/player/skill_offer.h"
#include "battle/units/player_unit.h"
#include "battle/units/player_unit_info.h"
#include "engine/assets/templates.h"
#include "engine/physics/collider.h"
#include "engine/scene/lookup.h"
#include "engine/ui/graphics/image.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/resources.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/models/comic.h"
#include "protocol/schema/effects.h"
#include "protocol/schema/skill_selects.h"
#include "rules/queries/skills.h"
#include "tests/support/battle_test.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <algorithm>

namespace Quor {
namespace {

constexpr int DummyId = 1001;
constexpr int DummyHp = 100'000;
constexpr int HeartId = 120001;

class PlayerTest : public BattleTest {
protected:
    /// An enemy that stands still and takes it, so far from the player.
    static Ref<EnemyUnit> SpawnDummy(Vector3 offset) {
        // The offset counts from where the player is at this moment, so a dummy does not follow
        // later steps.
        const Ref<EnemyUnit> enemy = SpawnEnemy(DummyId, PlayerPosition() + offset);
        enemy->UnitStatus.Hp = enemy->UnitStatus.MaxHp = DummyHp;
        // Disabling the component stops its own updates, while its node stays active and can still
        // be hit.
        enemy->SetEnabled(false);
        return enemy;
    }

    // The block is 1 wide and deep and 3 high. Its collider is solid, and tests that need a saw
    // turn it into a trigger afterwards.
    static Ref<Node> Place(std::string_view layer, std::string_view tag, Vector3 offset) {
        const Ref<Node> block = Node::Create("block");
        block->SetLayer(Layers::Index(layer));
        block->SetTag(std::string(tag));
        block->SetPosition(PlayerPosition() + offset);
        block->AddComponent<BoxCollider>()->SetSize({1, 3, 1});
        return block;
    }

    static void Idle(double seconds) {
        // The condition never holds, so the full time passes.
        RunWithin(seconds, [] { return false; });
    }

    static bool IsHurt(Ref<EnemyUnit> enemy) { return enemy->UnitStatus.Hp < DummyHp; }
    // Measured from the maximum, so it covers everything lost since the last full health and not
    // just the latest hit.
    static int HpLost() { return ThePlayer()->MaxHitPoint - ThePlayer()->HitPoint; }
    static int Attack() { return ThePlayer()->CurrentUnit()->UnitStatus.Atk; }

    // Returns what the hit really took, which is 0 when grace, a barrier or a special move keeps
    // it off.
    static int Hit(int damage, bool isBullet) {
        UnitDamageParameter hit{.DamageValue = damage};
        return ThePlayer()->Damage(hit, isBullet);
    }
};

TEST_F(PlayerTest, MovingNeverFiresAndLettingGoShootsTheNearestEnemyInSight) {
    StartArena();
    Steer(Vector2::Down);
    Idle(1);
    // The hidden dummy is the closest of the three, at 2.6 against about 3.2 and 4, but the block
    // at 1.3 stands halfway to it. Choosing by distance alone would therefore pick the wrong one.
    const auto hidden = SpawnDummy({-2.6F, 0, 0});
    const auto near = SpawnDummy({3, 0, 1});
    const auto far = SpawnDummy({0, 0, 4});
    Place(BattleLayers::Obstacle, BattleTags::Wall, {-1.3F, 0, 0});
    EXPECT_FALSE(RunWithin(2, [&] { return IsHurt(hidden) || IsHurt(near) || IsHurt(far); }));

    LetGo();
    EXPECT_TRUE(RunWithin(1, [&] { return IsHurt(near); }));
    Shot("player_shoots");
    EXPECT_FALSE(IsHurt(hidden) || IsHurt(far));
}

TEST_F(PlayerTest, ARockHidesAnEnemyFromAllButShotsThatPassThrough) {
    constexpr int GhostShot = 10400;
    StartArena();
    Templates::Spawn("maps/pieces/meadow/boulder", Battle()->GetNode())
        ->SetPosition(PlayerPosition() + Vector3{-1.5F, 0, 0});
    // At 3 this dummy is nearer than the open one at 5, with the rock halfway. It is passed over
    // until the skill lets shots through, and then it gets hurt.
    const auto hidden = SpawnDummy({-3, 0, 0});
    const auto inTheOpen = SpawnDummy({0, 0, 5});
    EXPECT_TRUE(RunWithin(2, [&] { return IsHurt(inTheOpen); }));
    EXPECT_FALSE(IsHurt(hidden));

    GrantSkill(GhostShot);
    EXPECT_TRUE(RunWithin(2, [&] { return IsHurt(hidden); }));
}

TEST_F(PlayerTest, AStepHidesTheChargeOfABeamAtOnce) {
    constexpr int BeamAgent = 2;
    Party = {BeamAgent};
    StartArena();
    SpawnDummy({0, 0, 4});
    // The effect is found by the prefab name that the weapon's data gives, so the check follows
    // the data of whichever agent is fielded.
    const auto isCharging = [] {
        const MasterData::Effect charge =
            MasterUtility::GetEffect(ThePlayer()->CurrentUnit()->Weapon.EffectAttackAnim());
        return static_cast<bool>(FindNode(charge.PrefabName()));
    };
    ASSERT_TRUE(RunWithin(3, isCharging));
    Steer(Vector2::Left);
    EXPECT_FALSE(isCharging());
}

TEST_F(PlayerTest, SwitchesLeaveTheModelsInOrderAndEndRage) {
    StartArena();
    const Ref<PlayerUnitInfo> first = ThePlayer()->CurrentVeyra();
    const Ref<PlayerUnitInfo> second = ThePlayer()->ReserveVeyra();
    const Vector3 scale = first->Character->LocalScale();

    // Faster than the models can follow.
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(ThePlayer()->ChangeCharacter(false));
        Loop::RunFrames(4);
    }
    // The gauge is filled before the button is tapped, so that switch also starts the rage that is
    // checked below.
    Battle()->TutorialSetLimitGaugeMax();
    Idle(1);
    Tap("changeCharaButton");
    Idle(0.5);
    Shot("player_rage");
    EXPECT_EQ(ThePlayer()->CurrentVeyra(), second);
    EXPECT_FALSE(first->Character->IsActiveSelf());
    EXPECT_EQ(first->Character->LocalScale(), scale);
    EXPECT_EQ(second->Character->LocalPosition(), Vector3::Zero);
    EXPECT_TRUE(ThePlayer()->IsRageMode);
    EXPECT_TRUE(second->Unit->BuffManager->HasBuff(MasterUtility::GetRageBuff()->Id));

    // Leaving the field must end the rage and also take its buff off the agent who leaves.
    ThePlayer()->ChangeCharacter(false);
    EXPECT_FALSE(ThePlayer()->IsRageMode);
    EXPECT_FALSE(second->Unit->BuffManager->HasBuff(MasterUtility::GetRageBuff()->Id));
}

TEST_F(PlayerTest, OneGainOfExperienceCanBringSeveralLevels) {
    // With no skills to offer, the levels gained do not stop at a dialog that waits for a choice.
    TestTables::Use<MasterData::SkillSelects>({});
    StartArena();
    const int attack = Attack();
    const int maxHp = ThePlayer()->MaxHitPoint;
    // One point more than level 3 needs. The total is kept as it is, so CurrentExp must show this
    // same number after two levels have been gained at once.
    const int exp = MasterUtility::GetCharacterLevelExp(3) + 1;

    ThePlayer()->AddExp(exp);
    ASSERT_TRUE(RunWithin(10, [] { return !ThePlayer()->IsInAddExp && ThePlayer()->RemainGetSkillCount == 0; }));
    EXPECT_EQ(ThePlayer()->PlayerLevel, 3);
    EXPECT_EQ(ThePlayer()->CurrentExp, exp);
    EXPECT_GT(Attack(), attack);
    EXPECT_GT(ThePlayer()->MaxHitPoint, maxHp);
    // Health has to rise together with the maximum, or the new maximum would leave a gap here.
    EXPECT_EQ(HpLost(), 0);
}

TEST_F(PlayerTest, ExperienceGatheredAtTheCapCountsOnceWhenTheCapRises) {
    TestTables::Use<MasterData::SkillSelects>({});
    StartArena();
    ThePlayer()->PlayerMaxLevel = 1;
    // Enough for level 3, while the cap holds the level at 1.
    ThePlayer()->AddExp(MasterUtility::GetCharacterLevelExp(3));
    EXPECT_EQ(ThePlayer()->PlayerLevel, 1);

    // Once for each agent.
    ThePlayer()->AddPlayerMaxLevel();
    // Two raises take the cap from 1 to 3, just as far as the gathered experience reaches.
    ThePlayer()->AddPlayerMaxLevel();
    Loop::RunFrames(2);
    ASSERT_TRUE(RunWithin(10, [] { return ThePlayer()->RemainGetSkillCount == 0; }));
    EXPECT_EQ(ThePlayer()->PlayerLevel, 3);
    // If the second raise counted the waiting experience again, the total would be above this
    // threshold.
    EXPECT_EQ(ThePlayer()->CurrentExp, MasterUtility::GetCharacterLevelExp(3));
    EXPECT_EQ(FindNode("levelGaugeSlider")->GetComponent<Image>()->FillAmount(), 1);
}

TEST_F(PlayerTest, ThereAreLevelsUpToTheHighestCapThatBuffsCanRaise) {
    constexpr int Lenmi = 2;
    constexpr int Kaelis = 8;
    constexpr int CloverRing = 320025;
    Party = {Lenmi, Kaelis};
    Grade = 6;
    Gear = {CloverRing, CloverRing};
    StartArena();
    // Kaelis may wear two such rings as well, and Quick Study goes to both.
    const int highestCap = ThePlayer()->PlayerMaxLevel + 4;
    // A table that ended sooner and repeated its last value would make both sides equal and fail
    // here.
    EXPECT_GT(MasterUtility::GetCharacterLevelExp(highestCap), MasterUtility::GetCharacterLevelExp(highestCap - 1));
}

TEST_F(PlayerTest, ALevelUpOffersTheSameSkillsEachTime) {
    StartArena();
    const auto offerAt = [](int level) {
        // Sorted, so that two draws count as the same when they differ only in order.
        std::vector<int> skills = SkillOffer::Draw(*ThePlayer(), level, 3).Selectable;
        std::ranges::sort(skills);
        return skills;
    };
    EXPECT_EQ(offerAt(2).size(), 3U);
    EXPECT_EQ(offerAt(2), offerAt(2));

    // Exactly the threshold is enough. The offers of the game are left in place here, so the level
    // must open a dialog.
    ThePlayer()->AddExp(MasterUtility::GetCharacterLevelExp(2));
    EXPECT_TRUE(RunWithin(5, QuorDialogUtility::IsOpen));
}

TEST_F(PlayerTest, AResumedPartyHitsAtItsLevel) {
    StartArena();
    const int attack = Attack();
    ThePlayer()->SetResumePlayerData(
        {.PlayerLevel = 5, .PlayerHp = 77, .PlayerDecreasedHp = 10, .LimitGaugeValue = 3, .RageGaugeValue = 4});
    EXPECT_GT(Attack(), attack);
    EXPECT_EQ(Attack(), ThePlayer()->CurrentUnit()->GetAtk(WeaponTakeType::Long));
    // The stored health is taken as it stands: the 10 in PlayerDecreasedHp is not subtracted from
    // 77.
    EXPECT_EQ(ThePlayer()->HitPoint, 77);
    EXPECT_EQ(std::pair(ThePlayer()->CurrentLimit, ThePlayer()->CurrentRage), std::pair(3, 4));
}

TEST_F(PlayerTest, HitsAndHazardsLeaveAMomentOfGrace) {
    StartArena();
    EXPECT_EQ(Hit(10, true), 10);
    // The grace after a bullet keeps off further bullets, while the hit below, which is none,
    // still takes its 10.
    EXPECT_EQ(Hit(10, true), 0);
    EXPECT_EQ(Hit(10, false), 10);
    Loop::RunFrames(4);
    Shot("player_hit");

    Heal();
    Battle()->SawDamage = 7;
    const Ref<Node> saw = Place("Default", BattleTags::SpecialObstacleSaw, Vector3::Zero);
    // As a trigger the saw can lie on the player's own spot without pushing the player away.
    saw->GetComponent<Collider>()->IsTrigger = true;
    Loop::RunFrames(6);
    EXPECT_EQ(HpLost(), 7);
    // A second bite must come and take exactly 7 more, so the grace after a saw ends while the
    // player is still in it.
    EXPECT_TRUE(RunWithin(3, [] { return HpLost() == 14; }));

    saw->SetActive(false);
    EXPECT_FALSE(RunWithin(3, [] { return HpLost() > 14; }));

    Heal();
    // The dummy stands 0.2 ahead, close enough to touch. Touching costs health once, and the
    // player is thrown back by more than 0.3.
    SpawnDummy({0, 0, 0.2F});
    const float before = PlayerPosition().z;
    ASSERT_TRUE(RunWithin(1, [] { return HpLost() > 0; }));
    const int crash = HpLost();
    Loop::RunFrames(6);
    // The player may still be near the dummy six frames later, but the grace after the crash must
    // hold.
    EXPECT_EQ(HpLost(), crash);
    EXPECT_LT(PlayerPosition().z, before - 0.3F);
}

TEST_F(PlayerTest, NothingHurtsTheAgentInASpecialMove) {
    StartArena();
    ASSERT_TRUE(RunUntil([] { return Battle()->IsShowEnemy(); }));
    ASSERT_TRUE(ThePlayer()->OnSpecialAttackButton());
    Loop::RunFrames(2);
    ASSERT_TRUE(ThePlayer()->IsSpecialAttackProcess);
    // The hit is as large as all the health left, so it would be deadly if the move did not keep
    // it off.
    EXPECT_EQ(Hit(ThePlayer()->HitPoint, false), 0);
    EXPECT_FALSE(ThePlayer()->IsDead);
}

TEST_F(PlayerTest, ASawThatASpecialMoveHasLeftBehindHurtsNoMore) {
    StartArena();
    ASSERT_TRUE(RunUntil([] { return Battle()->IsShowEnemy(); }));
    Battle()->SawDamage = 7;
    const Ref<Node> saw = Place("Default", BattleTags::SpecialObstacleSaw, Vector3::Zero);
    saw->GetComponent<Collider>()->IsTrigger = true;
    // As a child of the map the saw is switched off together with it during the move. The world
    // pose is kept so that it stays on the player.
    saw->SetParent(MapManager::Instance()->GetNode(), Keep::WorldPose);
    ASSERT_TRUE(RunWithin(1, [] { return HpLost() > 0; }));
    ASSERT_TRUE(ThePlayer()->OnSpecialAttackButton());
    ASSERT_TRUE(RunWithin(20, [&] { return !saw->IsActiveInHierarchy(); }));
    // Moved while inactive, so it is no longer under the player when the map returns. Any harm
    // after that would come from a contact remembered from before.
    saw->SetPosition(Vector3::Right * 100);
    ASSERT_TRUE(RunWithin(30, [] { return !ThePlayer()->IsSpecialAttackProcess; }));
    Heal();
    EXPECT_FALSE(RunWithin(3, [] { return HpLost() > 0; }));
}

TEST_F(PlayerTest, WhatAFrozenAgentHadBegunIsLostInASpecialMove) {
    constexpr int Freeze = 10170;
    StartArena();
    const auto target = SpawnDummy({0, 0, 4});
    const auto hasFired = [] { return !FindComponents<UnitBulletBase>().empty(); };
    // Each pass freezes the agent a little later, to catch every stage of an attack. Ten additions
    // of 0.1 come to slightly less than 1 in a double, so an eleventh pass runs at nearly 1.
    for (double moment = 0; moment < 1; moment += 0.1) {
        target->SetActive(true);
        ASSERT_TRUE(RunWithin(3, hasFired));
        Idle(moment);
        ThePlayer()->CurrentBuffManager()->AddBuffInfo(Freeze);
        // The flag is set by hand, which gives the state of a special move without playing one.
        ThePlayer()->IsSpecialAttackProcess = true;
        Idle(1);
        // Without a target no new attack begins, so a bullet that shows up after the thaw must
        // belong to the old one.
        target->SetActive(false);
        // Bullets from before the freeze have to be gone, or the last check would take them for
        // new ones.
        ASSERT_TRUE(RunWithin(2, [&] { return !hasFired(); }));
        ThePlayer()->IsSpecialAttackProcess = false;
        ThePlayer()->CurrentBuffManager()->RemoveBuffInfoByBuffEffectId(BuffEffectId::Frozen);
        EXPECT_FALSE(RunWithin(1, hasFired)) << moment;
    }
}

TEST_F(PlayerTest, ABarrierLetsNoHitThrough) {
    constexpr int ReviveBarrier = 10280;
    StartArena();
    ThePlayer()->CurrentBuffManager()->AddBuffInfo(ReviveBarrier);
    EXPECT_EQ(Hit(100, false), 0);
    EXPECT_EQ(HpLost(), 0);
}

TEST_F(PlayerTest, TheGlowOfAHealingDoesNotTurnWithTheAgent) {
    StartArena();
    // The healing below needs some lost health to give back.
    Hit(10, false);
    ThePlayer()->Recovery(10, false);
    Steer(Vector2::Left);
    EXPECT_GT(Angle(ThePlayer()->GetNode()->Rotation(), Quaternion::Identity), 45);
    EXPECT_NEAR(Angle(FindNode("recoveryEffect")->Rotation(), Quaternion::Identity), 0, 0.1);
}

TEST_F(PlayerTest, AFallEndsWithItsMotionAndOnlyRevivalHeals) {
    StartArena();
    bool hasFallen = false;
    ThePlayer()->FinishDeadAnimationObserble().Subscribe(ThePlayer(), [&] { hasFallen = true; });
    constexpr int Freeze = 10170;
    // The agent is frozen before the fall, so the motion must reach its end in spite of the
    // freeze, and revival must also take the buff away.
    ThePlayer()->CurrentBuffManager()->AddBuffInfo(Freeze);
    Hit(ThePlayer()->HitPoint + 1, false);
    // Healing a fallen player has no effect, and neither has a switch, which is refused.
    ThePlayer()->Recovery(10, false);
    EXPECT_EQ(ThePlayer()->HitPoint, 0);
    EXPECT_FALSE(ThePlayer()->ChangeCharacter(false));
    EXPECT_TRUE(RunWithin(5, [&] { return hasFallen; }));
    Shot("player_fallen");

    ThePlayer()->RevivePlayer();
    EXPECT_FALSE(ThePlayer()->CurrentBuffManager()->HasBuff(Freeze));
    EXPECT_EQ(HpLost(), 0);
}

TEST_F(PlayerTest, CoinsWaitForTheClearAndHeartsDoNot) {
    StartArena();
    const Ref<DropManager> drops = DropManager::Instance();
    const Vector3 place = PlayerPosition() + Vector3::Forward * 4;
    Hit(500, false);
    drops->SetDropItem(HeartId);
    drops->DropCoin(place, 1000);
    drops->DropHeart({HeartId, 1}, place, ThePlayer());
    // An id of -1 leaves nothing on the field, as the count of drops below confirms.
    drops->DropItem(-1, place);
    Idle(0.9);
    Shot("player_drops");
    EXPECT_TRUE(RunWithin(3, [] { return HpLost() < 500; }));
    Idle(4);
    // The heart has been collected by now, so what remains is the coins. Their number comes from
    // the amount of 1000 and is not the amount itself.
    EXPECT_EQ(std::ssize(FindComponents<FieldDrop>()), drops->CountCoinsToShow(1000));

    drops->BeginRecover();
    EXPECT_TRUE(RunWithin(2, [] { return FindComponents<FieldDrop>().empty(); }));
}

TEST_F(PlayerTest, AComicDropsOnlyOnce) {
    constexpr int FirstComicsItem = 500001;
    StartArena();
    DropManager::Instance()->SetDropItem(FirstComicsItem);
    for (int drop = 0; drop < 2; ++drop) {
        DropManager::Instance()->DropItem(FirstComicsItem, Vector3::Zero);
        Idle(1);
        // The first pass leaves one comic lying on the field. The user then owns it, so the second
        // pass must not add another and the count stays at 1.
        EXPECT_EQ(FindComponents<FieldDrop>().size(), 1U);
        GetDataStore<ComicDataStore>()->Set(Share(Models::UserComic{.ComicId = 1}));
    }
}

TEST_F(PlayerTest, TheEndOfAStageCutsDropsOffButAHeartStillHeals) {
    StartArena();
    const Ref<DropManager> drops = DropManager::Instance();
    Hit(500, false);
    drops->SetDropItem(HeartId);
    drops->DropCoin(Vector3::Zero, 1000);
    drops->DropHeart({HeartId, 1}, Vector3::Zero, ThePlayer());
    // The drops are on the field for a few frames only, so the stage ends before they have been
    // dealt with in the usual way.
    Loop::RunFrames(10);
    drops->EndRecover();
    Idle(1);
    EXPECT_TRUE(FindComponents<FieldDrop>().empty());
    EXPECT_LT(HpLost(), 500);
}

TEST_F(PlayerTest, AnEmptyPartyIsReportedInsteadOfHangingTheStart) {
    EnterBattleScene();
    ASSERT_TRUE(RunUntil([] { return Battle() && ThePlayer(); }));
    const auto party = GetDataStore<UserPartyDataStore>()->Data;
    // Battle and player exist by now, but the start still has to read the party, so it meets two
    // ids of 0 and must report them in a dialog.
    party->UserVeyraId1 = party->UserVeyraId2 = 0;
    EXPECT_TRUE(RunWithin(10, QuorDialogUtility::IsOpen));
    const std::vector<std::string> errors = TakeErrors();
    ASSERT_FALSE(errors.empty());
    EXPECT_NE(errors.front().find("no agent"), std::string::npos);
}

/// Each agent of the roster, alone in the party.
class AgentTest : public PlayerTest, public testing::WithParamInterface<int> {};

TEST_P(AgentTest, ShootsFromAfarAndSwingsUpClose) {
    Party = {GetParam()};
    StartArena();
    // There is nobody in reserve, so the switch has to be refused.
    EXPECT_FALSE(ThePlayer()->ChangeCharacter(false));
    const auto far = SpawnDummy({1, 0, 4});
    EXPECT_TRUE(RunWithin(3, [&] { return IsHurt(far); }));
    Shot("agent_shot_" + std::to_string(GetParam()));

    // No one shot reaches both.
    const auto near = SpawnDummy({0, 0, 1.2F});
    const auto beside = SpawnDummy({-0.8F, 0, 1.3F});
    EXPECT_TRUE(RunWithin(3, [&] { return IsHurt(near) && IsHurt(beside); }));
    Loop::RunFrames(4);
    Shot("agent_swing_" + std::to_string(GetParam()));
}

INSTANTIATE_TEST_SUITE_P(Roster, AgentTest, testing::Values(1, 2, 3, 8, 9));

} // namespace
} // namespace Quor
