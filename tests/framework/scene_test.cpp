/*
 * Checks changing scenes, the lifetimes of singletons, the notice to presenters and the event bus.
 * SceneTest provides five small scenes as markup, loads the first and runs the loop for a second,
 * so tests begin with a finished scene. ChangeTo requests a change and gives it the same time to
 * complete; after that the tests compare loaded scenes, live components, and logged errors or
 * warnings. FrameworkTest starts without those scenes, to show how singletons come into being and
 * how the bus treats dead handlers.
 */
#include "base/log.h"
#include "engine/scene/scenes.h"
#include "framework/core/events.h"
#include "framework/core/presenter_base.h"
#include "framework/core/scene_base.h"
#include "framework/core/singleton.h"
#include "tests/support/engine_test.h"

#include <gmock/gmock.h>

namespace Quor::Kestrel {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

// Is present in two of the scenes, yet one instance must last through all changes. Without a scene
// to supply it, Instance makes one.
class RunManager final : public Quor::Singleton<RunManager> {};
REGISTER_COMPONENT(RunManager);

// Ends with the scene that holds it, and Instance does not make a new one.
class StageManager final : public SingletonComponent<StageManager> {};
REGISTER_COMPONENT(StageManager);

class SpawnedManager final : public Singleton<SpawnedManager> {
public:
    // Instance builds the component from this template, and gives nothing and logs an error while
    // the template is missing.
    static constexpr std::string_view PrefabPath = "singletons/spawned";
};
REGISTER_COMPONENT(SpawnedManager);

/// Is initialised only when a test says so.
class SlowPresenter final : public PresenterBase {
public:
    // Does nothing, not even setting IsInitialized, so the scene's notice waits until a test sets
    // that flag.
    void Initialize() override {}
    void OnInitializedScene() override { ++Notices; }

    int Notices = 0;
};
REGISTER_COMPONENT(SlowPresenter);

class SceneTest : public EngineTest {
protected:
    SceneTest() {
        Provide("scenes/first.xml", R"(<Scene component="SceneBase"><RunManager/><StageManager/></Scene>)");
        // Extra is named twice and itself preloads Nested, so one change to this scene covers both
        // duplicate and indirect preloads.
        Provide("scenes/second.xml", R"(<Scene component="SceneBase" preloadScenes="Extra, Extra, Kept">
                                          <RunManager/><SlowPresenter/>
                                        </Scene>)");
        Provide("scenes/extra.xml", R"(<Scene component="SceneBase" preloadScenes="Nested"/>)");
        Provide("scenes/nested.xml", "<Scene/>");
        Provide("scenes/kept.xml", R"(<Scene component="SceneBase" dontDestroy="true"/>)");
        Scenes::LoadNow("First");
        Loop::RunSeconds(1);
    }

    static void ChangeTo(const std::string& scene) {
        SceneBase::ChangeScene(scene, ChangeSceneOption::Unload);
        Loop::RunSeconds(1);
    }

