/*
 * Checks easing curves, single tweens and sequences by starting them and then running the loop for
 * a counted number of frames. Sixty frames make one second, so the lengths in the tests translate
 * directly into frames. The fixture holds an owner, a node to move, and two fields in which a
 * counting tween leaves its last value and its completions. Where a tween is turned into a Task,
 * the status of that task tells how the tween ended.
 */
#include "base/enum_names.h"
#include "engine/loop/loop.h"
#include "engine/loop/time.h"
#include "engine/scene/node.h"
#include "engine/tween/node_tweens.h"
#include "tests/support/engine_test.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

using testing::ElementsAre;

class TweenTest : public EngineTest {
protected:
    // Runs from 0.1 to 0.7, so a value of 0 proves that no step has been applied, and 0.7 that the
    // end was reached.
    Tween Count(float seconds) {
        return Tweens::To(owner, 0.1F, 0.7F, seconds, [this](float x) { value = x; }).OnComplete([this] {
            ++completions;
        });
    }

    Ref<Node> owner = Node::Create();
    Ref<Node> node = Node::Create();
    float value = 0;
    int completions = 0;
};

TEST(Ease, RunsFromZeroToOneWithoutAJump) {
    for (const Ease ease : EnumValues<Ease>()) {
        // Neighbouring points are a thousandth apart, so a change of 0.03 allows thirty times the
        // average slope. Step is left out because it jumps by design.
        for (int step = 0; step < 1000 && ease != Ease::Step; ++step) {
            ASSERT_NEAR(Eased(ease, step / 1000.0F), Eased(ease, (step + 1) / 1000.0F), 0.03) << EnumName(ease);
        }
    }
    // OutQuad gives 1 - (1 - 0.5)² = 0.75 at the middle. InBack first swings below its start.
    EXPECT_FLOAT_EQ(Eased(Ease::OutQuad, 0.5F), 0.75F);
    EXPECT_LT(Eased(Ease::InBack, 0.3F), 0);
}

TEST_F(TweenTest, EndsOnTimeWithExactlyTheEndValue) {
    const Task<> done = Count(1);
    // One frame short of a second the tween still runs, and the sixtieth ends it. The value is
    // compared exactly, since the last step must give the end value itself and not a rounded one.
    Loop::RunFrames(59);
    EXPECT_FALSE(done.IsDone());
    Loop::RunFrames();
    EXPECT_EQ(value, 0.7F);
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(done.Status(), TaskStatus::Succeeded);
}

TEST_F(TweenTest, PausingInTheLastStepRepeatsItLater) {
    Tween tween;
    bool holds = true;
    // At 0.01 seconds the tween is shorter than a frame, so its first step is also its last. The
    // callback pauses in that step without storing anything, and after Play the same step must
    // come again with the value 1.
    tween = Tweens::To(owner, 0.0F, 1, 0.01F, [&](float x) { holds ? tween.Pause() : void(value = x); });
    Loop::RunFrames(3);
    EXPECT_TRUE(tween.IsActive());
    holds = false;
    tween.Play();
    Loop::RunFrames();
    EXPECT_EQ(value, 1);
    EXPECT_FALSE(tween.IsActive());
}

TEST_F(TweenTest, KillingAndCompletingBothEndAnAwait) {
    const Task<> killed = Count(1);
    Tweens::KillAll(owner);
    // Killing ends the await as a success, but applies no value and counts no completion.
    EXPECT_EQ(killed.Status(), TaskStatus::Succeeded);
    EXPECT_EQ(value, 0);

    // Endless loops have no end to run to, yet Complete must give the end value. The second call
    // must change nothing, so one completion is counted.
    const Tween tween = Count(1).SetLoops(Tween::Endless);
    const Task<> completed = tween;
    tween.Complete();
    tween.Complete();
    EXPECT_EQ(completed.Status(), TaskStatus::Succeeded);
    EXPECT_EQ(value, 0.7F);
    EXPECT_EQ(completions, 1);
}

