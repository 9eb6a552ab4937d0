/*
 * Tracks which targets the player has touched and starts the gimmick when all slots are marked.
 * The slots are static and shared by all targets, so they outlast any single target until Reset
 * clears them.
 */
#include "battle/map/gimmicks/gimmick_object.h"

#include "battle/flow/battle_manager.h"
#include "engine/physics/collider.h"
#include "engine/render/world/particles.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(GimmickObject);
REGISTER_COMPONENT(GimmickObjectCollider);

void GimmickObject::OnCreate() {
    if (const Ref<BattleManager> battle = BattleManager::Instance()) {
        _fieldGimmickObject->SetActive(true);
        // Targets are numbered in the order they are created. The number is capped at the last
        // slot, so a sixth target would share slot 4 with the fifth.
        _gimmickNumber = std::min(battle->GimmickNumber, GimmickNumberMax - 1);
        ++battle->GimmickNumber;
    }
}

void GimmickObject::Hit() {
    // The exchange marks the slot and reports its old value, so the effect plays on the first hit
    // only.
    if (!std::exchange(_clearArray.at(_gimmickNumber), true)) {
        _fieldGimmickObject->SetActive(false);
        _hitEffect->Play();
    }
    if (std::ranges::all_of(_clearArray, std::identity())) {
        BattleManager::Instance()->RunGimmick();
    }
}

void GimmickObjectCollider::OnTriggerEnter(Ref<Collider> other) {
    const Ref<BattleManager> battle = BattleManager::Instance();
    const bool isArmed = battle && battle->IsClearStage && !battle->IsRunGimmick;
    if (isArmed && other->GetNode()->Tag() == BattleTags::Player) {
        _gimmickObject->Hit();
    }
}

} // namespace Quor
