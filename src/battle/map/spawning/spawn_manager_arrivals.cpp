// Those who come outside the waves: children, summons, the hidden boss and field characters.

#include "battle/ai/enemy_unit.h"
#include "battle/bullets/bullet_info.h"
#include "battle/bullets/row_effects.h"
#include "battle/flow/effects/effect_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/hud/encounters/npc.h"
#include "battle/map/map_data_const.h"
#include "battle/map/map_manager.h"
#include "battle/map/spawn_manager.h"
#include "battle/map/spawning/summon_positions.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "engine/navigation/nav_surface.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/rates.h"
#include "protocol/schema/npcs.h"

namespace Quor {
namespace {

// A null unit counts as not living, so callers may use the unit once this holds.
bool IsLivingEnemy(Ref<UnitBase> unit) {
    return unit && unit->Type == UnitType::Enemy && !unit->IsDead();
}

// Draws each edge inwards, but not past 0, so that a small map shrinks to a line or a point
// instead of getting its edges crossed. With an inset of 2, a right edge at 5 becomes 3, and one
// at 1 becomes 0.
MapEdges SummonBounds() {
    const MapEdges map = BattleManager::GetMapSizePosition();
    const float inset = MasterUtility::GetConstRate("summon_corner_distance");
    return {
        .Top = std::max(0.0F, map.Top - inset),
        .Right = std::max(0.0F, map.Right - inset),
        .Bottom = std::min(0.0F, map.Bottom + inset),
        .Left = std::min(0.0F, map.Left + inset),
    };
}

// A Hermit or Devil is worth showing only if a skill can be drawn for it; other types pass
// unchecked.
bool HasSomethingToOffer(const MasterData::Npc& npc) {
    switch (npc.Type()) {
    case NPC::NPCType::Hermit:
        return NPC::GetGroupRandomSkill(npc.ValueA()) != 0;
    case NPC::NPCType::Devil:
        return NPC::GetNpcSingleRandomSkill(npc.Id()) != 0;
    default:
        return true;
    }
}

Vector3 FirstPointOf(int spawnerGroup, Vector3 fallback) {
    const std::vector<Ref<Node>> points = MapManager::Instance()->GetSpawnerGroupList(spawnerGroup);
    return points.empty() ? fallback : points.front()->Position();
}

} // namespace

// Children still being rented take up room too, because SpawnChild counts them before it waits.
int SpawnManager::RoomForChildren() const {
    return MasterUtility::GetConstInt("child_limit") - _currentChildSpawnedEnemyCount;
}

/// Only where the player could walk to.
bool SpawnManager::CanChildSpawn(Vector3 position) {
    const Ref<Player> player = PlayerManager::Instance()->GetPlayer();
    if (!player || RoomForChildren() <= 0) {
        return false;
    }
    // Each call overwrites the shared path, so its status has to be read right here. A path that
    // gets only part of the way is refused.
    Navigation::FindPath(player->GetNode()->Position(), position, AllNavAreas, _navMeshPath);
    return _navMeshPath.Status == NavPathStatus::Complete;
}

// Gives back an inactive child, which the caller has to show. Once no enemy is counted any more,
// nothing is spawned, so a late bullet cannot add to a field that is already cleared.
Task<Ref<EnemyUnit>> SpawnManager::SpawnChild(int characterId, Vector3 position) {
    if (!IsEnemyRemaining()) {
        co_return nullptr;
    }
    // Counted before the wait, so that another summon in the meantime sees the room as taken and
    // IsEnemyRemaining stays true even if the last other enemy falls.
    ++_currentChildSpawnedEnemyCount;
    const Ref<EnemyUnit> child = co_await Spawn(characterId, position);
    if (child) {
        child->IsChildSpawned = true;
    } else {
        // An invalid character yields no child, so the reserved room is given back.
        --_currentChildSpawnedEnemyCount;
    }
    co_return child;
}

Task<> SpawnManager::CheckWeaponChild(Shared<BulletInfo> bulletInfo, Vector3 position) {
    if (!bulletInfo->Weapon.IsValid() || !IsLivingEnemy(bulletInfo->FromUnit)) {
        co_return;
    }
    // The child stands at the height of the shooter, not at that of the bullet's position, and the
    // path is checked for that same place.
    const Vector3 place = position.WithY(bulletInfo->FromUnit->GetNode()->Position().y);
    if (!CanChildSpawn(place)) {
        co_return;
    }
    if (const Ref<EnemyUnit> child = co_await SpawnChild(bulletInfo->Weapon.ChildCharacter(), place)) {
        ShowInField(child);
    }
}

Task<> SpawnManager::CheckDirectSummon(Ref<AIUnitBase> summoner, Vector3 targetPosition) {
    if (!IsLivingEnemy(summoner) || !summoner->Weapon.IsValid()) {
        co_return;
    }
    const MasterData::Weapon weapon = summoner->Weapon;
    const SummonPositions positions{
        .PositionKind = static_cast<SummonPositions::Kind>(weapon.ValueA()),
        .Bounds = SummonBounds(),
        .Summoner = summoner->GetNode()->Position(),
        .SummonerForward = summoner->GetNode()->Forward(),
        .SummonerRange = ThousandthRateToFloat(weapon.ValueD()),
        .Target = targetPosition,
        .TargetRange = MasterUtility::GetConstRate("summon_range_from_player"),
    };
    // Draw tests all places before the first child is counted, so CanChildSpawn alone would not
    // keep the limit. With room for 2 and a ValueB of 5, only 2 places are drawn.
    const int count = std::min(RoomForChildren(), weapon.ValueB());
    for (const Vector3 place : positions.Draw(count, [this](Vector3 place) { return CanChildSpawn(place); })) {
        if (const Ref<EnemyUnit> child = co_await SpawnChild(weapon.ValueC(), place)) {
            // Not awaited, so the next child is rented while the warning of this one still runs.
            AnnounceArrival(child);
        }
    }
}

Task<> SpawnManager::SpawnSecretEnemyAndSpawnEffect(int characterId) {
    if (const Ref<EnemyUnit> boss = co_await Spawn(characterId, FirstPointOf(0, Vector3::Zero))) {
        // The chain has to be recorded before CountIn, which takes the number of successors from
        // the table and would otherwise add 0.
        _respawnTable.CheckRespawnData(boss->Character);
        co_await AnnounceArrival(boss);
        CountIn(boss);
    }
}

Task<> SpawnManager::SpawnNPC(MasterData::Npc npc, NpcAppearType appearType, std::function<void()> onExit) {
    if (!HasSomethingToOffer(npc)) {
        // The exit of the last stage waits for the visitor to leave.
        if (onExit) {
            onExit();
        }
        co_return;
    }
    const Ref<NPC> visitor = co_await BattlePoolManager::Instance()->RentAsync<NPC>(PoolType::Npc, npc.Model());
    // EndBattleWithout throws, so below this check the visitor is there.
    if (!visitor) {
        EndBattleWithout(npc.Model());
    }
    const Vector3 place = FirstPointOf(MapDataConst::NpcSpawnerGroup, MapManager::Instance()->DefaultNpcPosition());
    visitor->GetNode()->SetRotation(Quaternion::Euler(0, HalfTurnDegrees, 0));
    visitor->GetNode()->SetPosition(place);
    // The visitor takes over `onExit`, so from here on this method can no longer call it.
    visitor->Initialize(npc.Id(), appearType, std::move(onExit));
    visitor->GetNode()->SetActive(true);
    EffectManager::Instance()->ShowEffect("eff_npc_appear", place);
}

Task<> SpawnManager::PlaySpawnEffect(Vector3 position) {
    // Raises the effect a little above the given position. The task is handed on rather than
    // awaited here, so the caller decides whether to wait for the landing effect.
    constexpr Vector3 Lift{0, 0.02F, 0};
    return PlayLandingEffect(MasterUtility::GetConstInt("effect_summon_child"), position + Lift, Quaternion::Identity,
                             1);
}

} // namespace Quor
