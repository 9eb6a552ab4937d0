/*
 * Shows the stored options in the settings dialog and connects its controls. The switches save
 * each change at once. The dialogs for graphics, effects, language and voice share one course: a
 * parameter object filled from the current options is handed over, the dialog writes the player's
 * choice into it, and the handler here saves the choice and closes the dialog. Options::Change
 * applies each edit to freshly read options, so handlers set only their own fields.
 */
#include "settings/setting_dialog.h"

#include "app/application.h"
#include "app/dialogs/common_dialog.h"
#include "app/dialogs/sound_setting_dialog.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/resources.h"
#include "masterdata/system_voice.h"
#include "protocol/schema/languages.h"
#include "rules/local_push_notification.h"
#include "rules/text/text_manager.h"
#include "settings/account/setting_account_delete_dialog.h"
#include "settings/options.h"
#include "settings/page_list_dialogs.h"
#include "settings/performance_manager.h"
#include "settings/previews/effect_setting_dialog.h"
#include "settings/setting_graphic_dialog.h"
#include "settings/setting_language_dialog.h"
#include "settings/setting_system_voice_dialog.h"
#include "sound/sound_manager.h"

namespace Quor {
namespace {

using Values = LocalUserData::Values;
using Side = LocalUserData::SpecialAttackButtonPositionType;

constexpr const char* PlannedFeatureTitle = "（実装予定）";

} // namespace

REGISTER_COMPONENT(SettingDialogView);

void SettingDialogView::Initialize() {
    BindSwitches();
    BindButtons();
    ShowLanguage();
    _versionText->SetText(Format("Ver.{0}", Application::Version));
}

void SettingDialogView::BindSwitches() {
    const Values options = Options::Current();
    // The toggles take their stored state before anything listens, so that showing an option does
    // not save it again.
    _settingNoticeToggle->SetOn(LocalPushNotification::IsPushNotification());
    // On stands for any side but the right. The handler writes Left for on and Right for off, so
    // the two agree.
    _settingSpecialAttackExchangeToggle->SetOn(options.SpecialAttackButtonPosition != Side::Right);
    _settingSpecialAttackSkipToggle->SetOn(options.IsSkipSpecialAttack);

    _settingNoticeToggle->OnValueChanged().Subscribe(this, LocalPushNotification::SetPushNotification);
    _settingSpecialAttackExchangeToggle->OnValueChanged().Subscribe(this, OnValueChangedSettingSpecialAttackExchange);
    _settingSpecialAttackSkipToggle->OnValueChanged().Subscribe(this, OnValueChangedSettingSpecialAttackSkip);
}

void SettingDialogView::BindButtons() {
    _soundSettingDialogButton->OnClick().Subscribe(this, SoundSettingDialogView::Show);
    _settingGraphicButton->OnClick().Subscribe(this, OnClickSettingGraphic);
    _settingGraphicEffectButton->OnClick().Subscribe(this, OnClickSettingGraphicEffect);
    _settingTermsButton->OnClick().Subscribe(this, [] { CustomDialog<SettingTermsDialogView>::Show(); });
    _goToTitleButton->OnClick().Subscribe(this, OnClickGoToTitle);
    _accountDeleteButton->OnClick().Subscribe(this, OnClickAccountDelete);
}

void SettingDialogView::ShowLanguage() {
    // A language without a valid entry leaves the button's text as it was.
    if (const auto language = MasterUtility::GetLanguage(Options::Current().Language); language.IsValid()) {
        _languageButtonText->SetText(language.Description());
    }
}

Task<> SettingDialogView::OnOpen() {
    // The voice waits until the dialog has finished opening.
    co_await QuorDialogView::OnOpen();
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::SettingVoice);
}

void SettingDialogView::OnValueChangedSettingSpecialAttackExchange(bool isOn) {
    Options::Change([&](Values& options) { options.SpecialAttackButtonPosition = isOn ? Side::Left : Side::Right; });
}

void SettingDialogView::OnValueChangedSettingSpecialAttackSkip(bool isOn) {
    Options::Change([&](Values& options) { options.IsSkipSpecialAttack = isOn; });
}

