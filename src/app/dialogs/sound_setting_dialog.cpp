/*
 * Lets the player set three volumes that are heard while the sliders move. The slider handlers are
 * subscribed once and write straight to the sound manager, while each opening loads the saved
 * scale into the sliders. The apply button hands over all three values together. Closing loads the
 * saved scale again, so values that were not applied are dropped.
 */
#include "app/dialogs/sound_setting_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/slider.h"
#include "sound/sound_manager.h"

namespace Quor {

REGISTER_COMPONENT(SoundSettingDialogView);

Task<> SoundSettingDialogView::Show() {
    return CustomDialog<SoundSettingDialogView>::Show(MakeShared<Parameter>(), &SoundSettingDialogView::OnClickButton);
}

// Runs once for a view, however often it opens, so the handlers are not doubled.
void SoundSettingDialogView::Initialize() {
    const Ref<SoundManager> sound = SoundManager::Instance();
    _bgm->OnValueChanged().Subscribe(this, [sound](float volume) { sound->SetBGMVolume(volume); });
    _se->OnValueChanged().Subscribe(this, [sound](float volume) { sound->SetSEVolume(volume); });
    _voice->OnValueChanged().Subscribe(this, [sound](float volume) { sound->SetVoiceVolume(volume); });
    // Played on release, so the new effect volume is heard once and not at every step of the
    // slide.
    _se->OnReleased().Subscribe(this, [sound] { sound->SE()->Play(SoundDefine::SEType::Ok); });
    _applyButton->OnClick().Subscribe(this, [this] { SetVolume(); });
}

void SoundSettingDialogView::SetParameters(Shared<SoundSettingDialogParameter> param) {
    const SoundVolumeScaleData saved = SoundManager::LoadVolumeScale();
    _bgm->SetValue(saved.VolumeScaleBGM);
    _se->SetValue(saved.VolumeScaleSE);
    _voice->SetValue(saved.VolumeScaleVoice);
    SoundManager::Instance()->SetMute(false);
}

Task<> SoundSettingDialogView::OnClose() {
    // Undoes whatever was not applied.
    SoundManager::Instance()->SetVolume(SoundManager::LoadVolumeScale());
    return QuorDialogViewBase::OnClose();
}

void SoundSettingDialogView::SetVolume() {
    // A slider at 0 also sets its mute flag, while one at 0.01 leaves it off.
    SoundManager::Instance()->SetVolume({.VolumeScaleBGM = _bgm->GetValue(),
                                         .VolumeScaleSE = _se->GetValue(),
                                         .VolumeScaleVoice = _voice->GetValue(),
                                         .IsMuteBGM = _bgm->GetValue() <= 0,
                                         .IsMuteSE = _se->GetValue() <= 0,
                                         .IsMuteVoice = _voice->GetValue() <= 0});
}

} // namespace Quor
