#include "app/dialogs/custom_dialog.h"
#include "engine/animation/playback.h"
#include "engine/assets/shared_content.h"
#include "engine/assets/templates.h"
#include "engine/render/world/camera.h"
#include "engine/scene/scene_graph.h"
#include "engine/ui/controls/dropdown.h"
#include "network/api.h"
#include "network/store_writers.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/local_user_data_store.h"
#include "platform/window/clipboard.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/items.h"
#include "settings/options.h"
#include "settings/previews/camera_preview.h"
#include "settings/previews/effect_preview_window_view.h"
#include "settings/previews/effect_setting_dialog.h"
#include "settings/setting_dialog.h"
#include "settings/setting_system_voice_dialog.h"
#include "tests/support/game_test.h"
#include "title/takeover/take_over_code_dialog.h"

#include <algorithm>

namespace Quor {
namespace {

class SettingDialogTest : public GameTest {
protected:
    static constexpr int SomeVoice = 7;

    SettingDialogTest() {
        RunUntilDone(
            GetDataStore<LocalUserDataStore>()->Save({.Uuid = "u", .Language = "ja", .SystemVoiceId = SomeVoice}));
        RunUntilDone(Menu()->Open(MakeShared<DialogParameterBase>()));
    }

    static Ref<SettingDialogView> Menu() { return CustomDialog<SettingDialogView>::Original(); }
    static Shared<LocalUserData> Stored() { return GetDataStore<LocalUserDataStore>()->LocalUserData.Value(); }

