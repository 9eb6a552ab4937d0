// Effects that a special move sends after each enemy. They are children of their prey, and hurt nobody else.

#include "battle/ai/enemy_unit.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/damage/unit_damage_parameter.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "battle/units/player_unit.h"
#include "battle/units/player_unit_info.h"
#include "battle/units/special_moves/ougi_info.h"
#include "battle/units/special_moves/ougi_targets.h"
#include "engine/animation/animator.h"
#include "engine/assets/templates.h"
#include "engine/async/wait.h"
#include "engine/loop/time.h"
#include "engine/render/world/particles.h"
#include "framework/extensions/number_extensions.h"
#include "protocol/schema/special_skills.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/skills.h"

#include <cmath>

namespace Quor {
namespace {

constexpr float EffectLifeSeconds = 5;

/// The base of those effects: it flies straight, and ends by itself.
class OugiHunter : public Component, public ContactListener {
public:
    /// The buff that it leaves on its prey, if it leaves any.
    virtual void Initialized(int buffId) {}

protected:
    /// In units a second, along its own axes.
    explicit OugiHunter(Vector3 velocity) : _velocity(velocity) {}

    virtual void Strike(Ref<EnemyUnit> enemy) = 0;

    void Start() override {
        _veyraInfo = PlayerManager::Instance()->GetPlayer()->CurrentVeyra();
        GetNode()->DestroyAfter(EffectLifeSeconds);
    }

    int Attack() const {
        return CharacterUtility::GetUserVeyraTotalAttack(_veyraInfo->VeyraId, WeaponTakeType::Higher);
    }
    int DamageRate() const { return MasterUtility::GetSpecialSkill(_veyraInfo->OugiInfo->SpecialAttackId).ValueA(); }

    static void Hurt(Ref<EnemyUnit> enemy, int damage) {
        const Ref<PlayerUnit> attacker = PlayerManager::Instance()->GetPlayer()->CurrentUnit();
        UnitDamageParameter hit{.DamageValue = damage, .AttackerUnit = attacker};
        enemy->Damage(hit);
    }

    Vector3 _velocity;

private:
    void Update() override {
        GetNode()->SetPosition(GetNode()->Position() + GetNode()->Rotation() * _velocity * Time::Delta());
    }

    /// Its prey has gone back to the pool, and must not come out with it again.
    void OnDisable() override { GetNode()->Destroy(); }

    void OnTriggerEnter(Ref<Collider> other) override {
        const Ref<Node> touched = other->GetNode();
        if (_veyraInfo && touched->Tag() == BattleTags::Enemy && touched == GetNode()->Parent()) {
            Strike(touched->GetComponent<EnemyUnit>());
        }
    }

    Ref<PlayerUnitInfo> _veyraInfo;
};

/// A double of the agent that dashes through its prey.
class IrvenaAvatorControll final : public OugiHunter {
public:
    IrvenaAvatorControll() : OugiHunter(Vector3::Forward * Speed) {}

    void Initialized(int buffId) override { _buffId = buffId; }

private:
    static constexpr float Speed = 50;
    static constexpr std::string_view ThrustEffect = "effects/special_moves/irvena_thrust";

    void Start() override {
        OugiHunter::Start();
        _playerAnimator->SetBool("IsMove", true);
    }

    void Strike(Ref<EnemyUnit> enemy) override {
        const float damage = ThousandthRateToFloat(DamageRate()) * static_cast<float>(Attack());
        Hurt(enemy, static_cast<int>(std::ceil(damage)));
        if (_buffId > 0) {
            enemy->BuffManager->OugiAddBuff(_buffId);
        }
        const Ref<Node> thrust =
            Clone(Templates::Load(ThrustEffect), enemy->GetNode()->Position(), GetNode()->Rotation());
        thrust->DestroyAfter(EffectLifeSeconds);
    }

    Ref<Animator> _playerAnimator;
    FIELDS(_playerAnimator)

    int _buffId = 0;
};

/// A projectile that bursts a moment after it has touched its prey.
class BurstingHunter : public OugiHunter {
protected:
    explicit BurstingHunter(Vector3 direction) : OugiHunter(direction * Speed) {}

    void Strike(Ref<EnemyUnit> enemy) override {
        _particleSystem->Stop();
        StartRoutine(ExPloadDamage(FuseSeconds, enemy));
    }

private:
    static constexpr float Speed = 40;
    static constexpr float FuseSeconds = 0.2F;

    Routine ExPloadDamage(float waitTime, Ref<EnemyUnit> enemy) {
        co_await Delay(waitTime);
        // Not a child of the enemy, which would take it into its pool.
        const Ref<Node> explosion = Clone(_explosionEffect, enemy->GetNode()->Position(), Quaternion::Identity);
        explosion->SetActive(true);
        explosion->DestroyAfter(EffectLifeSeconds);
        Hurt(enemy, Attack() * ThousandthRate(DamageRate()));
    }

    Ref<Node> _explosionEffect;
    Ref<Particles> _particleSystem;
    FIELDS(_explosionEffect, _particleSystem)
};

/// Flies ahead.
class LenmiEffectControll final : public BurstingHunter {
public:
    LenmiEffectControll() : BurstingHunter(Vector3::Forward) {}
};

/// Drops from above, and stays where it strikes.
class DovraneEffectControll final : public BurstingHunter {
public:
    DovraneEffectControll() : BurstingHunter(Vector3::Down) {}

private:
    void Strike(Ref<EnemyUnit> enemy) override {
        _velocity = Vector3::Zero;
        BurstingHunter::Strike(enemy);
    }
};

/// While a timeline shows it, sends a hunter after one enemy after another.
class OugiHunterSpawner final : public Component {
    void OnEnable() override { StartRoutine(SendAll()); }

    Routine SendAll() {
        const std::vector<Ref<EnemyUnit>> enemies = OugiTargets::All();
        for (const Ref<EnemyUnit>& enemy : enemies) {
            if (OugiTargets::IsTarget(enemy)) {
                Send(enemy->GetNode());
                co_await Delay(_seconds / static_cast<float>(enemies.size()));
            }
        }
    }

    void Send(Ref<Node> prey) {
        const Ref<Player> player = PlayerManager::Instance()->GetPlayer();
        const Quaternion heading =
            Quaternion::LookRotation((prey->Position() - player->GetNode()->Position()).WithY(0));
        const Ref<OugiHunter> hunter = Clone(_hunter, prey->Position() + heading * _startOffset, heading);
        hunter->GetNode()->SetParent(prey);
        hunter->Initialized(MasterUtility::GetSpecialSkill(player->CurrentVeyra()->OugiInfo->SpecialAttackId).ValueD());
        hunter->GetNode()->SetActive(true);
    }

    Ref<OugiHunter> _hunter;
    /// From the prey, with z pointing away from the player.
    Vector3 _startOffset;
    /// For sending them all.
    float _seconds = 0.5F;
    FIELDS(_hunter, _startOffset, _seconds)
};

} // namespace

REGISTER_COMPONENT(IrvenaAvatorControll);
REGISTER_COMPONENT(LenmiEffectControll);
REGISTER_COMPONENT(DovraneEffectControll);
REGISTER_COMPONENT(OugiHunterSpawner);

} // namespace Quor
