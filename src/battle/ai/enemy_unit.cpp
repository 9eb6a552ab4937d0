/*
 * Runs an enemy from spawn to loot. Initialize resets the spawn data, after which the spawner may
 * set a respawn root and drops. Collision and trigger callbacks only collect nodes in
 * _collisionDamageList; Update then checks those contacts, takes the damage and starts an interval
 * in which no contact hurts. Dead reports the defeat, lets the player's effects react and drops
 * hearts, and other loot only for an enemy without a respawn root.
 */
#include "battle/ai/enemy_unit.h"

#include "battle/ai/familiar_unit.h"
#include "battle/bullets/damage/unit_damage_parameter.h"
#include "battle/flow/battle_manager.h"
#include "battle/map/map_manager.h"
#include "battle/units/drops/drop_manager.h"
#include "battle/units/gauges/hp_gauge.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "battle/units/player_unit.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/stages.h"
#include "rules/agents/character_utility.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(EnemyUnit);

void EnemyUnit::Initialize(int characterId) {
    RespawnRootCharacterId = 0;
    IsChildSpawned = false;
    DropItemList.clear();
    _dropHeartInfo = nullptr;
    WaveId = SpawnId = ChildId = GenerationId = 0;

    UnitBase::Initialize(UnitType::Enemy, characterId);
    AIUnitBase::Initialize(characterId);
    IsCountDefeat = true;
    RecalcBuff();

    // The setting is in thousandths of a second, but the int holds whole seconds only, so any
    // fraction is lost.
    const int wholeSeconds = ThousandthRate(MasterUtility::GetConstInt("collision_attack_interval"));
    _collisionAttackInterval = static_cast<float>(wholeSeconds);
}

void EnemyUnit::InitStatus(Status& status) {
    const auto battle = BattleManager::Instance();
    status.Grade = MasterUtility::GetStageByStageNumber(battle->ChapterId, battle->CurrentStage).EnemyGrade();
    status.Level = 1;
    status.MaxHp = GetMaxHp();
    status.Hp = status.MaxHp;
    // An enemy has no attack handed over to it, hence the 0; a familiar passes GetAddAtk here.
    InitAttackStatus(status, 0);
}

void EnemyUnit::SetActive(bool isActive) {
    GetNode()->SetActive(isActive);
    HpGauge->GetNode()->SetActive(isActive);
}

// Call this after Initialize, which clears the root and sets IsCountDefeat to true again.
void EnemyUnit::SetRespawnInfo(int rootCharacterId) {
    RespawnRootCharacterId = rootCharacterId;
    if (HasRespawnRoot()) {
        IsCountDefeat = false;
    }
}

void EnemyUnit::SetDropHeartInfo(const DropHeartInfo& dropHeartInfo) {
    _dropHeartInfo = MakeShared<DropHeartInfo>(dropHeartInfo);
}

void EnemyUnit::Update() {
    // While it is hidden, the enemy is neither moved inside the map nor hurt by contacts, and its
    // collision interval stands still too.
    if (IsInitialized && !IsHide()) {
        // Paths may lead a large body a little into a wall, and casts pass through what they start in.
        const Vector3 position = GetNode()->Position();
        const Vector3 inside = MapManager::Instance()->ConvertInsideMap(position, CapsuleColliderInfo.Radius);
        if (inside != position) {
            GetNode()->SetPosition(inside);
        }
        UpdateCollisionDamage();
    }
    AIUnitBase::Update();
}

void EnemyUnit::CheckCollisionEnter(Ref<Node> other) {
    if (other->Tag() == BattleTags::Wall || other->Tag() == BattleTags::Obstacle) {
        OnCollisionObstacle.Send();
    }
    const bool canHurt = other->Tag() == BattleTags::Player || other->Tag() == BattleTags::Familiar;
    // Both callbacks lead here, so a node may be reported more than once; listing it once keeps it
    // from hurting twice in one pass.
    if (canHurt && std::ranges::count(_collisionDamageList, other) == 0) {
        _collisionDamageList.push_back(other);
    }
}

