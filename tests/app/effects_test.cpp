/*
 * Builds small scenes from markup, one for each effect component, and compares their nodes before
 * and after the loop has run. Where an effect reports through a callback, the test counts calls or
 * collects names, so that a repeated or unwanted call also shows.
 */
#include "app/controls/graphics_alpha_controller.h"
#include "app/effects/effect_helpers.h"
#include "engine/loop/time.h"
#include "engine/render/world/renderer.h"
#include "engine/ui/graphics/image.h"
#include "tests/support/markup_test.h"

namespace Quor {
namespace {

using Effects = MarkupTest;

TEST_F(Effects, OnlyTheListedGraphicsAreHiddenAndTheyStayActive) {
    const Ref<Node> root = Spawn(R"(
        <Canvas component="GraphicsAlphaController" uiList="listed"><Image name="listed"/><Image name="other"/></Canvas>)");
    const auto images = root->GetComponentsInChildren<Image>();
    for (const bool isShown : {false, true}) {
        // Hiding sets alpha to 0 and leaves the node active and enabled, so the image can be
        // brought back without a new activation. The unlisted image keeps its alpha of 1
        // throughout.
        root->GetComponent<GraphicsAlphaController>()->SetActiveControl(isShown);
        EXPECT_EQ(images.at(0)->Alpha(), isShown ? 1 : 0);
        EXPECT_TRUE(images.at(0)->IsActiveAndEnabled());
        EXPECT_EQ(images.at(1)->Alpha(), 1);
    }
}

TEST_F(Effects, APictureSlidesWithTheGamesTime) {
    const Ref<Node> ball = Spawn(R"(<Sphere component="UvScroll" scrollSpeedU="2" scrollSpeedV="0"/>)");
    Loop::RunSeconds(1);
    // The offset is minus speed times the current time: at time 1 a speed of 2 gives -2. It is
    // compared with the clock itself, so the test does not depend on when that started.
    EXPECT_TRUE(
        Approximately(ball->GetComponent<Renderer>()->TextureOffset, {-2 * static_cast<float>(Time::Now()), 0}));
}

TEST_F(Effects, ABackgroundTurnsToItsCamera) {
    const Ref<Node> root = Spawn(R"(
        <Node><Node component="BackGroundLook" camera="eye"/><Camera name="eye" position="5 0 0"/></Node>)");
    // The node stands at the origin and the camera at x = 5, so facing the camera means looking
    // along the positive x axis.
    EXPECT_LT(Angle(root->Child(0)->Forward(), Vector3::Right), 0.1F);
}

TEST_F(Effects, TheEndOfAParticleEffectIsToldAndSwitchesANodeOff) {
    const Ref<Node> root = Spawn(R"(
        <InvokeOnParticleSystemStopped deactivates="light">
          <Particles name="particleSystem" duration="0.2" burst="1" lifetime="0.2"/><Node name="light"/>
        </InvokeOnParticleSystemStopped>)");
    int ends = 0;
    root->GetComponent<InvokeOnParticleSystemStopped>()->Event.Subscribe(root, [&] { ++ends; });
    Loop::RunSeconds(1);
    // The second that was run is well beyond the effect's end, so a count of 1 also rules out a
    // repeated report.
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(root->FindChild("light")->IsActiveSelf());
}

TEST_F(Effects, AClipsEventReachesOnlyTheLatestListenerOfItsName) {
    const Ref<Node> root = Spawn(R"(
        <AnimationEventListener>
          <Animator>
            <controller><clip length="1" loop="true"><event time="0.2" name="Step"/><event time="0.4" name="Swing"/></clip></controller>
          </Animator>
        </AnimationEventListener>)");
    const auto listener = root->GetComponent<AnimationEventListener>();
    std::string heard;
    listener->AddListener(root, "Step", [&](const std::string&) { heard += "replaced"; });
    // The same name again replaces the listener above, whose text must not appear.
    listener->AddListener(root, "Step", [&](const std::string& name) { heard += name; });
    Loop::RunSeconds(1);
    listener->RemoveListener("Step");
    // The clip loops, so Step comes round again here. Nothing is added, because its listener was
    // removed. Swing has had no listener at all and passes unheard.
    Loop::RunSeconds(1);
    EXPECT_EQ(heard, "Step");
}

} // namespace
} // namespace Quor
