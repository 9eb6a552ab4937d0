/*
 * Ties two sliders and a toggle to a shared parameter and a live preview. SetParameters fills the
 * controls from the parameter, and each later change is written back into it at once, whatever the
 * answer will be. The opener therefore has to look at OnAnswer before it uses the values.
 */
#include "settings/previews/effect_setting_dialog.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/controls/slider.h"
#include "engine/ui/controls/toggle.h"
#include "settings/previews/effect_preview_window_view.h"

namespace Quor {

REGISTER_COMPONENT(EffectSettingDialogView);

Stream<bool> EffectSettingDialogView::OnAnswer() const {
    return YesOrNo(_confirmButton->OnClick());
}

void EffectSettingDialogView::Initialize() {
    // Not awaited, as the preview keeps the values it is given meanwhile.
    _effectPreviewView->LoadPreviewModel();
    _playerBulletAlphaSlider->OnValueChanged()
        .Merge(_playerSkillAlphaSlider->OnValueChanged())
        .AsUnit()
        .Merge(_showDamageEffectToggle->OnValueChanged().AsUnit())
        .Subscribe(this, [this] { ReadControls(); });
}

void EffectSettingDialogView::SetParameters(Shared<EffectSettingDialogParameter> param) {
    // Silent, because an event here would run ReadControls, which writes all three controls into
    // the parameter and would overwrite the values not yet read from it.
    _playerBulletAlphaSlider->SetValueSilently(param->PlayerBulletAlpha);
    _playerSkillAlphaSlider->SetValueSilently(param->PlayerSkillAlpha);
    _showDamageEffectToggle->SetOnSilently(param->IsShowDamageEffect);
    // The silent setters raise no event, so the preview gets its first values here.
    ReadControls();
    _effectPreviewView->Show();
}

void EffectSettingDialogView::OnHide() {
    _effectPreviewView->Hide();
}

void EffectSettingDialogView::ReadControls() {
    _param->PlayerBulletAlpha = _playerBulletAlphaSlider->GetValue();
    _param->PlayerSkillAlpha = _playerSkillAlphaSlider->GetValue();
    _param->IsShowDamageEffect = _showDamageEffectToggle->IsOn();
    _effectPreviewView->SetAlphas(_param->PlayerBulletAlpha, _param->PlayerSkillAlpha);
}

} // namespace Quor
