/*
 * Fills a scene with buttons that each open a dialog, balloon, celebration or other scene with
 * fixed sample data, next to widgets that show samples of their own. Start builds it all: Add
 * clones one template button per entry and hands the entry's function the button's position when
 * clicked, and the widgets and gesture samples are set up after the buttons. The balloon is shared
 * by the tips and the long press, and MailOf supplies the item lists. Some entries first write to
 * the player's data or save, because the dialogs they open take no arguments.
 */
#include "app/controls/item_rows.h"
#include "app/controls/level_up_button.h"
#include "app/controls/long_press.h"
#include "app/controls/quor_button.h"
#include "app/dialogs/common_dialog.h"
#include "app/dialogs/common_float_text_dialog.h"
#include "app/dialogs/sound_setting_dialog.h"
#include "app/fade/fade_manager.h"
#include "app/touch/operation_event_trigger.h"
#include "app/touch/tap_effect_manager.h"
#include "engine/ui/graphics/text.h"
#include "framework/core/scene_base.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "outgame/home/dialogs/constant_skil_dialog.h"
#include "outgame/home/dialogs/exchange_items_dialog.h"
#include "outgame/shell/dialogs/present_dialog.h"
#include "persistence/quor_save_utility.h"
#include "persistence/save_keys.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/models/mail.h"
#include "rules/text/text_manager.h"
#include "settings/setting_graphic_dialog.h"
#include "settings/setting_language_dialog.h"
#include "settings/setting_system_voice_dialog.h"
#include "sound/sound_manager.h"
#include "widgets/balloon_tip_view.h"
#include "widgets/characters/special_move_stage.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/icons/element_icon_view.h"
#include "widgets/icons/multiple_icons_view.h"

namespace Quor {

namespace {

using Server::Models::ItemObject;
using TextType = MailDetailGetDialogParameter::DialogTextType;

// Coins and Weapon are also looked up with MasterUtility::GetItem, and the result is passed on
// unchecked, so a changed id still has to name an item that exists.
constexpr int Crystal = 100002;
constexpr int Coins = 100003;
constexpr int Weapon = 208001;
constexpr int Agent = 600002;
constexpr int Ticket = 98020;
constexpr int Lenmi = 2;
constexpr int SecondChapter = 102;
constexpr int SupplyRun = 3011;
constexpr int HardChapter = 2011;

// Builds a new mail on each call with nothing but its items filled in. Pairs keep their order and
// equal ids are not merged: {{Coins, 500}, {Coins, 200}} would give two entries.
Shared<Server::Models::MailObject> MailOf(std::initializer_list<std::pair<int, int>> items) {
    const auto mail = MakeShared<Server::Models::MailObject>();
    for (const auto& [itemId, count] : items) {
        mail->Items.push_back(Share(ItemObject{.ItemId = itemId, .ItemCount = count}));
    }
    return mail;
}

/// A scene on the kit's stage, with buttons that open other things over it.
class SampleStageView final : public QuorDialogViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "tests/app/sample_stage";

private:
    // Both targets can be opened from the gallery directly, too. Here they start from within an
    // open dialog, which shows how they get along with one beneath them.
    void Initialize() override {
        _moveButton->OnClick().Subscribe(this, [] { SpecialMoveStage::Play(Lenmi); });
        _dialogButton->OnClick().Subscribe(this, [] { CustomDialog<SettingGraphicDialogView>::Show(); });
    }

    Ref<QuorButton> _moveButton;
    Ref<QuorButton> _dialogButton;
    FIELDS(_moveButton, _dialogButton)
};

REGISTER_COMPONENT(SampleStageView);

/// A button for each of the shared dialogs, above samples of the shared widgets.
class DialogGallery final : public Component {
    // The buttons are made in code, so another dialog needs only one more Add call in the group
    // that suits it.
    void Start() override {
        TapEffectManager::Instance()->Initialize();
        AddStockDialogs();
        AddReceivedItems();
        AddBalloons();
        AddCelebrations();
        AddHomeLists();
        AddStages();
        FillWidgets();
        ListenToGestures();
    }

    // Read anew on each update, so a change of volume made elsewhere, as in the sound dialog,
    // shows without any notification.
    void Update() override { _musicVolume->SetText(std::to_string(SoundManager::Instance()->BGM()->Volume())); }

