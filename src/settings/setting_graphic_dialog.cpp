/*
 * Shows two rows of toggles, for quality and frame rate, and writes each pick straight into the
 * shared parameter. Initialize wires the toggles once, by position; SetParameters then labels them
 * and marks the options the parameter starts with. The camera button opens a preview and leaves
 * the parameter alone.
 */
#include "settings/setting_graphic_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "engine/ui/controls/button.h"
#include "settings/choice_button.h"
#include "settings/previews/camera_preview.h"

#include <array>

namespace Quor {

REGISTER_COMPONENT(SettingGraphicDialogView);

namespace {

using ChoiceButton::OnChosen;
using ChoiceButton::SetButtonText;
using Quality = LocalUserData::GraphicQualityType;
using MaxFps = LocalUserData::MaxFpsType;

/// In the order of their buttons.
constexpr std::array Qualities{Quality::High, Quality::Middle, Quality::Low};
// Position is the only link between option and toggle, so index 0 of _fpsButtons has to be the 60
// toggle. at() throws if the template lists fewer toggles than there are options.
constexpr std::array FrameRates{MaxFps::Fps60, MaxFps::Fps30};

} // namespace

void SettingGraphicDialogView::Initialize() {
    for (std::size_t i = 0; i < Qualities.size(); ++i) {
        // Captures this and the index, not the parameter, so a pick lands in whichever parameter
        // is set at that moment.
        OnChosen(_resolutionButtons.at(i)).Subscribe(this, [this, i] { _param->SelectResolution = Qualities[i]; });
    }
    for (std::size_t i = 0; i < FrameRates.size(); ++i) {
        OnChosen(_fpsButtons.at(i)).Subscribe(this, [this, i] { _param->SelectFps = FrameRates[i]; });
    }
    _cameraButton->OnClick().Subscribe(this, [this] { OnClickCameraChange(); });
}

void SettingGraphicDialogView::SetParameters(Shared<SettingGraphicDialogParameter> param) {
    for (std::size_t i = 0; i < Qualities.size(); ++i) {
        SetButtonText(_resolutionButtons.at(i), LocalUserData::GetGraphicQualityName(Qualities[i]));
        // Set silently so that marking the starting option is not taken for a pick.
        _resolutionButtons.at(i)->SetOnSilently(Qualities[i] == param->SelectResolution);
    }
    for (std::size_t i = 0; i < FrameRates.size(); ++i) {
        SetButtonText(_fpsButtons.at(i), LocalUserData::GetMaxFpsName(FrameRates[i]));
        _fpsButtons.at(i)->SetOnSilently(FrameRates[i] == param->SelectFps);
    }
}

Task<> SettingGraphicDialogView::OnClickCameraChange() {
    return CustomDialog<CameraPreviewView>::Show();
}

} // namespace Quor
