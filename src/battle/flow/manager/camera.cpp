#include "battle/flow/battle_manager.h"

#include "engine/render/screen.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/camera_rig.h"
#include "engine/tween/tween.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/master_utility.h"
#include "persistence/records/local_user_data.h"
#include "persistence/stores/local_user_data_store.h"

#include <algorithm>

namespace Quor {

namespace {

enum VolumeIndex { NormalVolume, OugiVolume, OugiReturnVolume };

/// One of the player's choices of camera position.
struct Framing {
    /// From the ground that the camera looks at.
    Vector3 Offset;
    /// How far short of the map's edges that ground stays. Every enemy of an ordinary floor must stay in view.
    float SideMargin = 0;
    float EndMargin = 0;
    bool MovesSideways = false;
};

constexpr Framing NearFraming{.Offset = {0, 22, -12}, .SideMargin = 5.2F, .EndMargin = 6.5F, .MovesSideways = true};
constexpr Framing FarFraming{.Offset = {0, 27, -14.5F}, .EndMargin = 7.5F, .MovesSideways = false};

/// The screen shape for which the scene's field of view is chosen. A taller screen sees as much width.
constexpr float DesignHeightToWidth = 16.0F / 9;
constexpr float DimPlateDistance = 3;

const Framing& ChosenFraming() {
    const Shared<LocalUserData> options = GetDataStore<LocalUserDataStore>()->LocalUserData.Value();
    return options->CameraPosition() == LocalUserData::CameraPositionType::TypeA ? NearFraming : FarFraming;
}

} // namespace

void BattleManager::InitializeCamera() {
    _virtualCamera->Confiner = _cameraColliders.at(NormalVolume);
    _ougiColliderDefaultSize = _cameraColliders.at(OugiVolume)->Size;
    _baseCameraRigDamping = _virtualCamera->Damping;
    EndVibrationCamera();

    const Vector2 screen = ToVector2(Screen::Size());
    _mainCamera->FieldOfView *= std::max(1.0F, screen.y / screen.x / DesignHeightToWidth);
    _defaultFieldOfView = _mainCamera->FieldOfView;
}

void BattleManager::FitCameraToMap() {
    const Framing& framing = ChosenFraming();
    const MapEdges edges = GetMapSizePosition();
    const Vector3 reach{edges.Right - framing.SideMargin, 0, edges.Top - framing.EndMargin};
    const Vector3 room = Max(reach * 2, Vector3::Zero);

    _virtualCamera->Offset = framing.Offset;
    for (const Ref<CameraVolume>& volume : _cameraColliders) {
        volume->GetNode()->SetPosition(framing.Offset);
    }
    _cameraColliders.at(NormalVolume)->Size = framing.MovesSideways ? room : room.WithX(0);
    _cameraColliders.at(OugiVolume)->Size = room * 2;
    SetDimEffectRendererPos(framing.Offset.y);
}

void BattleManager::SetDimEffectRendererPos(float cameraHeight) {
    const float pitchSine = -_mainCamera->GetNode()->Forward().y;
    const float distance = (cameraHeight - NearFraming.Offset.y) * pitchSine + DimPlateDistance;
    _dimEffectRenderer->SetLocalPosition(_dimEffectRenderer->LocalPosition().WithZ(distance));
}

void BattleManager::VibrationCamera() {
    VibrationCamera(ToPerThousand(MasterUtility::GetConstFloat("camera_strength")));
    const float seconds = ToPerThousand(MasterUtility::GetConstFloat("camera_vibration"));
    Tweens::After(this, seconds, [this] { EndVibrationCamera(); });
}

void BattleManager::VibrationCamera(float strength) {
    _virtualCamera->ShakeAmplitude = strength;
}

void BattleManager::SetCameraRigDamping(Vector3 damping) {
    _virtualCamera->Damping = damping;
}

void BattleManager::FieldOfViewTween(float zoom, float seconds, std::function<void()> onComplete) {
    Tweens::Member(this, _mainCamera, &Camera::FieldOfView, _defaultFieldOfView * zoom, seconds)
        .OnComplete(std::move(onComplete));
}

void BattleManager::SetActiveOugiCameraCollider(bool isActive, float seconds) {
    const Ref<CameraVolume> normal = _cameraColliders.at(NormalVolume);
    const Ref<CameraVolume> wide = _cameraColliders.at(OugiVolume);
    Tweens::KillAll(wide);
    if (isActive) {
        _virtualCamera->Confiner = wide;
        Tweens::Member(this, wide, &CameraVolume::Size, _ougiColliderDefaultSize, seconds);
    } else {
        Tweens::Member(this, wide, &CameraVolume::Size, normal->Size, seconds).OnComplete([this, normal] {
            _virtualCamera->Confiner = normal;
        });
    }
}

void BattleManager::SetActiveOugiReturnCameraCollider(bool isActive) {
    _virtualCamera->Confiner = _cameraColliders.at(isActive ? OugiReturnVolume : NormalVolume);
    SetCameraRigDamping(isActive ? Vector3::Zero : _baseCameraRigDamping);
}

} // namespace Quor