    // The name serves as both the node's name and the label, so it should be unique among the
    // entries if the node is to be found by it.
    void Add(const std::string& name, std::function<void(Vector3 position)> open) {
        const Ref<QuorButton> button = Clone(_origin, _origin->GetNode()->Parent());
        button->GetNode()->Name = name;
        // The copy is switched on explicitly, so the template itself can stay inactive.
        button->GetNode()->SetActive(true);
        button->SetText(name);
        // The position is read at the click and not when the button is made, so a balloon still
        // points to the right place if the button has moved since.
        button->OnClick().Subscribe(this, [button, open] { open(button->GetNode()->Position()); });
    }

    void AddStockDialogs() {
        // Asks for all three notices in one click without waiting for one to close, so several
        // dialogs are pending at once.
        Add("stack", [](Vector3) {
            for (const char* title : {"First", "Second", "Third"}) {
                CommonDialog::ShowNoticeDialog(title, "One of three notices.");
            }
        });
        Add("error", [](Vector3) { QuorDialogUtility::ShowErrorDialog(); });
        Add("confirm",
            [](Vector3) { CommonDialog::ShowConfirmDialog("Leave", "Go back to the title?", "Progress is lost."); });
        Add("crystals", [](Vector3) {
            CommonDialog::ShowHasCrystalNoticeDialog("Crystals", "You need more.", "", Size::Small, false,
                                                     "icons/crystal");
        });
        Add("float", [](Vector3) {
            CustomDialog<CommonFloatTextDialogView>::Show(Share(CommonFloatTextDialogParameter{.Message = "Saved!"}));
        });
        Add("sound", [](Vector3) { SoundSettingDialogView::Show(); });
        Add("graphics", [](Vector3) { CustomDialog<SettingGraphicDialogView>::Show(); });
        // The selection is given as English, whatever language is in use.
        Add("language", [](Vector3) {
            CustomDialog<SettingLanguageDialogView>::Show(
                Share(SettingLanguageDialogParameter{.SelectLanguage = "en"}));
        });
        Add("voices", [](Vector3) { CustomDialog<SettingSystemVoiceDialogView>::Show(); });
        Add("connect", [](Vector3) { FadeManager::Instance()->IncreaseConnecting(); });
    }

    void AddReceivedItems() {
        Add("items",
            [](Vector3) { QuorDialogUtility::ShowDetailGetDialog(MailOf({{Coins, 500}, {Weapon, 4}, {Agent, 1}})); });
        Add("names", [](Vector3) {
            QuorDialogUtility::ShowDetailGetDialogTextOnly({"a crown", "a cape"}, TextType::GetItemText);
        });
        Add("pages", [](Vector3) {
            QuorDialogUtility::ShowMultiAchivementDialog(
                {{MailOf({{Coins, 500}}), TextType::VoteItemText, "Day 1", "Well done!"},
                 {MailOf({{Crystal, 5}}), TextType::VoteItemText, "Day 2", ""}});
        });
    }

    void AddBalloons() {
        Add("tip", [this](Vector3 position) {
            _balloon->SetMoucePointerShow("Crystals buy chests, energy and second chances in battle.", position, 150);
        });
        // Uses the same balloon as the plain tip and then puts icons into it.
        Add("iconTip", [this](Vector3 position) {
            _balloon->Show("", position, {0, -150});
            _balloon->ShowItemIcon({MasterUtility::GetItem(Coins), MasterUtility::GetItem(Weapon)});
        });
    }

    void AddCelebrations() {
        Add("lastLevel", [](Vector3) {
            // The dialog is given no levels, so both are stored before it opens. With a limit of
            // 60, the player would go from 58 to 60: a rise of two levels that ends at the limit.
            // The changed levels stay in the store afterwards.
            const int limit = MasterUtility::GetConstInt("player_level_limit");
            GetDataStore<UserDataStore>()->Level.Set(limit);
            GetDataStore<UserDataStore>()->BeforeLevel.Set(limit - 2);
            QuorDialogUtility::ShowUserLevelDialog();
        });
        Add("chapters", [](Vector3) {
            // The list has to be saved before the dialog is asked for, as the call passes none.
            // The ids are deliberately not ascending here: 2011, 102, 3011.
            QuorSaveUtility::Save(SaveKeys::UnlockChapter, std::vector{HardChapter, SecondChapter, SupplyRun});
            QuorDialogUtility::ShowUnLockChapterDialog();
        });
    }

