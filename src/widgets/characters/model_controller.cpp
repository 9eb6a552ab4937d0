/*
 * Turns model names into asset addresses and hands out either copies or load handles. The methods
 * that return a task go through LoadAsset, which keeps one handle per address, and clone the
 * loaded template. The static loaders skip that cache and start a load whose handle belongs to the
 * caller. The cache is emptied when a scene is unloaded. The remaining helpers find parts of a
 * model and set them up.
 */
#include "widgets/characters/model_controller.h"

#include "engine/animation/animator.h"
#include "engine/animation/spring_bones.h"
#include "engine/scene/scenes.h"
#include "framework/assets/remote_asset_utility.h"
#include "protocol/local_app_const.h"
#include "widgets/characters/character_material_controller.h"
#include "widgets/characters/model_face_controller.h"
#include "widgets/characters/weapon_bone.h"

namespace Quor {
namespace {

using Kestrel::RemoteAssetUtility;

// The folder brings its own slash: "EnemyModel/" and "wolf" give "EnemyModel/wolf.prefab".
std::string AddressOf(const char* folder, const std::string& name) {
    return folder + name + ".prefab";
}

// The handle is not entered in the cache, so ReleaseAll never frees it.
ModelController::TemplateHandle StartLoad(const char* folder, const std::string& name) {
    return RemoteAssetUtility::GetAssetHandle<Node>(AddressOf(folder, name));
}

template <class Part>
Ref<Part> FindAndInitialize(Ref<Node> modelObject) {
    // A null model gives a null part. A part that is found is initialized on each call, before the
    // caller sees it.
    const Ref<Part> part = modelObject ? modelObject->GetComponentInChildren<Part>() : nullptr;
    if (part) {
        part->Initialize();
    }
    return part;
}

} // namespace

void ModelController::OnCreate() {
    Singleton::OnCreate();
    Scenes::OnUnloaded().Subscribe(this, [this] { ReleaseAll(); });
}

void ModelController::ReleaseAll() {
    // The map is emptied before the handles are released, so a load that starts meanwhile gets a
    // fresh entry and cannot disturb the loop.
    for (const auto& [address, handle] : std::exchange(_remoteAssetOperationList, {})) {
        RemoteAssetUtility::ReleaseHandle(handle);
    }
}

ModelController::TemplateHandle ModelController::LoadAsset(const std::string& address) {
    // Adds an empty handle only if the address is new. Two requests for one model share a handle
    // even while it is loading, and a failed one also stays until the next unload.
    const auto [entry, isNew] = _remoteAssetOperationList.try_emplace(address);
    if (isNew) {
        entry->second = RemoteAssetUtility::GetAssetHandle<Node>(address);
    }
    return entry->second;
}

// The path is passed by value because the coroutine may outlive the caller's string.
Task<Ref<Node>> ModelController::ResourceLoadModel(std::string path) {
    const Ref<Node> original = co_await LoadAsset(path);
    co_return original ? Clone(original) : nullptr;
}

Task<Ref<Node>> ModelController::ResourceLoadVeyraModel(const std::string& name) {
    // The address is built before the task is returned, so the name need not outlive this call.
    return ResourceLoadModel(AddressOf("VeyrasModel/", name));
}

Task<Ref<Node>> ModelController::ResourceLoadWeaponModel(const std::string& name) {
    return ResourceLoadModel(AddressOf("WeaponsModel/", name));
}

ModelController::TemplateHandle ModelController::ResourceLoadFamiliarModel(const std::string& name) {
    return StartLoad("FamiliarModel/", name);
}

ModelController::TemplateHandle ModelController::ResourceLoadEnemyModel(const std::string& name) {
    return StartLoad("EnemyModel/", name);
}

ModelController::TemplateHandle ModelController::ResourceLoadNPCModel(const std::string& name) {
    return StartLoad("NPCModel/", name);
}

ModelController::TemplateHandle ModelController::ResourceLoadOugi(const std::string& name) {
    return StartLoad("OugiModel/", name);
}

ModelController::TemplateHandle ModelController::LoadBulletTemplate(const std::string& name) {
    return StartLoad("BulletTemplate/", name);
}

ModelController::TemplateHandle ModelController::LoadBulletModel(const std::string& name) {
    return StartLoad("BulletModel/", name);
}

ModelController::TemplateHandle ModelController::LoadBulletMuzzleEfefctModel(const std::string& name) {
    return StartLoad("MuzzleEffectModel/", name);
}

ModelController::TemplateHandle ModelController::LoadBuffEffectTemplate(const std::string& name) {
    return StartLoad("BuffEffect/", name);
}

Ref<Animator> ModelController::GetModelAnimator(Ref<Node> modelObject) {
    return modelObject->GetComponentInChildren<Animator>();
}

std::vector<Ref<WeaponBone>> ModelController::GetWeaponBones(Ref<Node> modelObject) {
    return modelObject->GetComponentsInChildren<WeaponBone>();
}

void ModelController::ShowHandMeshes(Ref<Node> modelObject, int weaponCategory) {
    const bool isKnuckle = weaponCategory == LocalAppConst::WeaponCategory::Knuckle;
    // The lists of hand meshes live on the spring component, so a model without one is left
    // unchanged.
    const auto meshes = modelObject->GetComponentInChildren<SpringBones>();
    if (!meshes) {
        return;
    }
    // Both lists are set on each call, so going from knuckles to another category brings the
    // default meshes back.
    for (const Ref<Node>& mesh : meshes->DefaultMeshes) {
        mesh->SetActive(!isKnuckle);
    }
    for (const Ref<Node>& mesh : meshes->SpecialMeshes) {
        mesh->SetActive(isKnuckle);
    }
}

Ref<SpringBones> ModelController::InitSpring(Ref<Node> modelObject) {
    const Ref<SpringBones> springs = modelObject->GetComponentInChildren<SpringBones>();
    // Resets the bones so that the springs do not start from an earlier pose.
    if (springs) {
        springs->ResetBones();
    }
    return springs;
}

Ref<ModelFaceController> ModelController::LoadModelFaceController(Ref<Node> modelObject) {
    return FindAndInitialize<ModelFaceController>(modelObject);
}

Ref<CharacterMaterialController> ModelController::LoadModelCharacterMaterialController(Ref<Node> modelObject) {
    return FindAndInitialize<CharacterMaterialController>(modelObject);
}

} // namespace Quor
