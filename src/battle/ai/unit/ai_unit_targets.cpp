/*
 * Finds whom the unit can attack and turns it accordingly. Enemies aim at the player, and other
 * units at the enemies on the field. CollectTargets refills the list, ResetNearestTargetObject
 * picks from it, and the heading methods use that pick. IsTargetAlive looks at the field directly
 * and does not need the list.
 */
#include "battle/ai/ai_unit_base.h"
#include "battle/ai/enemy_unit.h"
#include "battle/ai/headings.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "framework/extensions/number_extensions.h"
#include "network/server_utility.h"

#include <algorithm>

namespace Quor {

namespace {

constexpr float FarthestTarget = 9999.9F;

/// The player, unless it is off the field.
Ref<Player> GetActivePlayer() {
    const Ref<Player> player = PlayerManager::Instance()->GetPlayer();
    return player && player->GetNode()->IsActiveInHierarchy() ? player : nullptr;
}

bool IsOnField(const Ref<EnemyUnit>& enemy) {
    return enemy && enemy->GetNode()->IsActiveInHierarchy() && !enemy->IsDead();
}

} // namespace

// The player is listed even when inactive or dead; IsTargetAlive is what tests that. Enemies must
// be on the field and pass CanAttackTarget.
void AIUnitBase::CollectTargets() {
    TargetObjects.clear();
    if (Type == UnitType::Enemy) {
        if (const Ref<Player> player = PlayerManager::Instance()->GetPlayer()) {
            TargetObjects.push_back(player->GetNode());
        }
        return;
    }
    for (const Ref<EnemyUnit>& enemy : BattleManager::Instance()->GetEnemyList()) {
        if (IsOnField(enemy) && enemy->CanAttackTarget()) {
            TargetObjects.push_back(enemy->GetNode());
        }
    }
}

// With a range of 5 and targets at 4 and 7, the one at 4 is chosen. If only the one at 7 is left,
// the stored target is cleared and the result is false. At equal distances the first in the list
// stays. Without a valid weapon, or with ForceAttack, the range does not limit the choice.
bool AIUnitBase::ResetNearestTargetObject(bool isAttackRange) {
    CollectTargets();
    const bool isLimited = isAttackRange && Weapon.IsValid() && !ServerUtility::IntToBool(Weapon.ForceAttack());
    const float range = isLimited ? ThousandthRateToFloat(Weapon.AttackRange()) : FarthestTarget;

    Ref<Node> nearest;
    float nearestDistance = FarthestTarget;
    for (const Ref<Node>& target : TargetObjects) {
        const float distance = Distance(GetNode()->Position(), target->Position());
        if (distance <= range && distance < nearestDistance) {
            nearest = target;
            nearestDistance = distance;
        }
    }
    // The collider is looked up only when the target changes, and it is cleared together with the
    // target.
    if (nearest != NearestTargetObject) {
        NearestTargetObject = nearest;
        NearestTargetCollider = nearest ? nearest->GetComponent<CapsuleCollider>() : nullptr;
    }
    return static_cast<bool>(nearest);
}

bool AIUnitBase::IsTargetAlive() const {
    if (Type == UnitType::Enemy) {
        const Ref<Player> player = GetActivePlayer();
        return player && !player->IsDead;
    }
    return std::ranges::any_of(BattleManager::Instance()->GetEnemyList(), IsOnField);
}

void AIUnitBase::SetPopupHeading() {
    const bool isFamiliar = Type == UnitType::Familiar;
    // Set first as a fallback, because FaceNearestTarget leaves the heading alone when there is no
    // target.
    Headings::FaceAlong(GetNode(), isFamiliar ? Vector3::Forward : Vector3::Back);
    switch (Character.PopupHeading()) {
    case PopupHeading::TargetDirection:
        FaceNearestTarget();
        break;
    case PopupHeading::RandomDirection:
        Headings::FaceRandomly(GetNode());
        break;
    default:
        Headings::FaceScreenSide(GetNode(), Character.PopupHeading());
    }
}

void AIUnitBase::SetStayHeading() {
    if (!CanChangeHeading()) {
        return;
    }
    switch (Character.StandHeading()) {
    case StayHeading::TargetDirection:
        FaceNearestTarget();
        break;
    case StayHeading::RandomDirection:
        Headings::FaceRandomly(GetNode());
        break;
    default:
        Headings::FaceScreenSide(GetNode(), Character.StandHeading());
    }
}

// Also replaces the stored nearest target, without regard to the weapon's range.
void AIUnitBase::FaceNearestTarget() {
    if (ResetNearestTargetObject(false)) {
        Headings::FaceAlong(GetNode(), NearestTargetObject->Position() - GetNode()->Position());
    }
}

void AIUnitBase::LookToTarget(Ref<Node> target) {
    const Ref<Node> node = GetNode();
    const Quaternion before = node->Rotation();
    Headings::FaceAlong(node, target->Position() - node->Position());
    // The node was turned fully only to learn the final rotation; this puts it part of the way
    // there. With a share of 0.25 and a target 80 degrees aside, this call turns it by 20.
    node->SetRotation(Slerp(before, node->Rotation(), Headings::ShareOfTurn(_turnAroundSpeed)));
}

} // namespace Quor
