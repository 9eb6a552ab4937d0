/*
 * Checks the pools that lend out battle objects, the effects that come from them, the preload
 * count and the keyed lottery. AddPool registers a template made from markup; Rent takes an object
 * out into a cache area, and Return or the sweep puts it back under the pool's own idle parent.
 * Several tests count the children of these two places to see where objects are. Timers, throttles
 * and effects need the loop to run, so the frames and seconds between checks are part of those
 * cases.
 */
#include "battle/flow/effects/effect_manager.h"
#include "battle/flow/effects/effect_object.h"
#include "battle/flow/lottery_random.h"
#include "battle/flow/pools/battle_object_pool.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/flow/pools/battle_pool_preload_entity.h"
#include "battle/flow/pools/battle_pool_table.h"
#include "engine/assets/templates.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/schema/characters.h"
#include "protocol/schema/stages.h"
#include "protocol/schema/waves.h"
#include "tests/support/game_test.h"

namespace Quor {
namespace {

/// Counts how often its pool tears it down.
class PoolProbe final : public Component, public IDisposableBattlePoolObject {
public:
    void Dispose() override { ++Disposals; }

    int Disposals = 0;
};
REGISTER_COMPONENT(PoolProbe);

class PoolsTest : public GameTest {
protected:
    // The name serves as file, template and pool key at once. The markup must be provided before
    // Templates::Load looks for it.
    void AddPool(PoolType type, const std::string& name, std::string markup) {
        Provide(name + ".xml", std::move(markup));
        Pools->CreatePool(type, Templates::Load(name));
    }

    int CountOut(PoolType type, CacheArea area) const { return Pools->GetPoolTable(type)->Area(area)->ChildCount(); }
    int CountIdle(const std::string& name) const {
        return Pools->GetNode()->FindDescendant(name + "[Parent]")->ChildCount();
    }

