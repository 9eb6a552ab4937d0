/*
 * Checks the services that the scenes share: texts, touch blocking, scene changes, quality
 * settings and image loading. The Core tests drive singletons and static managers through the game
 * loop, and wait with RunUntil where work spans frames. The Images tests need no game: they hold
 * the promises of the loads themselves, so they decide when a load ends and with what, and can
 * look at the cache and the queue in between.
 */
#include "app/android_back_key_manager.h"
#include "app/assets/background_sprite_loader.h"
#include "app/assets/image_loader.h"
#include "app/fade/fade_manager.h"
#include "app/loading_manager.h"
#include "app/return_button_controller.h"
#include "app/scenes/quor_scene_base.h"
#include "engine/render/screen.h"
#include "engine/scene/lookup.h"
#include "engine/scene/scenes.h"
#include "engine/ui/pointer.h"
#include "framework/tasks/task_queue.h"
#include "persistence/stores/local_user_data_store.h"
#include "protocol/schema/game_constants.h"
#include "protocol/schema/texts.h"
#include "settings/performance_manager.h"
#include "tests/support/game_test.h"

namespace Quor {

namespace {

using Core = GameTest;

// Whatever catches a pointer at this one point counts as blocking, so a test that calls this must
// have no touchable content of its own there.
bool AreTouchesBlocked() {
    return static_cast<bool>(Pointer::Raycast({100, 100}));
}

TEST_F(Core, TextsAreUnescapedAndLaidOverInThePlayersLanguage) {
    // The Spanish text holds escapes as raw characters: \n becomes a line break, \c a comma, \* an
    // asterisk and \dq a double quote. The c after \c is plain text, which gives "b,c".
    TestTables::Use<MasterData::Texts>({{{"TextKey", "dialog_common_close"}, {"Ja", "ja"}, {"Es", R"(a\nb\cc\*\dq)"}}});
    // The second round stores a language that has no column, and the Japanese text is expected in
    // its place.
    for (const auto& [language, expected] : {std::pair{"es", "a\nb,c*\""}, {"unknown", "ja"}}) {
        RunUntilDone(GetDataStore<LocalUserDataStore>()->Save({.UserId = 1, .Language = language}));
        TextManager::LoadRemote();
        EXPECT_EQ(TextManager::Get("dialog_common_close"), expected);
    }
    // This key is not in the table above and still has a text, so loading the remote rows adds to
    // the texts already there and does not replace them.
    EXPECT_EQ(TextManager::Get("common_dialog_negative_button_text"), "Cancel");
    EXPECT_EQ(TextManager::Get("nothing"), "NotCorrectKey(nothing)");
    EXPECT_EQ(TextManager::Get(""), "");
    EXPECT_EQ(TextManager::GetColorText({1, 0, 0}, "red"), "<color=#FF0000>red</color>");
}

TEST_F(Core, TouchesStayBlockedUntilBothTheCoverAndTheRequestAreGone) {
    const Ref<FadeManager> fade = FadeManager::Instance();
    RunUntilDone(fade->FadeOut());
    // A request that begins and ends under the cover must not lift the block that the cover holds.
    LoadingManager::CreateConnectingTypeView().Dispose();
    EXPECT_TRUE(AreTouchesBlocked());

    Disposable request = LoadingManager::CreateConnectingTypeView();
    Loop::RunSeconds(1);
    EXPECT_TRUE(Inspection::Find("loadingTextArea") && Inspection::Find("connectTextArea"));
    // Now the order is reversed: the cover goes first and the request alone must keep touches
    // blocked.
    RunUntilDone(fade->FadeIn());
    EXPECT_TRUE(AreTouchesBlocked());
    request.Dispose();
    EXPECT_FALSE(AreTouchesBlocked());
    EXPECT_FALSE(Inspection::Find("loadingUI"));
}

TEST_F(Core, ASceneChangeCoversTheScreenAndSwitchesTheBackKeyOff) {
    Provide("scenes/title.xml", R"(<Scene component="QuorSceneBase" preloadScenes="CommonDialog"/>)");
    Provide("scenes/retry.xml", R"(<Scene component="QuorSceneBase"/>)");
    Scenes::LoadNow("Title");
    Loop::RunSeconds(1);

    GameManager::ChangeScene(SceneName::Retry, 7);
    EXPECT_FALSE(AndroidBackKeyManager::IsEnableBackKey());
    // Waits for both halves of the change, the new scene's arrival and the old one's removal,
    // because the checks below describe the state between that point and the fade back in.
    ASSERT_TRUE(RunUntil([] { return Scenes::Find("Retry") && !Scenes::Find("Title"); }));
    EXPECT_TRUE(FadeManager::Instance()->IsFade());
    EXPECT_EQ(GameManager::GetPreviousSceneName(), SceneName::Title);
    EXPECT_EQ(GameManager::GetArguments<int>(), 7);
    // The argument was passed as an int, so asking for it as a float yields nothing instead of a
    // converted 7.
    EXPECT_FALSE(GameManager::GetArguments<float>());
}

TEST_F(Core, ASceneThatIsEnteredFromItselfBeginsAnewAndAChangeUnderWayIsNotDiverted) {
    Provide("scenes/home.xml", R"(<Scene component="QuorSceneBase"/>)");
    // The reference turns empty when this node is destroyed. That is how the test tells the old
    // Home from the new one, which has the same name.
    const Ref<Node> scene = Scenes::LoadNow("Home");
    GameManager::ChangeScene(MasterConst::SceneNumber::Home); // The scene itself is still arriving.
    // Asked for while the change to Home is under way, so it is dropped: Home is found at the end
    // and no further change is pending.
    GameManager::ChangeScene(SceneName::Title);
    ASSERT_TRUE(RunUntil([&] { return !scene; }));
    EXPECT_TRUE(Scenes::Find("Home"));
    EXPECT_FALSE(GameManager::IsChangingScene());
    EXPECT_THROW(GameManager::ChangeScene(MasterConst::SceneNumber::WebView), std::logic_error);
}

TEST_F(Core, EachLoadBlocksTheReturnButtonsUntilItEndsOrAllAreReset) {
    const Ref<ReturnButtonController> buttons = ReturnButtonController::Instance();
    Disposable first = LoadingManager::CreateLoadingTypeView();
    Disposable second = LoadingManager::CreateLoadingTypeView();
    first.Dispose();
    EXPECT_TRUE(buttons->IsReturnBlock());
    // After the reset, `second` is a stale handle. Disposing it below must not release the block
    // that the new `first` has just taken.
    buttons->ResetBlockHandler();
    first = LoadingManager::CreateLoadingTypeView();
    second.Dispose();
    EXPECT_TRUE(buttons->IsReturnBlock());
    first.Dispose();
    EXPECT_FALSE(buttons->IsReturnBlock());
}

TEST_F(Core, SlowSecondsLowerTheResolutionStepByStep) {
    TestTables::Use<MasterData::GameConstants>({{{"TextKey", "down_graphics_activation_threshold"}, {"Value", "1"}},
                                                {{"TextKey", "down_graphics_detect_sectonds"}, {"Value", "3"}},
                                                {{"TextKey", "game_graphics_pref_res_3"}, {"Value", "900"}},
                                                {{"TextKey", "game_graphics_pref_res_4"}, {"Value", "100"}}});
    // Simulates the given seconds at a fixed frame rate and returns the width in pixels that is
    // then rendered. Calls build on each other, since the manager keeps its state between them.
    const auto run = [](int seconds, int framesPerSecond) {
        for (int frame = 0; frame < seconds * framesPerSecond; ++frame) {
            Loop::Step(1.0 / framesPerSecond);
        }
        return Screen::RenderScale() * static_cast<float>(Screen::Size().x);
    };
    PerformanceManager::Instance()->ReSetGraphicSetting();
    EXPECT_FLOAT_EQ(run(5, 30), 540);
    // Slow frames bring the width from 540 to 486, which is nine tenths and matches the 900 in the
    // table.
    EXPECT_FLOAT_EQ(run(4, 20), 486);
    EXPECT_FLOAT_EQ(run(4, 20), 400);
    // Twenty smooth seconds are not enough to step back up. With the fifteen below, 35 in a row,
    // the width returns to 486, one step and not the full 540.
    EXPECT_FLOAT_EQ(run(20, 30), 400);
    EXPECT_FLOAT_EQ(run(15, 30), 486);
}

TEST_F(Core, PhysicsStepsWithTheFrameRateButAtMostFiftyTimesASecond) {
    PerformanceManager::Instance()->SetGraphicSetting({}, LocalUserData::MaxFpsType::Fps30);
    EXPECT_FLOAT_EQ(Time::FixedStep(), 1 / 30.0f);
    // At 60 frames a second the step would be 1/60, but it stops at 1/50. At 30 it follows the
    // frame rate.
    PerformanceManager::Instance()->SetGraphicSetting({}, LocalUserData::MaxFpsType::Fps60);
    EXPECT_FLOAT_EQ(Time::FixedStep(), 1 / 50.0f);
}

/// A loader of two slots whose loads the test finishes by hand.
class Images : public EngineTest {
protected:
    // Logs the path when a sprite arrives and "!" when the load gave none, so the log shows the
    // order of the answers as well as their outcome.
    Subscription Request(const std::string& path) {
        return _loader->LoadImage(_queue, path, [this, path](Shared<Sprite> sprite) { _log += sprite ? path : "!"; });
    }

