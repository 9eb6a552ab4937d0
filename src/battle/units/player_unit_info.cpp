/*
 * Assembles one party agent and fires its shots. `Create` adds the unit and copies its weapon,
 * then `Setup` loads the model, weapons, familiars, special move and bullet one after another, and
 * after that `MakeBullet` and `MakeLaser` can rent projectiles from the pool by the stored name.
 * Both aim from the unit's launch point, flat along the ground. The special move reports back
 * through the callbacks and makes the model fully opaque for as long as it lasts.
 */
#include "battle/units/player_unit_info.h"

#include "battle/ai/familiar.h"
#include "battle/ai/familiar_unit.h"
#include "battle/bullets/bullet_info.h"
#include "battle/bullets/kinds/unit_laser.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/agent_motion.h"
#include "battle/units/player_unit.h"
#include "battle/units/special_moves/ougi_info.h"
#include "battle/units/special_moves/ougi_manager.h"
#include "battle/units/special_moves/ougi_timeline_binding.h"
#include "engine/animation/animator.h"
#include "engine/loop/random.h"
#include "framework/components/animator_finish_callback.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/rates.h"
#include "masterdata/queries/resources.h"
#include "persistence/stores/local_user_data_store.h"
#include "protocol/schema/prefab_configurations.h"
#include "protocol/schema/special_skills.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/player_holdings.h"
#include "rules/queries/skills.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"
#include "widgets/characters/character_material_controller.h"
#include "widgets/characters/model_controller.h"
#include "widgets/characters/weapon_bone.h"

