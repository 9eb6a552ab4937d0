/*
 * Plays small controllers written as XML and checks poses, events and states after a given number
 * of frames, at 60 frames a second. The fixture loads one controller onto a root with an arm and
 * collects clip events and clip ends in one list, so that their order can be compared. Further
 * tests cover the parsing of curves and of broken controllers, and two components that build on
 * the same engine: skeletal animations and spring bones.
 */
#include "engine/animation/animator.h"
#include "engine/animation/skeletal_animation.h"
#include "engine/animation/spring_bones.h"
#include "engine/assets/content.h"
#include "engine/assets/templates.h"
#include "engine/loop/loop.h"
#include "tests/support/engine_test.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

using testing::ElementsAre;

// Attack has no length of its own, so its event at 1 sets it; at an AttackSpeed of 2 it lasts half
// a second, or 30 frames. Dead is a clip without a state, but can be played by name.
constexpr auto Fighter = R"(
<controller name="fighter" bools="IsMove" triggers="Attack">
  <float name="AttackSpeed" value="2"/>
  <state name="Idle" tag="idle"><transition to="Run" when="IsMove"/></state>
  <state name="Run"><transition to="Idle" when="!IsMove"/></state>
  <state name="Attack" speedParameter="AttackSpeed"><transition to="Idle"/></state>
  <transition to="Attack" when="Attack"/>
  <clip name="Idle" loop="true"/>
  <clip name="Run" length="0.5" loop="true">
    <track node="Arm" ease="linear" position="0 0 0; 0 0 2"/>
    <track node="Wing" scale="1; 2"/>
    <event time="0" name="Left"/>
    <event time="0.25" name="Right"/>
  </clip>
  <clip name="Attack"><event time="1" name="Hit"/></clip>
  <clip name="Dead" length="0.5"><track node="Arm" scale="1; 0"/></clip>
</controller>)";

class AnimatorTest : public EngineTest {
protected:
    AnimatorTest() {
        Provide("test/fighter.xml", Fighter);
        // Set before the controller, so that this is the rest pose to which tracks add their
        // positions.
        arm->SetLocalPosition(Vector3::Up);
        animator->SetController(LoadRecord<AnimatorController>("test/fighter.xml"));
        animator->OnEvent().Subscribe(root, [this](const std::string& name) { heard.push_back(name); });
        animator->OnClipEnd().Subscribe(root, [this](const std::string& name) { heard.push_back("end " + name); });
    }

    // The arm and the animator are created from the root, so it must stay declared before them.
    Ref<Node> root = Node::Create();
    Ref<Node> arm = Node::Create("Arm", root);
    Ref<Animator> animator = root->AddComponent<Animator>();
    std::vector<std::string> heard;
};

TEST(AnimationCurve, ReadsEveryFormOfKeys) {
    // Keys without times are spread evenly over the length: 0, 1 and 2. At 1.5 the value is
    // halfway from 4 to 0.
    EXPECT_FLOAT_EQ(AnimationCurve::Parse("0; 4; 0", 2, Ease::Linear).Evaluate(1.5F), 2);
    // The ease belongs to the key it leads to. Halfway, in-quad gives a quarter: 2 + 4 * 0.25 = 3.
    EXPECT_FLOAT_EQ(AnimationCurve::Parse("1: 2; 3 in-quad: 6").Evaluate(2), 3);
    EXPECT_EQ(AnimationCurve::Parse("1: 2; 3: 6").Evaluate(-1), 2);
    EXPECT_EQ(AnimationCurve::Parse("#f000;").Sample(9), (Channels{1, 0, 0, 0}));
    // In order: times that run backwards, too many channels, no number, an unknown ease, a missing
    // value, and a number that isn't finite.
    for (const char* bad : {"1: 0; 0: 1", "1 2 3 4 5", "x", "0 wobbly: 1", "0:", "nan"}) {
        EXPECT_THROW(AnimationCurve::Parse(bad), std::invalid_argument) << bad;
    }
}

TEST_F(AnimatorTest, PlaysRelativeToTheRestPoseAndReturnsToIt) {
    animator->SetBool("IsMove", true);
    Loop::RunFrames(15);
    // 15 frames are half of Run, so the track stands at z 1, added to the rest position at y 1.
    EXPECT_LT(Distance(arm->LocalPosition(), {0, 1, 1}), 1e-4);
    animator->SetBool("IsMove", false);
    Loop::RunFrames();
    EXPECT_TRUE(animator->IsInStateTagged("idle"));
    EXPECT_EQ(arm->LocalPosition(), Vector3::Up);
}

TEST_F(AnimatorTest, SendsEachEventOnceAPassEvenInALongFrame) {
    animator->SetBool("IsMove", true);
    // One frame now lasts 70 / 60 = 1.17 seconds, or two and a third passes of Run. Left falls at
    // 0, 0.5 and 1, Right at 0.25 and 0.75; the next would be at 1.25.
    animator->Speed = 70;
    Loop::RunFrames();
    EXPECT_THAT(heard, ElementsAre("Left", "Right", "Left", "Right", "Left"));
}