    void AddHomeLists() {
        // The two panels differ in form: one line of text with the flag set, and two lines with
        // the flag left at its default.
        Add("boosts", [](Vector3) {
            CustomDialog<ConstantSkilDialogView>::Show(Share(ConstantSkilDialogParameter{
                .BuffPanelList = {{"2d 4h 10m", {"Chapters cost less Energy."}, true},
                                  {"12d 1h 5m", {"More coins from every battle.", "One more revival a day."}}}}));
        });
        Add("exchange", [](Vector3) {
            // MailOf is only a short way to build the item lists here; the mails themselves are
            // not handed to the dialog.
            CustomDialog<ExchangeItemsDialogView>::Show(Share(ExchangeItemsDialogParameter{
                .ExchangeFromItemList = MailOf({{Ticket, 12}, {Weapon, 1}})->Items,
                .ExchangeToItemList = MailOf({{Coins, 1200}})->Items,
                .TitleText = TextManager::Get("exchange_to_items_dialog_title"),
                .TopMessageText = TextManager::Get("exchange_from_items_dialog_message"),
                .MiddleMessageText = TextManager::Get("exchange_from_items_dialog_body_title"),
                .BottomMessageText = TextManager::Get("exchange_to_items_dialog_body_title"),
                .PositiveButtonText = TextManager::Get("common_dialog_positive_button_text")}));
        });
        Add("presents", [](Vector3) { Kestrel::Dialog::Open<PresentDialogView>(nullptr); });
    }

    void AddStages() {
        Add("scenery", [](Vector3) { CustomDialog<SampleStageView>::Show(); });
        Add("cutIn", [](Vector3) { SpecialMoveStage::Play(Lenmi); });
        // Changes the scene, where the other two entries of this group put something over the
        // gallery.
        Add("stories", [](Vector3) { Kestrel::SceneBase::ActiveScene()->ChangeScene("AdvViewer"); });
    }

    void ListenToGestures() {
        // The count is raised before it is shown, so the first event reads "Held 1".
        const auto count = [this] { _holdButton->SetText("Held " + std::to_string(++_holds)); };
        _holdButton->OnTapAndRepeatLongTapAsObservable(60, 30).Subscribe(this, count);

        // One button listens for both gestures. A click changes its label and a long press opens
        // the balloon, so it is plain to see which of them was recognised.
        _pressButton->OnClick().Subscribe(this, [this] { _pressButton->SetText("Tapped"); });
        LongPress::Of(_pressButton, 500).Subscribe(this, [this] {
            _balloon->Show("A long press.", _pressButton->GetNode()->Position(), {0, 150}, {}, true);
        });

        _pinchArea->OnPinch.Subscribe(this, [picture = _pinchArea->GetNode()](float pixels) {
            // Each step scales the current size, so steps multiply: 200 pixels give a factor of
            // 1.1, twice that movement in two steps 1.21, and -200 pixels 0.9.
            picture->SetLocalScale(picture->LocalScale() * (1 + pixels / 2000));
        });
    }

    void FillWidgets() {
        using enum LocalAppConst::AttributeType;
        // The results of these lookups are used unchecked, so the gallery's tree has to hold each
        // of the four widgets.
        GetComponentInChildren<UseItemCountCountentView>()->SetData(Crystal, 120, 90);
        GetComponentInChildren<RewardItemView>()->RefreshData(Coins, 1500);
        GetComponentInChildren<MultipleIconsView>()->SetIcon(MasterUtility::GetItem(Weapon));
        // Three elements are on and three off, so both looks appear side by side.
        GetComponentInChildren<ElementEffectivenessView>()->SetStageElementIcon(
            {{Normal, true}, {Tree, true}, {Fire, true}, {Soil, false}, {Gold, false}, {Water, false}});
    }

    Ref<QuorButton> _origin;
    Ref<BalloonTipView> _balloon;
    Ref<Text> _musicVolume;
    Ref<LevelUpButton> _holdButton;
    Ref<QuorButton> _pressButton;
    Ref<OperationEventTrigger> _pinchArea;
    // These references are used without a check from Start on, so they have to be set by then. The
    // hold counter is left out and begins at 0.
    FIELDS(_origin, _balloon, _musicVolume, _holdButton, _pressButton, _pinchArea)

    int _holds = 0;
};

REGISTER_COMPONENT(DialogGallery);

} // namespace

} // namespace Quor
