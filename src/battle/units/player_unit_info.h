#pragma once

#include "base/shared.h"
#include "engine/async/task.h"
#include "engine/math/vector.h"
#include "engine/scene/object.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/fwd.h"
#include "protocol/schema/weapons.h"

#include <array>
#include <functional>

namespace Quor {

class Animator;
class AnimatorFinishCallback;
class CapsuleCollider;
class CharacterMaterialController;
class Familiar;
class Node;
class PlayerUnit;
class UnitBulletBase;
struct OugiInfo;

/// One agent of the party: its unit, model, weapons, familiars and special move.
class PlayerUnitInfo final : public Object {
public:
    /// What the agent reports to the player.
    struct Callbacks {
        std::function<void(const std::string& clipName)> OnDeadAnimationEnd;
        std::function<void()> OnStartOugiTimeline;
        std::function<void()> OnEndOugiTimeline;
        std::function<void()> OnEndOugi;
    };

    PlayerUnitInfo();
    ~PlayerUnitInfo() override;

    /// Adds the agent's unit to `parent`. Empty for an empty place in the party.
    static Owned<PlayerUnitInfo> Create(int userVeyraId, Ref<Node> parent);
    /// Loads what the agent needs. Throws when something of that is missing.
    Task<> Setup(Ref<Node> characterParent, Ref<Node> ougiParent, Callbacks callbacks);

    /// Inactive, at the launch point.
    Ref<Node> GetBullet() const;
    /// Both give none without an enemy.
    Ref<UnitBulletBase> MakeBullet(float worldHeight, Ref<Node> enemy, Ref<CapsuleCollider> enemyCollider);
    Ref<UnitBulletBase> MakeLaser(Ref<Node> enemy);

    void FamiliarCancelAttack() const;

    /// Speaks only now and then.
    void PlayVoice(LocalAppConst::IngameVoice voiceType) const;

    int UserVeyraId = 0;
    int VeyraId = 0;
    int CharacterId = 0;
    MasterData::Weapon Weapon;
    bool IsLaser = false;
    Ref<PlayerUnit> Unit;

    /// The model, and the weapon with its twin if it has one.
    Ref<Node> Character;
    std::array<Ref<Node>, 2> Weapons;
    Ref<Quor::CharacterMaterialController> CharacterMaterialController;
    Ref<Quor::Animator> Animator;
    Ref<AnimatorFinishCallback> AnimationFinishCallback;
    Ref<Quor::Familiar> Familiar;
    /// Empty when the agent has no special move.
    Shared<Quor::OugiInfo> OugiInfo;

    /// Seconds from the start of an attack to the shot, and to the swing.
    float AttackDelayTime1 = 0;
    float AttackDelayTime2 = 0;
    float DefaultAttackAnimationSpeed = 1;
    float DefaultMeleeAnimationSpeed = 1;

private:
    Task<> LoadCharacter(Ref<Node> parent);
    Task<> LoadWeapons();
    void InitAnimation(const Callbacks& callbacks);
    Task<> LoadFamiliars();
    Task<> LoadOugi(Ref<Node> parent, Callbacks callbacks);
    Task<> LoadBullet();
    void SetAlpha(float alpha) const;
    Vector3 AimAt(Ref<Node> enemy) const;

    std::string _bulletName;
    float _bulletSpeed = 0;
    /// The player's setting, which a special move overrides while it plays.
    float _alpha = 1;
};

} // namespace Quor