TEST_F(AnimatorTest, ATriggerIsUsedUpAndTheClipEndsBeforeItsStateIsLeft) {
    animator->SetTrigger("Attack");
    Loop::RunFrames(30);
    EXPECT_THAT(heard, ElementsAre("Hit", "end Attack"));
    // The state is still Attack when the end of its clip is reported, so listeners can ask for it.
    // The transition follows within the next two frames.
    EXPECT_TRUE(animator->IsInState("Attack"));
    EXPECT_GE(animator->NormalizedTime(), 1);
    Loop::RunFrames(2);
    EXPECT_TRUE(animator->IsInState("Idle"));
}

TEST_F(AnimatorTest, AskingForTheSameStateEveryFrameLetsItEnd) {
    for (int frame = 0; frame < 45; ++frame) {
        // Playing the current state again doesn't restart it. The time runs on past the end: 45
        // frames are 0.75 seconds, or 1.5 times the length, and the end is still reported once.
        animator->Play("Dead");
        Loop::RunFrames();
    }
    EXPECT_NEAR(animator->NormalizedTime(), 1.5, 1e-4);
    EXPECT_THAT(heard, ElementsAre("end Dead"));
}

TEST_F(AnimatorTest, DisablingFreezesAndDeactivatingResets) {
    animator->Play("Dead", 0.5F);
    animator->SetEnabled(false);
    Loop::RunFrames(9);
    animator->SetEnabled(true);
    EXPECT_EQ(animator->NormalizedTime(), 0.5F);
    // Lets Dead finish and shrink the arm to nothing, so that the reset below has something to
    // undo.
    Loop::RunSeconds(1);

    root->SetActive(false);
    Loop::RunFrames();
    root->SetActive(true);
    Loop::RunFrames();
    EXPECT_TRUE(animator->IsInState("Idle"));
    EXPECT_EQ(arm->LocalScale(), Vector3::One);
}

TEST_F(AnimatorTest, ADerivedControllerReplacesClipsAndBlends) {
    Provide("test/slow.xml", R"(<controller base="test/fighter.xml" fade="0.5">
        <clip name="Attack" length="9"><track node="Arm" position="2 0 0"/></clip></controller>)");
    animator->SetController(LoadRecord<AnimatorController>("test/slow.xml"));
    // Idle has to be playing before the trigger, so that there is a pose to blend from.
    Loop::RunFrames();
    animator->SetTrigger("Attack");
    Loop::RunFrames(15);
    EXPECT_EQ(animator->CurrentClip()->Length, 9);
    // 15 frames are half of the fade of 0.5 seconds, so the arm is halfway to x 2. The doubled
    // speed of Attack doesn't shorten the fade.
    EXPECT_NEAR(arm->LocalPosition().x, 1, 1e-4);
}

TEST_F(AnimatorTest, BrokenControllersAreRefused) {
    int number = 0;
    // In order: a state without a clip, a transition to an unknown state, a condition on an
    // undeclared parameter, a clip without length, and an unknown track property.
    for (const std::string body : {R"(<state name="A"/>)", R"(<clip name="A"/><transition to="B"/>)",
                                   R"(<clip name="A"/><transition to="A" when="!Typo"/>)", R"(<clip length="0"/>)",
                                   R"(<clip><track property="mood" keys="1"/></clip>)"}) {
        // A path of its own for each body, so that a record loaded earlier can't stand in for it.
        const std::string path = "test/broken" + std::to_string(++number) + ".xml";
        Provide(path, "<controller>" + body + "</controller>");
        EXPECT_THROW(LoadRecord<AnimatorController>(path), ContentError) << body;
    }
}

TEST_F(AnimatorTest, ASkeletonCompletesAReplacedAnimationOnlyOnce) {
    Provide("test/puppet.xml", R"(<SkeletalAnimation controller="test/fighter.xml"/>)");
    const auto puppet = Templates::Spawn<SkeletalAnimation>("test/puppet");
    puppet->OnComplete().Subscribe(root, [this](const auto& completion) { heard.push_back(completion.Animation); });
    puppet->Play(0, "Run", false);
    // 20 frames are a third of a second, less than the length of Run, so it is replaced before it
    // could complete.
    Loop::RunFrames(20);
    puppet->Play(0, "Dead", false);
    Loop::RunSeconds(2);
    EXPECT_THAT(heard, ElementsAre("Dead"));
}

TEST_F(AnimatorTest, SpringBonesTrailAndComeToRest) {
    Provide("test/tail.xml", R"(<SpringBones bones="Tail"><Node name="Tail"/></SpringBones>)");
    const Ref<Node> model = Templates::Spawn("test/tail");
    const Ref<Node> tail = model->FindChild("Tail");
    // Lets the bones settle at the first position, so that the move below counts as motion.
    Loop::RunFrames();
    model->SetPosition({0, 0, 0.2F});
    Loop::RunFrames();
    // On a rigid tail this point would have moved along to z 0.2. Below 0 it lags behind the
    // model.
    EXPECT_LT(tail->TransformPoint(Vector3::Down).z, 0);
    Loop::RunSeconds(2);
    EXPECT_LT(Angle(tail->LocalRotation(), Quaternion::Identity), 0.1F);
}

} // namespace
} // namespace Quor
