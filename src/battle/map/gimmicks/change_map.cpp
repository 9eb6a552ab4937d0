/*
 * Watches for the player touching the exit and ends the stage once. Entering and staying both lead
 * to Contact, so a player who arrives while still levelling up leaves on a later contact, when the
 * choices are done.
 */
#include "battle/map/gimmicks/change_map.h"

#include "battle/flow/battle_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "engine/physics/collider.h"

namespace Quor {

REGISTER_COMPONENT(ChangeMap);

void ChangeMap::Contact(Ref<Collider> other) {
    if (_isHit || other->GetNode()->Tag() != BattleTags::Player) {
        return;
    }
    const Ref<Player> player = PlayerManager::Instance()->GetPlayer();
    const bool isAtExit = other->GetNode()->Position().z >= 0 || BattleManager::Instance()->IsWormholeEvent;
    const bool isLevelling = player->IsInAddExp || player->RemainGetSkillCount > 0;
    if (isAtExit && !isLevelling && !player->IsDead) {
        // Set before Travel, which may suspend in the tween while further contacts keep coming.
        _isHit = true;
        Travel();
    }
}

Task<> ChangeMap::Travel() {
    const Ref<BattleManager> battle = BattleManager::Instance();
    if (battle->FinalStage()) {
        co_await PlayerManager::Instance()->GetPlayer()->WormHoleTravelTween();
    }
    _triggerCollider->SetEnabled(false);
    battle->EndStage();
}

} // namespace Quor
