#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class MoviePlayer;
class Toggle;

/// Chooses the battle camera's position with a switch, under a clip of that view. Each change is saved at once.
class CameraPreviewView final : public QuorDialogViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "ui/settings/camera_preview";

private:
    void Initialize() override;
    Task<> OnOpen() override;
    void SaveCameraPosition() const;
    void CameraPreviewPrepare();

    Ref<Toggle> _cameraPositionExchangeToggle;
    Ref<MoviePlayer> _moviePlayer;
    FIELDS(_cameraPositionExchangeToggle, _moviePlayer)
};

} // namespace Quor
