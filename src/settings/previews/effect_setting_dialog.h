#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Button;
class EffectPreviewWindowView;
class Slider;
class Toggle;

/// The options that the dialog starts with. It writes the player's changes into them.
struct EffectSettingDialogParameter : DialogParameterBase {
    float PlayerBulletAlpha = 1;
    float PlayerSkillAlpha = 1;
    bool IsShowDamageEffect = true;
};

/// Sets how solid the player's own shots and skills are drawn, over a live preview. The opener saves them.
class EffectSettingDialogView final : public QuorDialogViewBase<EffectSettingDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/settings/effect_setting_dialog";

    /// True for the confirm button.
    Stream<bool> OnAnswer() const;

private:
    void Initialize() override;
    void SetParameters(Shared<EffectSettingDialogParameter> param) override;
    void OnHide() override;
    void ReadControls();

    Ref<EffectPreviewWindowView> _effectPreviewView;
    Ref<Slider> _playerBulletAlphaSlider;
    Ref<Slider> _playerSkillAlphaSlider;
    Ref<Toggle> _showDamageEffectToggle;
    Ref<Button> _confirmButton;
    FIELDS(_effectPreviewView, _playerBulletAlphaSlider, _playerSkillAlphaSlider, _showDamageEffectToggle,
           _confirmButton)
};

} // namespace Quor
