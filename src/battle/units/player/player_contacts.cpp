/*
 * Hurts and pushes the player while it touches an enemy, a harmful floor or a saw. The trigger
 * callbacks only keep three lists of touched nodes, sorted by tag through HazardOf;
 * UpdateCollisionDamage, called from Update, runs the guards down and then works through the
 * lists. Each kind has its own guard, so a hit by one does not ward off the others. The damage
 * itself is settled by the Damage that takes a UnitDamageParameter.
 */
#include "battle/ai/enemy_unit.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/damage/unit_damage_parameter.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_unit.h"
#include "engine/loop/time.h"
#include "engine/physics/collider.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/skills.h"

#include <algorithm>

namespace Quor {
namespace {

bool IsCollisionStayObstacle(const Ref<Node>& object) {
    return object && object->IsActiveInHierarchy();
}

bool IsCollisionStayEnemy(const Ref<Node>& object) {
    const auto enemy = IsCollisionStayObstacle(object) ? object->GetComponent<EnemyUnit>() : nullptr;
    return enemy && enemy->CanAttackTarget();
}

int GetCollisionAttack(const MasterData::Character& enemy) {
    const int grade = BattleManager::Instance()->Stage.EnemyGrade();
    return CharacterUtility::CalcGrowth(enemy.CollisionAttack(),
                                        MasterUtility::GetGrowth(enemy.CollisionAttackGradeGrowth(), grade));
}

} // namespace

// Null for other tags, which makes both trigger callbacks ignore the node.
ContactHazard* Player::HazardOf(const Node& object) {
    if (object.Tag() == BattleTags::Enemy) {
        return &_enemyContacts;
    }
    if (object.Tag() == BattleTags::SpecialObstacleFloor) {
        return &_floorContacts;
    }
    return object.Tag() == BattleTags::SpecialObstacleSaw ? &_sawContacts : nullptr;
}

void Player::OnTriggerEnter(Ref<Quor::Collider> other) {
    const Ref<Node> object = other->GetNode();
    ContactHazard* hazard = HazardOf(*object);
    // Keeps a node that enters with several colliders from being listed twice.
    if (hazard && std::ranges::find(hazard->Touching, object) == hazard->Touching.end()) {
        hazard->Touching.push_back(object);
    }
}

void Player::OnTriggerExit(Ref<Quor::Collider> other) {
    if (ContactHazard* hazard = HazardOf(*other->GetNode())) {
        std::erase(hazard->Touching, other->GetNode());
    }
}

void Player::OnSpecialObstacleListClear() {
    _floorContacts.Touching.clear();
    _sawContacts.Touching.clear();
}

void Player::UpdateCollisionDamage() {
    // Guards run down before the damage, so a grace that ends in this frame lets a hit through at
    // once.
    for (GuardInterval* guard : {&_hitGuard, &_enemyContacts.Guard, &_floorContacts.Guard, &_sawContacts.Guard}) {
        guard->Advance(Time::Delta());
    }
    const Ref<BattleManager> battle = BattleManager::Instance();
    if (!battle->IsStageCleared()) {
        UpdateCollisionDamageEnemy();
        UpdateCollisionDamageObstacle(_floorContacts, battle->FloorDamage);
        UpdateCollisionDamageObstacle(_sawContacts, battle->SawDamage);
    }
}

void Player::UpdateCollisionDamageEnemy() {
    // Drops nodes that are gone or inactive without waiting for OnTriggerExit. What stays has an
    // EnemyUnit, so the loop needs no null test.
    std::erase_if(_enemyContacts.Touching, std::not_fn(IsCollisionStayEnemy));
    // Loops over a copy, as Damage calls handlers that might change the list.
    for (const Ref<Node>& object : std::vector(_enemyContacts.Touching)) {
        const auto enemy = object->GetComponent<EnemyUnit>();
        if (enemy->Character.PhysicalType() == CharacterPhysicalType::Physical) {
            CheckKnockBack(*enemy);
        }
        if (enemy->CanAttack()) {
            Damage(enemy);
        }
    }
}

void Player::CheckKnockBack(const EnemyUnit& enemy) {
    // _isStopping is still the value of the last Move, which comes later in Update.
    const bool isRammed = enemy.GetState() == AIUnitBase::State::Attack && _isStopping;
    const float distance = isRammed ? _knockBackPower : _knockBackMinPower;
    if (distance != 0 && !KnockBackInfo.InInKnockBackInterval()) {
        const Vector3 away = (GetNode()->Position() - enemy.GetNode()->Position()).Normalized();
        KnockBackInfo.SetInfo(CurrentUnit()->CapsuleColliderInfo, distance, away, true);
    }
}

// With two enemies touching in one frame, the first whose attack is not 0 starts the guard and the
// second then does no damage. The guard starts even if the call below returns 0.
int Player::Damage(Ref<EnemyUnit> enemy) {
    const int damage = _enemyContacts.Guard.IsRunning() ? 0 : GetCollisionAttack(enemy->Character);
    if (damage == 0) {
        return 0;
    }
    _enemyContacts.Guard.Start();
    UnitDamageParameter crash{.DamageValue = damage,
                              .IsCrash = true,
                              .IsJudgeCritical = false,
                              .AttackerUnit = enemy,
                              .Weapon = enemy->Weapon,
                              .IsInvalidAvoidance = true};
    return Damage(crash, false);
}

void Player::UpdateCollisionDamageObstacle(ContactHazard& hazard, int damage) {
    std::erase_if(hazard.Touching, std::not_fn(IsCollisionStayObstacle));
    if (hazard.Touching.empty() || hazard.Guard.IsRunning() || damage == 0) {
        return;
    }
    // HazardOf fills each list by a single tag, so the first node speaks for all; however many
    // touch, they deal one hit together.
    const std::string& tag = hazard.Touching.front()->Tag();
    if (CurrentBuffManager()->IsWaterWalkerCond(tag) || CurrentBuffManager()->IsWallWalkerCond(tag)) {
        return;
    }
    hazard.Guard.Start();
    UnitDamageParameter crash{.DamageValue = damage,
                              .IsCrash = true,
                              .IsJudgeCritical = false,
                              .IsInvalidAvoidance = true,
                              .IsFixedDamage = true};
    Damage(crash, false);
}

} // namespace Quor
