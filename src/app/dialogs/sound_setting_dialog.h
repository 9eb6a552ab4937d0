#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Button;
class Slider;

struct SoundSettingDialogParameter : DialogParameterBase {};

/// Three volume sliders, which are heard at once and saved by the apply button.
class SoundSettingDialogView final : public QuorDialogViewBase<SoundSettingDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/settings/sound_setting_dialog";

    /// Shows the dialog until it is applied or closed. Closing it brings the saved volumes back.
    static Task<> Show();

private:
    void Initialize() override;
    void SetParameters(Shared<SoundSettingDialogParameter> param) override;
    Task<> OnClose() override;
    void SetVolume();

    Ref<Slider> _bgm;
    Ref<Slider> _se;
    Ref<Slider> _voice;
    Ref<Button> _applyButton;
    FIELDS(_bgm, _se, _voice, _applyButton)
};

} // namespace Quor