namespace Quor {
namespace {

using LocalAppConst::EquipmentType;
using LocalAppConst::IngameVoice;

// Turns an empty load result into an exception that names the resource, which ends `Setup` at that
// step.
Ref<Node> Required(Ref<Node> loaded, const std::string& name) {
    if (!loaded) {
        throw std::runtime_error("cannot load \"" + name + "\"");
    }
    return loaded;
}

void Attach(Ref<Node> node, Ref<Node> parent, float scale = 1) {
    node->SetParent(parent, Keep::LocalPose);
    node->SetLocalPosition(Vector3::Zero);
    node->SetLocalRotation(Quaternion::Identity);
    node->SetLocalScale(Vector3::One * scale);
}

bool DrawVoice(std::string_view chanceKey) {
    // With a rate of 0.3, a draw of 0.2 speaks and a draw of 0.3 does not.
    return Random::Cosmetic().Value() < MasterUtility::GetConstRate(chanceKey);
}

/// 0 when the agent stays silent.
int ChooseVoice(const MasterData::Character& character, IngameVoice voiceType) {
    switch (voiceType) {
    case IngameVoice::Attack: {
        // The line is picked before the chance is drawn, so both draws are used up even when the
        // agent stays silent.
        const int voiceId = Random::Cosmetic().Range(0, 2) == 0 ? character.VoiceAttack1() : character.VoiceAttack2();
        return DrawVoice("voice_prob_attack") ? voiceId : 0;
    }
    case IngameVoice::Damaged:
        return DrawVoice("voice_prob_damaged") ? character.VoiceDamaged() : 0;
    case IngameVoice::Dead:
        return DrawVoice("voice_prob_dead") ? character.VoiceDead() : 0;
    default:
        return 0;
    }
}

} // namespace

PlayerUnitInfo::PlayerUnitInfo() = default;
PlayerUnitInfo::~PlayerUnitInfo() = default;

Owned<PlayerUnitInfo> PlayerUnitInfo::Create(int userVeyraId, Ref<Node> parent) {
    const MasterData::Veyra veyra = MasterUtility::GetVeyraByUserVeyraId(userVeyraId);
    if (!veyra.IsValid()) {
        return nullptr;
    }
    const auto agent = New<PlayerUnitInfo>();
    agent->UserVeyraId = userVeyraId;
    agent->VeyraId = veyra.Id();
    agent->CharacterId = veyra.CharacterId();
    agent->_bulletSpeed = CharacterUtility::GetEquipmentSpeed(veyra.Id());
    agent->Unit = parent->AddComponent<PlayerUnit>();
    agent->Unit->Initialize(veyra.CharacterId());
    // Copied only after `Initialize`, which is where the unit chooses its weapon.
    agent->Weapon = agent->Unit->Weapon;
    return agent;
}

// The order matters: weapons hang on the bones of the loaded model, and the animation set-up reads
// both the model and the first weapon. The callbacks are taken by value because the coroutine
// still needs them after it has been suspended.
Task<> PlayerUnitInfo::Setup(Ref<Node> characterParent, Ref<Node> ougiParent, Callbacks callbacks) {
    co_await LoadCharacter(characterParent);
    co_await LoadWeapons();
    InitAnimation(callbacks);
    co_await LoadFamiliars();
    co_await LoadOugi(ougiParent, callbacks);
    co_await LoadBullet();
}

Task<> PlayerUnitInfo::LoadCharacter(Ref<Node> parent) {
    const std::string name = Unit->Character.Model();
    Character = Required(co_await ModelController::Instance()->ResourceLoadVeyraModel(name), name);
    Attach(Character, parent, ThousandthRateToFloat(Unit->Character.IngameScale()));

    CharacterMaterialController = ModelController::LoadModelCharacterMaterialController(Character);
    // Without saved options `_alpha` keeps its default of 1, which is fully opaque.
    if (const auto options = GetDataStore<LocalUserDataStore>()->LocalUserData.Value()) {
        _alpha = options->PlayerBulletAlpha();
    }
    SetAlpha(_alpha);
}

Task<> PlayerUnitInfo::LoadWeapons() {
    const std::string name = Unit->EquipmentWeapon.WeaponModel();
    Weapons[0] = Required(co_await ModelController::Instance()->ResourceLoadWeaponModel(name), name);
    // The first weapon's own data says whether there is a twin. Without one, the second slot stays
    // empty.
    if (const auto data = Weapons[0]->GetComponent<WeaponData>(); data && data->PairWeapon) {
        Weapons[1] = Clone(Ref<Node>(data->PairWeapon));
    }
    ModelController::ShowHandMeshes(Character, Weapon.WeaponCategory());

    const auto bones = WeaponBone::Sort(ModelController::GetWeaponBones(Character));
    // Stops at the first empty slot, so a single weapon uses only the first sorted bone. A pair
    // needs two bones, and `at` does not let a missing one pass.
    for (std::size_t slot = 0; slot < Weapons.size() && Weapons[slot]; ++slot) {
        Attach(Weapons[slot], bones.at(slot)->GetNode());
    }
    // Done after the weapons are attached, so that they take the unit's layer together with the
    // model.
    Character->SetLayerRecursively(Unit->GetNode()->Layer());
}

void PlayerUnitInfo::InitAnimation(const Callbacks& callbacks) {
    // A weapon brings the motions that go with it.
    Animator = Character->GetComponentInChildren<Quor::Animator>();
    if (const auto motions = Weapons[0]->GetComponent<Quor::Animator>()) {
        Animator->SetController(motions->Controller());
    }
    // Read after the controller has been exchanged, so that the defaults belong to the motions in
    // use.
    DefaultAttackAnimationSpeed = Animator->GetFloat(AgentMotion::AttackSpeed);
    DefaultMeleeAnimationSpeed = Animator->GetFloat(AgentMotion::MeleeSpeed);
    AnimationFinishCallback = Animator->GetNode()->AddComponent<AnimatorFinishCallback>();
    AnimationFinishCallback->OnFinishCallback().Subscribe(this, callbacks.OnDeadAnimationEnd);

    const auto timing = MasterUtility::GetPrefabConfiguration(Unit->EquipmentWeapon.WeaponModel());
    AttackDelayTime1 = ThousandthRateToFloat(timing.AttackToDelayTime1());
    AttackDelayTime2 = ThousandthRateToFloat(timing.AttackToDelayTime2());
}

Task<> PlayerUnitInfo::LoadFamiliars() {
    const auto worn = CharacterUtility::GetUserEquipmentList(VeyraId, EquipmentType::Familiar);
    // Gives null past the end of the list, so two places are always passed on: with one familiar
    // worn, the second is null.
    const auto wornAt = [&](int index) { return index < worn.Count() ? worn[index] : nullptr; };
    Familiar = Unit->GetNode()->AddComponent<Quor::Familiar>();
    co_await Familiar->Initialize(Unit, wornAt(0), wornAt(1));
}

Task<> PlayerUnitInfo::LoadOugi(Ref<Node> parent, Callbacks callbacks) {
    const MasterData::SpecialSkill skill = MasterUtility::GetSpecialSkill(Unit->Veyra.SpecialSkill());
    // An agent without a special move is no error; `OugiInfo` simply stays empty.
    if (!skill.IsValid()) {
        co_return;
    }
    const Ref<BattlePoolManager> pools = BattlePoolManager::Instance();
    const Ref<Node> object =
        Required(co_await pools->RentAsync(PoolType::Ougi, skill.Prefab(), CacheArea::Permanent), skill.Prefab());
    object->SetParent(parent, Keep::LocalPose);

    const auto manager = object->GetComponentInChildren<OugiManager>(Inactive::Include);
    // The binding sits on the parent and not on the rented object, which only brings the manager.
    const auto binding = parent->GetComponent<OugiTimelineBinding>();
    OugiInfo = Share(Quor::OugiInfo{skill.Id(), object, binding, manager});
    // Awaited before the manager is bound and subscribed to, so the director handed over is
    // already initialised.
    co_await manager->Initialized(Unit);
    binding->SetOugiDirector(manager);

    manager->StartTimelineObservable().Subscribe(this, [this, callbacks] {
        callbacks.OnStartOugiTimeline();
        // Passes 1 directly and leaves `_alpha` alone, so the player's setting is still there to
        // restore.
        SetAlpha(1);
    });
    manager->EndTimelineObservable().Subscribe(this, callbacks.OnEndOugiTimeline);
    // Opacity returns here and not at the end of the timeline, because the move may go on after
    // its timeline.
    manager->EndOugiObservable().Subscribe(this, [this, callbacks] {
        callbacks.OnEndOugi();
        SetAlpha(_alpha);
    });
}

Task<> PlayerUnitInfo::LoadBullet() {
    const Ref<BattlePoolManager> pools = BattlePoolManager::Instance();
    _bulletName = Weapon.AmmoModel();
    // Loads the template in advance, since `GetBullet` later rents by this name without waiting.
    co_await pools->LoadObject(PoolType::BulletModel, _bulletName);
    const Ref<Node> bullet = Required(pools->GetTemplate(PoolType::BulletModel, _bulletName), _bulletName);

    const bool isLance = Weapon.WeaponCategory() == LocalAppConst::WeaponCategory::Lance;
    // Both must hold: a lance whose bullet has no `UnitLaser` fires ordinary bullets, and so does
    // any other category.
    IsLaser = isLance && bullet->GetComponent<UnitLaser>();
}

void PlayerUnitInfo::SetAlpha(float alpha) const {
    if (CharacterMaterialController) {
        // The controller may be missing, in which case the model keeps its own opacity.
        CharacterMaterialController->SetAlpha(alpha);
    }
}

Ref<Node> PlayerUnitInfo::GetBullet() const {
    const Ref<Node> bullet = BattlePoolManager::Instance()->Rent(PoolType::BulletModel, _bulletName);
    bullet->SetPosition(Unit->GetBulletLaunchTransform()->Position());
    return bullet;
}

Ref<UnitBulletBase> PlayerUnitInfo::MakeBullet(float worldHeight, Ref<Node> enemy, Ref<CapsuleCollider> enemyCollider) {
    if (!enemy) {
        return nullptr;
    }
    Unit->InitializeTarget(enemy, enemyCollider);
    const Ref<Node> node = GetBullet();
    // Remembered before `Initialize` and set again afterwards, so the bullet leaves from the
    // launch point whatever that call does to its position.
    const Vector3 launch = node->Position();
    const auto bullet = node->GetComponent<UnitBulletBase>();
    bullet->Initialize(Unit, Weapon, MakeShared<BulletInfo>(Unit, Weapon, true));

    node->SetTag({});
    node->SetPosition(launch);
    node->SetLocalScale(Vector3::One * ThousandthRateToFloat(Weapon.AmmoScale()));
    // Switched on only once place and scale are set, so it does not appear where it was last used.
    node->SetActive(true);
    bullet->SetMoveDirection(AimAt(enemy));
    // Measured from the launch point moved to `worldHeight`. For a launch at (0, 1.2, 0), a height
    // of 0 and an enemy at (3, 0, 4), the distance is 5.
    bullet->TargetDistance = Distance(enemy->Position(), launch.WithY(worldHeight));
    // Has to follow `SetMoveDirection`, whose result it turns the bullet to.
    bullet->LookAtMoveDirection();
    bullet->SetSpeed(_bulletSpeed);
    return bullet;
}

Ref<UnitBulletBase> PlayerUnitInfo::MakeLaser(Ref<Node> enemy) {
    if (!enemy) {
        return nullptr;
    }
    Unit->InitializeTarget(enemy, nullptr);
    const Ref<Node> node = GetBullet();
    // Only the x axis takes the ammo scale, so the beam gets wider or narrower while y and z stay
    // at 1.
    node->SetLocalScale(Vector3::One.WithX(ThousandthRateToFloat(Weapon.AmmoScale())));
    node->SetRotation(Quaternion::LookRotation(AimAt(enemy)));

    const auto laser = node->GetComponent<UnitLaser>();
    laser->Initialize(Unit, Weapon, MakeShared<BulletInfo>(Unit, Weapon, true));
    node->SetActive(true);
    // Lets the laser rent further bullets of the same kind by itself, each placed at the launch
    // point.
    laser->SetInstantiateBullet([agent = Ref<PlayerUnitInfo>(this)] { return agent->GetBullet(); });
    laser->SetMoveDirection(AimAt(enemy));
    return laser;
}

Vector3 PlayerUnitInfo::AimAt(Ref<Node> enemy) const {
    // Dropping the height keeps shots level. The result is not normalised: from (1, 1.5, 2) to (4,
    // 0, 6) it is (3, 0, 4), with length 5.
    return (enemy->Position() - Unit->GetBulletLaunchTransform()->Position()).WithY(0);
}

void PlayerUnitInfo::FamiliarCancelAttack() const {
    // Needs `LoadFamiliars` to have run, because `Familiar` is used without a check.
    for (const Ref<FamiliarUnit>& familiar : Familiar->Units()) {
        familiar->InitPhantomLine();
    }
}

void PlayerUnitInfo::PlayVoice(IngameVoice voiceType) const {
    if (const int voiceId = ChooseVoice(Unit->Character, voiceType); voiceId > 0) {
        SoundManager::Instance()->Voice()->PlayToMasterId(voiceId);
    }
}

} // namespace Quor
