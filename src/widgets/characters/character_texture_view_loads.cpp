/*
 * Puts agents, familiars, story characters and NPCs on the view's stage. Such a load starts with
 * PreLoad, which clears the old model, hides the picture and takes a new number from _loadCount.
 * After a wait, KeepsModel compares that number with the current one, so the latest load wins.
 * PlaceModel then sets the model up, LoadWeapon arms agents, and PostLoad reveals the picture.
 * LoadAdvWeaponModel takes a number too, but keeps the model that is standing.
 */
#include "engine/animation/animator.h"
#include "engine/animation/spring_bones.h"
#include "engine/navigation/nav_agent.h"
#include "engine/reactive/streams.h"
#include "engine/render/world/sprite_renderer.h"
#include "engine/ui/graphics/image.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/rates.h"
#include "masterdata/queries/resources.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/weapons.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/adv_characters.h"
#include "protocol/schema/characters.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/npcs.h"
#include "protocol/schema/veyras.h"
#include "protocol/schema/weapons.h"
#include "rules/agents/character_utility.h"
#include "widgets/characters/battle_behaviour.h"
#include "widgets/characters/character_texture_view.h"
#include "widgets/characters/model_controller.h"
#include "widgets/characters/model_face_controller.h"
#include "widgets/characters/weapon_bone.h"

