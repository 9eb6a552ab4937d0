/*
 * Keeps the battle camera inside the volume that suits the moment and fits its field of view to
 * the screen. InitializeCamera must run first, since it stores the resting damping, field of view
 * and special volume size that the other methods return to. FitCameraToMap then sizes the volumes
 * from the map edges and the player's chosen framing. During special moves the confiner, damping
 * and zoom change for a while and are put back from those stored values.
 */
#include "battle/flow/battle_manager.h"

#include "engine/reactive/streams.h"
#include "engine/render/screen.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/camera_rig.h"
#include "engine/tween/tween.h"
#include "masterdata/queries/rates.h"
#include "persistence/records/local_user_data.h"
#include "persistence/stores/local_user_data_store.h"

#include <algorithm>
#include <utility>

namespace Quor {

namespace {

// These values index _cameraColliders, so their order must match the order of the volumes in that
// list.
enum VolumeIndex { NormalVolume, OugiVolume, OugiReturnVolume };

/// One of the player's choices of camera position.
struct Framing {
    // Height of the volumes' node above the map, in world units.
    float Height = 0;
    /// From the volumes' anchor to their middle, along the map.
    float CenterZ = 0;
    /// How much less than the map the volume reaches on each side.
    float Margin = 0;
    // If false, the normal volume gets no width and the camera stays on the map's middle line.
    bool MovesSideways = false;
};

constexpr Framing NearFraming{.Height = 22, .CenterZ = -3.5F, .Margin = 3.5F, .MovesSideways = true};
constexpr Framing FarFraming{.Height = 27, .CenterZ = -5.5F, .Margin = 4, .MovesSideways = false};
constexpr float VolumeAnchorZ = -6;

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
    // Read before FitCameraToMap overwrites the volume's size, because SetActiveOugiCameraCollider
    // grows the volume to this stored size.
    _ougiColliderDefaultSize = _cameraColliders.at(OugiVolume)->Size;
    _baseCameraRigDamping = _virtualCamera->Damping;
    EndVibrationCamera();

    _sceneFieldOfView = _defaultFieldOfView = _mainCamera->FieldOfView;
    Streams::ValueChanges(Screen::Size).Subscribe(this, [this](Vector2Int screen) { FitCameraToScreen(screen); });
}

void BattleManager::FitCameraToScreen(Vector2Int screen) {
    // A width of zero counts as one, which avoids a division by zero.
    const float heightToWidth = static_cast<float>(screen.y) / static_cast<float>(std::max(screen.x, 1));
    // With a scene value of 40, a 1080 by 2400 screen has a ratio of 2.22, which is 1.25 times the
    // design ratio, so the result is 50. Wider screens keep 40.
    const float fitted = _sceneFieldOfView * std::max(1.0F, heightToWidth / DesignHeightToWidth);
    // A special move may have zoomed in.
    _mainCamera->FieldOfView *= fitted / std::exchange(_defaultFieldOfView, fitted);
}

void BattleManager::FitCameraToMap() {
    const Framing& framing = ChosenFraming();
    const MapEdges edges = GetMapSizePosition();
    // The edges are half extents, so doubling gives the full size. A right edge of 10 with the
    // near margin of 3.5 leaves a width of 13.
    const Vector3 room = Vector3{edges.Right - framing.Margin, 0, edges.Top - framing.Margin} * 2;

    for (const Ref<CameraVolume>& volume : _cameraColliders) {
        volume->GetNode()->SetPosition({0, framing.Height, VolumeAnchorZ});
        volume->Center = {0, 0, framing.CenterZ};
    }
    _cameraColliders.at(NormalVolume)->Size = framing.MovesSideways ? room : room.WithX(0);
    // Built from the full room, so this volume has width even when the framing keeps the normal
    // one at zero.
    _cameraColliders.at(OugiVolume)->Size = room * 2;
    SetDimEffectRendererPos(framing.Height);
}

void BattleManager::SetDimEffectRendererPos(float cameraHeight) {
    const float pitchSine = -_mainCamera->GetNode()->Forward().y;
    // The plate moves away as the camera rises. At the near height it sits at 3; at the far
    // height, with a pitch sine of 0.8, it sits at 5 * 0.8 + 3 = 7.
    const float distance = (cameraHeight - NearFraming.Height) * pitchSine + DimPlateDistance;
    _dimEffectRenderer->SetLocalPosition(_dimEffectRenderer->LocalPosition().WithZ(distance));
}

void BattleManager::VibrationCamera() {
    VibrationCamera(MasterUtility::GetConstRate("camera_strength"));
    const float seconds = MasterUtility::GetConstRate("camera_vibration");
    Tweens::After(this, seconds, [this] { EndVibrationCamera(); });
}

void BattleManager::VibrationCamera(float strength) {
    _virtualCamera->ShakeAmplitude = strength;
}

void BattleManager::SetCameraRigDamping(Vector3 damping) {
    _virtualCamera->Damping = damping;
}

void BattleManager::FieldOfViewTween(float zoom, float seconds, std::function<void()> onComplete) {
    // The zoom multiplies the fitted default and not the current value, so calls don't add up and
    // a zoom of 1 returns to normal.
    Tweens::Member(this, _mainCamera, &Camera::FieldOfView, _defaultFieldOfView * zoom, seconds)
        .OnComplete(std::move(onComplete));
}

void BattleManager::SetActiveOugiCameraCollider(bool isActive, float seconds) {
    const Ref<CameraVolume> normal = _cameraColliders.at(NormalVolume);
    const Ref<CameraVolume> wide = _cameraColliders.at(OugiVolume);
    // A closing tween left running would hand the confiner back to the normal volume in the middle
    // of the next special move.
    Tweens::KillAll(wide);
    if (isActive) {
        _virtualCamera->Confiner = wide;
        Tweens::Member(this, wide, &CameraVolume::Size, _ougiColliderDefaultSize, seconds);
    } else {
        // The volume first shrinks to the normal size and only then gives way, so the confiner's
        // bounds don't jump at the switch.
        Tweens::Member(this, wide, &CameraVolume::Size, normal->Size, seconds).OnComplete([this, normal] {
            _virtualCamera->Confiner = normal;
        });
    }
}

void BattleManager::SetActiveOugiReturnCameraCollider(bool isActive) {
    _virtualCamera->Confiner = _cameraColliders.at(isActive ? OugiReturnVolume : NormalVolume);
    // Zero damping lets the camera follow without lag until the stored damping is put back.
    SetCameraRigDamping(isActive ? Vector3::Zero : _baseCameraRigDamping);
}

} // namespace Quor