Task<> SettingDialogView::OnClickSettingGraphic() {
    // A copy from before the dialog opens, needed afterwards to tell whether anything was changed.
    const Values before = Options::Current();
    const auto choice =
        Share(SettingGraphicDialogParameter{.SelectResolution = before.GraphicQuality, .SelectFps = before.MaxFps});
    const auto dialog = co_await CustomDialog<SettingGraphicDialogView>::Open(choice);
    co_await dialog->OnClickClose();
    // This dialog has no refusal: closing it accepts what is selected. Comparing with the earlier
    // values avoids a save and a new render scale when the player only looked.
    if (choice->IsChangedParam(before.GraphicQuality, before.MaxFps)) {
        // Only these two fields are set, so another option saved while the dialog was open is
        // kept.
        co_await Options::Change([&](Values& options) {
            options.GraphicQuality = choice->SelectResolution;
            options.MaxFps = choice->SelectFps;
        });
        // Called after the save has been awaited, because this overload takes its values from the
        // stored record and not from the choice.
        PerformanceManager::Instance()->SetGraphicSetting();
    }
    // Closed last, so the dialog stays open until the choice is saved and applied.
    co_await dialog->Close();
}

Task<> SettingDialogView::OnClickSettingGraphicEffect() {
    const Values before = Options::Current();
    const auto choice = Share(EffectSettingDialogParameter{.PlayerBulletAlpha = before.PlayerBulletAlpha,
                                                           .PlayerSkillAlpha = before.PlayerSkillAlpha,
                                                           .IsShowDamageEffect = before.IsShowDamageEffect});
    const auto dialog = co_await CustomDialog<EffectSettingDialogView>::Open(choice);
    // The choice already holds every movement of the sliders, so refusing works by not saving it.
    // If the shot's opacity goes from 1 to 0.4 and the player declines, the stored 1 remains.
    if (co_await dialog->OnAnswer()) {
        co_await Options::Change([&](Values& options) {
            options.PlayerBulletAlpha = choice->PlayerBulletAlpha;
            options.PlayerSkillAlpha = choice->PlayerSkillAlpha;
            options.IsShowDamageEffect = choice->IsShowDamageEffect;
        });
    }
    co_await dialog->Close();
}

Task<> SettingDialogView::OnClickSettingLaunguage() {
    const std::string before = Options::Current().Language;
    const auto choice = Share(SettingLanguageDialogParameter{.SelectLanguage = before});
    const auto dialog = co_await CustomDialog<SettingLanguageDialogView>::Open(choice);
    co_await dialog->OnClickClose();
    // Picking the language already in use loads no texts and sends no signal.
    if (choice->SelectLanguage != before) {
        // The texts are loaded first and the signal goes out last, so whoever receives it finds
        // both the new texts and the saved language.
        TextManager::LoadUiTextLocal(choice->SelectLanguage);
        TextManager::LoadLocal(choice->SelectLanguage);
        co_await Options::Change([&](Values& options) { options.Language = choice->SelectLanguage; });
        _changeSelectLanguage.Send();
    }
    co_await dialog->Close();
}

Task<> SettingDialogView::OnClickSettingSystemVoice() {
    const auto choice = Share(SettingSystemVoiceDialogParameter{.SystemVoiceId = Options::Current().SystemVoiceId});
    const auto dialog = co_await CustomDialog<SettingSystemVoiceDialogView>::Open(choice);
    // As with the effects, the voice is saved only on a yes.
    if (co_await dialog->OnAnswer()) {
        co_await Options::Change([&](Values& options) { options.SystemVoiceId = choice->SystemVoiceId; });
    }
    // Independent of the answer above: the wish to see the shop is passed on even when no voice
    // was saved. The signal is sent before this dialog closes.
    if (choice->IsScrollShop) {
        _onScrollShopSystemVoice.Send();
    }
    co_await dialog->Close();
}

Task<> SettingDialogView::OnValueChangedSettingGraphic(bool /*isOn*/) {
    return Options::Change([](Values&) {});
}

Task<> SettingDialogView::OnClickSettingCampaignCode() {
    return CommonDialog::ShowNoticeDialog(PlannedFeatureTitle, "コード入力ダイアログ", Size::Small);
}

Task<> SettingDialogView::OnClickSettingNews() {
    return CommonDialog::ShowNoticeDialog(PlannedFeatureTitle, "お知らせダイアログ", Size::Small);
}

Task<> SettingDialogView::OnClickAccountDelete() {
    // This dialog takes no values from here, so it gets a plain base parameter.
    co_await CustomDialog<SettingAccountDeleteDialogView>::Show(MakeShared<DialogParameterBase>(),
                                                                &SettingAccountDeleteDialogView::OnClickButton);
}

void SettingDialogView::OnClickGoToTitle() {
    // As an argument, LeaveAccount() is called before ChangeScene, so leaving the account has
    // begun by the time the title is asked for.
    GameManager::ChangeScene(SceneName::Title, LeaveAccount());
}

} // namespace Quor
