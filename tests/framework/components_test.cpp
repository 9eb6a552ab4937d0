/*
 * Runs framework components inside a real loop: log keeping, the debug menu, skeletal figures, the
 * tap effect, clip callbacks and the object switch. Most tests spawn markup, step the loop for a
 * set time and check what is then shown or reported. The figure has a Wave clip of 0.5 seconds and
 * an Idle clip of 1 second, and the expected sequences follow from these lengths.
 */
#include "engine/animation/skeletal_animation.h"
#include "engine/input/input.h"
#include "engine/loop/time.h"
#include "engine/render/world/camera.h"
#include "engine/ui/graphics/text.h"
#include "framework/components/animator_finish_callback.h"
#include "framework/components/debug_menu.h"
#include "framework/components/skeletal_effects.h"
#include "framework/components/switch_active_object.h"
#include "framework/kestrel_framework.h"
#include "framework/log_handler.h"
#include "tests/support/markup_test.h"

#include <gmock/gmock.h>

namespace Quor::Kestrel {
namespace {

using testing::ElementsAre;

class ComponentsTest : public MarkupTest {
protected:
    ComponentsTest() {
        Provide("figure.xml",
                R"(<controller><clip name="Wave" length="0.5"/><clip name="Idle" length="1"/></controller>)");
    }
};

TEST_F(ComponentsTest, TheLogHandlerKeepsTheLatestLinesAndPassesAllOn) {
    std::size_t passedOn = 0;
    // Counts what the LogHandler passes on. The original handler is kept, to be put back at the
    // end.
    const Log::Handler original = Log::SetHandler([&](Log::Level, std::string_view) { ++passedOn; });
    {
        const LogHandler handler;
        // Writes one line more than the limit, so line "0" is pushed out and "1" becomes the
        // oldest.
        for (std::size_t line = 0; line <= LogHandler::KeepLogLimit; ++line) {
            Log::Warning(std::to_string(line));
        }
        EXPECT_EQ(handler.Logs().size(), LogHandler::KeepLogLimit);
        EXPECT_EQ(handler.Logs().front(), "1");
    }
    // The LogHandler is gone by now, so this line reaches the counter directly. With the limit
    // plus one lines from the loop, that makes the limit plus two.
    Log::Warning("after its end");
    Log::SetHandler(original);
    EXPECT_EQ(passedOn, LogHandler::KeepLogLimit + 2);
}

TEST_F(ComponentsTest, TheDebugMenuShowsTheMeasuredFrameRate) {
    KestrelFramework::Init();
    KestrelFramework::Instance()->FrameRate()->SetFrameRate(30);
    const Ref<Node> menu = Spawn(R"(
        <DebugMenuPresenter>
          <Canvas name="view" component="DebugMenuView">
            <Column name="fpsRoot"><Text name="fpsValue"/></Column>
          </Canvas>
        </DebugMenuPresenter>)");
    // The rate shown is a measured one, so the menu needs some time to run before its text can be
    // compared.
    Loop::RunSeconds(2);
    const Ref<Text> value = menu->GetComponentInChildren<Text>();
    EXPECT_EQ(value->GetText(), "30.00");

    menu->GetComponentInChildren<DebugMenuView>()->SetFrameRateEnable(false);
    EXPECT_FALSE(value->IsActiveAndEnabled());
}

TEST_F(ComponentsTest, AFigureReturnsToItsDefaultAnimationAfterAOneShot) {
    const Ref<Node> figure = Spawn(R"(
        <SkeletalAnimationController defaultAnimationName="Idle">
          <SkeletalAnimation name="animation" controller="figure.xml"/>
        </SkeletalAnimationController>)");
    std::vector<std::string> completed;
    figure->GetComponentInChildren<SkeletalAnimation>()->OnComplete().Subscribe(
        figure, [&](const auto& pass) { completed.push_back(pass.Animation); });

    figure->GetComponent<SkeletalAnimationController>()->PlayOneShot("Wave");
    // Wave ends at 0.5 seconds, then Idle takes over and completes a pass at 1.5 and 2.5. A third
    // pass would end at 3.5, after the run.
    Loop::RunSeconds(3);
    EXPECT_THAT(completed, ElementsAre("Wave", "Idle", "Idle"));
}

TEST_F(ComponentsTest, TheTapEffectPlaysOnceUnderTheFinger) {
    const Ref<Node> root = Spawn(R"(
        <Node component="Kestrel::TapEffect" animationName="Wave">
          <Camera name="camera"/>
          <SkeletalAnimation name="tapEffectAnimation" controller="figure.xml"/>
        </Node>)");
    const Ref<Node> effect = root->FindChild("tapEffectAnimation");
    EXPECT_FALSE(effect->IsActiveSelf());

    Input::InjectPointerDown({100, 200});
    // Press and release both come before the next frame, and such a short tap must still start the
    // effect.
    Input::InjectPointerUp({100, 200});
    Loop::RunFrames(2);
    EXPECT_TRUE(effect->IsActiveSelf());
    // The effect stands in the world, so its position is projected back through the camera and
    // must lie within one unit of the pointer.
    const Vector3 onScreen = root->GetComponentInChildren<Camera>()->WorldToScreen(effect->Position());
    EXPECT_LT(Distance(onScreen.XY(), Input::PointerPosition()), 1);
    // One second is longer than Wave, so the effect has played through once and hidden itself
    // again.
    Loop::RunSeconds(1);
    EXPECT_FALSE(effect->IsActiveSelf());
}

TEST_F(ComponentsTest, TheEndOfAClipIsReportedUnlessTheCallbackIsReset) {
    std::vector<std::string> ended;
    // Each call spawns an animator of its own, with a callback that adds to the same list.
    const auto listen = [&] {
        const auto callback = Spawn(R"(<Animator controller="figure.xml"/>)")->AddComponent<AnimatorFinishCallback>();
        callback->OnFinishCallback().Subscribe(callback, [&](const std::string& clip) { ended.push_back(clip); });
        return callback;
    };
    listen();
    // The second animator plays the same clip, but its callback is reset before the loop runs, so
    // just one "Wave" is reported.
    listen()->ResetAnimationCallBack();
    Loop::RunSeconds(2);
    EXPECT_THAT(ended, ElementsAre("Wave"));
}

TEST_F(ComponentsTest, ASwitchShowsOneObjectAtATimeAndComesRound) {
    const Ref<Node> root = Spawn(R"(
        <SwitchActiveObject objects="first, second" index="1">
          <Node name="first"/>
          <Node name="second"/>
        </SwitchActiveObject>)");
    const auto shown = [&] { return std::pair(root->Child(0)->IsActiveSelf(), root->Child(1)->IsActiveSelf()); };
    EXPECT_EQ(shown(), std::pair(false, true));
    // Index 1 is the last object, so Next has to wrap round to the first and hide the second.
    root->GetComponent<SwitchActiveObject>()->Next();
    EXPECT_EQ(shown(), std::pair(true, false));
}

} // namespace
} // namespace Quor::Kestrel