    // Ends the load with the given index, counted in the order in which loads began. The promise
    // is copied out first because its result may free a slot and start another load, and growing
    // `_loads` would invalidate a reference into it.
    void Finish(std::size_t load, Shared<Sprite> sprite = Sprite::Load("icons/coin")) {
        const auto promise = _loads.at(load);
        promise.SetResult(MakeShared<DisposableAsset<Sprite>>(sprite, [this](auto) { ++_releases; }));
    }

    std::string _log;
    int _releases = 0;
    std::vector<Promise<IDisposableAsset<Sprite>>> _loads;
    // Must be declared before the loader, which receives it on construction. Members are destroyed
    // in reverse, so the loader also goes before its queue.
    Owned<TaskQueue> _queue = New<TaskQueue>(2);
    Owned<ImageLoader> _loader =
        New<ImageLoader>(_queue, [this](std::string) { return _loads.emplace_back().GetTask(); });
};

TEST_F(Images, AnAddressLoadsOnceAndIsReleasedWithItsLastUser) {
    const Subscription first = Request("a");
    Request("a").Dispose();
    Finish(0);
    const Subscription cached = Request("a");
    // The two entries come from `first` and `cached`. The request that was disposed before the
    // load ended logs nothing.
    EXPECT_EQ(_log, "aa");
    EXPECT_EQ(_loads.size(), 1);

    first.Dispose();
    // `cached` still uses the sprite, so clearing here releases nothing. The same call releases it
    // once that last user is gone.
    _loader->ClearUnusedCaches();
    EXPECT_EQ(_releases, 0);
    cached.Dispose();
    _loader->ClearUnusedCaches();
    EXPECT_EQ(_releases, 1);
}

TEST_F(Images, AFailedLoadIsTriedAgainAndClearingDropsThoseThatWait) {
    Request("a");
    Finish(0, nullptr);
    // With two slots, a and b start loading while c waits. Clearing drops c, so the count stays at
    // three: the failed a, the second a, and b.
    for (const char* path : {"a", "b", "c"}) {
        Request(path);
    }
    _loader->ClearCacheDict();
    Finish(1);
    Finish(2);
    EXPECT_EQ(_log, "!ab");
    EXPECT_EQ(_loads.size(), 3);
}

TEST_F(Images, EachKindOfPictureHasItsFolder) {
    std::vector<std::string> addresses;
    // Nine slots let the five loads below start at once. None of them is ever finished, so a
    // smaller queue could hold some back and their addresses would be missing.
    const Owned<TaskQueue> queue = New<TaskQueue>(9);
    const Owned<ImageLoader> loader = New<ImageLoader>(queue, [&](std::string address) {
        addresses.push_back(std::move(address));
        return _loads.emplace_back().GetTask();
    });
    const IconTarget target(Owner(queue), [](Shared<Sprite>) {});
    IconLoader icons(loader);
    // Numbers are padded to four digits, so 7 becomes 0007 and 12 becomes 0012, while 12345 is
    // longer and stays whole.
    icons.LoadCharaIcon(target, "x", 7);
    icons.LoadSpecialSkillIcon(target, 12);
    icons.LoadSpecialSkillIcon(target, 12345);
    icons.LoadTriggerTipsImage(target, "gear");
    BackgroundSpriteLoader(loader).GetBackground(target, "meadow");
    EXPECT_EQ(addresses,
              (std::vector<std::string>{"CharaIcon/icon_chara_pcx0007.png", "SpecialSkillIcon/icon_sp_0012.png",
                                        "SpecialSkillIcon/icon_sp_12345.png", "Tips/gear.png", "AdvBg/meadow.png"}));
}

} // namespace

} // namespace Quor