namespace Quor {

namespace {

using LocalAppConst::EquipmentType;

// An empty slot gives an invalid row, on which LoadFamiliar stops with the picture still hidden.
MasterData::Equipment FamiliarInSlot(int veyraId, int slotNumber) {
    for (const auto& piece : CharacterUtility::GetUserEquipmentList(veyraId, EquipmentType::Familiar)) {
        if (piece->SlotNumber == slotNumber) {
            return MasterUtility::GetEquipment(static_cast<int>(piece->EquipmentId));
        }
    }
    return {};
}

// Empties the caller's reference, so discarding the same variable twice does no harm. The node is
// switched off first so that it is out of sight even if its destruction comes later.
void Discard(Ref<Node>& node) {
    if (node) {
        node->SetActive(false);
        node->Destroy();
    }
    node = nullptr;
}

} // namespace

Task<> CharacterTextureView::LoadCharacter(int veyraId, bool isAttackAnimation, bool isPlayArrivalEffect) {
    const int load = PreLoad();
    // Set after PreLoad, which clears the flag.
    _isAttackAnimation = isAttackAnimation;
    const std::string name = MasterUtility::GetCharacterByVeyraId(veyraId).Model();
    const Ref<Node> model = co_await ModelController::Instance()->ResourceLoadVeyraModel(name);
    if (!KeepsModel(load, model)) {
        co_return;
    }
    PlaceModel(model);
    // False means that a later load has begun. Revealing the picture is then that load's task.
    if (!co_await LoadWeapon(load, CharacterUtility::GetEquipment(veyraId, EquipmentType::Weapon))) {
        co_return;
    }
    if (isPlayArrivalEffect) {
        ShowArrivalEffect();
    }
    PostLoad();
}

Task<> CharacterTextureView::LoadFamiliar(int veyraId, int slotNumber, float familiarSize) {
    const int load = PreLoad();
    const MasterData::Equipment equipment = FamiliarInSlot(veyraId, slotNumber);
    if (!equipment.IsValid()) {
        co_return;
    }
    const std::string name = MasterUtility::GetCharacter(equipment.CharacterId()).Model();
    const Ref<Node> model =
        co_await ModelController::Instance()->ResourceLoadModel("FamiliarModel/" + name + ".prefab");
    if (KeepsModel(load, model)) {
        // Scaled before PlaceModel, which keeps the local scale when it changes the parent. A size
        // of 0.5 gives half the template's unit scale.
        model->SetLocalScale(Vector3::One * familiarSize);
        RemoveBattleBehaviour(model);
        PlaceModel(model);
        PostLoad();
    }
}

Task<> CharacterTextureView::LoadCharacterByKeyName(std::string keyName, std::string face, std::string mouth) {
    const int load = PreLoad();
    const MasterData::AdvCharacter row = MasterUtility::GetAdvCharacterByKeyName(keyName);
    // An unknown key loads nothing, yet PostLoad still turns the picture on, with an empty stage.
    if (row.IsValid()) {
        const Ref<Node> model = co_await ModelController::Instance()->ResourceLoadModel(row.CharaPrefab() + ".prefab");
        if (!KeepsModel(load, model)) {
            co_return;
        }
        PlaceModel(model);
        // A row without an agent keeps the normal face that the face controller starts with.
        if (row.VeyraId() != 0) {
            ChangeFacial(face, mouth);
        }
    }
    PostLoad();
}

Task<> CharacterTextureView::LoadNPC(int npcId, bool isUnscaledTime) {
    const int load = PreLoad();
    const std::string name = MasterUtility::GetNpc(npcId).Model();
    const Ref<Node> model = co_await ModelController::Instance()->ResourceLoadModel("NPCModel/" + name + ".prefab");
    if (!KeepsModel(load, model)) {
        co_return;
    }
    RemoveBattleBehaviour(model);
    // Drops the prefab's own turn, so that the yaw of the character area alone decides where the
    // model faces.
    model->SetLocalRotation(Quaternion::Identity);
    PlaceModel(model);
    for (const Ref<Playback>& playback : model->GetComponentsInChildren<Playback>(Inactive::Include)) {
        playback->IsUnscaled = isUnscaledTime;
    }
    PostLoad();
}

Task<> CharacterTextureView::LoadAdvWeaponModel(std::string keyName, bool isWeapon) {
    // Asking twice for the same state must end here. A second request for the weapon would store
    // the weapon's controller in _advAnimator as if it were the story's.
    if (!_characterObject || !_playerAnimator || isWeapon == _isWeapon) {
        co_return;
    }
    _isWeapon = isWeapon;
    // Takes a number without PreLoad, because the model stays. A weapon load that is still waiting
    // becomes out of date and cannot arm the model after the weapon has been taken away.
    const int load = ++_loadCount;
    if (!isWeapon) {
        DestroyWeapons();
        _playerAnimator->SetController(_advAnimator);
        co_return;
    }
    // Saved before LoadWeapon, since AttachWeapons may replace the controller.
    _advAnimator = _playerAnimator->Controller();
    const MasterData::Veyra veyra = MasterUtility::GetVeyra(MasterUtility::GetAdvCharacterByKeyName(keyName).VeyraId());
    if (co_await LoadWeapon(load, MasterUtility::GetEquipment(veyra.InitWeapon()))) {
        PostLoad();
    }
}

int CharacterTextureView::PreLoad() {
    Initialize();
    _reveal.Dispose();
    _characterRawImage->SetEnabled(false);
    // The weapons hang from the model's bones, so they are discarded before it.
    DestroyWeapons();
    Discard(_characterObject);
    _playerAnimator = nullptr;
    _isWeapon = false;
    _isAttackAnimation = false;
    // The constant is kept in the member, so later loads find a positive interval and skip the
    // lookup.
    if (_motionInterval <= 0) {
        _motionInterval = MasterUtility::GetConstFloat("equip_scene_motion_interval");
    }
    _motionIntervalCount = 0;
    return ++_loadCount;
}

/// The picture comes a frame later, when the model has taken its first pose.
void CharacterTextureView::PostLoad() {
    // PlaceModel has already set the layer, but weapons attached since then came with their own.
    if (_characterObject) {
        _characterObject->SetLayerRecursively(_characterTextureArea->Layer());
        HideEffect();
    }
    // PreLoad and DestroyObject dispose this subscription, so a reveal left from an earlier load
    // cannot show a half-built stage. The springs, off since PlaceModel, start together with the
    // picture.
    _reveal = Streams::NextFrame().Subscribe(this, [this] {
        _characterRawImage->SetEnabled(true);
        SetEnableSpringManager(true);
    });
}

/// Destroys a model that arrives after a later load has begun, or after the view's end.
bool CharacterTextureView::KeepsModel(int load, Ref<Node> model) const {
    // Discard empties the local parameter, so the result is false for a late model as well as for
    // a failed load. If load 3 returns when the count is 4, its model is destroyed.
    if (load != _loadCount) {
        Discard(model);
    }
    return static_cast<bool>(model);
}

void CharacterTextureView::PlaceModel(Ref<Node> model) {
    _characterObject = model;
    if (const Ref<NavAgent> agent = model->GetComponent<NavAgent>()) {
        // Switched off before the model is moved, so that navigation does not steer it away from
        // the origin.
        agent->SetEnabled(false);
    }
    model->SetLocalPosition({});
    _springManager = ModelController::InitSpring(model);
    // Runs before SetParent, so the controller records the face position with the model at the
    // scene's origin, without the offset of the stage.
    _faceController = ModelController::LoadModelFaceController(model);
    model->SetParent(_characterArea, Keep::LocalPose);
    model->SetLayerRecursively(_characterTextureArea->Layer());
    for (const Ref<BlobShadow>& shadow : model->GetComponentsInChildren<BlobShadow>(Inactive::Include)) {
        // Shadows take the height of the character area as their floor, wherever the stage stands.
        shadow->GroundHeight = _characterArea->Position().y;
    }
    model->SetActive(true);
    SetEnableSpringManager(false);

    _playerAnimator = model->GetComponentInChildren<Animator>(Inactive::Include);
    if (_playerAnimator) {
        // Disabling the view switches the whole stage off, and the animation should go on from the
        // same state afterwards.
        _playerAnimator->KeepsStateWhenInactive = true;
    }
}

/// False when a later load has taken over. A weapon that is missing leaves the agent unarmed.
Task<bool> CharacterTextureView::LoadWeapon(int load, MasterData::Equipment equipment) {
    // The equipment is passed by value, so the coroutine still holds it for AttachWeapons after
    // this wait.
    const Ref<Node> weapon = co_await ModelController::Instance()->ResourceLoadWeaponModel(equipment.WeaponModel());
    if (KeepsModel(load, weapon)) {
        const Ref<WeaponData> data = weapon->GetComponent<WeaponData>();
        _weaponObjects = {weapon, data && data->PairWeapon ? Clone(Ref<Node>(data->PairWeapon)) : nullptr};
        AttachWeapons(equipment);
    }
    // Compares the numbers again, because KeepsModel is also false for a missing weapon, and that
    // must not stop the load.
    co_return load == _loadCount;
}

void CharacterTextureView::AttachWeapons(const MasterData::Equipment& equipment) {
    ModelController::ShowHandMeshes(_characterObject,
                                    MasterUtility::GetWeapon(equipment.LongWeaponId()).WeaponCategory());
    const Ref<Animator> weaponAnimator = _weaponObjects.front()->GetComponent<Animator>();
    // The weapon's controller replaces the model's, so the motions follow the weapon. A weapon
    // without an animator leaves them as they were.
    if (_playerAnimator && weaponAnimator) {
        _playerAnimator->SetController(weaponAnimator->Controller());
    }

    const std::vector<Ref<WeaponBone>> bones = WeaponBone::Sort(ModelController::GetWeaponBones(_characterObject));
    for (std::size_t i = 0; i < _weaponObjects.size(); ++i) {
        Ref<Node>& weapon = _weaponObjects[i];
        // The sorted bones pair with the weapons by index. With one bone the pair weapon is
        // discarded, and with none both are.
        if (!weapon || i >= bones.size()) {
            Discard(weapon);
            continue;
        }
        weapon->SetParent(bones[i]->GetNode(), Keep::LocalPose);
        // Clears the prefab's own offset, so the weapon sits exactly on its bone.
        weapon->SetLocalPosition({});
        weapon->SetLocalRotation(Quaternion::Identity);
        weapon->SetLocalScale(Vector3::One);
    }
}

void CharacterTextureView::DestroyWeapons() {
    for (Ref<Node>& weapon : _weaponObjects) {
        Discard(weapon);
    }
}

} // namespace Quor
