/*
 * Spawns a small timeline from markup, plays it under different conditions, and checks the nodes
 * it moves and the signals it sends. The fixture's constructor subscribes to the cues and to the
 * stop before a test body runs, and both go into one list. Comparing that list once therefore
 * checks order, number and repeats together.
 */
#include "engine/animation/timeline_player.h"
#include "engine/assets/templates.h"
#include "engine/loop/loop.h"
#include "engine/loop/time.h"
#include "engine/ui/canvas.h"
#include "tests/support/engine_test.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The cues are written out of time order, as 3, 1, 2, so hearing 1, 2, 3 shows that they are
// delivered by time and not by position in the markup.
constexpr auto Stage = R"(
<TimelinePlayer>
  <timeline length="1">
    <track node="Panel" scale="0; 1"/>
    <activation target="Flash" start="0.2" end="0.6"/>
    <animation target="Guest" start="0.5"><clip length="0.25"><track position="1 0 0; 2 0 0"/></clip></animation>
    <signal time="1" name="Cue" value="3"/>
    <signal time="0" name="Cue" value="1"/>
    <signal time="0.5" name="Cue" value="2"/>
  </timeline>
  <Node name="Panel"/>
  <Node name="Flash"/>
</TimelinePlayer>)";

// Lies outside the cue values 1 to 3, so a stop can share their list and still be told apart.
constexpr float Stopped = -1;

class TimelineTest : public EngineTest {
protected:
    TimelineTest() {
        Provide("test/stage.xml", Stage);
        player = Templates::Spawn<TimelinePlayer>("test/stage");
        player->OnSignal("Cue").Subscribe(guest, [this](float value) { heard.push_back(value); });
        player->OnStopped().Subscribe(guest, [this] { heard.push_back(Stopped); });
    }

    Ref<Node> Part(std::string_view name) const { return player->GetNode()->FindChild(name); }

    Ref<Node> guest = Node::Create();
    Ref<TimelinePlayer> player;
    std::vector<float> heard;
};

TEST_F(TimelineTest, PlaysItsTracksUnscaledWhileTimeStands) {
    Time::SetScale(0);
    player->IsUnscaled = true;
    player->Bind("Guest", guest);
    player->Play();
    // These checks come before a frame has run, so Play itself must apply time zero. Guest already
    // stands at x = 1, although its clip starts at 0.5.
    EXPECT_EQ(Part("Panel")->LocalScale(), Vector3::Zero);
    EXPECT_EQ(guest->Position().x, 1);
    EXPECT_FALSE(Part("Flash")->IsActiveSelf());
    Loop::RunFrames(20);
    EXPECT_TRUE(Part("Flash")->IsActiveSelf());
    Loop::RunFrames(40);
    EXPECT_THAT(heard, ElementsAre(1, 2, 3, Stopped));
    EXPECT_EQ(Part("Panel")->LocalScale(), Vector3::One);
    EXPECT_EQ(guest->Position().x, 2);
}

TEST_F(TimelineTest, AJumpDeliversTheSignalsItPassesAndStopsOnce) {
    player->Play();
    player->Pause();
    player->SetTime(player->Duration());
    // The jump to the end is made while paused, so its cues are held back until Resume.
    Loop::RunFrames(5);
    EXPECT_THAT(heard, IsEmpty());
    player->Resume();
    Loop::RunFrames(5);
    player->Stop();
    player->GetNode()->SetActive(false);
    EXPECT_THAT(heard, ElementsAre(1, 2, 3, Stopped));
}

TEST_F(TimelineTest, HidingStopsItAndShowingStartsItAgainButDestructionIsSilent) {
    player->PlayOnEnable = true;
    player->Play();
    // Hiding comes before a frame has run, so the first Play sends no cue. The 1 in the result
    // belongs to the restart on showing.
    player->GetNode()->SetActive(false);
    player->GetNode()->SetActive(true);
    Loop::RunFrames();
    player->GetNode()->Destroy();
    Loop::RunFrames(2);
    EXPECT_THAT(heard, ElementsAre(Stopped, 1));
}

TEST_F(TimelineTest, MovesAnInterfaceNodeFromWhereLayoutPutsIt) {
    // The position track is an offset from the node's own place: it ends at 0, which leaves y at
    // -7. Alpha is set outright to 0.5.
    Provide("test/toast.xml", R"(
        <Canvas component="TimelinePlayer">
          <timeline length="0.1"><track node="Toast" position="0 -50; 0" alpha="0; 0.5"/></timeline>
          <CanvasGroup name="Toast" anchor="top" size="100" position="0 -7 0"/>
        </Canvas>)");
    const auto toast = Templates::Spawn<TimelinePlayer>("test/toast");
    toast->Play();
    Loop::RunSeconds(0.2);
    EXPECT_NEAR(toast->GetComponentInChildren<CanvasGroup>()->Alpha, 0.5, 1e-6);
    EXPECT_NEAR(RectTransform::Of(*toast->GetNode()->Child(0))->AnchoredPosition().y, -7, 1e-3);
}

TEST_F(TimelineTest, TheLastSignalMayStartItAgain) {
    // Skips cues 1 and 2 and restarts on 3, once. The restart replaces the stop of the first run,
    // so one Stopped is heard after six cues.
    player->OnSignal("Cue").Skip(2).First().Subscribe(guest, [this] { player->Play(); });
    player->Play();
    Loop::RunSeconds(3);
    EXPECT_THAT(heard, ElementsAre(1, 2, 3, 1, 2, 3, Stopped));
}

} // namespace
} // namespace Quor
