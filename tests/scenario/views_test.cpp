// The views and tools that the game never opens by itself.

#include "app/dialogs/custom_dialog.h"
#include "engine/assets/templates.h"
#include "engine/render/frame.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/core/scene_base.h"
#include "protocol/schema/adv_characters.h"
#include "protocol/schema/prefab_configurations.h"
#include "scenario/stage/background_view.h"
#include "scenario/stage/character_root_view.h"
#include "scenario/stage/effect_root_view.h"
#include "scenario/stage/event_root_view.h"
#include "scenario/stage/ui_prefab_view.h"
#include "scenario/tools/test_adv_dialog.h"
#include "scenario/window/choice_window_view.h"
#include "scenario/window/message_view.h"
#include "tests/support/game_test.h"

namespace Quor {
namespace {

class StoryViewsTest : public GameTest {
protected:
    // Gives the first View in the spawned tree, hidden ones included, since a view may start out
    // inactive.
    template <class View>
    static Ref<View> Spawn(std::string_view path = "tests/story/unused_views") {
        return Templates::Spawn(path)->GetComponentInChildren<View>(Inactive::Include);
    }

    static bool Shows(std::string_view name) { return Inspection::Find(name).has_value(); }
};

TEST_F(StoryViewsTest, TheChoiceWindowReportsALabelAndHides) {
    const Ref<ChoiceWindowView> window = Spawn<ChoiceWindowView>();
    window->Initialize();
    window->SetChoice({{"Tea", "tea"}, {"Buns", "buns"}});
    // The task has to listen before the tap, or the label would be reported to nobody. It gets the
    // label buns and not the text Buns.
    const Task<std::string> label = window->ChoiceClickeObservable().ToTask();
    Tap("choiceView");
    EXPECT_EQ(RunUntilDone(label), "buns");
    EXPECT_FALSE(Shows("choiceView") || Shows("fillGrayImage"));
}

TEST_F(StoryViewsTest, EffectsCoverShakeAndShowOneKindOfParticles) {
    const Ref<EffectRootView> effects = Spawn<EffectRootView>();
    effects->Initialize();
    const Ref<EffectNonImgView> cover = effects->GetComponentInChildren<EffectNonImgView>(Inactive::Include);
    // Both colors of cover are lifted by the same Fade_in.
    for (const EffectType out : {EffectType::Black_out, EffectType::White_out}) {
        RunUntilDone(effects->ShowEffect(out, 0.2F, 0));
        EXPECT_TRUE(cover->IsActiveScreen());
        RunUntilDone(effects->ShowEffect(EffectType::Fade_in, 0.2F, 0));
        EXPECT_FALSE(cover->IsActiveScreen());
    }

    effects->ShowEffect(EffectType::Snow, 0, 1);
    EXPECT_TRUE(Shows("adveffect_snow001"));
    RunUntilDone(effects->ShowEffect(EffectType::Heart, 100, 1));
    // Hearts replace the snow: the particles of the former kind are gone once the new ones show.
    EXPECT_TRUE(Shows("adveffect_heart001") && !Shows("adveffect_snow001"));

    RunUntilDone(effects->ShowEffect(EffectType::Shake, 0.2F, 1));
    // A shake with duration 0 has no end of its own, unlike the one of 0.2 above; it is still
    // running after 3 seconds and Hide ends it, together with the hearts.
    const Task<> shake = effects->ShowEffect(EffectType::Shake, 0, 0);
    Loop::RunSeconds(3);
    EXPECT_FALSE(shake.IsDone());
    effects->ShowEffect(EffectType::Hide, 0, 0);
    RunUntilDone(shake);
    EXPECT_FALSE(Shows("adveffect_heart001"));
}

TEST_F(StoryViewsTest, ASceneWithoutAPictureStartsOnBlack) {
    const Ref<BackgroundView> background = Spawn<BackgroundView>("ui/story/player");
    // Id 0 stands for no picture. It comes second so that the black has to be switched on from a
    // state where it was off.
    for (const int id : {3, 0}) {
        background->SetFirstBg(id);
        EXPECT_EQ(background->GetNode()->FindDescendant("blackAlphaBg")->IsActiveSelf(), id == 0);
    }
}

TEST_F(StoryViewsTest, AMessageIsTypedWithItsTagsWholeAndAtOnceWithoutAPause) {
    const Ref<MessageView> message = Spawn<MessageView>("ui/story/player");
    const Ref<Text> text = message->GetNode()->Parent()->FindDescendant("messageText")->GetComponent<Text>();
    message->SetWaitTime(0.1F);
    const Task<> typing = message->SetMessageText("A<br>B");
    // The whole text is set at once and only the count of visible characters grows. The line break
    // counts as one character and comes with the letter before it, so the count goes 0, 2, 3.
    std::vector<int> steps{text->VisibleCharacters};
    while (!typing.IsDone()) {
        EXPECT_EQ(text->GetText(), "A<br>B");
        Loop::RunFrames(1);
        // Many frames can pass between two steps, so only a changed count is kept.
        if (steps.back() != text->VisibleCharacters) {
            steps.push_back(text->VisibleCharacters);
        }
    }
    EXPECT_EQ(steps, (std::vector{0, 2, 3}));

    // Without a pause the task is done when the call returns, with all 7 characters of the text
    // visible.
    message->SetWaitTime(0);
    EXPECT_TRUE(message->SetMessageText("At once").IsDone());
    EXPECT_EQ(text->VisibleCharacters, 7);
}

TEST_F(StoryViewsTest, ACharacterCanLingerBehindTheNextAndLeaveWithItsLayer) {
    using enum CommandConst::CharacterPosition;
    constexpr int LeftLayer = 2;
    TestTables::Use<MasterData::AdvCharacters>(
        {{{"Id", 1}, {"Keyname", "quill"}, {"CharaPrefab2d", "tests/story/flat_quill"}, {"Scale", 1000}},
         {{"Id", 2}, {"Keyname", "golem"}, {"CharaPrefab2d", "tests/story/flat_golem"}, {"Scale", 1000}}});
    const Ref<CharacterRootView> cast = Spawn<CharacterRootView>("ui/story/player");
    cast->Initialize();
    RunUntilDone(cast->ShowCharacter({.KeyName = "quill"}, left));
    const Ref<CharacterView> slot = cast->GetNode()->FindDescendant("leftSlot")->GetComponent<CharacterView>();
    // Taken before the change, because the slot's current pack may be that of the next character
    // afterwards.
    const Ref<Node> quill = slot->CurrentPack()->GetNode()->FindDescendant("characterPrefabRoot");

    const Task<> change = slot->CrossFadeWithDelay({.KeyName = "golem"}, {.Character = 0.2F, .Emote = 0.2F});
    // The slot takes the new key while the old picture is still up: a quarter of a second later,
    // past the delay of 0.2, the first character is still active, and it is gone only by the end
    // of the change.
    ASSERT_TRUE(RunUntil([&] { return slot->KeyName == "golem"; }));
    Loop::RunSeconds(0.25);
    EXPECT_TRUE(quill->IsActiveSelf());
    RunUntilDone(change);
    EXPECT_FALSE(quill->IsActiveSelf());

    // The shake is asked for 60 but its task ends once it is killed.
    const Task<> shake = slot->EffectShake(60, 1);
    slot->KillShakeWindow();
    RunUntilDone(shake);

    const Task<> leaving = cast->HideLayer(LeftLayer);
    // The flag is up from the call until the fade ends, and the layer's slot is inactive after
    // that.
    EXPECT_TRUE(cast->GetLayerIsFade(LeftLayer));
    RunUntilDone(leaving);
    EXPECT_FALSE(slot->GetNode()->IsActiveSelf() || cast->GetLayerIsFade(LeftLayer));
    RunUntilDone(cast->ShowLayer(LeftLayer));
    EXPECT_TRUE(slot->GetNode()->IsActiveSelf());
}

TEST_F(StoryViewsTest, AnEmoteIconStandsBesideTheFaceAndCanBeTinted) {
    TestTables::Use<MasterData::PrefabConfigurations>(
        {{{"Keyname", "sigh"}, {"Prefab", "sweat"}, {"ValueA", 2}, {"ValueB", 3}}});
    const Ref<EmoteIconView> emote = Spawn<EmoteIconView>("ui/story/player");
    // The table has one row, for sigh, so another key must end with nothing and not fail.
    EXPECT_FALSE(RunUntilDone(emote->GetEmotePrefabAsync("laugh", {})));
    ASSERT_TRUE(RunUntilDone(emote->GetEmotePrefabAsync("sigh", {10, 20, 5})));
    EXPECT_EQ(emote->GetNode()->LocalPosition(), (Vector3{-2, 38, 0}));
    emote->ChangeColor(Color::Black);
    EXPECT_EQ(emote->GetComponentInChildren<Graphic>()->GetColor(), Color::Black);
}

TEST_F(StoryViewsTest, APortraitShowsWhileItHasAKey) {
    const Ref<CharacterFaceView> portrait = Spawn<CharacterFaceView>();
    const Ref<Image> picture = portrait->GetComponentInChildren<Image>();
    portrait->Initialize();
    EXPECT_FALSE(picture->IsEnabled());
    RunUntilDone(portrait->SetCharacterFace("icons/star"));
    EXPECT_TRUE(picture->IsEnabled());
    // An empty key takes the picture away within the call, so nothing has to be waited for.
    portrait->SetCharacterFace("");
    EXPECT_FALSE(picture->IsEnabled());
}

TEST_F(StoryViewsTest, AnEventLayerIsHiddenOnlyByItsOwnDepth) {
    const Ref<EventRootView> events = Spawn<EventRootView>("ui/story/player");
    const auto isOn = [&](int child) { return events->GetNode()->Child(child)->IsActiveSelf(); };
    events->Initialize();
    events->ShowEvent(1);
    // The second number has to match: 0 leaves event 1 on, 1 hides it. Event 1 uses child 2, and
    // event 0 uses children 0 and 1.
    events->HideEvent(1, 0, false);
    EXPECT_TRUE(isOn(2) && !isOn(0));
    events->HideEvent(1, 1, false);
    EXPECT_FALSE(isOn(2));
    events->ShowEvent(0);
    EXPECT_TRUE(isOn(0) && isOn(1));
    const auto layer = events->GetComponentInChildren<AdvEventView>();
    RunUntilDone(layer->FadeIn(0.2F));
    EXPECT_EQ(layer->GetComponent<CanvasGroup>()->Alpha, 1);
    events->HideEvent();
    EXPECT_FALSE(isOn(0) || isOn(1));
}

TEST_F(StoryViewsTest, TheTestDialogAnswersItsKeys) {
    const Task<> dialog = CustomDialog<TestAdvDialogView>::Show();
    Loop::RunSeconds(1);
    EXPECT_TRUE(Shows("characterTexture1") && !Shows("characterTexture3"));
    Input::InjectText("z6bna");
    Loop::RunSeconds(1);
    EXPECT_TRUE(!Shows("characterTexture1") && Shows("characterTexture3") && Shows("mark"));
    // A picture of the dialog is written only when the variable names a folder; the checks do not
    // depend on it.
    if (const char* folder = std::getenv("QUOR_SHOTS")) {
        Files::Write(std::string(folder) + "/test_dialog.png", CaptureFrame().EncodePng());
    }
    Tap("closeButton");
    RunUntilDone(dialog);
}

TEST_F(StoryViewsTest, TheViewerPlaysAScriptThatExists) {
    Kestrel::SceneBase::CurrentSceneName = "AdvViewer";
    Scenes::LoadNow("AdvViewer");
    Loop::RunSeconds(2);
    // The first start from the drop-down must not open a story; a typed name does, and later the
    // same button works after option1 is picked.
    Tap("startAdvButtonUseDropDown");
    Loop::RunSeconds(2);
    EXPECT_FALSE(Scenes::Find("Adv"));
    Tap("fileNameText");
    Input::InjectText("adv_test");
    Loop::RunSeconds(1);
    Tap("startAdvButtonUseInputText");
    EXPECT_TRUE(RunUntil([] { return TextOf("bgNameText") == "Rehearsal "; }));
    Tap("skipView");
    Tap("positiveButton");

    // The filled caption is the sign that the viewer is ready for the drop-down after the skip.
    ASSERT_TRUE(RunUntil([] { return !TextOf("captionText").empty(); }));
    Tap("scenarioDropDown");
    Tap("option1");
    Tap("startAdvButtonUseDropDown");
    EXPECT_TRUE(RunUntil([] { return Inspection::Find("storyPlayer/story").has_value(); }));
}

} // namespace
} // namespace Quor
