// The stage, the picture and what happens each frame. The loads are in character_texture_view_loads.cpp.

#include "widgets/characters/character_texture_view.h"

#include "base/log.h"
#include "engine/animation/animator.h"
#include "engine/animation/spring_bones.h"
#include "engine/loop/time.h"
#include "engine/render/pictures/sprite.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/particles.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/ui_tweens.h"
#include "widgets/characters/character_texture_manager.h"
#include "widgets/characters/model_face_controller.h"

namespace Quor {

REGISTER_COMPONENT(CharacterTextureView);

namespace {

/// Keeps the neighbouring stages out of the picture.
constexpr float StageDepth = 100;
constexpr std::string_view IdleState = "NormalIdle";

bool IsWeaponEffect(const Node& node) {
    return node.Tag() == "AttackEffect" || node.Tag() == "PlayerBullet" || node.Tag() == "OugiEffect";
}

// Stops at a node it hides, since the children vanish with it, and skips children that are already
// off. That keeps the walk short, as Update repeats it each frame.
void HideWeaponEffects(Node& node) {
    if (IsWeaponEffect(node)) {
        node.SetActive(false);
        return;
    }
    for (Node* child : node.Children()) {
        if (child->IsActiveSelf()) {
            HideWeaponEffects(*child);
        }
    }
}

} // namespace

CharacterTextureView::CharacterTextureView() = default;
CharacterTextureView::~CharacterTextureView() = default;

void CharacterTextureView::Initialize() {
    // The exchange sets the flag and gives its old value, so repeated loads share one stage until
    // DestroyObject clears the flag.
    if (std::exchange(IsInitialized, true)) {
        return;
    }
    _characterArea = Node::Create("characterArea");
    _characterArea->SetLocalRotation(Quaternion::Euler({0, _characterYaw, 0}));

    const Ref<Node> cameraNode = Node::Create("characterCamera");
    cameraNode->SetLocalPosition(_cameraPosition);
    cameraNode->LookAt(_cameraTarget);
    _characterCamera = cameraNode->AddComponent<Camera>();
    _characterCamera->FieldOfView = _fieldOfView;
    // Neighbouring stages stand 300 apart along x, beyond the 100 that this camera sees.
    _characterCamera->FarPlane = StageDepth;
    _characterCamera->Background = Color::Clear;
    _characterCamera->Target = Sprite::CreateRenderTarget(_textureSize);
    _characterRawImage->SetSprite(_characterCamera->Target);

    _characterTextureArea = CharacterTextureManager::Instance()->SetCharacter(_characterArea, _characterCamera);
    // A load may run while the view is disabled. The stage then stays off until OnEnable.
    _characterTextureArea->SetActive(IsActiveAndEnabled());
}

void CharacterTextureView::OnEnable() {
    if (_characterTextureArea) {
        _characterTextureArea->SetActive(true);
    }
}

void CharacterTextureView::HideCharacter() {
    if (_characterTextureArea) {
        _characterTextureArea->SetActive(false);
    }
}

void CharacterTextureView::DestroyObject() {
    IsInitialized = false;
    // Makes the number of a load that is still waiting out of date, so KeepsModel discards its
    // model when it arrives.
    ++_loadCount;
    _reveal.Dispose();
    if (_characterRawImage) {
        _characterRawImage->SetSprite(nullptr);
    }
    HideCharacter();
    // The character area and the camera are children of the stage and go with it. Emptying the
    // member first lets OnDestroy follow an earlier call without destroying the stage twice.
    if (const Ref<Node> stage = std::exchange(_characterTextureArea, nullptr)) {
        stage->Destroy();
    }
}

void CharacterTextureView::OnDestroy() {
    DestroyObject();
    ViewBase::OnDestroy();
}

void CharacterTextureView::Update() {
    ViewBase::Update();
    if (_characterObject && _characterObject->IsActiveSelf()) {
        // Repeated each frame, so an effect that was switched on since the last one is hidden
        // again.
        HideEffect();
        Animate();
    }
}

void CharacterTextureView::HideEffect() {
    HideWeaponEffects(*_characterObject);
}

void CharacterTextureView::Animate() {
    if (!_playerAnimator) {
        return;
    }
    // The check for the state spares controllers that have an idle tag but no such state.
    if (_playerAnimator->IsInStateTagged("idle") && _playerAnimator->HasState(IdleState)) {
        _playerAnimator->SetBool("IsNormalIdle", true);
        _playerAnimator->Play(IdleState);
    }
    if (!_isAttackAnimation) {
        return;
    }
    // With an interval of 5, the count grows by the frame time until it reaches 5, say 5.02, fires
    // the trigger and starts again from 0, dropping the 0.02. An interval of 0 or less never
    // fires.
    _motionIntervalCount += Time::Delta();
    if (_motionInterval > 0 && _motionIntervalCount >= _motionInterval) {
        _motionIntervalCount = 0;
        _playerAnimator->SetTrigger("Attack");
    }
}

Task<> CharacterTextureView::FadeRawImage(float endValue, float fadeTime, bool waitFlag) {
    const Tween fade = Tweens::Fade(this, Ref<Graphic>(_characterRawImage), endValue, fadeTime);
    // The fade runs in both cases. The flag decides whether the caller gets a task that ends with
    // the fade or an empty one.
    return waitFlag ? fade.Done() : Task<>();
}

void CharacterTextureView::RawImageColorChange(Color color) {
    _characterRawImage->SetColor(color);
}

void CharacterTextureView::ChangeFacial(const std::string& facialKey, const std::string& mouthKey) {
    if (_faceController) {
        _faceController->SetModelFacial(facialKey, mouthKey);
    }
}

Vector3 CharacterTextureView::GetFacialPosition() const {
    // The position was recorded when the face controller was initialized and does not follow the
    // animation. Without a controller it is the zero vector.
    return _faceController ? _faceController->FacialPos : Vector3();
}

void CharacterTextureView::SetPose(const std::string& poseKey) {
    if (_playerAnimator) {
        _playerAnimator->SetTrigger(poseKey);
    }
}

void CharacterTextureView::SetEnableSpringManager(bool isEnabled) {
    if (_springManager) {
        _springManager->SetEnabled(isEnabled);
    }
}

void CharacterTextureView::ShowArrivalEffect() {
    if (!_arrivalEffectPrefab) {
        Log::Info("再生するエフェクトはありません");
        return;
    }
    // A new arrival replaces an effect that may still be playing.
    if (_arrivalEffect) {
        _arrivalEffect->Destroy();
    }
    _arrivalEffect = Clone(Ref<Node>(_arrivalEffectPrefab), _characterArea);
    // The camera draws the stage's layer alone, so a clone left on its prefab's layer could stay
    // unseen.
    _arrivalEffect->SetLayerRecursively(_characterTextureArea->Layer());
    _arrivalEffect->SetLocalScale(_arrivalEffectScale);
    _arrivalEffect->SetLocalPosition(_arrivalEffectPosition);
    _arrivalEffect->SetActive(true);
    if (const Ref<Particles> particles = _arrivalEffect->GetComponentInChildren<Particles>()) {
        // Captures this effect instead of reading the member, so the end of an older effect cannot
        // destroy a newer one.
        particles->OnStopped().Subscribe(this, [effect = _arrivalEffect] { effect->Destroy(); });
        particles->Play();
    }
}

} // namespace Quor
