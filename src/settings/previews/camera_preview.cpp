/*
 * Lets a switch choose between two camera positions, plays the clip that belongs to the choice and
 * saves it. Initialize brings the switch to the stored position and starts listening, OnOpen plays
 * the first clip, and from then on each flip changes the clip and saves.
 */
#include "settings/previews/camera_preview.h"

#include "engine/ui/controls/toggle.h"
#include "settings/options.h"
#include "settings/previews/movie_player.h"

namespace Quor {
namespace {

using CameraPositionType = LocalUserData::CameraPositionType;

const std::string StreamingMovieDirectory = "Movies/";
constexpr const char* CameraPreviewTypeAFile = "camera_preview_type_a_1.mp4";
constexpr const char* CameraPreviewTypeBFile = "camera_preview_type_d_1.mp4";

CameraPositionType GetCameraPositionType(bool isOn) {
    return isOn ? CameraPositionType::TypeB : CameraPositionType::TypeA;
}

} // namespace

REGISTER_COMPONENT(CameraPreviewView);

void CameraPreviewView::Initialize() {
    // Set before the subscription below, so that restoring the stored position does not already
    // start a clip.
    _cameraPositionExchangeToggle->SetOn(Options::Current().CameraPosition == CameraPositionType::TypeB);
    SaveCameraPosition(); // To have seen the first position is to have chosen it.
    _cameraPositionExchangeToggle->OnValueChanged().Subscribe(this, [this](bool) {
        CameraPreviewPrepare();
        SaveCameraPosition();
    });
}

Task<> CameraPreviewView::OnOpen() {
    // Nothing has played yet at this point, since Initialize only sets the switch. The clip loads
    // while the dialog opens, without delaying it.
    CameraPreviewPrepare();
    return QuorDialogView::OnOpen();
}

void CameraPreviewView::SaveCameraPosition() const {
    Options::Change([this](LocalUserData::Values& options) {
        options.CameraPosition = GetCameraPositionType(_cameraPositionExchangeToggle->IsOn());
    });
}

void CameraPreviewView::CameraPreviewPrepare() {
    const char* file = _cameraPositionExchangeToggle->IsOn() ? CameraPreviewTypeBFile : CameraPreviewTypeAFile;
    _moviePlayer->Play(StreamingMovieDirectory + file);
}

} // namespace Quor
