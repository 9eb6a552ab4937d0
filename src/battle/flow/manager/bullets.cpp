/*
 * Holds the part of BattleManager that creates bullets, explosions and blasts. Most come from the
 * model pool through RentAndInitialize, which places, activates and initializes the object and
 * sets its layer; the makers then add direction or size. The meteor takes its own way, since its
 * template is rented and initialized asynchronously.
 */
#include "battle/flow/battle_manager.h"

#include "battle/bullets/bullet_info.h"
#include "battle/bullets/kinds/unit_buff_blast.h"
#include "battle/bullets/kinds/unit_explosion.h"
#include "battle/bullets/kinds/unit_remote_bullet_base.h"
#include "battle/bullets/unit_bullet_base.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/unit_base.h"
#include "protocol/schema/weapons.h"

namespace Quor {

namespace {

// Loads the model on first use and rents it in the same call, so one that is not there at once
// ends in the exception. Position and rotation are reset before activation, because a pooled
// object keeps those of its last use. The node must carry the requested component, which is used
// unchecked.
template <class Bullet>
Ref<Bullet> RentAndInitialize(const std::string& templateName, Vector3 position, Ref<UnitBase> shooter,
                              const MasterData::Weapon& weapon, Shared<BulletInfo> info) {
    const Ref<BattlePoolManager> pools = BattlePoolManager::Instance();
    if (!pools->IsPoolAlready(PoolType::BulletModel, templateName)) {
        pools->LoadObject(PoolType::BulletModel, templateName); // A model that ships with the game is there at once.
    }
    const Ref<Node> object = pools->Rent(PoolType::BulletModel, templateName);
    if (!object) {
        throw std::logic_error("the bullet model \"" + templateName + "\" is not loaded");
    }
    object->SetPosition(position);
    object->SetRotation({});
    object->SetActive(true);
    const Ref<Bullet> bullet = object->GetComponent<Bullet>();
    bullet->Initialize(shooter, weapon, std::move(info));
    BattleManager::SetBulletLayer(shooter->Type, object);
    return bullet;
}

/// Their templates are a ball one unit across.
template <class Blast>
Ref<Blast> WithRadius(Ref<Blast> blast, float radius) {
    // A radius of 1.5 gives a scale of 3, as the scale is the diameter.
    blast->GetNode()->SetLocalScale(Vector3::One * (radius * 2));
    return blast;
}

} // namespace

Ref<UnitBulletBase> BattleManager::MakeBullet(const std::string& templateName, Vector3 position, Vector3 moveDirection,
                                              Ref<UnitBase> shooter, Shared<BulletInfo> info) {
    // Uses the weapon that the shooter holds; the other overload takes any weapon.
    return MakeBullet(templateName, position, moveDirection, shooter, shooter->Weapon, std::move(info));
}

Ref<UnitBulletBase> BattleManager::MakeBullet(const std::string& templateName, Vector3 position, Vector3 moveDirection,
                                              Ref<UnitBase> shooter, const MasterData::Weapon& weapon,
                                              Shared<BulletInfo> info) {
    const auto bullet = RentAndInitialize<UnitBulletBase>(templateName, position, shooter, weapon, std::move(info));
    // Bullets fly level. A direction of (3, 5, 4) becomes (3, 0, 4) and then (0.6, 0, 0.8), so
    // aiming at a higher or lower target changes neither height nor speed.
    bullet->SetMoveDirection(moveDirection.WithY(0).Normalized());
    // Clears what a former use of the pooled bullet may have left.
    bullet->TargetDistance = 0;
    // Needs the direction set above, so it has to come after it.
    bullet->LookAtMoveDirection();
    return bullet;
}

// The target is the one nearest to the shooter, but the direction runs from the bullet's own start
// position, which may lie elsewhere. Without a target no bullet is rented and the result is null,
// which callers must expect.
Ref<UnitBulletBase> BattleManager::MakeBulletToNearestTarget(const std::string& templateName, Vector3 position,
                                                             Ref<UnitBase> shooter, Shared<BulletInfo> info) {
    const Ref<Node> target = GetNearestTarget(shooter->TargetType, shooter->GetNode()->Position());
    if (!target) {
        return nullptr;
    }
    return MakeBullet(templateName, position, target->Position() - position, shooter, std::move(info));
}

Ref<UnitExplosion> BattleManager::MakeExplosion(const std::string& templateName, Vector3 position,
                                                Ref<UnitBase> shooter, const MasterData::Weapon& weapon,
                                                Shared<BulletInfo> info, float radius) {
    // No direction is set, unlike for a bullet; only the size is added.
    return WithRadius(RentAndInitialize<UnitExplosion>(templateName, position, shooter, weapon, info), radius);
}

Ref<UnitBuffBlast> BattleManager::MakeBuffBlast(const std::string& templateName, Vector3 position,
                                                Ref<UnitBase> shooter, const MasterData::Weapon& weapon,
                                                Shared<BulletInfo> info, float radius) {
    return WithRadius(RentAndInitialize<UnitBuffBlast>(templateName, position, shooter, weapon, info), radius);
}

// The weapon is taken by value because the caller's may be gone by the time the awaits resume.
Task<Ref<UnitRemoteBulletBase>> BattleManager::LoadMeteorBullet(Ref<UnitBase> shooter, MasterData::Weapon weapon) {
    const Ref<Node> object =
        co_await BattlePoolManager::Instance()->RentAsync(PoolType::BulletTemplate, "PlayerMeteorBullet");
    const auto meteor = object->GetComponentInChildren<UnitRemoteBulletBase>(Inactive::Include);
    // Initialization is awaited before the node is activated, so the meteor is not seen half set
    // up. This is the reverse of RentAndInitialize, which activates first.
    co_await meteor->InitializeBullet(shooter, weapon, MakeShared<BulletInfo>(shooter, weapon, true));
    object->SetActive(true);
    co_return meteor;
}

void BattleManager::SetBulletLayer(UnitType shooterType, Ref<Node> bullet) {
    // The layers are looked up once, at the first call, and kept for all later bullets.
    static const int friendly = GetLayer(BattleLayers::PlayerBullet);
    static const int hostile = GetLayer(BattleLayers::EnemyBullet);
    if (bullet) {
        // Familiars share the player's bullet layer; only enemies get the hostile one. Child nodes
        // are set too, so that colliders below the root follow the same contact rules.
        bullet->SetLayerRecursively(shooterType == UnitType::Enemy ? hostile : friendly);
    }
}

} // namespace Quor