TEST_F(TweenTest, GoesQuietlyWithItsOwnerOrTarget) {
    const Task<> orphan = Count(0.5F);
    // This tween has a living owner and loses only its target, which ends it as a success long
    // before its second is over. The other loses its owner and is cancelled.
    const Task<> aimless = Tweens::Move(owner, node, Vector3::One, 1);
    node->Destroy();
    Loop::RunFrames(2);
    EXPECT_EQ(aimless.Status(), TaskStatus::Succeeded);
    owner->Destroy();
    Loop::RunSeconds(1);
    EXPECT_EQ(orphan.Status(), TaskStatus::Cancelled);
    EXPECT_EQ(completions, 0);
}

TEST_F(TweenTest, OnlyUnscaledOnesRunWhileTimeStands) {
    Time::SetScale(0);
    Count(0.1F);
    // A tenth of a second is six frames, so the unscaled tween is done within the ten.
    Tweens::Scale(owner, node, 2, 0.1F).SetUnscaled();
    Loop::RunFrames(10);
    EXPECT_EQ(value, 0);
    EXPECT_EQ(node->LocalScale().x, 2);
}

TEST_F(TweenTest, ASequenceStartsEachTweenWhereTheLastLeftOff) {
    std::vector<Vector3> seen;
    // One pass lasts 0.5 seconds, or 30 frames: 0.3 for the joined moves, 0.1 for the interval and
    // 0.1 for the relative move from x 2 to 5.
    Sequence(owner)
        .Append(Tweens::MoveX(owner, node, 2, 0.2F))
        .Join(Tweens::MoveY(owner, node, 1, 0.3F))
        .AppendCallback([&] { seen.push_back(node->Position()); })
        .AppendInterval(0.1F)
        .Append(Tweens::MoveX(owner, node, 3, 0.1F).SetRelative())
        .SetLoops(2)
        .OnComplete([&] { seen.push_back(node->Position()); });
    // Frame 36 is 0.1 seconds into the second pass, halfway through its first move.
    Loop::RunFrames(36);
    EXPECT_LT(node->Position().x, 2) << "the second pass starts over";
    Loop::RunFrames(24);
    EXPECT_THAT(seen, ElementsAre(Vector3{2, 1, 0}, Vector3{2, 1, 0}, Vector3{5, 1, 0}));
}

TEST_F(TweenTest, ASequenceKilledByItsCallbackGoesNoFurther) {
    const Sequence sequence(owner);
    // The appended tween has no length and could run in the same step as the callback, so a value
    // of 0 shows that the kill takes effect at once.
    sequence.AppendCallback([&] { sequence.Kill(); }).Append(Count(0));
    Loop::RunFrames(2);
    EXPECT_EQ(value, 0);
}

TEST_F(TweenTest, RoundTripsEndWhereTheyBegan) {
    const Vector3 home{3, 4, 5};
    node->SetPosition(home);
    const std::function<Tween()> trips[] = {
        [&] { return Tweens::ShakePosition(owner, node, 1, {.Strength = 3, .Vibrato = 90, .FadeOut = false}); },
        [&] { return Tweens::Jump(owner, node, home, -2, 3, 1); },
        [&] { return Tweens::Path(owner, node, {home, Vector3::Zero, home}, 1); },
        [&] { return Tweens::Move(owner, node, Vector3::Zero, 0.5F).SetLoops(2, LoopType::Yoyo); },
        [&] { return Sequence(owner).Append(Tweens::MoveX(owner, node, 0, 0.5F)).SetLoops(2, LoopType::Yoyo); },
    };
    // Each trip lasts one second. The jump strays least, with a height of 2, so a limit of 1.9
    // proves that every trip left home before the exact comparison at its end.
    for (const auto& trip : trips) {
        float furthest = 0;
        trip().OnUpdate([&] { furthest = std::max(furthest, Distance(node->Position(), home)); });
        Loop::RunFrames(60);
        EXPECT_GT(furthest, 1.9F);
        EXPECT_EQ(node->Position(), home);
    }
}

} // namespace
} // namespace Quor
