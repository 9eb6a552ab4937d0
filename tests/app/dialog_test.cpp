/*
 * Opens dialogs in a running game and checks who may open them, what lies on top, how they end and
 * what they leave behind. Show yields a task that finishes when the dialog has ended, whereas Open
 * yields a handle whose holder closes or disposes it. Many tests therefore start a task, let the
 * loop run until the dialog can be used, tap or press back, and then run until the task is done.
 * The back key, input guards and open dialogs are shared state, which several tests change in a
 * deliberate order.
 */
#include "app/android_back_key_manager.h"
#include "app/controls/quor_button.h"
#include "app/dialogs/common_dialog.h"
#include "app/dialogs/common_float_text_dialog.h"
#include "app/fade/fade_manager.h"
#include "app/input_guard.h"
#include "app/loading_manager.h"
#include "engine/async/wait.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/event_quest_levels.h"
#include "protocol/schema/event_quests.h"
#include "settings/setting_graphic_dialog.h"
#include "tests/support/game_test.h"
#include "widgets/balloon_tip_view.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <gmock/gmock.h>

namespace Quor {

namespace {

using Dialogs = GameTest;
using GraphicsDialog = CustomDialog<SettingGraphicDialogView>;

/// Clones a row at each opening, and has an `OnHide` that knows nothing of it.
class RowsView final : public QuorDialogViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "tests/app/rows_dialog";

    Ref<Node> Row;
    Ref<BalloonTipView> Balloon;
    // Static, so it counts openings over all instances and outlives a test. A test that relies on
    // it has to reset it first.
    static inline int Openings = 0;

private:
    // Runs at each opening, also when a view is used again, so a row left over from the last
    // opening would show up beside the new one.
    void SetParameters(Shared<Parameter>) override {
        ++Openings;
        Row = CloneWhileOpen(_origin, _origin->Parent());
    }
    void OnHide() override {}

