// Finishes that are watched through a camera of their own.

#include "app/fade/dim_effect.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "battle/units/special_moves/ougi_end_animation.h"
#include "engine/animation/timeline_player.h"
#include "engine/render/world/camera.h"
#include "engine/tween/node_tweens.h"
#include "framework/extensions/timeline_extensions.h"
#include "persistence/stores/local_user_data_store.h"

namespace Quor {
namespace {

constexpr float CameraReturnSeconds = 0.5F;

/// Holds the end timeline while an attack timeline plays in an effect that has its own camera.
class CameraFinish : public Component, public IOugiEndAnimation {
public:
    void StartAnimation() final {
        _camera = _ougiEffect->GetComponentInChildren<Camera>(Inactive::Include);
        if (!_restPose) {
            _restPose = {_camera->GetNode()->LocalPosition(), _camera->GetNode()->LocalRotation(),
                         _camera->FieldOfView};
        }
        RestoreCamera();
        Arrange();
        _ougiEffect->SetActive(true);
        Camera::Main()->GetComponentInChildren<DimEffect>()->StandBefore(_camera);
        _endTimeLine->Pause();
        TimelineExtension::SetTimelineAudioClip(_attackTimeLine);
    }

protected:
    /// Places the effect and its camera.
    virtual void Arrange() {}
    /// False when the camera stands where the main one does. That one then takes over at once.
    virtual bool ReturnsCamera() const { return true; }

    Ref<Node> _ougiEffect;
    Ref<Camera> _camera;

private:
    struct CameraPose {
        Vector3 Position;
        Quaternion Rotation;
        float FieldOfView = 0;
    };

    void OnCreate() override {
        _attackTimeLine->OnStopped().Subscribe(this, [this] { EndAttack(); });
    }

    void OnDisable() override { _ougiEffect->SetActive(false); }

    /// The last use has left it where the main camera was, or inactive.
    void RestoreCamera() {
        _camera->GetNode()->SetActive(true);
        _camera->GetNode()->SetLocalPosition(_restPose->Position);
        _camera->GetNode()->SetLocalRotation(_restPose->Rotation);
        _camera->FieldOfView = _restPose->FieldOfView;
    }

    void EndAttack() {
        _endTimeLine->Resume();
        const Ref<Camera> main = Camera::Main();
        if (!main) {
            return;
        }
        if (!ReturnsCamera()) {
            _camera->GetNode()->SetActive(false);
            return;
        }
        const Ref<Node> goal = main->GetNode();
        Tweens::Move(this, _camera->GetNode(), goal->Position(), CameraReturnSeconds);
        Tweens::Rotate(this, _camera->GetNode(), goal->Rotation().EulerAngles(), CameraReturnSeconds);
        const Tween zoom = Tweens::Member(this, _camera, &Camera::FieldOfView, main->FieldOfView, CameraReturnSeconds);
        zoom.OnComplete([this] { _ougiEffect->SetActive(false); });
    }

    Ref<TimelinePlayer> _endTimeLine;
    Ref<TimelinePlayer> _attackTimeLine;
    FIELDS(_ougiEffect, _endTimeLine, _attackTimeLine)

    std::optional<CameraPose> _restPose;
};

/// Stays where its template puts it, and swoops back to the battle's camera.
class OugiEndAnimation_AllAttack final : public CameraFinish {};

/// Plays at the player's feet, and is always seen from the nearer of the battle's two camera positions.
class OugiEndAnimation_Brathe final : public CameraFinish {
    static constexpr float CameraAHeight = 22;
    static constexpr float CameraAMoveMinX = -2;
    static constexpr float CameraAMoveMaxX = 2;
    static constexpr float CameraAMoveMinZ = -13.5F;
    static constexpr float CameraAMoveMaxZ = -5.5F;
    static constexpr float CameraBMoveMinZ = -15;
    static constexpr float CameraBMoveMaxZ = -8;

    static bool IsFarCamera() {
        const auto options = GetDataStore<LocalUserDataStore>()->LocalUserData.Value();
        return options->CameraPosition() == LocalUserData::CameraPositionType::TypeB;
    }

    static Vector3 NearCameraPosition(Vector3 player, Vector3 farCamera) {
        const float along = InverseLerp(CameraBMoveMinZ, CameraBMoveMaxZ, farCamera.z);
        const float x = Clamp(player.x, CameraAMoveMinX, CameraAMoveMaxX);
        return {x, CameraAHeight, Lerp(CameraAMoveMinZ, CameraAMoveMaxZ, along)};
    }

    void Arrange() override {
        const Vector3 player = PlayerManager::Instance()->GetPlayer()->GetNode()->Position();
        const Ref<Node> main = Camera::Main()->GetNode();
        _ougiEffect->SetPosition(player.WithY(0));
        _camera->FieldOfView = BattleManager::Instance()->GetDefaultFieldOfView();
        _camera->GetNode()->SetRotation(main->Rotation());
        _camera->GetNode()->SetPosition(IsFarCamera() ? NearCameraPosition(player, main->Position())
                                                      : main->Position());
    }

    bool ReturnsCamera() const override { return IsFarCamera(); }
};

} // namespace

REGISTER_COMPONENT(OugiEndAnimation_AllAttack);
REGISTER_COMPONENT(OugiEndAnimation_Brathe);
REGISTER_COMPONENT_AS("OugiEndAnimation_XmasKaelis", OugiEndAnimation_Brathe);

} // namespace Quor
