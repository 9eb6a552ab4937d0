/*
 * Plays each special move of a table in a real battle and checks whom it hurts, what it leaves
 * behind, how long it lasts and whether the picture stays smooth. UseMove must run before the
 * battle starts, since it swaps the table from which the first agent's move is read. The tests
 * then press the button and step frames until IsSpecialAttackProcess falls, which marks the end of
 * the move. One test plays the cut-in without a battle.
 */
#include "base/format.h"
#include "battle/buffs/buff_manager.h"
#include "battle/units/player_unit.h"
#include "battle/units/player_unit_info.h"
#include "battle/units/special_moves/ougi_info.h"
#include "battle/units/special_moves/ougi_manager.h"
#include "engine/assets/templates.h"
#include "engine/render/world/camera.h"
#include "engine/scene/lookup.h"
#include "protocol/schema/special_skills.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/skills.h"
#include "tests/support/battle_test.h"

#include <algorithm>

namespace Quor {
namespace {

struct Move {
    int SkillId;
    /// For each of `EnemyPlaces`, "x" when it is hurt.
    std::string Hurt;
    /// In multiples of the agent's attack: the strike on the area, and that of the hunter or bullet which each enemy
    /// gets.
    int AreaStrike = 0;
    int OwnStrike = 0;
    /// The effects that it leaves on whom it hurts, and on the party.
    int Debuff = 0;
    int PartyBuff = 0;
};

void PrintTo(const Move& move, std::ostream* out) {
    *out << "skill " << move.SkillId;
}

// Fields left out are zero, which stands for no strike or no effect. The nearest enemy is hurt in
// every row, and the first test relies on that.
const Move Moves[] = {
    {1, "xxxxx", 2, 3, BuffEffectId::Burned, BuffEffectId::SummonSquad},
    {2, "xxxxx", 2, 3, BuffEffectId::Frozen, BuffEffectId::RecoveryHp},
    {3, "xxxxx", 2, 4, 0, BuffEffectId::Barrier},
    {8, "xx-x-", 10},
    {9, "xxxxx", 4, 4},
    {21, "x--x-", 13},
    {22, "x-x--", 7},
    {23, "xx---", 10, 0, BuffEffectId::Frozen},
};

/// From the player: the nearest, one in line behind it, one ahead, one opposite the nearest, and one in a far corner.
constexpr Vector3 EnemyPlaces[] = {{2, 0, 2}, {4.5F, 0, 4.5F}, {-1, 0, 6}, {-4, 0, -4}, {4.5F, 0, -6}};

class SpecialMoveTest : public BattleTest, public testing::WithParamInterface<Move> {
protected:
    /// Gives the move to the first agent.
    static void UseMove(int skillId) {
        // The move's cells are copied into rows with the ids 8 and 9, and these two rows become
        // the whole table. They are read before the swap, because the move's own row is gone after
        // it.
        constexpr int FirstAgentsSkillId = 8;
        const MasterData::SpecialSkill skill = MasterUtility::GetSpecialSkill(skillId);
        const auto rowAs = [&](int id) {
            return TestTables::RowCells{{"Id", id},
                                        {"Icon", skill.Icon()},
                                        {"Prefab", skill.Prefab()},
                                        {"ValueA", skill.ValueA()},
                                        {"ValueB", skill.ValueB()},
                                        {"ValueC", skill.ValueC()},
                                        {"ValueD", skill.ValueD()},
                                        {"ValueE", skill.ValueE()},
                                        {"ValueF", skill.ValueF()}};
        };
        TestTables::Use<MasterData::SpecialSkills>({rowAs(FirstAgentsSkillId), rowAs(FirstAgentsSkillId + 1)});
    }

    static std::vector<Ref<EnemyUnit>> SpawnSturdyEnemies() {
        std::vector<Ref<EnemyUnit>> enemies;
        for (const Vector3 place : EnemyPlaces) {
            enemies.push_back(SpawnEnemy(1001, place));
            // Enough health to outlive the strikes, so that the full damage can be read from what
            // is left.
            enemies.back()->UnitStatus.Hp = SturdyHp;
        }
        return enemies;
    }

    /// By a camera of the move, which then hides health bars and damage numbers.
    static bool IsFieldCovered() {
        constexpr float DepthOfBars = 1;
        return std::ranges::any_of(FindComponents<Camera>(),
                                   [](const Ref<Camera>& camera) { return camera->Depth > DepthOfBars; });
    }

    /// Between two pictures of one size: the mean of all channels, from 0 to 255.
    static double DifferenceOf(const Bitmap& first, const Bitmap& second) {
        const int count = first.Size().x * first.Size().y;
        int sum = 0;
        for (int index = 0; index < count; ++index) {
            const Pixel& a = first.Data()[index];
            const Pixel& b = second.Data()[index];
            sum += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b);
        }
        return sum / 3.0 / count;
    }