    Ref<Node> _origin;
    FIELDS(_origin, Balloon)
};

REGISTER_COMPONENT(RowsView);

// Stands for the server's answer. The delay is unscaled, so it ends even while game time is
// stopped.
Task<> Reply() {
    co_await DelayUnscaled(0.1);
}

/// Asks the server, and then the player.
class Screen final : public Component {
public:
    // If the component is destroyed during the first wait, the rest must not run, or a dialog
    // would open for a screen that no longer exists.
    Task<> Ask() {
        co_await Reply();
        co_await CustomDialog<RowsView>::Show();
    }
};

REGISTER_COMPONENT(Screen);

/// Has something to say at once.
class Greeter final : public Component {
    void Start() override { CommonDialog::ShowErrorDialog("Title", "Message"); }
};

REGISTER_COMPONENT(Greeter);

TEST_F(Dialogs, NoneOpensForAScreenThatIsGone) {
    // The second round proves that the dialog does open when the screen lives, so the first cannot
    // pass by accident. It has to come last because it leaves a dialog open.
    for (const bool isGone : {true, false}) {
        const Ref<Node> screen = Node::Create("screen");
        screen->AddComponent<Screen>()->Ask();
        if (isGone) {
            screen->Destroy();
        }
        // Has to be long enough for the 0.1 second reply to arrive, or the round with the
        // destroyed screen would prove nothing.
        Loop::RunFrames(30);
        EXPECT_EQ(QuorDialogUtility::IsOpen(), !isGone);
    }
}

TEST_F(Dialogs, NoneOpensForASceneThatIsBeingLeftWhileTheNextOpensItsOwn) {
    Provide("scenes/title.xml", R"(<Scene component="QuorSceneBase Screen"/>)");
    Provide("scenes/retry.xml", R"(<Scene component="QuorSceneBase Greeter"/>)");
    const Ref<Screen> screen = Scenes::LoadNow("Title")->GetComponent<Screen>();
    Loop::RunSeconds(1);

    // Other tests open this view too, and the count is static.
    RowsView::Openings = 0;
    GameManager::ChangeScene(SceneName::Retry);
    ASSERT_TRUE(RunUntil([&] {
        if (screen) {
            screen->Ask(); // So that a reply arrives in each frame of the change.
        }
        return !screen;
    }));
    // Gives replies that were still under way when the scene went time to arrive. A late one would
    // raise the count checked below.
    Loop::RunSeconds(1);
    EXPECT_EQ(RowsView::Openings, 0);
    // With no RowsView opened, the open dialog is the one that Greeter shows on starting in the
    // new scene.
    EXPECT_TRUE(QuorDialogUtility::IsOpen());
}

TEST_F(Dialogs, ClonesAndBalloonsEndWithTheOpeningHoweverItEnds) {
    // The first round closes the dialog properly, the second merely drops the handle. Both must
    // clean up in the same way.
    for (const bool isClosed : {true, false}) {
        auto dialog = RunUntilDone(CustomDialog<RowsView>::Open());
        const Ref<RowsView> view = dialog.View();
        const Ref<Node> row = view->Row;
        view->Balloon->Show("Tip", row->Position(), {});
        if (isClosed) {
            RunUntilDone(dialog->Close());
        }
        dialog.Dispose();

        const auto reopening = CustomDialog<RowsView>::Open(); // Within the same frame.
        // Right after the dialog ends, the old row may still exist, as long as it is inactive.
        // Once the reopening is done it must be destroyed, which empties the reference.
        EXPECT_FALSE(row && row->IsActiveSelf());
        RunUntil([&] { return reopening.IsDone(); });
        EXPECT_FALSE(row);
        // `view` was taken from the first opening. Reading the new row through it works because
        // the same view is used again.
        EXPECT_TRUE(view->Row->IsActiveInHierarchy());
        EXPECT_FALSE(view->Balloon->IsShow());
    }
}

TEST_F(Dialogs, ABalloonGoesWhenADialogOpensOverIt) {
    const auto dialog = RunUntilDone(CustomDialog<RowsView>::Open());
    const Ref<BalloonTipView> balloon = dialog->Balloon;
    balloon->Show("Tip", balloon->GetNode()->Position(), {});
    // Shows that the balloon stays up by itself, so its disappearance below is due to the notice.
    Loop::RunFrames(2);
    EXPECT_TRUE(balloon->IsShow());

    const auto notice = RunUntilDone(CommonDialog::OpenNoticeDialog("Title", "Message"));
    EXPECT_FALSE(balloon->IsShow());
}

TEST_F(Dialogs, GuardsNestAndLeaveTheSwitchOfTheBackKeyAlone) {
    int presses = 0;
    AndroidBackKeyManager::SetSceneAction(GameManager::Instance(), [&] { ++presses; });
    // Presses back and reports whether the scene's action ran. It also sets the count to zero, so
    // one check does not affect the next.
    const auto isHeard = [&] {
        PressBack();
        return std::exchange(presses, 0) > 0;
    };
    Disposable first = InputGuard::BlockBackKey();
    Disposable second = InputGuard::BlockBackKey();
    Disposable taps = InputGuard::BlockTaps();
    first.Dispose();
    taps.Dispose();
    // One back key guard is still held, so ending the other and the tap guard changes nothing.
    EXPECT_FALSE(isHeard());

    taps = InputGuard::BlockTaps();
    second.Dispose();
    // A tap guard silences the back key by itself, even with no back key guard left.
    EXPECT_FALSE(isHeard());
    taps.Dispose();
    EXPECT_FALSE(InputGuard::AreTapsBlocked());
    EXPECT_TRUE(isHeard());

    GameManager::SetTapBlock(true);
    EXPECT_FALSE(isHeard());
    GameManager::SetTapBlock(false);
    EXPECT_TRUE(isHeard());

    first = InputGuard::BlockBackKey();
    // The key is switched off while a guard is held. Releasing the guard must not switch it on
    // again, because guard and switch are separate conditions.
    AndroidBackKeyManager::SetIsEnableBackKey(false);
    first.Dispose();
    EXPECT_FALSE(isHeard());
}

TEST_F(Dialogs, LaterOnesLieOnTopAndClonesAreReused) {
    const auto notice = RunUntilDone(CommonDialog::OpenNoticeDialog("Stock", "above all"));
    const auto first = RunUntilDone(GraphicsDialog::Open());
    auto second = RunUntilDone(GraphicsDialog::Open());
    // The first opening takes the original view. The second finds it in use and gets a clone, one
    // sorting step higher.
    EXPECT_EQ(first.View(), GraphicsDialog::Original());
    EXPECT_EQ(second->RootCanvas()->SortingOrder(), first->RootCanvas()->SortingOrder() + 1);
    // The notice was opened before both and still lies above them, so order of opening counts only
    // among dialogs of the same kind.
    EXPECT_GT(notice->RootCanvas()->SortingOrder(), second->RootCanvas()->SortingOrder());

    const auto clone = second.View();
    // The original is still held by `first`, so the next opening has to take the freed clone
    // instead of making another.
    second.Dispose();
    EXPECT_EQ(RunUntilDone(GraphicsDialog::Open()).View(), clone);
}

TEST_F(Dialogs, TheBackKeyClosesWhatIsOnTopWhateverOpenedLast) {
    const Task<> notice = CommonDialog::ShowSystemNoticeDialog("Title", "Message");
    // Opened after the notice but lying below it. Back must go by what is on top, so the notice
    // ends and this dialog stays open.
    const auto below = RunUntilDone(GraphicsDialog::Open());
    PressBack();
    RunUntilDone(notice);
    EXPECT_EQ(below->State(), DialogState::Open);
}

TEST_F(Dialogs, AViewRefusesToOpenOrCloseOutOfTurn) {
    const auto dialog = RunUntilDone(GraphicsDialog::Open());
    // The error travels in the task, so it is thrown when the result is read.
    EXPECT_THROW(dialog->Open().Result(), std::logic_error);
    // The first close is still running when the second is asked for. The refusal must not disturb
    // it, and it is run to its end afterwards.
    const Task<> closing = dialog->Close();
    EXPECT_THROW(dialog->Close().Result(), std::logic_error);
    RunUntilDone(closing);
    EXPECT_FALSE(QuorDialogUtility::IsOpen());
}

TEST_F(Dialogs, AHolderThatGoesWithoutClosingGivesUpTheBackKey) {
    int sceneActions = 0;
    AndroidBackKeyManager::SetSceneAction(GameManager::Instance(), [&] { ++sceneActions; });
    {
        const auto dialog = RunUntilDone(CommonDialog::OpenNoticeDialog("Title", "Message"));
        // The dialog takes this press, so the scene's action does not run. Leaving the block then
        // drops the handle without a Close, and the next press must reach the scene.
        PressBack();
        EXPECT_EQ(sceneActions, 0);
    }
    EXPECT_FALSE(QuorDialogUtility::IsOpen());
    PressBack();
    EXPECT_EQ(sceneActions, 1);
}

TEST_F(Dialogs, AConfirmationIsAnsweredWhileTimeStandsStill) {
    GameManager::StopTimeScale();
    // Pairs each control with the answer it gives. A tap on the backdrop counts as a refusal, like
    // the negative button.
    for (const auto& [name, expected] :
         {std::pair{"positiveButton", true}, {"negativeButton", false}, {"modalTrigger", false}}) {
        const Task<bool> answer = CommonDialog::ShowConfirmDialog("Title", "Message");
        Loop::RunSeconds(0.5);
        Tap(name);
        EXPECT_EQ(RunUntilDone(answer), expected) << name;
    }
}

TEST_F(Dialogs, ANoticeEndsWithItsButtonTheBackdropOrTheBackKey) {
    // A braced list needs one element type, and two lambdas never share theirs, so each way of
    // dismissing is wrapped in a std::function.
    for (const std::function<void()>& dismiss :
         {std::function([] { Tap("neutralButton"); }), std::function([] { Tap("modalTrigger"); }),
          std::function(PressBack)}) {
        const Task<> notice = CommonDialog::ShowSystemNoticeDialog("Title", "Message");
        Loop::RunSeconds(0.5);
        dismiss();
        RunUntilDone(notice);
    }
}

TEST_F(Dialogs, TheBackKeyClosesNothingDuringARequest) {
    const Task<> dialog = GraphicsDialog::Show(MakeShared<SettingGraphicDialogParameter>());
    Loop::RunSeconds(0.5);
    // Held to the end of the test, so the connection is still being shown when back is pressed and
    // while the loop runs on.
    const Disposable request = LoadingManager::CreateConnectingTypeView();
    PressBack();
    Loop::RunSeconds(0.5);
    EXPECT_FALSE(dialog.IsDone());
}

TEST_F(Dialogs, ANoticeCanShowTheCrystalsHeld) {
    const Task<> notice = CommonDialog::ShowHasCrystalNoticeDialog("Title", "Message");
    EXPECT_TRUE(RunUntil([] { return Inspection::Find("useFreeCrystalContent").has_value(); }));
    Tap("neutralButton");
    RunUntilDone(notice);
}

TEST_F(Dialogs, TheOnlyButtonShowsAnIconWhenItIsGivenOne) {
    for (const auto& [icon, button] :
         {std::pair{std::string(), "neutralButton"}, {MasterUtility::GetItem(100003).Icon(), "iconButton"}}) {
        const auto dialog =
            RunUntilDone(CommonDialog::OpenCofirmCommonDialog("Title", "Message", Size::Small, icon, "Take"));
        EXPECT_EQ(dialog->GetNode()->FindDescendant(button)->GetComponent<QuorButton>()->GetText(), "Take");
        EXPECT_TRUE(Inspection::Find(button));
        EXPECT_TRUE(Inspection::Find("closeButton"));
    }
}

TEST_F(Dialogs, ATapAnywhereEndsAFloatingText) {
    const Task<> hint =
        CustomDialog<CommonFloatTextDialogView>::Show(Share(CommonFloatTextDialogParameter{.Message = "Saved"}));
    Loop::RunSeconds(0.5);
    EXPECT_EQ(TextOf("messageText"), "Saved");
    Tap("closeButton");
    RunUntilDone(hint);
}

TEST_F(Dialogs, AButtonHandedToTheViewGoesToItsCallbackOrElseClosesIt) {
    const auto dialog = RunUntilDone(GraphicsDialog::Open());
    const auto button = dialog->GetComponentInChildren<DialogButton>();
    int clicks = 0;
    dialog->OnClickCallback = [&](Ref<DialogButton>) { ++clicks; };
    // While the view animates, a click is dropped. The second round, without animation, brings the
    // count to 1.
    for (const bool isAnimating : {true, false}) {
        dialog->IsAnimating = isAnimating;
        dialog->OnClickDialogButton(button);
        EXPECT_EQ(clicks, isAnimating ? 0 : 1);
    }
    // With no callback set, the same click closes the dialog, which enters its closing animation
    // at once.
    dialog->OnClickCallback = nullptr;
    dialog->OnClickDialogButton(button);
    EXPECT_EQ(dialog->State(), DialogState::CloseAnimation);
}

TEST_F(Dialogs, AnErrorCanBeDismissedOverTheFade) {
    RunUntilDone(FadeManager::Instance()->FadeOut());
    const Task<> error = CommonDialog::ShowErrorDialog("Title", "Message");
    // The screen is fully covered at this point, so the tap succeeds only if the dialog lies above
    // the cover.
    Tap("neutralButton");
    RunUntilDone(error);
}

TEST_F(Dialogs, GraphicsPicksGoIntoTheParameter) {
    // The test keeps its own reference to the parameter, so the picks can be read from it after
    // the dialog has gone. Back ends the dialog, which shows that they need no confirmation.
    const auto options = MakeShared<SettingGraphicDialogParameter>();
    const Task<> dialog = GraphicsDialog::Show(options);
    Tap("low");
    Tap("fps60");
    PressBack();
    RunUntilDone(dialog);
    // False means that the parameter already holds these two values, so both taps were stored.
    EXPECT_FALSE(options->IsChangedParam(LocalUserData::GraphicQualityType::Low, LocalUserData::MaxFpsType::Fps60));
}

TEST_F(Dialogs, EachNewEquipmentSlotIsAnnouncedOnce) {
    GameManager::SetCacheLevel(2);
    // The player's level now exceeds the cached level of 2. The slots unlocked in between are
    // announced one after the other, the bracelet before the necklace.
    GetDataStore<UserDataStore>()->Level.Set(MasterUtility::GetConstInt("enable_equipment_neck_level"));
    const Task<> notices = GameManager::ShowUnlockEquipDialog();
    for (const char* slot : {"bracelet", "necklace"}) {
        Loop::RunSeconds(1);
        EXPECT_THAT(TextOf("scrollMessage"), testing::HasSubstr(slot));
        Tap("neutralButton");
    }
    RunUntilDone(notices);
    // Nothing is left to announce, so the task is done without a frame being run.
    EXPECT_TRUE(GameManager::ShowUnlockEquipDialog().IsDone());
}

TEST_F(Dialogs, UnlockedChaptersAreAnnouncedNewestEventFirst) {
    constexpr std::int64_t FarFuture = 9'000'000'000;
    // The rows carry no ids and are numbered from 1 by position. Chapters 3, 4 and 5 have mode 2
    // and are linked to events through the level rows below.
    TestTables::Use<MasterData::Chapters>({{{"Mode", 1}}, {{"Mode", 0}}, {{"Mode", 2}}, {{"Mode", 2}}, {{"Mode", 2}}});
    TestTables::Use<MasterData::EventQuestLevels>({{{"ChapterId", 3}, {"EventQuestId", 1}},
                                                   {{"ChapterId", 4}, {"EventQuestId", 2}},
                                                   {{"ChapterId", 5}, {"EventQuestId", 3}}});
    // Chapter 4's event starts at 300 and chapter 3's at 100, so 4 comes first. Chapter 5's event
    // ended at 2, so it is left out.
    TestTables::Use<MasterData::EventQuests>({{{"StartAt", 100}, {"EndAt", FarFuture}},
                                              {{"StartAt", 300}, {"EndAt", FarFuture}},
                                              {{"StartAt", 1}, {"EndAt", 2}}});

    std::vector<int> ids;
    // 99 has no row and is skipped without an error. The other chapters, 2 with mode 0 and then 1
    // with mode 1, follow the events.
    for (const MasterData::Chapter& chapter : QuorDialogUtility::GetChaptersToAnnounce({1, 2, 3, 4, 5, 99})) {
        ids.push_back(chapter.Id());
    }
    EXPECT_THAT(ids, testing::ElementsAre(4, 3, 2, 1));
}

} // namespace

} // namespace Quor
