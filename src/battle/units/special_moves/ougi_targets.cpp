/*
 * Chooses the enemies for special moves and turns the player. `All` filters the battle's enemy
 * list through `IsTarget`, which callers can ask again later, because the list it returns is a
 * snapshot.
 */
#include "battle/units/special_moves/ougi_targets.h"

#include "battle/ai/enemy_unit.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "framework/extensions/collection_extensions.h"

namespace Quor::OugiTargets {

bool IsTarget(Ref<EnemyUnit> enemy) {
    return enemy && !enemy->IsDead() && enemy->GetNode()->IsActiveSelf();
}

std::vector<Ref<EnemyUnit>> All() {
    return ListExtension::Shuffle(CollectionExtension::FindAll(BattleManager::Instance()->GetEnemyList(), IsTarget));
}

void FaceNearest() {
    const Ref<Player> player = PlayerManager::Instance()->GetPlayer();
    if (const Ref<Node> nearest = player->SearchNearestEnemyPos()) {
        const Vector3 direction = nearest->Position() - player->GetNode()->Position();
        // Dropping the height difference keeps the player upright before a taller or flying enemy.
        player->GetNode()->SetRotation(Quaternion::LookRotation(direction.WithY(0)));
    }
}

} // namespace Quor::OugiTargets
