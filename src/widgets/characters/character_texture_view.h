#pragma once

#include "engine/engine.h"
#include "engine/math/color.h"
#include "framework/core/view_base.h"
#include "protocol/schema/fwd.h"

#include <array>
#include <string>

namespace Quor {

class Animator;
class Camera;
class Image;
class ModelFaceController;
class SpringBones;
struct AnimatorController;

/// Shows a live model in the interface. Its template is "ui/widgets/character_texture".
///
/// A load ends when its model stands, and shows nothing if the model is missing. A later load replaces one that is
/// still waiting.
class CharacterTextureView : public Kestrel::ViewBase<> {
public:
    CharacterTextureView();
    ~CharacterTextureView() override;

    /// Takes a stage. Every load does this first.
    virtual void Initialize();
    /// An agent with its weapon, which it swings now and then if `isAttackAnimation`.
    virtual Task<> LoadCharacter(int veyraId, bool isAttackAnimation = false, bool isPlayArrivalEffect = false);
    /// The familiar that the agent wears in slot 1 or 2.
    Task<> LoadFamiliar(int veyraId, int slotNumber, float familiarSize);
    /// A character of the story.
    Task<> LoadCharacterByKeyName(std::string keyName, std::string face, std::string mouth);
    Task<> LoadNPC(int npcId, bool isUnscaledTime);
    /// Gives a character of the story its agent's starting weapon, or takes that away.
    Task<> LoadAdvWeaponModel(std::string keyName, bool isWeapon);

    virtual void Show() { GetNode()->SetActive(true); }
    virtual void Hide() { GetNode()->SetActive(false); }
    void HideCharacter();
    /// Gives the stage up.
    void DestroyObject();

    Task<> FadeRawImage(float endValue, float fadeTime, bool waitFlag);
    void RawImageColorChange(Color color);
    void ChangeFacial(const std::string& facialKey, const std::string& mouthKey);
    Vector3 GetFacialPosition() const;
    /// Fires the trigger of that name, if the model has one.
    void SetPose(const std::string& poseKey);
    void ShowArrivalEffect();
    void SetEnableSpringManager(bool isEnabled);

    Ref<Camera> CharacterCamera() const { return _characterCamera; }
    Ref<Node> CharacterTransform() const { return _characterObject; }

    bool IsInitialized = false;

protected:
    void OnEnable() override;
    void OnDisable() override { HideCharacter(); }
    void Update() override;
    void OnDestroy() override;

    Ref<Node> _characterArea;
    Ref<Node> _characterObject;
    Ref<Animator> _playerAnimator;

private:
    /// Gives the load's number.
    int PreLoad();
    void PostLoad();
    bool KeepsModel(int load, Ref<Node> model) const;
    void PlaceModel(Ref<Node> model);
    Task<bool> LoadWeapon(int load, MasterData::Equipment equipment);
    void AttachWeapons(const MasterData::Equipment& equipment);
    void DestroyWeapons();
    void Animate();
    void HideEffect();

    Ref<Image> _characterRawImage;
    Vector2Int _textureSize{512, 512};
    /// The model stands on the origin, turned by `_characterYaw` degrees from facing the camera.
    Vector3 _cameraPosition{0, 1.3F, 4.6F};
    Vector3 _cameraTarget{0, 0.85F, 0};
    float _fieldOfView = 30;
    float _characterYaw = 0;
    OptionalRef<Node> _arrivalEffectPrefab;
    Vector3 _arrivalEffectPosition;
    Vector3 _arrivalEffectScale = Vector3::One;
    /// Seconds between two attacks. 0 takes the game's constant.
    float _motionInterval = 0;
    FIELDS(_characterRawImage, _textureSize, _cameraPosition, _cameraTarget, _fieldOfView, _characterYaw,
           _arrivalEffectPrefab, _arrivalEffectPosition, _arrivalEffectScale, _motionInterval)

    Ref<Camera> _characterCamera;
    Ref<Node> _characterTextureArea;
    std::array<Ref<Node>, 2> _weaponObjects;
    Ref<SpringBones> _springManager;
    Ref<ModelFaceController> _faceController;
    /// The story's controller, while the weapon's is lent.
    Shared<AnimatorController> _advAnimator;
    Ref<Node> _arrivalEffect;
    Subscription _reveal;
    int _loadCount = 0;
    bool _isWeapon = false;
    bool _isAttackAnimation = false;
    float _motionIntervalCount = 0;
};

} // namespace Quor
