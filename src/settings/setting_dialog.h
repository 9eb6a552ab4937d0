#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Button;
class Text;
class Toggle;

/// The settings menu: three switches, and the way to every other option. Its opener closes it.
class SettingDialogView final : public QuorDialogViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "ui/settings/setting_dialog";

    /// Another language has been saved.
    Stream<> ChangeSelectLanguage() const { return _changeSelectLanguage; }
    /// The player wants to see a locked voice in the shop.
    Stream<> OnScrollShopSystemVoice() const { return _onScrollShopSystemVoice; }

    // No control leads to these.
    Task<> OnClickSettingLaunguage();
    Task<> OnClickSettingSystemVoice();
    /// Stores the quality and frame rate in force as the player's choice.
    static Task<> OnValueChangedSettingGraphic(bool isOn);
    static Task<> OnClickSettingCampaignCode();
    static Task<> OnClickSettingNews();

private:
    void Initialize() override;
    Task<> OnOpen() override;
    void BindSwitches();
    void BindButtons();
    void ShowLanguage();

    static void OnValueChangedSettingSpecialAttackExchange(bool isOn);
    static void OnValueChangedSettingSpecialAttackSkip(bool isOn);
    static Task<> OnClickSettingGraphic();
    static Task<> OnClickSettingGraphicEffect();
    static Task<> OnClickAccountDelete();
    static void OnClickGoToTitle();

    Ref<Toggle> _settingNoticeToggle;
    Ref<Toggle> _settingSpecialAttackExchangeToggle;
    Ref<Toggle> _settingSpecialAttackSkipToggle;
    Ref<Button> _soundSettingDialogButton;
    Ref<Button> _settingGraphicButton;
    Ref<Button> _settingGraphicEffectButton;
    Ref<Button> _settingTermsButton;
    Ref<Button> _goToTitleButton;
    Ref<Button> _accountDeleteButton;
    Ref<Text> _languageButtonText;
    Ref<Text> _versionText;
    FIELDS(_settingNoticeToggle, _settingSpecialAttackExchangeToggle, _settingSpecialAttackSkipToggle,
           _soundSettingDialogButton, _settingGraphicButton, _settingGraphicEffectButton, _settingTermsButton,
           _goToTitleButton, _accountDeleteButton, _languageButtonText, _versionText)

    Subject<> _changeSelectLanguage;
    Subject<> _onScrollShopSystemVoice;
};

} // namespace Quor