    static constexpr int SturdyHp = 100'000;
};

TEST_P(SpecialMoveTest, HurtsItsAreaAndGivesTheFieldBack) {
    UseMove(GetParam().SkillId);
    UseFloor(111);
    StartArena();
    ASSERT_TRUE(RunUntil([] { return Battle()->IsShowEnemy(); }));
    // The enemies are placed in world coordinates, so the places count from the player only while
    // the player stands at the origin.
    PlacePlayer(Vector3::Zero);
    const std::vector<Ref<EnemyUnit>> enemies = SpawnSturdyEnemies();
    ThePlayer()->RemainSpecialSkillCount = 1;
    // Half the health leaves room for a healing move to show, and the value is kept for
    // comparison.
    const int health = ThePlayer()->HitPoint = ThePlayer()->MaxHitPoint / 2;
    ASSERT_TRUE(ThePlayer()->OnSpecialAttackButton());

    const Move& move = GetParam();
    constexpr int FramesPerShot = 15;
    int frame = 0;
    bool areHitsSeen = true;
    // The frame comes before the test of the flag, since the move may need one to begin. The
    // second condition stops a move that never ends after 600 frames.
    do {
        Loop::RunFrames(1);
        // From the moment the nearest enemy has lost health, no camera of the move may cover the
        // field, or the damage numbers would go unseen. One covered frame makes the result false
        // for good.
        areHitsSeen = areHitsSeen && (enemies.front()->UnitStatus.Hp == SturdyHp || !IsFieldCovered());
        if (++frame % FramesPerShot == 0) {
            Shot(Format("move_{0}_{1:D2}", move.SkillId, frame / FramesPerShot));
        }
    } while (ThePlayer()->IsSpecialAttackProcess && frame < 40 * FramesPerShot);
    EXPECT_TRUE(areHitsSeen);

    const int attack =
        CharacterUtility::GetUserVeyraTotalAttack(ThePlayer()->CurrentVeyra()->VeyraId, WeaponTakeType::Higher);
    for (std::size_t index = 0; index < enemies.size(); ++index) {
        SCOPED_TRACE(index);
        const bool isHurt = move.Hurt.at(index) == 'x';
        // Skill 1 costs each enemy 2 + 3 = 5 times the attack. Skill 8 costs the first one 10
        // times the attack and the third one nothing.
        EXPECT_EQ(SturdyHp - enemies[index]->UnitStatus.Hp, isHurt ? attack * (move.AreaStrike + move.OwnStrike) : 0);
        for (const int debuff : {BuffEffectId::Burned, BuffEffectId::Frozen}) {
            // Both debuffs are looked for on every enemy, so a wrong one fails as well as a
            // missing one, and enemies out of reach must have neither.
            EXPECT_EQ(enemies[index]->BuffManager->HasBuffEffect(debuff), isHurt && debuff == move.Debuff);
        }
    }
    for (const Ref<PlayerUnit>& agent : ThePlayer()->UnitList()) {
        EXPECT_EQ(agent->BuffManager->HasBuffEffect(BuffEffectId::Barrier), move.PartyBuff == BuffEffectId::Barrier);
    }
    Loop::RunFrames(1);
    EXPECT_EQ(ThePlayer()->HitPoint > health, move.PartyBuff == BuffEffectId::RecoveryHp);
    // The result of the wait is itself compared: a move without a squad must let the whole second
    // pass with no familiar in sight.
    EXPECT_EQ(RunWithin(1, [] { return Battle()->CurrentTemporaryFamiliarCount() > 0; }),
              move.PartyBuff == BuffEffectId::SummonSquad);
    Shot(Format("move_{0}_after", move.SkillId));
    EXPECT_FALSE(ThePlayer()->IsSpecialAttackProcess);
    // The move may carry the agent about, but it has to bring it back to the spot where it began.
    EXPECT_LT(PlayerPosition().Length(), 0.1F);
    EXPECT_TRUE(Camera::Main());
    EXPECT_FALSE(FadeManager::Instance()->IsFade());
}

TEST_P(SpecialMoveTest, MayFellTheLastEnemyWithItsCutInSkipped) {
    UseMove(GetParam().SkillId);
    UseEnemies({1001});
    StartBattle();
    const auto store = GetDataStore<LocalUserDataStore>();
    auto options = store->LocalUserData.Value()->ToValues();
    // The change is made on a copy of the stored options and takes effect through the save, which
    // must be finished before the battle goes on.
    options.IsSkipSpecialAttack = true;
    options.CameraPosition = LocalUserData::CameraPositionType::TypeB;
    RunUntilDone(store->Save(options));
    Wake();
    ASSERT_TRUE(RunUntil([] { return Battle()->IsShowEnemy(); }));

    const Ref<EnemyUnit> enemy = Enemies().at(0);
    enemy->GetNode()->SetPosition(PlayerPosition() + Vector3::Forward * 3);
    // A single point of health, so the first strike fells the only enemy while the move is still
    // running.
    enemy->UnitStatus.Hp = 1;
    ASSERT_TRUE(ThePlayer()->OnSpecialAttackButton());
    Loop::RunFrames(2);
    EXPECT_TRUE(RunWithin(4.5, [] { return !ThePlayer()->IsSpecialAttackProcess; }));
    EXPECT_TRUE(enemy->IsDead());
    EXPECT_TRUE(RunWithin(3, [] { return !Battle()->IsEnemyRemaining(); }));
    // The dead enemy must not be kept as a target once the move is over.
    EXPECT_FALSE(ThePlayer()->CurrentVeyra()->OugiInfo->Manager->HasTarget());
}

TEST_P(SpecialMoveTest, LastsAsLongAtAnyFrameRateWithABossInItsWay) {
    constexpr int SlimeKing = 2001;
    UseMove(GetParam().SkillId);
    StartArena();
    ASSERT_TRUE(RunUntil([] { return Battle()->IsShowEnemy(); }));
    // The boss stands 3 ahead in the path of the move and has health enough to stay there through
    // the runs.
    SpawnEnemy(SlimeKing, Vector3::Forward * 3)->UnitStatus.Hp = SturdyHp;
    const auto secondsAt = [](int framesPerSecond) {
        Time::SetFrameRate(framesPerSecond);
        // The player's place and the number of uses are restored for each run, so that the frame
        // rate is what differs.
        PlacePlayer(Vector3::Zero);
        ThePlayer()->RemainSpecialSkillCount = 1;
        EXPECT_TRUE(ThePlayer()->OnSpecialAttackButton());
        const double start = Time::Now();
        // One frame passes so that the flag is up before the wait for its fall begins.
        Loop::RunFrames(1);
        EXPECT_TRUE(RunWithin(10, [] { return !ThePlayer()->IsSpecialAttackProcess; }));
        return Time::Now() - start;
    };
    const double seconds = secondsAt(60);
    // The leeway of 0.07 is about two frames at 30 per second, as the end can only be noticed on a
    // whole frame.
    EXPECT_NEAR(secondsAt(30), seconds, 0.07);
    EXPECT_NEAR(secondsAt(90), seconds, 0.07);
}

/// A jump is a change of picture that is far larger than the changes before and after it.
TEST_P(SpecialMoveTest, NeitherLightNorCameraNorFieldJumps) {
    constexpr double LargestJump = 15;
    UseMove(GetParam().SkillId);
    UseFloor(111);
    StartArena();
    Screen::SetSize({90, 160});
    ASSERT_TRUE(RunUntil([] { return Battle()->IsShowEnemy(); }));
    PlacePlayer(Vector3::Zero);
    SpawnSturdyEnemies();
    Loop::RunSeconds(1);
    ThePlayer()->RemainSpecialSkillCount = 1;

    std::vector<double> changes;
    Bitmap last = CaptureFrame();
    const auto watch = [&](int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            Loop::RunFrames(1);
            Bitmap next = CaptureFrame();
            changes.push_back(DifferenceOf(last, next));
            last = std::move(next);
        }
    };
    // Two changes are taken before the button, so the first frame of the move already has a
    // neighbour to be compared with.
    watch(2);
    ASSERT_TRUE(ThePlayer()->OnSpecialAttackButton());
    do {
        watch(1);
    } while (ThePlayer()->IsSpecialAttackProcess && changes.size() < 600);
    // Watching goes on after the end, because the return of the field could jump as well.
    watch(15);
    Screen::SetSize(Screen::DefaultSize);
    for (std::size_t frame = 1; frame + 1 < changes.size(); ++frame) {
        // Changes of 2, 20 and 3 give 20 - 3 = 17 and fail, while 12, 20 and 14 give 6 and pass,
        // since fast movement changes several frames in a row. The first and last entries lack a
        // neighbour and are left out.
        EXPECT_LT(changes[frame] - std::max(changes[frame - 1], changes[frame + 1]), LargestJump) << frame;
    }
}

TEST_P(SpecialMoveTest, ItsPreviewNeedsNoBattle) {
    const std::string name = MasterUtility::GetSpecialSkill(GetParam().SkillId).Prefab();
    const auto move = Templates::Spawn<OugiManager>("models/ougi/" + name);
    // The end is awaited from before the start, so the signal cannot be missed.
    const Task<Unit> ended = move->EndTimelineObservable().ToTask();
    move->PlayBuyCharacter();
    Loop::RunSeconds(1.1);
    Shot("cut_in_" + name);
    RunUntilDone(ended);
    Loop::RunSeconds(1);
    // The move's camera and any fade must be gone a second after the end, or they would cover the
    // screen that showed the preview.
    EXPECT_FALSE(move->GetComponentInChildren<Camera>());
    EXPECT_FALSE(FadeManager::Instance()->IsFade());
}

INSTANTIATE_TEST_SUITE_P(EveryKind, SpecialMoveTest, testing::ValuesIn(Moves));

} // namespace
} // namespace Quor