    static std::vector<std::string> LoadedNames() {
        std::vector<std::string> names;
        for (const Ref<Node>& scene : Scenes::Loaded()) {
            names.push_back(scene->Name);
        }
        return names;
    }
};

TEST_F(SceneTest, ChangesBackAndForthWithOneSetOfSingletons) {
    const Ref<RunManager> manager = RunManager::Instance();
    const Ref<StageManager> stage = StageManager::Instance();
    int loads = 0;
    int unloads = 0;
    SceneBase::OnLoadScene().Subscribe(manager, [&] { ++loads; });
    SceneBase::OnUnloadScene().Subscribe(manager, [&] { ++unloads; });

    SceneBase::ActiveScene()->ChangeScene("Second");
    // Asks for another scene while the change to Second is still under way. The request is
    // dropped: Second stays active and Extra is there only as its preload.
    ChangeTo("Extra");
    EXPECT_THAT(LoadedNames(), UnorderedElementsAre("Second", "Extra", "Kept", "Nested"));
    EXPECT_EQ(Scenes::Active()->Name, "Second");
    EXPECT_FALSE(stage);
    EXPECT_FALSE(StageManager::Instance());
    // The four loads are Second, Extra, Kept and Nested, with the duplicate counted once; the one
    // unload is First.
    EXPECT_EQ(std::pair(loads, unloads), std::pair(4, 1));

    ChangeTo("First");
    // Kept is marked dontDestroy and so outlives the scene that preloaded it.
    EXPECT_THAT(LoadedNames(), UnorderedElementsAre("First", "Kept"));
    EXPECT_EQ(SceneBase::PrevSceneName, "Second");
    EXPECT_TRUE(StageManager::IsLive());
    EXPECT_THAT(FindComponents<RunManager>(), ElementsAre(manager));
}

TEST_F(SceneTest, TellsPresentersOnceWhenAllAreInitialised) {
    ChangeTo("Second");
    const Ref<SlowPresenter> presenter = Events::GetReference<SlowPresenter>();
    EXPECT_EQ(presenter->Notices, 0);

    presenter->IsInitialized = true;
    // Several frames run after the flag is set, so a notice sent in every frame would show up as
    // more than one.
    Loop::RunFrames(5);
    EXPECT_EQ(presenter->Notices, 1);
}

TEST_F(SceneTest, WarnsOfAnUnfinishedSceneUnlessTheGameIsEnding) {
    int warnings = 0;
    const Log::Handler original = Log::SetHandler(
        [&](Log::Level level, std::string_view) { warnings += static_cast<int>(level == Log::Level::Warning); });
    ChangeTo("Second");
    ChangeTo("First");
    EXPECT_EQ(warnings, 2);

    // Entering Second again adds no warning, and once a quit is requested, neither does taking the
    // unfinished scene down.
    ChangeTo("Second");
    Loop::RequestQuit();
    Loop::Reset();
    EXPECT_EQ(warnings, 2);
    // The handler refers to the local counter, so it must be replaced before the test returns.
    Log::SetHandler(original);
}

TEST_F(SceneTest, RecoversFromAMissingSceneAndReloadsTheCurrentOne) {
    const Ref<SceneBase> before = SceneBase::ActiveScene();
    ChangeTo("Nowhere");
    EXPECT_EQ(TakeErrors().size(), 1U);
    EXPECT_EQ(SceneBase::ActiveScene(), before);

    ChangeTo("First");
    // Changing to the active scene builds it anew, so the earlier SceneBase is gone.
    EXPECT_FALSE(before);
    EXPECT_TRUE(SceneBase::ActiveScene()->IsLoaded);
    EXPECT_TRUE(SceneBase::IsInitialized());
}

using FrameworkTest = EngineTest;

TEST_F(FrameworkTest, SingletonsAreMadeOnFirstUse) {
    EXPECT_EQ(RunManager::Instance()->GetNode()->Name, "SingletonObject");
    EXPECT_FALSE(SpawnedManager::Instance());
    EXPECT_EQ(TakeErrors().size(), 1U);

    // The earlier failure is not remembered: once the template exists, the next call makes the
    // singleton.
    Provide("singletons/spawned.xml", "<SpawnedManager/>");
    EXPECT_EQ(SpawnedManager::Instance()->GetNode()->Scene(), Scenes::Persistent());
    EXPECT_EQ(FindComponents<SpawnedManager>().size(), 1U);
}

TEST_F(FrameworkTest, TheBusReportsAndCompactsDeadHandlers) {
    std::vector<Ref<Component>> handlers;
    for (const char* name : {"a", "dead", "b", "c"}) {
        handlers.push_back(Node::Create(name)->AddComponent<ComponentBase>());
        Events::AddHandler(*handlers.back());
    }
    handlers.at(1)->DestroyComponent();
    Loop::RunFrames();

    std::string order;
    const auto note = [&](Component& handler) { order += handler.GetNode()->Name; };
    Events::Execute<Component>(note);
    Events::Execute<Component>(note);
    // The first pass calls a, b and c and reports the dead handler. The last one then moves into
    // the free slot, so the second pass goes a, c, b without another error.
    EXPECT_EQ(order, "abcacb");
    EXPECT_EQ(TakeErrors().size(), 1U);

    Loop::Reset();
    // The reset has ended the three remaining handlers, and the result is the number taken off the
    // bus.
    EXPECT_EQ(Events::RemoveDisableHandlers(), 3);
}

} // namespace
} // namespace Quor::Kestrel
