#pragma once

#include "framework/assets/asset_handle.h"
#include "framework/core/singleton.h"

#include <map>

namespace Quor {

class Animator;
class CharacterMaterialController;
class ModelFaceController;
class SpringBones;
class WeaponBone;

/// Loads models by name, and finds their parts. What it has cached is released when a scene is unloaded.
class ModelController final : public Singleton<ModelController> {
public:
    using TemplateHandle = Kestrel::LoadHandle<Ref<Node>>;

    /// These give a new copy at the top of the active scene, or nothing when the load fails.
    Task<Ref<Node>> ResourceLoadModel(std::string path);
    Task<Ref<Node>> LoadSceneObject(std::string path) { return ResourceLoadModel(std::move(path)); }
    Task<Ref<Node>> ResourceLoadVeyraModel(const std::string& name);
    Task<Ref<Node>> ResourceLoadWeaponModel(const std::string& name);

    /// These start loading a template, for a pool. The caller releases the handle.
    static TemplateHandle ResourceLoadFamiliarModel(const std::string& name);
    static TemplateHandle ResourceLoadEnemyModel(const std::string& name);
    static TemplateHandle ResourceLoadNPCModel(const std::string& name);
    static TemplateHandle ResourceLoadOugi(const std::string& name);
    static TemplateHandle LoadBulletTemplate(const std::string& name);
    static TemplateHandle LoadBulletModel(const std::string& name);
    static TemplateHandle LoadBulletMuzzleEfefctModel(const std::string& name);
    static TemplateHandle LoadBuffEffectTemplate(const std::string& name);

    static Ref<Animator> GetModelAnimator(Ref<Node> modelObject);
    static std::vector<Ref<WeaponBone>> GetWeaponBones(Ref<Node> modelObject);
    /// Knuckles take the place of the hands.
    static void ShowHandMeshes(Ref<Node> modelObject, int weaponCategory);
    /// These three give the part ready for use, or nothing when the model has none.
    static Ref<SpringBones> InitSpring(Ref<Node> modelObject);
    static Ref<ModelFaceController> LoadModelFaceController(Ref<Node> modelObject);
    static Ref<CharacterMaterialController> LoadModelCharacterMaterialController(Ref<Node> modelObject);

private:
    void OnCreate() override;
    TemplateHandle LoadAsset(const std::string& address);
    void ReleaseAll();

    std::map<std::string, TemplateHandle> _remoteAssetOperationList;
};

} // namespace Quor