    Ref<BattlePoolManager> Pools = Node::Create("pools")->AddComponent<BattlePoolManager>();
};

// The second Return of the same node succeeds too but must not dispose it again, so Disposals
// stays 1. The scale of 3 set while the object was out has to be back at one on the next rent.
TEST_F(PoolsTest, AnObjectComesInactiveAndGoesBackOnce) {
    AddPool(PoolType::Enemy, "probe", "<PoolProbe/>");
    EXPECT_FALSE(Pools->Rent(PoolType::Enemy, "unknown"));
    const auto probe = Pools->Rent<PoolProbe>(PoolType::Enemy, "probe");
    EXPECT_FALSE(probe->GetNode()->IsActiveSelf());

    probe->GetNode()->SetLocalScale(Vector3::One * 3);
    EXPECT_TRUE(Pools->Return(PoolType::Enemy, probe->GetNode()));
    EXPECT_TRUE(Pools->Return(PoolType::Enemy, probe->GetNode()));
    EXPECT_EQ(probe->Disposals, 1);
    EXPECT_EQ(Pools->Rent(PoolType::Enemy, "probe"), probe->GetNode());
    EXPECT_EQ(probe->GetNode()->LocalScale(), Vector3::One);
    EXPECT_NE(Pools->Rent(PoolType::Enemy, "probe"), probe->GetNode());

    Pools->Clear();
    EXPECT_FALSE(Pools->Rent(PoolType::Enemy, "probe"));
}

TEST_F(PoolsTest, TheSweepTakesWhatIsTemporaryAndDestroysStrays) {
    AddPool(PoolType::Ui, "kept", "<Node/>");
    AddPool(PoolType::Ui, "dropped", "<Node/>");
    Pools->Rent(PoolType::Ui, "kept");
    Pools->Rent(PoolType::Ui, "kept", CacheArea::Permanent);
    const Ref<Node> stray = Pools->Rent(PoolType::Ui, "dropped");
    // The pool goes away while its object is out, so the sweep has nowhere to put that object and
    // destroys it. Of the two kept ones, the temporary one goes back and the permanent one stays
    // out.
    Pools->Clear(PoolType::Ui, "dropped");

    Pools->ReturnTemporay();
    Loop::RunFrames(1);
    EXPECT_FALSE(stray);
    EXPECT_EQ(CountOut(PoolType::Ui, CacheArea::Temporary), 0);
    EXPECT_EQ(CountOut(PoolType::Ui, CacheArea::Permanent), 1);
    EXPECT_EQ(CountIdle("kept"), 1);
}

TEST_F(PoolsTest, PreloadingIsSpreadOverFramesAndAWarmPoolClonesNothing) {
    AddPool(PoolType::BulletModel, "dart", "<Node/>");
    const Task<> preload = Pools->PreloadAsync(PoolType::BulletModel, "dart", 10);
    // Four objects a frame, the first four within the call itself: 4, 8, then the last 2.
    for (const int expected : {4, 8, 10}) {
        EXPECT_EQ(CountIdle("dart"), expected);
        Loop::RunFrames(1);
    }
    RunUntilDone(preload);

    const int objects = Object::LiveCount();
    // Ten are already idle, so the second preload is done at once. Thirty rents with a return
    // after each also reuse them, and the count of live objects does not move.
    EXPECT_TRUE(Pools->PreloadAsync(PoolType::BulletModel, "dart", 10).IsDone());
    for (int i = 0; i < 30; ++i) {
        Pools->Return(PoolType::BulletModel, Pools->Rent(PoolType::BulletModel, "dart"));
    }
    EXPECT_EQ(Object::LiveCount(), objects);
}

TEST_F(PoolsTest, AnIdlePoolShrinksByItsShareDownToItsMinimum) {
    const Ref<Node> parent = Node::Create("darts");
    const auto pool = New<BattleObjectPool>("dart", parent, Node::Create("original"));
    RunUntilDone(pool->PreloadAsync(10, 10));
    pool->StartShrinkTimer(1, 0.5F, 3);
    // Each second drops half, but never below 3: from 10 to 5, then from 5 to 3 instead of 2.5,
    // then no change. The extra 0.01 puts each check just after the timer.
    for (const int expected : {5, 3, 3}) {
        Loop::RunSeconds(1.01);
        EXPECT_EQ(pool->Count(), expected);
        EXPECT_EQ(parent->ChildCount(), expected);
    }

    pool->Dispose();
    Loop::RunFrames(1);
    EXPECT_FALSE(parent);
    EXPECT_THROW(pool->Rent(), std::logic_error);
}

TEST_F(PoolsTest, BuffEffectsAreThrottledByPlaceAndByNumber) {
    AddPool(PoolType::BuffEffect, "aura", R"(<Particles loop="true" rate="5"/>)");
    const Ref<Node> target = Node::Create("target");
    const auto shownAfterPlayAt = [&](float x, BuffEffectOptions options = {}) {
        target->SetPosition({x, 0, 0});
        Pools->PlayBuffEffect("aura", target, nullptr, options);
        return CountOut(PoolType::BuffEffect, CacheArea::Permanent);
    };
    // Near a place where the effect has just been shown it is suppressed: 0.4 away adds none, 0.6
    // away does. A revival ignores this at 0, and after 15 frames the place is free again.
    EXPECT_EQ(shownAfterPlayAt(0), 1);
    EXPECT_EQ(shownAfterPlayAt(0.4F), 1);
    EXPECT_EQ(shownAfterPlayAt(0.6F), 2);
    EXPECT_EQ(shownAfterPlayAt(0, {.IsRevival = true}), 3);
    Loop::RunFrames(15);
    EXPECT_EQ(shownAfterPlayAt(0), 4);
    // Four are out already and 40 more are played at places one unit apart, yet the number stops
    // at 32.
    for (int i = 1; i <= 40; ++i) {
        shownAfterPlayAt(static_cast<float>(i), {.IsDisableLoop = true});
    }
    EXPECT_EQ(CountOut(PoolType::BuffEffect, CacheArea::Permanent), 32);
    Loop::RunSeconds(3);
    EXPECT_EQ(CountOut(PoolType::BuffEffect, CacheArea::Permanent), 0);
}

TEST_F(PoolsTest, ABuffEffectCanFollowItsTarget) {
    AddPool(PoolType::BuffEffect, "aura", R"(<Particles loop="true" rate="5"/>)");
    const Ref<Node> target = Node::Create("target");
    Pools->PlayBuffEffect("aura", target, nullptr, {.IsFollow = true});
    const Ref<Node> effect = Pools->GetPoolTable(PoolType::BuffEffect)->Area(CacheArea::Permanent)->Child(0);
    target->SetPosition({3, 0, 1});
    Loop::RunFrames(2);
    EXPECT_EQ(effect->Position(), target->Position());

    Pools->Return(PoolType::BuffEffect, effect);
    target->SetPosition({});
    Loop::RunFrames(2);
    EXPECT_NE(effect->Position(), target->Position());
    Pools->Clear(PoolType::BuffEffect);
    EXPECT_FALSE(Pools->IsPoolAlready(PoolType::BuffEffect, "aura"));
}

TEST_F(PoolsTest, AnAppearEffectIsOverAtItsSignal) {
    Provide("appear.xml", R"(<EffEnAppear>
        <TimelinePlayer playOnEnable="true"><timeline length="1"><signal time="0.5" name="Appear"/></timeline></TimelinePlayer>
    </EffEnAppear>)");
    const auto effect = Templates::Spawn<EffEnAppear>("appear")->GetNode()->AddComponent<EffectObject>();
    const Task<> play = effect->Play({});
    // The signal is at 0.5 on a timeline of length 1: at 0.4 the play goes on, at 0.6 it is over
    // although the timeline is not.
    Loop::RunSeconds(0.4);
    EXPECT_FALSE(play.IsDone());
    Loop::RunSeconds(0.2);
    EXPECT_TRUE(play.IsDone());
}

TEST_F(PoolsTest, AnEffectTellsWhenItsParticlesHaveDiedOut) {
    Provide("burst.xml", R"(<Particles component="EffectParticleObject" duration="0.1" burst="1" lifetime="0.4"/>)");
    bool hasStopped = false;
    Templates::Spawn<EffectParticleObject>("burst")->OnStopped = [&](Ref<EffectObject>) { hasStopped = true; };
    // A particle lives 0.4, so at 0.3 it is still there. By 0.6 it is gone, even if it was born at
    // the end of the 0.1 of emission.
    Loop::RunSeconds(0.3);
    EXPECT_FALSE(hasStopped);
    Loop::RunSeconds(0.3);
    EXPECT_TRUE(hasStopped);
}

TEST_F(PoolsTest, TheHitEffectRestsBetweenHitsOnOneEnemy) {
    Templates::Spawn("battle/effects");
    const Ref<EffectManager> effects = EffectManager::Instance();
    effects->MakePool();
    const auto shownAfterHitOn = [&](int objectId) {
        effects->ShowEffect(EffectManager::EnemyHitEffectName, {}, objectId);
        return CountOut(PoolType::CommonEffect, CacheArea::Temporary);
    };
    // The rest is kept per object id: a second hit on 7 shows nothing new, while 8 gets an effect
    // of its own. After a second the old effects are gone from the area and 7 can show one again.
    EXPECT_EQ(shownAfterHitOn(7), 1);
    EXPECT_EQ(shownAfterHitOn(7), 1);
    EXPECT_EQ(shownAfterHitOn(8), 2);
    EXPECT_EQ(shownAfterHitOn(0), 3);
    Loop::RunSeconds(1);
    EXPECT_EQ(shownAfterHitOn(7), 1);
}

TEST_F(PoolsTest, ThePreloadWalkCountsEnemiesAndSurvivesARespawnCycle) {
    TestTables::Use<MasterData::Stages>({{{"ChapterId", 5}, {"StageNumber", 1}}});
    TestTables::Use<MasterData::Waves>({{{"CharacterId1", 1}, {"CharacterId2", 1}, {"CharacterId8", 2}}});
    // Rows take their ids from their order, counting from 1. Two eggs and one hen in the wave each
    // add once what they respawn as: eggs 2 + 1 = 3, hens 1 + 2 = 3. The two respawn as each
    // other, so a walk that did not stop there would never end.
    TestTables::Use<MasterData::Characters>(
        {{{"Model", "egg"}, {"RespawnCharacter", 2}}, {{"Model", "hen"}, {"RespawnCharacter", 1}}});
    const auto plan = New<StageWavesDataStore>();
    plan->Set({Share(Models::StageWave{.StageNumber = 1, .WaveIds = {1}})});

    const auto groups = BattlePoolPreloadEntity::CreateStage(*plan, 5, 1).GroupWithCount();
    ASSERT_EQ(groups.size(), 2U);
    EXPECT_EQ(groups[0].Key, (PoolKey{PoolType::Enemy, "egg"}));
    EXPECT_EQ(groups[0].Count, 3);
    EXPECT_EQ(groups[1].Count, 3);
}

TEST(LotteryRandomTest, KeyedDrawsRepeatAndLeaveTheEnginesChanceAlone) {
    const auto draw = [](int baseSeed, int earlierDraws) {
        LotteryRandom lottery;
        lottery.SetBaseSeed(baseSeed);
        for (int i = 0; i < earlierDraws; ++i) {
            lottery.Range(0, 100);
        }
        lottery.SetChildSeed({3, 2});
        std::vector<int> deck{1, 2, 3, 4, 5, 6, 7, 8, 9};
        const std::vector<int> hand = lottery.Shuffle(deck, 6);
        EXPECT_EQ(deck.size(), 3U);
        return hand;
    };
    // The engine's generator is seeded twice alike. If the lottery drew from it, the last Range
    // would no longer give the same number as next.
    Random::Seed(1);
    const int next = Random::Range(0, 1000000);
    Random::Seed(1);
    // SetChildSeed starts the draws afresh from the base seed and the key, so five earlier draws
    // change nothing.
    EXPECT_EQ(draw(INT32_MAX, 0), draw(INT32_MAX, 5));
    EXPECT_NE(draw(11, 0), draw(-4000, 0));
    EXPECT_EQ(Random::Range(0, 1000000), next);
}

} // namespace
} // namespace Quor