void EnemyUnit::UpdateCollisionDamage() {
    // The frame that ends the interval still returns, so damage comes a frame later at the
    // earliest. With an interval of 1 and frames of 0.5 seconds, a hit at 0 is followed by the
    // next at 1.5.
    if (_isCollisionAttackInterval) {
        _collisionAttackTimer += Time::Delta();
        _isCollisionAttackInterval = _collisionAttackTimer < _collisionAttackInterval;
        return;
    }
    // Tested anew, since a collider that is switched off would leave without an exit.
    std::erase_if(_collisionDamageList, [this](const Ref<Node>& contact) { return !IsTouching(contact); });
    // The loop runs over a copy because TouchPlayer and TouchFamiliar may erase from the list. The
    // interval is not tested inside it, so two contacts in the same pass both hurt.
    for (const Ref<Node>& contact : std::vector(_collisionDamageList)) {
        TakeCollisionDamage(contact->Tag() == BattleTags::Player ? TouchPlayer(contact) : TouchFamiliar(contact));
    }
}

bool EnemyUnit::IsTouching(Ref<Node> contact) const {
    constexpr float Margin = 0.1F;
    // A node that is gone, has no collider or has it switched off counts as not touching, and so
    // drops out of the list.
    const Ref<Quor::Collider> other = contact ? contact->GetComponent<Quor::Collider>() : nullptr;
    return other && other->IsActiveAndEnabled() && Touches(HitCollider->GetShape(), other->GetShape(), Margin);
}

int EnemyUnit::TouchPlayer(Ref<Node> contact) {
    // The damage comes from the agent now in play, not from the touched node. If that agent's
    // growth is invalid, the contact is erased and must enter again before it can hurt.
    const Ref<PlayerUnit> agent = PlayerManager::Instance()->GetPlayer()->CurrentUnit();
    if (!agent->UnitGrowth.IsValid()) {
        std::erase(_collisionDamageList, contact);
        return 0;
    }
    return CharacterUtility::CalcGrowth(agent->Character.CollisionAttack(), agent->UnitGrowth);
}

int EnemyUnit::TouchFamiliar(Ref<Node> contact) {
    // Erased at once, so a familiar hurts once per entry, whereas the player stays listed and
    // hurts again after each interval.
    std::erase(_collisionDamageList, contact);
    const auto summon = contact->GetComponent<TemporaryFamiliarUnit>();
    if (!summon) {
        return 0;
    }
    // Read before the notice, since CollisionNotice may destroy the summon and send it back to its
    // pool.
    const int damage = summon->GetCollisionDamage();
    summon->CollisionNotice();
    return damage;
}

void EnemyUnit::TakeCollisionDamage(int damage) {
    // A harmless contact starts no interval, so it does not shield the enemy from the next one.
    if (damage == 0) {
        return;
    }
    Damage({.DamageValue = damage,
            .IsCrash = true,
            .IsJudgeCritical = false,
            .IsInvalidAvoidance = true,
            .IsInvalidDamageIncrease = true});
    _isCollisionAttackInterval = true;
    _collisionAttackTimer = 0;
}

void EnemyUnit::Dead() {
    BattleManager::Instance()->EnemyReduce(this);

    const Vector3 position = GetNode()->Position();
    const Ref<Player> player = PlayerManager::Instance()->GetPlayer();
    player->CheckRecoveryWhenDefeated();
    player->CheckSummonWhenDefeated(position, GetNode()->LocalRotation());
    if (_dropHeartInfo) {
        DropManager::Instance()->DropHeart(*_dropHeartInfo, position, player);
    }
    if (!HasRespawnRoot()) {
        DropLoot();
    }
}

void EnemyUnit::DropLoot() const {
    const Vector3 position = GetNode()->Position();
    const auto drops = DropManager::Instance();
    // Only the first entry with the gold id is dropped as coins, by its amount; without one no
    // coins fall.
    const auto gold = std::ranges::find(DropItemList, MasterUtility::GetConstInt("gold_item_id"), &Drop::ItemId);
    if (gold != DropItemList.end()) {
        drops->DropCoin(position, gold->Amount);
    }
    for (const Drop& drop : DropItemList) {
        drops->DropItem(drop.ItemId, position);
    }
}

void EnemyUnit::OnDispose() {
    AIUnitBase::OnDispose();
    // Initialize resets neither the contacts nor the interval flag, so they must go here or they
    // would carry over into the enemy's next use.
    _collisionDamageList.clear();
    _isCollisionAttackInterval = false;
}

} // namespace Quor
