#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "persistence/records/local_user_data.h"

namespace Quor {

class Button;
class Toggle;

/// The options that the dialog starts with. It writes the player's picks into them.
struct SettingGraphicDialogParameter : DialogParameterBase {
    LocalUserData::GraphicQualityType SelectResolution = LocalUserData::GraphicQualityType::Middle;
    LocalUserData::MaxFpsType SelectFps = LocalUserData::MaxFpsType::Fps30;

    bool IsChangedParam(LocalUserData::GraphicQualityType graphic, LocalUserData::MaxFpsType fps) const {
        return graphic != SelectResolution || fps != SelectFps;
    }
};

/// Lets the player pick a quality and a frame rate. The opener awaits `OnClickClose`, and saves and applies them.
class SettingGraphicDialogView final : public QuorDialogViewBase<SettingGraphicDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/settings/setting_graphic_dialog";

private:
    void Initialize() override;
    void SetParameters(Shared<SettingGraphicDialogParameter> param) override;
    Task<> OnClickCameraChange();

    std::vector<Ref<Toggle>> _resolutionButtons;
    std::vector<Ref<Toggle>> _fpsButtons;
    Ref<Button> _cameraButton;
    FIELDS(_resolutionButtons, _fpsButtons, _cameraButton)
};

} // namespace Quor