    /// Taps its way through one of the menu's operations.
    static void Go(Task<> operation, std::initializer_list<const char*> taps) {
        for (const char* name : taps) {
            Loop::RunSeconds(1);
            Tap(name);
        }
        RunUntilDone(operation);
    }
};

TEST_F(SettingDialogTest, SavesAndReportsOnlyAnotherLanguage) {
    int changes = 0;
    Menu()->ChangeSelectLanguage().Subscribe(Menu(), [&] { ++changes; });

    Go(Menu()->OnClickSettingLaunguage(), {"language_es", "language_ja", "okButton"});
    EXPECT_EQ(changes, 0);
    EXPECT_FALSE(Stored()->isGrapheicQualitySelected()) << "nothing is saved";

    Go(Menu()->OnClickSettingLaunguage(), {"language_en", "okButton"});
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Stored()->Language(), "en");
    EXPECT_TRUE(Stored()->isGrapheicQualitySelected());
}

TEST_F(SettingDialogTest, CanStoreTheQualityInForceAsTheChoice) {
    RunUntilDone(SettingDialogView::OnValueChangedSettingGraphic(/*isOn=*/true));
    EXPECT_TRUE(Stored()->isGrapheicQualitySelected());
    EXPECT_EQ(Stored()->GraphicQuality(), LocalUserData::GraphicQualityType::Middle);
}

TEST_F(SettingDialogTest, OffersTheDefaultVoiceAlone) {
    const Task<> looked = Menu()->OnClickSettingSystemVoice();
    Loop::RunSeconds(1);
    EXPECT_FALSE(Inspection::Find("charaIconButton"));
    PressBack();
    RunUntilDone(looked);
    EXPECT_EQ(Stored()->SystemVoiceId(), SomeVoice);

    Go(Menu()->OnClickSettingSystemVoice(), {"systemVoiceDefaultButton"});
    EXPECT_EQ(Stored()->SystemVoiceId(), 0);
}

TEST_F(SettingDialogTest, AnAgentsVoiceLeadsToTheShopUntilItIsOwned) {
    constexpr int AgentVoice = 3;
    TestTables::Use<MasterData::Items>(
        {{{"Id", 1}, {"Category", LocalAppConst::ItemCategory::SystemVoiceId}, {"Value1", AgentVoice}}});
    CustomDialog<SettingSystemVoiceDialogView>::Original()->CreateCharacterVoiceButton(AgentVoice, 1);
    int shopVisits = 0;
    Menu()->OnScrollShopSystemVoice().Subscribe(Menu(), [&] { ++shopVisits; });

    Go(Menu()->OnClickSettingSystemVoice(), {"charaIconButton", "negativeButton", "charaIconButton", "positiveButton"});
    EXPECT_EQ(shopVisits, 1);
    EXPECT_EQ(Stored()->SystemVoiceId(), SomeVoice);

    StoreWriters::UpdateSomeUserItems({Share(Models::UserItem{.ItemId = 1, .ItemCount = 1})});
    Go(Menu()->OnClickSettingSystemVoice(), {"charaIconButton"});
    EXPECT_EQ(Stored()->SystemVoiceId(), AgentVoice);
}

TEST_F(SettingDialogTest, TheCameraClipRestsWhileTheGameIsInTheBackground) {
    CustomDialog<CameraPreviewView>::Show();
    Loop::RunSeconds(1);
    const auto playing = [] {
        return std::ranges::count_if(FindComponents<Playback>(), &Playback::IsActiveAndEnabled);
    };
    const auto before = playing();
    SceneGraph::SendApplicationPause(true);
    EXPECT_LT(playing(), before);
    SceneGraph::SendApplicationPause(false);
    EXPECT_EQ(playing(), before);
}

TEST_F(SettingDialogTest, ShowsTheNoticesOfPlannedFeatures) {
    for (const auto& [show, message] :
         {std::pair(&SettingDialogView::OnClickSettingCampaignCode, "コード入力ダイアログ"),
          std::pair(&SettingDialogView::OnClickSettingNews, "お知らせダイアログ")}) {
        const Task<> notice = show();
        Loop::RunSeconds(1);
        EXPECT_EQ(TextOf("scrollMessage"), message);
        Go(notice, {"neutralButton"});
    }
}

TEST_F(SettingDialogTest, ATransferCodeAndItsPasswordCanBeCopied) {
    const auto dialog = RunUntilDone(CustomDialog<TakeOverCodeDialogView>::Open(
        Share(TakeOverCodeDialogParameter{.IssueCode = "CODE1", .IssuePass = "Secret12"})));
    for (const auto& [button, text] : {std::pair{"codeCopyButton", "CODE1"}, {"passCopyButton", "Secret12"}}) {
        Tap(button);
        EXPECT_EQ(Clipboard::LastCopied(), text);
    }
}

TEST_F(SettingDialogTest, AChangeKeepsOneThatIsStillBeingSaved) {
    Options::Change([](LocalUserData::Values& options) { options.IsSkipSpecialAttack = true; });
    RunUntilDone(Options::Change([](LocalUserData::Values& options) { options.PlayerSkillAlpha = 0; }));
    EXPECT_TRUE(Stored()->IsSkipSpecialAttack());
    EXPECT_EQ(Stored()->PlayerSkillAlpha(), 0);
}

TEST_F(SettingDialogTest, EachOpacityIsSavedForItself) {
    Go(Task<>(), {"settingGraphicEffectButton", "playerSkillAlphaSlider", "confirmButton"});
    Loop::RunSeconds(1);
    EXPECT_EQ(std::pair(Stored()->PlayerBulletAlpha(), Stored()->PlayerSkillAlpha()), std::pair(1.0F, 0.5F));
}

TEST_F(SettingDialogTest, EffectsThatArriveAfterTheDialogHasClosedStayHidden) {
    const auto preview =
        CustomDialog<EffectSettingDialogView>::Original()->GetComponentInChildren<EffectPreviewWindowView>(
            Inactive::Include);
    preview->Show();
    preview->Hide();
    RunUntilDone(preview->LoadPreviewModel());

    const Ref<Node> stage = preview->CharacterCamera()->GetNode()->Parent();
    const Ref<Node> effect = stage->FindDescendant("eff_buff_Circle_thunder_01");
    EXPECT_FALSE(effect->IsActiveSelf());
    preview->Show();
    EXPECT_TRUE(effect->IsActiveSelf());
}

TEST_F(SettingDialogTest, ATestersChoiceOfServerIsUsedAndRemembered) {
    using Kestrel::Network::Api;
    const std::string view = R"(
        <Canvas component="DebugSelectServerSettingsView">
          <serverSettingsList settingsValue="Dev" settingsName="Dev"><serverProfile baseUri="http://dev/"/></serverSettingsList>
          <serverSettingsList settingsValue="Local" settingsName="Local"><serverProfile baseUri="http://local/"/></serverSettingsList>
          <Dropdown name="serverSettingsDropdown"/>
        </Canvas>)";
    const auto open = [](std::string_view path) {
        const Ref<Node> view = Templates::Spawn(path);
        Loop::RunFrames(1);
        return view->GetComponentInChildren<Dropdown>();
    };
    Content::AddDownloaded("comic.xml", SharedBytes(view));
    Api::BaseUri = "http://own";
    open("comic");
    EXPECT_EQ(Api::BaseUri, "http://own") << "a server's template chose another";
    Content::Withdraw("comic.xml");

    Provide("DebugSelectServerSettings.xml", view);
    open("DebugSelectServerSettings")->SetIndex(1);
    EXPECT_EQ(std::exchange(Api::BaseUri, ""), "http://local");
    EXPECT_EQ(open("DebugSelectServerSettings")->Index(), 1);
    EXPECT_EQ(Api::BaseUri, "http://local");
}

} // namespace
} // namespace Quor
